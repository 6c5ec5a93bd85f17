#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "tools/sounds/Sound.h"

namespace Sounds {

/// Calm music without an end: soft chords that melt into one another, and single bells above them.
struct Track {
    std::string name;
    unsigned seed;
    double secondsPerChord;
    std::vector<std::array<int, 4>> chords;
    double darkness;  // partial n of a chord has the loudness 1 / n^darkness
    int bellCount;
    Timbre bell;
    double bellLoudness;
};

std::span<const Track> AllTracks();

/// Two channels; the end leads into the beginning without a seam.
Sound MakeTrack(const Track& track);

}  // namespace Sounds
