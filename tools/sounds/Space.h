#pragma once

#include <string>
#include <vector>

#include "tools/sounds/Sound.h"

namespace Sounds {

/// Noise between two frequencies that comes and goes.
struct Wind {
    double from, to;  // Hz
    double loudness;
    double depth;  // 0: always equally loud, 1: silent in between
    int swells;    // in one round of the loop
};

/// The quiet sound of a world: a hum, wind and single events, without an end.
struct Bed {
    std::string name;
    std::vector<int> notes;
    double darkness;  // of the hum: partial n has the loudness 1 / n^darkness
    double beating;   // Hz between its two voices
    std::vector<Wind> winds;
    enum Event { None, Glass, Whistles, Chirps, Crackle } event = None;
    int eventCount = 0;
    double eventLoudness = 0;
};

const std::vector<Bed>& AllBeds();
Sound MakeBed(const Bed& bed);

}  // namespace Sounds
