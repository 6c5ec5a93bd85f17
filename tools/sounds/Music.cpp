/*
 * Builds looped stereo pieces from tables of chords. MakeTrack lets three detuned voices sing each
 * note, rings bells over them, adds a room, then turns and levels the finished loop. Voices and
 * bells draw from one Dice seeded by the track, so a draw added or removed early changes
 * everything random after it. What runs over the end is added at the beginning, which keeps the
 * loop seamless.
 */
#include "tools/sounds/Music.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/sounds/Dice.h"

namespace Sounds {

namespace {

constexpr double Pi = std::numbers::pi;
// A chord starts to fade when the next one starts to rise: at 14 seconds per chord it sounds for
// 22, and its last 8 lie under its successor.
constexpr double Attack = 5, Release = 8;  // seconds in which a chord comes and goes
constexpr double Peak = -14;               // dB
constexpr int BellNotes[] = {74, 76, 78, 81, 83, 86, 88, 90};

// All in D major, and all chords share notes with their neighbours.
const Track Tracks[] = {
    {"Quiet Orbit",
     1,
     14,
     {{50, 57, 62, 66},
      {47, 54, 62, 69},
      {43, 55, 62, 71},
      {45, 57, 64, 69},
      {50, 57, 64, 66},
      {52, 59, 62, 67},
      {43, 50, 59, 66},
      {45, 52, 61, 64},
      {47, 54, 59, 66},
      {43, 55, 59, 62},
      {40, 52, 59, 67},
      {45, 57, 62, 64}},
     2,
     60,
     {0.02, 0.9, 0.5},
     0.5},
    {"Long Night",
     2,
     16,
     {{47, 54, 62, 69},
      {43, 55, 59, 66},
      {42, 54, 62, 69},
      {45, 52, 59, 64},
      {40, 55, 59, 66},
      {43, 50, 59, 69},
      {50, 57, 64, 66},
      {45, 57, 61, 64},
      {47, 57, 62, 66},
      {40, 52, 62, 67},
      {43, 57, 59, 62},
      {45, 52, 62, 64}},
     2.6,
     40,
     {0.08, 1.6, 0.3},
     0.4},
    {"First Light",
     3,
     13,
     {{50, 62, 66, 69},
      {49, 57, 64, 69},
      {47, 62, 66, 69},
      {43, 62, 66, 71},
      {52, 62, 67, 71},
      {45, 61, 64, 71},
      {50, 57, 66, 76},
      {54, 57, 62, 69},
      {43, 59, 62, 69},
      {52, 59, 67, 69},
      {45, 57, 64, 74},
      {45, 57, 61, 64}},
     1.8,
     75,
     {0.008, 0.6, 0.7},
     0.45},
};

/// One voice of a chord. It is a little out of tune, and by how much wanders: voices that are
/// always equally far apart throb.
void Sing(Sound& sound, const Track& track, double start, int note, int voice, Dice& dice) {
    const double duration = track.secondsPerChord + Release;
    // Voices 0 and 2 are flat and voice 1 is sharp, by 2 to 6 cents. Each draws its own period of
    // wandering, so the distance between them keeps changing.
    const double side = voice % 2 ? 1 : -1;
    const double wanderTime = dice.Between(7, 19), wanderStart = dice.Between(0, 2 * Pi);
    // Around 0.2, 0.5 and 0.8 for the three voices. The cosine and sine below keep the power equal
    // wherever a voice stands.
    const double pan = 0.5 + 0.3 * (voice - 1) + dice.Between(-0.1, 0.1);
    const double left = std::cos(pan * Pi / 2), right = std::sin(pan * Pi / 2);
    double phase = dice.Between(0, 2 * Pi), step = 0;
    std::array<double, 4> loudness;
    for (int n = 0; n < 4; ++n)
        loudness[n] = std::pow(n + 1, -track.darkness);

    const int length = sound.Length();
    const int first = static_cast<int>(std::lround(start * SampleRate));
    for (int n = 0; n < duration * SampleRate; ++n) {
        const double time = static_cast<double>(n) / SampleRate;
        // The pitch moves so slowly that a new step every 64 samples will do. The phase is added
        // up, so the wave stays unbroken when the step changes.
        if (n % 64 == 0) {
            const double cents =
                side * (4 + 2 * std::sin(2 * Pi * time / wanderTime + wanderStart));
            step = 2 * Pi * Frequency(note + cents / 100) / SampleRate;
        }
        phase += step;
        const double rise = std::min(time / Attack, 1.0);
        const double fall = std::min((duration - time) / Release, 1.0);
        const double envelope =
            (0.5 - 0.5 * std::cos(Pi * rise)) * (0.5 - 0.5 * std::cos(Pi * fall));
        // sin((n+1)x) = 2 cos(x) sin(nx) − sin((n−1)x)
        const double twoCos = 2 * std::cos(phase);
        // sin(0) and sin(x) start the recurrence, so four partials cost one sine and one cosine.
        double before = 0, partial = std::sin(phase), value = 0;
        for (const double share : loudness) {
            value += share * partial;
            const double next = twoCos * partial - before;
            before = partial;
            partial = next;
        }
        const int at = (first + n) % length;
        sound.channels[0][at] += static_cast<float>(value * envelope * left / 3);
        sound.channels[1][at] += static_cast<float>(value * envelope * right / 3);
    }
}

bool IsInChord(int note, const std::array<int, 4>& chord) {
    // Octaves don't matter: bell 74 fits a chord with 50, as 24 is a multiple of 12.
    return std::any_of(chord.begin(), chord.end(), [&](int n) { return (note - n) % 12 == 0; });
}

/// Bells come one after another at uneven times. They prefer notes of the chord below them and
/// don't repeat themselves.
void RingBells(Sound& sound, const Track& track, Dice& dice) {
    const double length = track.secondsPerChord * static_cast<double>(track.chords.size());
    int last = 0;
    for (int i = 0; i < track.bellCount; ++i) {
        // Each bell falls somewhere in its own slot: 60 bells in 168 seconds have 2.8 each. The
        // time stays below the length, which keeps the chord's index in range.
        const double time = (i + dice.Between(0, 1)) * length / track.bellCount;
        const auto& chord = track.chords[static_cast<size_t>(time / track.secondsPerChord)];
        int note = BellNotes[dice.Below(std::size(BellNotes))];
        // After three new tries the note stands, even if it repeats or is foreign to the chord.
        for (int attempt = 0; attempt < 3 && (note == last || !IsInChord(note, chord)); ++attempt)
            note = BellNotes[dice.Below(std::size(BellNotes))];
        Strike(sound, time, note, track.bell, track.bellLoudness * dice.Between(0.4, 1),
               dice.Between(0.2, 0.8));
        last = note;
    }
}

/// Turns the loop so that it begins in its quietest quarter of a second, and there where both sides
/// are nearest to zero: a chord that is suddenly there would start with a crack.
void BeginQuietly(Sound& sound) {
    constexpr int Window = SampleRate / 4, Search = SampleRate / 20;
    const int length = sound.Length();
    const auto power = [&](int n) {
        const double left = sound.channels[0][n % length], right = sound.channels[1][n % length];
        return left * left + right * right;
    };
    double sum = 0, least = 1e30;
    int quietest = 0;
    for (int n = 0; n < length + Window; ++n) {
        // A running sum: the newest sample comes in, and the one that leaves the window goes out.
        // The first Window steps only fill it; then each start from 1 to length is tried, where
        // length means 0 again.
        sum += power(n) - (n < Window ? 0 : power(n - Window));
        if (n >= Window && sum < least) {
            least = sum;
            quietest = n - Window + 1;
        }
    }
    int first = quietest;
    for (int n = quietest; n < quietest + Search; ++n) {
        if (power(n) < power(first))
            first = n;
    }
    // Both channels turn by the same amount, or left and right would no longer belong together.
    // `first` may lie past the end, hence the remainder.
    for (auto& channel : sound.channels)
        std::rotate(channel.begin(), channel.begin() + first % length, channel.end());
}

}  // namespace

std::span<const Track> AllTracks() {
    return Tracks;
}

Sound MakeTrack(const Track& track) {
    Dice dice(track.seed);
    Sound sound(2, track.secondsPerChord * static_cast<double>(track.chords.size()));
    for (size_t i = 0; i < track.chords.size(); ++i) {
        for (const int note : track.chords[i]) {
            for (int voice = 0; voice < 3; ++voice)
                Sing(sound, track, static_cast<double>(i) * track.secondsPerChord, note, voice,
                     dice);
        }
    }
    RingBells(sound, track, dice);
    // The room comes before the turn, since echoes shift the quiet places, and before the peak,
    // since they change the level.
    AddRoom(sound, 0.45, 5, true);
    BeginQuietly(sound);
    SetPeak(sound, Peak);
    return sound;
}

}  // namespace Sounds
