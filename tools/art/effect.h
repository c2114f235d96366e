#pragma once

#include <filesystem>

#include "piece.h"

// Writes a frame animation NAME/ with NAME0.png, NAME0.json and NAME.json below `folder`.
// frames= (16) and fps= (24) set its length, colour=RRGGBB its light, moves=a,b,c its movements if it has
// more than one of its own name; at=N:event marks a frame.
void saveEffect(const Piece&, const std::filesystem::path& folder);
