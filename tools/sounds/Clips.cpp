#include "tools/sounds/Clips.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>

#include "tools/sounds/Music.h"
#include "tools/sounds/Space.h"

namespace Sounds {

namespace {

using Notes = std::vector<int>;

/// One category of short sounds. All of them use D, E, F sharp, A and B, so that any of them fits
/// any moment of the music.
struct Chimes {
    const char* category;
    const char* name;
    std::vector<Notes> clips;
    double length;
    Timbre timbre;
    double gap;  // seconds from one note of a clip to the next
    double roomShare, roomSeconds;
    double peak;  // dB
};

const Chimes AllChimes[] = {
    {"Buttons", "Click", {{86}, {88}, {83}}, 0.09, {0.002, 0.011, 0.5}, 0, 0, 0, -20},
    {"Planets",
     "Planet",
     {{62, 69}, {64, 71}, {66, 74}, {57, 64}},
     1.8,
     {0.008, 0.5, 0.5},
     0.11,
     0.25,
     1.4,
     -16},
    {"Stars",
     "Star",
     {{86, 93}, {88, 95}, {83, 90}, {90, 98}},
     1.2,
     {0.004, 0.28, 0.8},
     0.07,
     0.3,
     1.2,
     -18},
    {"Constellations",
     "Constellation",
     {{74, 78, 81, 86}, {76, 81, 83, 88}, {71, 74, 78, 83}},
     1.8,
     {0.005, 0.35, 0.7},
     0.13,
     0.3,
     1.5,
     -17},
    {"DSO",
     "Galaxy",
     {{50, 57, 66}, {52, 59, 69}, {54, 62, 71}},
     2.6,
     {0.5, 1.4, 0.4},
     0.25,
     0.45,
     2.5,
     -16},
    {"Satellites",
     "Satellite",
     {{81, 86}, {83, 88}, {78, 83}},
     0.9,
     {0.003, 0.12, 0.6},
     0.12,
     0.2,
     0.9,
     -18},
    {"ISS", "Station", {{62, 66, 69}, {66, 69, 74}}, 1.6, {0.006, 0.45, 0.5}, 0.09, 0.25, 1.4, -16},
    {"Tiangong",
     "Palace",
     {{69, 74, 76}, {71, 76, 78}},
     1.6,
     {0.003, 0.4, 0.9},
     0.12,
     0.25,
     1.4,
     -16},
};

Sound MakeChime(const Chimes& chimes, const Notes& notes) {
    // Longer while it is made: what rings on after the end must not come round to the beginning.
    Sound sound(1, chimes.length + 10 * chimes.timbre.decay + 1);
    for (size_t i = 0; i < notes.size(); ++i)
        Strike(sound, static_cast<double>(i) * chimes.gap, notes[i], chimes.timbre);
    if (chimes.roomShare > 0)
        AddRoom(sound, chimes.roomShare, chimes.roomSeconds, false);
    sound.channels[0].resize(std::lround(chimes.length * SampleRate));
    FadeOut(sound);
    SetPeak(sound, chimes.peak);
    return sound;
}

/// Two strokes of small bells for each step of the reindeer, under a short phrase.
Sound MakeSleighBells() {
    constexpr Timbre Bell{0.001, 0.09, 0.9};
    Notes notes;
    for (const int note : {86, 86, 90, 93, 95, 93, 90, 86, 88, 90, 93, 98})
        notes.insert(notes.end(), {note, 105, 110});
    return MakeChime({"Santa", "Bells", {}, 4.6, Bell, 0.115, 0.25, 1.2, -17}, notes);
}

/// A chord that never ends, for things that hum. Each partial runs a whole number of times through
/// the clip, so it has no seam.
Sound MakeHum(const Notes& notes, double seconds, double peak) {
    Sound sound(1, seconds);
    for (const int note : notes) {
        for (int partial = 1; partial <= 3; ++partial) {
            const double rounds = std::round(Frequency(note) * partial * seconds);
            const double step = 2 * std::numbers::pi * rounds / sound.Length();
            for (int n = 0; n < sound.Length(); ++n)
                sound.channels[0][n] +=
                    static_cast<float>(std::sin(step * n + note) / (partial * partial));
        }
    }
    SetPeak(sound, peak);
    return sound;
}

}  // namespace

std::vector<Clip> AllClips() {
    std::vector<Clip> clips;
    for (const Chimes& chimes : AllChimes) {
        for (size_t i = 0; i < chimes.clips.size(); ++i)
            clips.push_back({chimes.category, fmt::format("{} {}", chimes.name, i + 1), 0.4,
                             [&chimes, i] { return MakeChime(chimes, chimes.clips[i]); }});
    }
    for (const Track& track : AllTracks())
        clips.push_back({"Background", track.name, 0.3, [&track] { return MakeTrack(track); }});
    for (const Bed& bed : AllBeds())
        clips.push_back({"Space", bed.name, 0.15, [&bed] { return MakeBed(bed); }, false});
    clips.push_back({"Santa", "Bells", 0.4, MakeSleighBells, false});
    clips.push_back({"Demo", "Chord", 0.4,
                     [] {
                         return MakeHum({50, 57, 62, 66}, 4, -20);
                     },
                     false});
    return clips;
}

}  // namespace Sounds
