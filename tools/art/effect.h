#pragma once

#include <filesystem>

#include "piece.h"

// Writes a frame animation NAME/ with NAME0.png, NAME0.json and NAME.json below `folder`.
// frames= (16) and fps= (24) set its length, colour=RRGGBB its light, moves=a,b,c its movements if it has
// more than one of its own name; at=N:event marks a frame, hold=N shows the middle one so much longer,
// start=0.1 leaves the first tenth out, as blows do that land at once. With fine=0.5 it is drawn at half the
// size at which it shows. With "sides" each movement is there twice, as NAME_left and NAME_right. A text for
// each movement, or one for all.
void saveEffect(const Piece&, const std::filesystem::path& folder);
