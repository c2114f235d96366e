#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "brush.h"
#include "piece.h"

// A drawn picture and the line it came from.
struct Drawn {
    Piece piece;
    Surface surface;
};

// A part of a figure, just as large as what is drawn, and where its middle lies, in pixels.
struct FittedPart {
    Drawn drawn;
    double x, y;
};
// `size` says how many pixels a unit has.
FittedPart drawFitted(std::string name, double size, const std::function<void(Brush&)>& draw);

// Writes a picture as PNG data, whatever its ending; folders are made.
void savePicture(const Surface& surface, const std::filesystem::path& file);
// Packs pictures into NAME.png with NAME.json beside it, without their empty rims.
void saveSheet(const std::vector<Drawn>& frames, const std::filesystem::path& name);
// Writes a text file; folders are made.
void saveText(const std::string& text, const std::filesystem::path& file);
