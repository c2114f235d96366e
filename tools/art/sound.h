#pragma once

#include <filesystem>

#include "piece.h"

// Makes a sound and writes it, whatever its ending: an effect as WAV data, music as Ogg Vorbis. A line names
// an instrument and its notes in numbers, as singers write them: 1 2 3 5 6, ' after a note is an octave up, a
// comma one down, 0 a rest; & starts the next part together with the first. Instruments: pluck flute bell
// gong drum block whoosh clash. speed= are seconds from note to note, volume= goes from 0 to 1.
//   sound sound/normalSound/dakaijiemian.mp3 bell 5 1' 3' speed=0.08 & whoosh 1
// All sounds have the same five notes, so that whatever is heard together fits.
//
// A "tune" is a piece of music of 48 bars that repeats without a seam. Its line names who plays: flute, pluck
// and bell sing by turns and together, drum, block and gong beat time, and strings accompany them. The lines
// of text below it are the melody, three parts of eight bars: a theme, another one and a quiet one. A word is
// a beat of speed= seconds, and | ends a bar of four; notes written together share a beat, and - lets the one
// before sound on.
//   sound sound/scene/damo.mp3 tune flute drum speed=0.5
//   | 6 - - 56 | 3 - - 0 | 2 -3 5 32 | 3 - - 0 |
void saveSound(const Piece&, const std::filesystem::path& file);
