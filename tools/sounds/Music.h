#pragma once

#include <array>
#include <span>
#include <string>
#include <vector>

#include "tools/sounds/Sound.h"

namespace Sounds {

/// Calm music without an end: soft chords that melt into one another, and single bells above them.
struct Track {
    std::string Name;
    unsigned Seed;
    double SecondsPerChord;
    std::vector<std::array<int, 4>> Chords;
    double Darkness;  // partial n of a chord has the loudness 1 / n^Darkness
    int BellCount;
    Timbre Bell;
    double BellLoudness;
};

std::span<const Track> AllTracks();

/// Two channels; the end leads into the beginning without a seam.
Sound MakeTrack(const Track& track);

}  // namespace Sounds
