#pragma once

#include <vector>

namespace Sounds {

constexpr int SampleRate = 44100;

/// Samples from −1 to 1: one channel, or left and right.
struct Sound {
    Sound(int channels, double seconds);

    int Length() const { return static_cast<int>(channels[0].size()); }

    std::vector<std::vector<float>> channels;
};

/// A struck bell or string: sine partials that die away, the higher the sooner.
struct Timbre {
    double attack;      // seconds
    double decay;       // seconds until the first partial has fallen to 1/e
    double brightness;  // loudness of the upper partials, 0 to 1
};

/// Notes are numbers: 69 is 440 Hz, 12 make an octave.
double Frequency(double note);

/// Adds a note at `start` seconds. What runs over the end goes on at the beginning, so that a sound
/// made of notes has no seam when it is repeated. `pan` runs from 0 (left) to 1 (right).
void Strike(Sound& sound, double start, double note, const Timbre& timbre, double loudness = 1,
            double pan = 0.5);

/// Lets the sound be heard in a room: `share` of the result is echo, which falls by 60 dB in
/// `seconds`. In a loop the echo of the end is heard at the beginning.
void AddRoom(Sound& sound, double share, double seconds, bool loop);

/// Lets the last quarter fade to silence.
void FadeOut(Sound& sound);

/// Sets the loudest sample, in decibels below full scale.
void SetPeak(Sound& sound, double decibels);

double PeakDecibels(const Sound& sound);
/// Root mean square of all channels.
double MeanDecibels(const Sound& sound);

}  // namespace Sounds
