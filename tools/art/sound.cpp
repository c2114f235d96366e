// Effects and music from the notes that stand in an art file.
#include "sound.h"

#include <array>
#include <cmath>
#include <iterator>
#include <sstream>

#include "instruments.h"
#include "sheet.h"
#include "tape.h"

namespace {

// A part of the melody has 8 * 4 = 32 beats, and the whole melody 3 * 32 = 96.
constexpr int BEATS = 4, BARS = 8, PARTS = 3, PART_BEATS = BARS * BEATS;

// A note of a melody, with its place and its length in beats.
struct Note {
    // Five steps make an octave, as rootOf counts them.
    int step;
    // `at` counts from the start of the melody when it is read, and from the start of its part
    // once Tune has divided it.
    double at, length;
};

// Words are beats, with | after every fourth.
std::vector<Note> readMelody(const std::string& score) {
    std::vector<Note> melody;
    std::istringstream words(score);
    int bar = 0, beat = 0;
    // True at the start too, so that a - before the first note doesn't reach into an empty melody.
    bool rests = true;
    for (std::string word; words >> word;) {
        if (word == "|") {
            // Bars are counted at their end: the third | must come after beat 12.
            if (beat != ++bar * BEATS)
                throw std::runtime_error("bar " + std::to_string(bar) + " needs four beats");
            continue;
        }
        std::vector<std::string> notes;
        for (char c : word) {
            // An octave mark stays with the note before it, anything else begins a new one: 5'6 is
            // read as 5' and 6.
            if (notes.empty() || (c != '\'' && c != ',')) notes.emplace_back();
            notes.back() += c;
        }
        // Notes in a word share its beat equally. "6 - - 56" gives 6 at beat 0 for 3 beats, then 5
        // at 3 and 6 at 3.5 for half a beat each.
        const double length = 1.0 / static_cast<double>(notes.size());
        for (size_t i = 0; i < notes.size(); ++i) {
            if (notes[i] == "-") {
                if (!rests) melody.back().length += length;
                continue;
            }
            rests = notes[i] == "0";
            if (!rests)
                melody.push_back({readNote(notes[i]), beat + static_cast<double>(i) * length, length});
        }
        ++beat;
    }
    if (bar != PARTS * BARS || beat != bar * BEATS)
        throw std::runtime_error("a tune needs " + std::to_string(PARTS * BARS) +
                                 " bars with | after each, not " + std::to_string(bar));
    return melody;
}

// The form: a theme by one singer, the same by all, another one, a quiet one, the first again, and the second
// by all, which leads back to the start.
struct Section {
    size_t part;
    bool together;
};
// Six sections of 8 bars make the 48 bars of the tune.
constexpr Section FORM[] = {{0, false}, {0, true}, {1, false}, {2, false}, {0, true}, {1, true}};
constexpr size_t QUIET_PART = 2;

// The constructor divides the melody and checks the instruments; record then plays the form onto
// the tape section by section. `section` is shared state: melody, isQuiet and add read it, so it
// must be set before any of them is called.
class Tune {
public:
    explicit Tune(const Piece& piece)
        : piece(piece),
          chance(piece.seed()),
          beat(piece.number("speed", 0.5)),
          tape(static_cast<double>(std::size(FORM)) * PART_BEATS * beat, true) {
        for (const auto& [step, at, length] : readMelody(piece.text())) {
            // Beat 70.5 lies in part 2 at 6.5. readMelody has made sure of exactly 96 beats, so
            // the index stays below PARTS.
            const int part = static_cast<int>(at) / PART_BEATS;
            parts[static_cast<size_t>(part)].push_back({step, at - part * PART_BEATS, length});
        }
        for (const std::string& instrument : piece.looks) {
            if (instrument == "flute" || instrument == "pluck" || instrument == "bell")
                singers.push_back(instrument);
            else if (instrument != "drum" && instrument != "block" && instrument != "gong")
                throw std::runtime_error("a tune has no " + instrument);
        }
        // record takes a remainder by the number of singers, which therefore must not be zero.
        if (singers.empty()) throw std::runtime_error("a tune needs a flute, a pluck or a bell");
    }

    std::string record() {
        for (section = 0; section < std::size(FORM); ++section) {
            const auto [part, together] = FORM[section];
            // A part alone goes to the singer with its number, counted round: of two singers, the
            // first has parts 0 and 2. When they play together the last one adorns, and a single
            // singer then does so too.
            for (size_t i = 0; i < singers.size(); ++i)
                if (together || i == part % singers.size())
                    sing(singers[i], together && i + 1 == singers.size());
            for (int bar = 0; bar < BARS; ++bar) {
                accompany(bar);
                strike(bar);
            }
        }
        // The echo comes after the last note and before the encoding, which sets the volume by the
        // loudest sample.
        tape.hall(0.55);
        return tape.ogg(piece.number("volume", 0.7));
    }

private:
    const std::vector<Note>& melody() const { return parts[FORM[section].part]; }
    bool isQuiet() const { return FORM[section].part == QUIET_PART; }

    // Plays a note at a beat of the section.
    void add(double at, const std::string& instrument, int step, double length, double volume, double pan) {
        // Beats become seconds here: beat 3 of section 2 at 0.5 seconds a beat is (64 + 3) * 0.5 =
        // 33.5. Chance delays a note by up to 12 milliseconds.
        tape.add((static_cast<double>(section) * PART_BEATS + at) * beat + chance.between(0, 0.012),
                 play(instrument, pitch(step), length * beat, chance), volume, pan);
    }

    // Who adorns the melody goes from a long note to the next by one between them, or beyond a close one.
    void sing(const std::string& singer, bool adorns) {
        const double volume = singer == "flute" ? 0.2 : singer == "bell" ? 0.32 : 0.7;
        const double pan = adorns ? 0.25 : -0.2;
        for (size_t i = 0; i < melody().size(); ++i) {
            const auto& [step, at, length] = melody()[i];
            const bool passes = adorns && length >= 1 && length <= 2 && i + 1 < melody().size();
            add(at, singer, step, passes ? length - 0.5 : length, volume, pan);
            if (!passes) continue;
            // From step 3 to 6 the note between is 4. From 3 to 4 there is none between, so it
            // goes one beyond, to 5. A repeated note gets the step above it.
            const int way = melody()[i + 1].step - step, next = way < 0 ? -1 : 1;
            add(at + length - 0.5, singer, step + (std::abs(way) == 1 ? 2 * next : next), 0.5, 0.7 * volume,
                pan);
        }
    }

    // The note on which a bar of the melody rests best, of those that have their fifth among the five.
    int rootOf(int bar) const {
        int best = 0;
        double most = -1;
        // The first of equals wins, so a bar in which no note begins rests on 0. Step 0 for three
        // beats and step 3 for one give root 0 a fit of 3 + 0.8 = 3.8, more than the others get.
        for (int root : {0, -1, -2, 1}) {
            const int third = root == -1 ? 1 : 2, fifth = 3;
            double fit = 0;
            for (const auto& [step, at, length] : melody()) {
                if (static_cast<int>(at) / BEATS != bar) continue;
                // Adding 20, a multiple of five, keeps the remainder from going negative for low
                // notes without changing it.
                const int above = (step - root + 20) % 5;
                fit += length * (above == 0 ? 1 : above == fifth ? 0.8 : above == third ? 0.5 : 0);
            }
            if (fit > most) {
                most = fit;
                best = root;
            }
        }
        return best;
    }

    void accompany(int bar) {
        static constexpr int FIGURES[][8] = {
            {0, 3, 5, 6, 8, 6, 5, 3}, {0, 5, 3, 5, 6, 5, 3, 5}, {0, 3, 5, 3, 6, 3, 5, 3}};
        // The figure changes every two sections, and the seed decides which comes first.
        const int root = rootOf(bar), *figure = FIGURES[(piece.seed() + section / 2) % std::size(FIGURES)];
        const double at = bar * BEATS;
        // The bass lies two octaves below the root; the second one, three steps higher, is its
        // fifth.
        add(at, "pluck", root - 10, 3, 0.36, 0);
        add(at + 2, "pluck", root - 7, 2, 0.22, 0);
        for (int i = 0; i < 8; i += isQuiet() ? 2 : 1)
            add(at + i / 2.0, "pluck", root - 5 + figure[i], 2, i % 2 ? 0.11 : 0.14, i % 2 ? -0.7 : 0.6);
    }

    void strike(int bar) {
        static constexpr double DRUM[] = {1, 0, 0.35, 0.35, 0.8, 0, 0.35, 0.6};
        const int root = rootOf(bar);
        // In the quiet part only the strokes of 1 and 0.8 pass, on the first and third beats.
        // Elsewhere the limit of 0 just skips the pauses.
        const double at = bar * BEATS, least = isQuiet() ? 0.7 : 0;
        for (int i = 0; i < 8; ++i) {
            if (piece.is("drum") && DRUM[i] > least) add(at + i / 2.0, "drum", root, 1, 0.22 * DRUM[i], 0.1);
            if (piece.is("block") && i % 2 && !isQuiet()) add(at + i / 2.0, "block", 0, 1, 0.12, -0.5);
        }
        if (piece.is("gong") && bar % 4 == 0) add(at, "gong", root - 5, 3, 0.16, 0.2);
    }

    const Piece& piece;
    Chance chance;
    // Seconds a beat.
    const double beat;
    Tape tape;
    std::array<std::vector<Note>, PARTS> parts;
    std::vector<std::string> singers;
    // Which section of the form is being played.
    size_t section = 0;
};

// Time runs on by `speed` with each note or rest, and & sets it back to 0, so the next part lies
// over the first. An instrument stays until another is named. Notes are played for at least a
// quarter of a second, so quick ones overlap.
std::string effect(const Piece& piece) {
    Chance chance(piece.seed());
    Tape tape(0.1, false);
    std::string instrument = piece.kind;
    const double speed = piece.number("speed", 0.1);
    double at = 0;
    for (const std::string& word : piece.looks) {
        if (word == "&") {
            at = 0;
        } else if (std::isalpha(static_cast<unsigned char>(word[0]))) {
            instrument = word;
        } else {
            if (word != "0")
                tape.add(at, play(instrument, pitch(readNote(word)), std::max(speed, 0.25), chance), 0.5);
            at += speed;
        }
    }
    tape.hall(piece.number("hall", 0.25));
    return tape.wav(piece.number("volume", 0.6));
}

} // namespace

void saveSound(const Piece& piece, const std::filesystem::path& file) {
    try {
        // A beat without length would give Tune a tape without samples, on which no place can be
        // reckoned.
        if (piece.number("speed", 1) <= 0) throw std::runtime_error("speed= needs more than 0 seconds");
        saveText(piece.kind == "tune" ? Tune(piece).record() : effect(piece), file);
    } catch (const ArtError&) {
        // An ArtError goes on as it is; other errors get the place and name of their piece below.
        throw;
    } catch (const std::exception& error) {
        throw ArtError(piece.place, piece.name + ": " + error.what());
    }
}
