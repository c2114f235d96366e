#pragma once

#include <filesystem>

#include "beasts.h"

// Writes a beast as a skeleton NAME/NAME0.png, NAME0.json and NAME.json below `folder`, with a fighter's
// movements.
void saveBeast(const Beast&, const Piece&, const std::filesystem::path& folder);
