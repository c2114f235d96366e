#pragma once

#include <string>
#include <vector>

#include "brush.h"

inline constexpr int RATE = 22050;

// What is being recorded: two channels that either grow as needed or run in a circle.
class Tape {
public:
    explicit Tape(double seconds, bool circle);
    // Lays a sound over what is there; pan goes from -1 (left) to 1.
    void add(double at, const std::vector<float>& sound, double volume, double pan = 0);
    // Puts everything into a hall.
    void hall(double amount);
    // Rounds off the loudest moments, so that the quiet ones are heard.
    void even();
    // 16-bit WAV data, as loud as `volume` at its loudest.
    std::string wav(double volume, bool stereo) const;

private:
    float loudest() const;

    const bool circle;
    std::vector<float> left, right;
};

// One note of an instrument; fails with the unknown name.
std::vector<float> play(const std::string& instrument, double frequency, double seconds, Chance&);
// The frequency of a number note, 0 for a rest; `key` is the frequency of 1.
double pitch(const std::string& note, double key);
