#pragma once

#include <string>

/// A .wav file of one channel at 44,100 samples a second that all have the same value, 0…1, so that
/// loudness can be read off what is mixed.
std::string LevelSound(double seconds, double level);
