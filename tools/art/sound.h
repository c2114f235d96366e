#pragma once

#include <filesystem>

#include "piece.h"

// Makes a sound and writes it as WAV data, whatever its ending. A line names an instrument and its notes in
// numbers, as singers write them: 1 2 3 5 6, ' after a note is an octave up, a comma one down, 0 a rest; &
// starts the next part together with the first. Instruments: pluck flute bell gong drum block whoosh clash.
// speed= are seconds from note to note, volume= goes from 0 to 1.
//   sound sound/normalSound/dakaijiemian.mp3 bell 5 1' 3' speed=0.08 & whoosh 1
// A "tune" is a piece of music that repeats without a seam: calm, bright, grand, battle, sad or tense, bars=
// long.
void saveSound(const Piece&, const std::filesystem::path& file);
