// Effects from a line's notes, and tunes that are composed by lot within the rules of a pentatonic song.
#include "sound.h"

#include <array>
#include <cmath>

#include "instruments.h"
#include "sheet.h"

namespace {

struct Mood {
    double beat, key;
    bool minor, drums, gongs;
    int density;
};

const std::map<std::string, Mood>& moods() {
    static const std::map<std::string, Mood> MOODS = {
        {"calm", {0.62, 293.7, false, false, false, 2}}, {"bright", {0.44, 329.6, false, false, false, 3}},
        {"grand", {0.56, 261.6, false, true, true, 3}},  {"battle", {0.34, 293.7, true, true, true, 4}},
        {"sad", {0.78, 261.6, true, false, false, 2}},   {"tense", {0.5, 246.9, true, true, false, 2}}};
    return MOODS;
}

class Tune {
public:
    explicit Tune(const Piece& piece)
        : mood(moods().at(piece.oneOf({"calm", "bright", "grand", "battle", "sad", "tense"}))),
          chance(piece.seed()),
          bars(static_cast<int>(piece.number("bars", 12))),
          tape(bars * 4 * mood.beat, true) {}

    std::string record() {
        const std::array<std::vector<int>, 2> phrases = {phrase(), phrase()};
        for (int bar = 0; bar < bars; ++bar) {
            accompany(bar);
            // song form: the first phrase, again, the second, and home; a rest before it begins anew
            const int part = bar / 2 % 4;
            if (bar % 2 == 0 && bar + 2 < bars) sing(phrases[part == 2], bar, part == 3);
            if (mood.drums) beat(bar);
        }
        tape.hall(0.55);
        tape.even();
        return tape.wav(0.5, true);
    }

private:
    // The five notes, up and down over the octaves.
    double step(int number) const {
        static const int MAJOR[] = {0, 2, 4, 7, 9}, MINOR[] = {0, 3, 5, 7, 10};
        const int octave = static_cast<int>(std::floor(number / 5.0));
        return mood.key * std::pow(2, octave + (mood.minor ? MINOR : MAJOR)[number - octave * 5] / 12.0);
    }

    // Eight beats of melody as steps, -99 where the note before goes on.
    std::vector<int> phrase() {
        std::vector<int> notes;
        int at = 3 + chance.below(4);
        for (int i = 0; i < 16; ++i) {
            const bool rests = i % 2 ? chance.next() > 0.14 * mood.density : chance.next() > 0.9;
            if (i > 0 && rests) {
                notes.push_back(-99);
                continue;
            }
            at += std::array{-2, -1, -1, 0, 1, 1, 2, 3}[chance.below(8)];
            at = at < 1 ? 2 : at > 9 ? 7 : at;
            notes.push_back(at);
        }
        return notes;
    }

    void sing(const std::vector<int>& notes, int bar, bool home) {
        for (size_t i = 0; i < notes.size(); ++i) {
            if (notes[i] == -99) continue;
            size_t end = i + 1;
            while (end < notes.size() && notes[end] == -99) ++end;
            const int note = home && end == notes.size() ? 5 : notes[i];
            const double length = static_cast<double>(end - i) * mood.beat / 2,
                         at = bar * 4 * mood.beat + static_cast<double>(i) * mood.beat / 2;
            if (mood.density < 4) tape.add(at, play("flute", step(note), length, chance), 0.1, 0.25);
            tape.add(at + 0.01, play("pluck", step(note), length, chance), mood.density < 4 ? 0.16 : 0.42,
                     -0.2);
        }
    }

    void accompany(int bar) {
        const int root = std::array{0, 3, 4, 2}[bar / 2 % 4] - 5;
        const int figure[] = {0, 2, 3, 5, 3, 2, 5, 3};
        const double at = bar * 4 * mood.beat;
        tape.add(at, play("pluck", step(root - 5), 3, chance), 0.5, 0);
        const int count = mood.density > 2 ? 8 : 4;
        for (int i = 0; i < count; ++i)
            tape.add(at + i * 4 * mood.beat / count + chance.between(0, 0.012),
                     play("pluck", step(root + figure[i * 8 / count]), 2, chance), 0.2 + 0.06 * chance.next(),
                     i % 2 ? -0.7 : 0.6);
        if (mood.gongs && bar % 4 == 0) tape.add(at, play("gong", mood.key / 2, 3, chance), 0.22, 0.2);
    }

    void beat(int bar) {
        static const double LOUD[] = {1, 0, 0.35, 0.35, 0.8, 0, 0.35, 0.6};
        for (int i = 0; i < 8; ++i)
            if (LOUD[i] > 0 && (mood.density > 2 || i % 4 == 0))
                tape.add((bar * 4 + i / 2.0) * mood.beat, play("drum", 180, 0.5, chance), 0.5 * LOUD[i], 0.1);
        if (mood.density > 3)
            for (int i = 1; i < 8; i += 2)
                tape.add((bar * 4 + i / 2.0) * mood.beat, play("block", 420, 0.2, chance), 0.12, -0.5);
    }

    const Mood& mood;
    Chance chance;
    const int bars;
    Tape tape;
};

std::string effect(const Piece& piece) {
    Chance chance(piece.seed());
    Tape tape(0.1, false);
    std::string instrument = piece.kind;
    const double speed = piece.number("speed", 0.1), key = piece.number("key", 392);
    double at = 0;
    for (const std::string& word : piece.looks) {
        if (word == "&") {
            at = 0;
        } else if (std::isalpha(static_cast<unsigned char>(word[0]))) {
            instrument = word;
        } else {
            const double frequency = pitch(word, key);
            if (frequency > 0) tape.add(at, play(instrument, frequency, std::max(speed, 0.25), chance), 0.5);
            at += speed;
        }
    }
    tape.hall(piece.number("hall", 0.25));
    return tape.wav(piece.number("volume", 0.6), false);
}

} // namespace

void saveSound(const Piece& piece, const std::filesystem::path& file) {
    try {
        saveText(piece.kind == "tune" ? Tune(piece).record() : effect(piece), file);
    } catch (const ArtError&) {
        throw;
    } catch (const std::exception& error) {
        throw ArtError(piece.place, piece.name + ": " + error.what());
    }
}
