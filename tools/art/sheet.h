#pragma once

#include <filesystem>
#include <vector>

#include "brush.h"
#include "piece.h"

// A drawn picture and the line it came from.
struct Drawn {
    Piece piece;
    Surface surface;
};

// Writes a picture as PNG data, whatever its ending; folders are made.
void savePicture(const Surface& surface, const std::filesystem::path& file);
// Packs pictures into NAME.png with NAME.json beside it, without their empty rims.
void saveSheet(const std::vector<Drawn>& frames, const std::filesystem::path& name);
// Writes a text file; folders are made.
void saveText(const std::string& text, const std::filesystem::path& file);
