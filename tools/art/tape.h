#pragma once

#include <string>
#include <vector>

inline constexpr int RATE = 22050;

// What is being recorded: two channels that either grow as needed or run in a circle.
class Tape {
public:
    explicit Tape(double seconds, bool circle);
    // Lays a sound over what is there; pan goes from -1 (left) to 1.
    void add(double at, const std::vector<float>& sound, double volume, double pan = 0);
    // Puts everything into a hall.
    void hall(double amount);
    // 16-bit WAV data of one channel, as loud as `volume` at its loudest.
    std::string wav(double volume) const;
    // The same as Ogg Vorbis with both channels: a tenth as large, for what lasts minutes.
    std::string ogg(double volume) const;

private:
    float loudest() const;

    const bool circle;
    std::vector<float> left, right;
};
