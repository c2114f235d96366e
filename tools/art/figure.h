#pragma once

#include <filesystem>

#include "piece.h"

// Writes a person as a skeleton NAME/NAME0.png, NAME0.json and NAME.json below `folder`.
// The words are those of a portrait; "kind" is man or woman.
void saveFigure(const Piece&, const std::filesystem::path& folder);
