// Instruments made of arithmetic: strings, flute, bells, drums, and the air that a blade cuts.
#include "instruments.h"

#include <algorithm>
#include <cmath>
#include <numeric>
#include <stdexcept>
#include <utility>

#include "tape.h"

namespace {

using Sound = std::vector<float>;
constexpr double TURN = 2 * M_PI;

Sound silence(double seconds) {
    return Sound(static_cast<size_t>(seconds * RATE));
}

// A plucked silk string: the bend that the nail leaves runs around a short loop and loses its edge.
Sound pluck(double frequency, double seconds, Chance& chance) {
    // However short the note, the string sounds for 1.6 seconds, so the fade over the first 24
    // samples needs no bounds check.
    Sound out = silence(std::max(seconds, 1.6));
    // The softening delays by half a sample; an all-pass makes up for what is no whole sample.
    const double period = RATE / frequency - 0.5;
    // Taking off 0.3 first leaves the all-pass a rest between 0.3 and 1.3 samples, not one near
    // zero. A period of 100.1 gives a size of 99 and a rest of 1.1; 100.5 gives 100 and 0.5. The
    // frequency must leave at least one sample here, as the loop is read without a check.
    const size_t size = static_cast<size_t>(period - 0.3);
    const double rest = period - static_cast<double>(size);
    const float bend = static_cast<float>((1 - rest) / (1 + rest));
    // The string passes the loop about frequency times a second, so after 3.2 seconds it is down
    // to a thousandth, whatever its pitch. The averaging below makes the high overtones fade
    // sooner.
    const float keep = static_cast<float>(std::pow(0.001, 1.0 / (frequency * 3.2)));
    Sound loop(size);
    constexpr float NAIL = 0.06f;
    for (size_t i = 0; i < size; ++i) {
        const float at = static_cast<float>(i) / static_cast<float>(size);
        loop[i] =
            (at < NAIL ? at / NAIL : (1 - at) / (1 - NAIL)) + static_cast<float>(chance.between(-0.3, 0.3));
    }
    // A loop keeps its mean, which nobody hears but which clicks at both ends.
    const float mean = std::accumulate(loop.begin(), loop.end(), 0.0f) / static_cast<float>(size);
    for (float& value : loop) value -= mean;
    float before = 0, softBefore = 0, tuned = 0;
    size_t at = 0;
    for (float& value : out) {
        value = loop[at];
        const float soft = keep * 0.5f * (value + before);
        // On the right, tuned is still the last output and softBefore the last input, so
        // softBefore may be renewed only after this line.
        tuned = bend * soft + softBefore - bend * tuned;
        loop[at] = tuned;
        if (++at == size) at = 0;
        before = value;
        softBefore = soft;
    }
    for (size_t i = 0; i < 24; ++i) out[i] *= static_cast<float>(i) / 24;
    for (size_t i = 0; i < 400 && i < out.size(); ++i) out[out.size() - 1 - i] *= static_cast<float>(i) / 400;
    return out;
}

// A bamboo flute: breath, a slow vibrato, few overtones.
Sound flute(double frequency, double seconds, Chance& chance) {
    Sound out = silence(seconds + 0.15);
    double phase = 0, breath = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const double t = static_cast<double>(i) / RATE;
        // The pitch starts 3% flat and is pulled up with a time constant of 25 milliseconds, while
        // the vibrato of 0.6% takes about 0.45 seconds to reach its full width.
        const double vibrato =
            1 + 0.006 * std::sin(TURN * 5.2 * t) * std::min(1.0, t * 2.2) - 0.03 * std::exp(-t * 40);
        // Summing up the phase keeps the wave unbroken while its frequency wavers; multiplying t
        // by the changing frequency would not.
        phase += frequency * vibrato / RATE;
        breath += 0.25 * (chance.between(-1, 1) - breath);
        const double loud = std::min(1.0, t / 0.06) * std::min(1.0, (seconds + 0.15 - t) / 0.15);
        out[i] = static_cast<float>(loud * (0.62 * std::sin(TURN * phase) + 0.2 * std::sin(2 * TURN * phase) +
                                            0.07 * std::sin(3 * TURN * phase) +
                                            breath * (0.05 + 0.2 * std::exp(-t * 25))));
    }
    return out;
}

// One sine of a ring: ratio multiplies the base frequency, loud is the starting amplitude, and
// decay is a rate per second, so 4 leaves exp(-4), about 2%, after one second.
struct Partial {
    double ratio, loud, decay;
};

Sound ring(double frequency, double seconds, std::initializer_list<Partial> partials) {
    Sound out = silence(seconds);
    for (const Partial& partial : partials) {
        const double turn = TURN * frequency * partial.ratio / RATE;
        // Partials above 47.5% of the sample rate are dropped, since beyond half of it they would
        // fold back as wrong tones.
        if (turn > M_PI * 0.95) continue;
        // A fading sine follows from its last two values.
        const double keep = std::exp(-partial.decay / RATE), swing = 2 * keep * std::cos(turn);
        double before = 0, now = partial.loud * keep * std::sin(turn);
        for (float& value : out) {
            value += static_cast<float>(before);
            // The new sum still reads the old before; exchange() then stores that sum in now and
            // hands the old now to before.
            before = std::exchange(now, swing * now - keep * keep * before);
        }
    }
    for (size_t i = 0; i < 60 && i < out.size(); ++i) out[i] *= static_cast<float>(i) / 60;
    for (size_t i = 0; i < 300 && i < out.size(); ++i) out[out.size() - 1 - i] *= static_cast<float>(i) / 300;
    return out;
}

// A membrane whose tone falls, and the stick on it.
Sound drum(double frequency, Chance& chance) {
    Sound out = silence(0.6);
    double phase = 0, stick = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const double t = static_cast<double>(i) / RATE;
        // The tone drops from 0.55 to 0.25 of the frequency given, so 200 falls from 110 towards
        // 50 hertz.
        phase += frequency * (0.25 + 0.3 * std::exp(-t * 28)) / RATE;
        stick += 0.5 * (chance.between(-1, 1) - stick);
        out[i] = static_cast<float>(std::sin(TURN * phase) * std::exp(-t * 8) +
                                    0.6 * std::sin(TURN * phase * 1.59) * std::exp(-t * 12) +
                                    0.3 * std::sin(TURN * phase * 2.92) * std::exp(-t * 18) +
                                    stick * 0.7 * std::exp(-t * 70));
    }
    return out;
}

// Air: noise through a band that rises and falls around the frequency.
Sound whoosh(double frequency, double seconds, Chance& chance) {
    Sound out = silence(std::max(seconds, 0.28));
    double low = 0, band = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const double at = static_cast<double>(i) / static_cast<double>(out.size());
        // The band's centre climbs from 0.8 to 3.2 times the frequency and comes back. The limit
        // of a fifth of the sample rate holds cut below 1.18, where this filter is still stable.
        const double cut =
            2 * std::sin(M_PI * std::min(0.2, frequency * (0.8 + 2.4 * std::sin(M_PI * at)) / RATE));
        const double high = chance.between(-1, 1) - low - 0.45 * band;
        band += cut * high;
        low += cut * band;
        out[i] = static_cast<float>(band * std::pow(std::sin(M_PI * at), 1.6));
    }
    return out;
}

} // namespace

// Bell, gong, block, drum and clash have lengths of their own and pass over seconds; pluck and
// whoosh raise it to a minimum, and flute adds 0.15 for its fading.
std::vector<float> play(const std::string& instrument, double frequency, double seconds, Chance& chance) {
    if (instrument == "pluck") return pluck(frequency, seconds, chance);
    if (instrument == "flute") return flute(frequency, seconds, chance);
    if (instrument == "bell")
        return ring(frequency * 2, 1.4, {{1, 0.5, 4}, {2.76, 0.3, 6}, {5.4, 0.18, 10}, {8.9, 0.08, 16}});
    // The partials at 1.48 and 1.52 are close enough to beat: for a frequency of 392 they lie 7.84
    // hertz apart.
    if (instrument == "gong")
        return ring(frequency * 0.5, 2.8,
                    {{1, 0.5, 1.4},
                     {1.48, 0.4, 1.8},
                     {1.52, 0.35, 1.7},
                     {2.31, 0.3, 2.4},
                     {2.94, 0.26, 3},
                     {3.77, 0.2, 4},
                     {5.2, 0.16, 6}});
    if (instrument == "block") return ring(frequency * 2, 0.25, {{1, 0.9, 40}, {2.4, 0.4, 60}});
    if (instrument == "drum") return drum(frequency, chance);
    if (instrument == "whoosh") return whoosh(frequency, seconds, chance);
    if (instrument == "clash") {
        Sound out = ring(frequency * 3.5, 0.9,
                         {{1, 0.4, 7}, {1.34, 0.35, 8}, {1.79, 0.3, 9}, {2.41, 0.25, 12}, {3.13, 0.2, 14}});
        for (size_t i = 0; i < out.size(); ++i)
            out[i] +=
                static_cast<float>(chance.between(-0.4, 0.4) * std::exp(-static_cast<double>(i) / RATE * 60));
        return out;
    }
    throw std::runtime_error("no instrument is called " + instrument);
}

int readNote(const std::string& note) {
    static const std::string NOTES = "12356";
    const size_t step = note.empty() ? std::string::npos : NOTES.find(note[0]);
    if (step == std::string::npos || note.find_first_not_of("',", 1) != std::string::npos)
        throw std::runtime_error("a note is 1, 2, 3, 5 or 6 with ' or , behind it, not " + note);
    // Marks may be mixed and cancel out: 6' is 4 + 5 = 9, and 5'', is 3 + 5 = 8. A lone comma
    // gives a negative step, which pitch() accepts.
    const auto octaves = std::ranges::count(note, '\'') - std::ranges::count(note, ',');
    return static_cast<int>(step) + 5 * static_cast<int>(octaves);
}

double pitch(int step) {
    static constexpr int HALF_TONES[] = {0, 2, 4, 7, 9};
    // Integer division would round -1 / 5 to octave 0 and read the table at -1. With floor, step
    // -1 is octave -1 and entry 4, so 392 * 2^(-0.25), about 330 hertz.
    const int octave = static_cast<int>(std::floor(step / 5.0));
    return 392 * std::pow(2, octave + HALF_TONES[step - octave * 5] / 12.0);
}
