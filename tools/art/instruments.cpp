// Instruments made of arithmetic: strings, flute, bells, drums, and the air that a blade cuts.
#include "instruments.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <stdexcept>

namespace {

using Sound = std::vector<float>;
constexpr double TURN = 2 * M_PI;

Sound silence(double seconds) {
    return Sound(static_cast<size_t>(seconds * RATE));
}

// A plucked silk string: noise that runs around a short loop and loses its edge.
Sound pluck(double frequency, double seconds, Chance& chance) {
    Sound out = silence(std::max(seconds, 1.6));
    // The softening delays by half a sample; an all-pass makes up for what is no whole sample.
    const double period = RATE / frequency - 0.5;
    const size_t size = static_cast<size_t>(period - 0.3);
    const double rest = period - static_cast<double>(size);
    const float bend = static_cast<float>((1 - rest) / (1 + rest));
    const float keep = static_cast<float>(std::pow(0.001, 1.0 / (frequency * 3.2)));
    Sound loop(size);
    float last = 0;
    for (float& value : loop) value = last = 0.7f * last + 0.5f * static_cast<float>(chance.between(-1, 1));
    // A loop keeps its mean, which nobody hears but which clicks at both ends.
    const float mean = std::accumulate(loop.begin(), loop.end(), 0.0f) / static_cast<float>(size);
    for (float& value : loop) value -= mean;
    float before = 0, softBefore = 0, tuned = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const float now = loop[i % size], soft = keep * 0.5f * (now + before);
        out[i] = now;
        tuned = bend * soft + softBefore - bend * tuned;
        loop[i % size] = tuned;
        before = now;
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
        const double vibrato =
            1 + 0.006 * std::sin(TURN * 5.2 * t) * std::min(1.0, t * 2.2) - 0.03 * std::exp(-t * 40);
        phase += frequency * vibrato / RATE;
        breath += 0.25 * (chance.between(-1, 1) - breath);
        const double loud = std::min(1.0, t / 0.06) * std::min(1.0, (seconds + 0.15 - t) / 0.15);
        out[i] = static_cast<float>(loud * (0.62 * std::sin(TURN * phase) + 0.2 * std::sin(2 * TURN * phase) +
                                            0.07 * std::sin(3 * TURN * phase) +
                                            breath * (0.05 + 0.2 * std::exp(-t * 25))));
    }
    return out;
}

struct Partial {
    double ratio, loud, decay;
};

Sound ring(double frequency, double seconds, std::initializer_list<Partial> partials) {
    Sound out = silence(seconds);
    for (const Partial& partial : partials) {
        const double turn = TURN * frequency * partial.ratio / RATE;
        if (turn > M_PI * 0.95) continue;
        double fade = partial.loud;
        const double keep = std::exp(-partial.decay / RATE);
        for (size_t i = 0; i < out.size(); ++i, fade *= keep)
            out[i] += static_cast<float>(fade * std::sin(turn * static_cast<double>(i)));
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
        phase += frequency * (0.25 + 0.3 * std::exp(-t * 28)) / RATE;
        stick += 0.5 * (chance.between(-1, 1) - stick);
        out[i] =
            static_cast<float>(std::sin(TURN * phase) * std::exp(-t * 8) + stick * 0.7 * std::exp(-t * 70));
    }
    return out;
}

// Air: noise through a band that rises and falls around the frequency.
Sound whoosh(double frequency, double seconds, Chance& chance) {
    Sound out = silence(std::max(seconds, 0.28));
    double low = 0, band = 0;
    for (size_t i = 0; i < out.size(); ++i) {
        const double at = static_cast<double>(i) / static_cast<double>(out.size());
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

std::vector<float> play(const std::string& instrument, double frequency, double seconds, Chance& chance) {
    if (instrument == "pluck") return pluck(frequency, seconds, chance);
    if (instrument == "flute") return flute(frequency, seconds, chance);
    if (instrument == "bell")
        return ring(frequency * 2, 1.4, {{1, 0.5, 4}, {2.76, 0.3, 6}, {5.4, 0.18, 10}, {8.9, 0.08, 16}});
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
    if (instrument == "whoosh") return whoosh(frequency * 2.4, seconds, chance);
    if (instrument == "clash") {
        Sound out = ring(frequency * 5, 0.9,
                         {{1, 0.4, 7}, {1.34, 0.35, 8}, {1.79, 0.3, 9}, {2.41, 0.25, 12}, {3.13, 0.2, 14}});
        for (size_t i = 0; i < out.size(); ++i)
            out[i] +=
                static_cast<float>(chance.between(-0.6, 0.6) * std::exp(-static_cast<double>(i) / RATE * 60));
        return out;
    }
    throw std::runtime_error("no instrument is called " + instrument);
}

double pitch(const std::string& note, double key) {
    static const std::map<char, int> STEPS = {{'1', 0}, {'2', 2}, {'3', 4}, {'4', 5},
                                              {'5', 7}, {'6', 9}, {'7', 11}};
    if (note == "0") return 0;
    const auto step = note.empty() ? STEPS.end() : STEPS.find(note[0]);
    if (step == STEPS.end()) throw std::runtime_error("a note is 1 to 7 with ' or , behind it, not " + note);
    double octave = 0;
    for (size_t i = 1; i < note.size(); ++i) octave += note[i] == '\'' ? 1 : note[i] == ',' ? -1 : 0;
    return key * std::pow(2, step->second / 12.0 + octave);
}

Tape::Tape(double seconds, bool circle)
    : circle(circle), left(static_cast<size_t>(seconds * RATE)), right(static_cast<size_t>(seconds * RATE)) {}

void Tape::add(double at, const std::vector<float>& sound, double volume, double pan) {
    const size_t from = static_cast<size_t>(at * RATE);
    if (!circle && from + sound.size() > left.size()) {
        left.resize(from + sound.size());
        right.resize(from + sound.size());
    }
    const float toLeft = static_cast<float>(volume * (1 - pan * 0.6)),
                toRight = static_cast<float>(volume * (1 + pan * 0.6));
    for (size_t i = 0; i < sound.size(); ++i) {
        const size_t place = circle ? (from + i) % left.size() : from + i;
        left[place] += sound[i] * toLeft;
        right[place] += sound[i] * toRight;
    }
}

void Tape::hall(double amount) {
    for (std::vector<float>* channel : {&left, &right}) {
        std::vector<float>& dry = *channel;
        if (dry.empty()) continue;
        const size_t length = dry.size(), tail = circle ? length : 0;
        std::vector<float> wet(length);
        for (double delay : {0.0297, 0.0371, 0.0411, 0.0437}) {
            const size_t size = static_cast<size_t>(delay * (channel == &left ? 1 : 1.07) * RATE);
            std::vector<float> loop(size);
            float soft = 0;
            // A circle is run twice, so that its beginning hears the end.
            for (size_t i = 0; i < length + tail; ++i) {
                float& slot = loop[i % size];
                const float out = slot;
                soft += 0.5f * (out - soft);
                slot = dry[i % length] + soft * 0.8f;
                if (i >= tail) wet[i % length] += out * 0.25f;
            }
        }
        for (size_t i = 0; i < length; ++i) dry[i] += wet[i] * static_cast<float>(amount);
    }
}

float Tape::loudest() const {
    float most = 0.0001f;
    for (size_t i = 0; i < left.size(); ++i) most = std::max({most, std::abs(left[i]), std::abs(right[i])});
    return most;
}

void Tape::even() {
    const float gain = 2.4f / loudest();
    for (std::vector<float>* channel : {&left, &right})
        for (float& value : *channel) value = std::tanh(value * gain);
}

std::string Tape::wav(double volume, bool stereo) const {
    const float gain = static_cast<float>(volume) * 32000 / loudest();
    std::string data;
    auto number = [&](uint32_t value, int bytes) {
        for (int i = 0; i < bytes; ++i) data += static_cast<char>(value >> (8 * i) & 255);
    };
    const uint32_t channels = stereo ? 2 : 1, size = static_cast<uint32_t>(left.size()) * 2 * channels;
    data += "RIFF";
    number(36 + size, 4);
    data += "WAVEfmt ";
    number(16, 4);
    number(1, 2);
    number(channels, 2);
    number(RATE, 4);
    number(RATE * 2 * channels, 4);
    number(2 * channels, 2);
    number(16, 2);
    data += "data";
    number(size, 4);
    for (size_t i = 0; i < left.size(); ++i) {
        auto sample = [&](float value) {
            number(static_cast<uint32_t>(static_cast<int32_t>(value * gain)) & 0xffff, 2);
        };
        if (stereo) {
            sample(left[i]);
            sample(right[i]);
        } else {
            sample((left[i] + right[i]) / 2);
        }
    }
    return data;
}
