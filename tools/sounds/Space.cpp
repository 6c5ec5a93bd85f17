/*
 * Makes looped backgrounds of 18 seconds in one channel, each from a bed of the table. MakeBed
 * lays a hum, filtered noise and scattered events over one another, puts some beds in a room and
 * evens out the loudness. Each part closes the loop in its own way: whole numbers of waves, a
 * second round through the filters, or wrapping past the end. One Dice passes through them in
 * order, so a new draw in one part changes the random values of the parts after it.
 */
#include "tools/sounds/Space.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "tools/sounds/Dice.h"

namespace Sounds {

namespace {

constexpr double Pi = std::numbers::pi;
constexpr double Seconds = 18;
// dB: well below the music, and nothing that makes anybody start
constexpr double Mean = -31, HighestPeak = -18;

unsigned SeedOf(const std::string& name) {
    unsigned seed = 7;
    for (const char letter : name)
        seed = seed * 31 + static_cast<unsigned char>(letter);
    return seed;
}

/// As many whole turns a loop as come nearest to this frequency: then it has no seam.
double WholeTurns(double frequency) {
    return std::round(frequency * Seconds);
}

void AddHum(Sound& sound, const Bed& bed, Dice& dice) {
    auto& samples = sound.channels[0];
    for (const int note : bed.notes) {
        for (int partial = 1; partial <= 4; ++partial) {
            // Two tones around each partial beat against each other. At 440 Hz and a beating of
            // 0.11 they make 7919 and 7921 turns in the loop, so they swell together twice in it.
            for (const double side : {-0.5, 0.5}) {
                const double turns =
                    WholeTurns(Frequency(note) * partial + side * bed.beating * partial);
                const double step = 2 * Pi * turns / sound.Length(),
                             start = dice.Between(0, 2 * Pi);
                const double loudness = std::pow(partial, -bed.darkness) / bed.notes.size();
                for (int n = 0; n < sound.Length(); ++n)
                    samples[n] += float(loudness * std::sin(step * n + start) / 2);
            }
        }
    }
}

/// A second-order filter: R. Bristow-Johnson's formulas.
class Filter {
public:
    enum Kind { Low, High };
    Filter(Kind kind, double frequency) {
        const double w = 2 * Pi * frequency / SampleRate, c = std::cos(w);
        // The square root of 2 makes it a Butterworth filter: as flat as can be, without a hump at
        // the edge.
        const double alpha = std::sin(w) / std::numbers::sqrt2, a0 = 1 + alpha;
        const double edge = kind == Low ? 1 - c : 1 + c;
        b0_ = edge / 2 / a0;
        b1_ = (kind == Low ? edge : -edge) / a0;
        a1_ = -2 * c / a0;
        a2_ = (1 - alpha) / a0;
    }
    double Step(double in) {
        const double out = b0_ * (in + x2_) + b1_ * x1_ - a1_ * y1_ - a2_ * y2_;
        x2_ = std::exchange(x1_, in);
        y2_ = std::exchange(y1_, out);
        return out;
    }

private:
    double b0_, b1_, a1_, a2_, x1_ = 0, x2_ = 0, y1_ = 0, y2_ = 0;
};

std::vector<double> Noise(double from, double to, int length, Dice& dice) {
    std::vector<double> noise(length);
    for (double& sample : noise)
        sample = dice.Between(-1, 1);
    // Each edge is filtered twice, which makes it fall by 24 dB per octave instead of 12.
    Filter filters[] = {
        {Filter::High, from}, {Filter::High, from}, {Filter::Low, to}, {Filter::Low, to}};
    std::vector<double> filtered(length);
    double sum = 0;
    // The second round begins as the first one ended.
    for (int n = 0; n < 2 * length; ++n) {
        double value = noise[n % length];
        for (Filter& filter : filters)
            value = filter.Step(value);
        filtered[n % length] = value;
        // Only the second round counts, as only that one is kept. Dividing by its root mean square
        // gives each wind the same strength before its loudness is applied.
        sum += n < length ? 0 : value * value;
    }
    for (double& sample : filtered)
        sample /= std::sqrt(sum / length);
    return filtered;
}

void AddWind(Sound& sound, const Wind& wind, Dice& dice) {
    const std::vector<double> noise = Noise(wind.from, wind.to, sound.Length(), dice);
    const double first = dice.Between(0, 2 * Pi), second = dice.Between(0, 2 * Pi);
    for (int n = 0; n < sound.Length(); ++n) {
        // The swells must be whole numbers, or the loop would jump at its end. `swell` stays from
        // 0 to 1, so a depth of 0.8 moves the noise between 0.2 and 1 of its loudness.
        const double turn = 2 * Pi * n / sound.Length();
        // Two swells of different length together don't sound like a machine.
        const double swell = 0.5 + 0.35 * std::sin(wind.swells * turn + first) +
                             0.15 * std::sin((2 * wind.swells + 1) * turn + second);
        sound.channels[0][n] +=
            float(noise[n] * wind.loudness * (1 - wind.depth + wind.depth * swell));
    }
}

/// A tone that glides from one frequency to another and fades in and out.
void AddGlide(Sound& sound, double start, double seconds, double from, double to, double loudness) {
    double phase = 0;
    const int length = int(seconds * SampleRate);
    for (int n = 0; n < length; ++n) {
        const double t = double(n) / length;
        // Equal times give equal intervals: from 1600 to 400 Hz the middle is 800. The phase is
        // added up, since frequency times time would be wrong for a moving pitch.
        phase += 2 * Pi * from * std::pow(to / from, t) / SampleRate;
        // The power of 0.6 puts the loudest moment at about 0.31 of the length: a quicker rise and
        // a longer fall.
        const double envelope = 0.5 - 0.5 * std::cos(2 * Pi * std::pow(t, 0.6));
        const int at = (int(start * SampleRate) + n) % sound.Length();
        sound.channels[0][at] += float(loudness * envelope * std::sin(phase));
    }
}

void AddEvents(Sound& sound, const Bed& bed, Dice& dice) {
    for (int i = 0; i < bed.eventCount; ++i) {
        // One event starts in the first nine tenths of each slot: uneven, but never bunched up.
        // Long ones overlap: 7 whistles have slots of 2.6 seconds and last 3 to 6.
        const double start = (i + dice.Between(0, 0.9)) * Seconds / bed.eventCount;
        const double loudness = bed.eventLoudness * dice.Between(0.4, 1);
        switch (bed.event) {
            case Bed::Glass: {
                // An octave above the hum. A bed with Glass needs notes to choose from.
                const int note = bed.notes[dice.Below(int(bed.notes.size()))] + 12;
                Strike(sound, start, note, {1.2, 2.5, 0.2}, loudness);
                break;
            }
            case Bed::Whistles: {
                const double high = dice.Between(700, 1500);
                AddGlide(sound, start, dice.Between(3, 6), high, high * dice.Between(0.3, 0.5),
                         loudness);
                break;
            }
            case Bed::Chirps: {
                const double low = dice.Between(900, 1600);
                AddGlide(sound, start, dice.Between(0.12, 0.35), low, low * dice.Between(1.5, 2),
                         loudness);
                break;
            }
            case Bed::Crackle:
                Strike(sound, start, dice.Between(60, 100), {0.0005, 0.004, 1}, loudness);
                break;
            case Bed::None:
                break;
        }
    }
}

}  // namespace

const std::vector<Bed>& AllBeds() {
    // Notes of the music, so that the worlds go with it.
    static const std::vector<Bed> beds{
        {"Sun", {26, 33, 38}, 1.2, 0.11, {{30, 180, 0.7, 0.8, 3}, {180, 420, 0.1, 0.9, 5}}},
        {"Star", {38, 45, 57}, 1.4, 0.17, {{90, 360, 0.45, 0.8, 3}, {400, 1100, 0.1, 0.9, 5}}},
        {"Mercury", {69, 76}, 2.2, 0.11, {{900, 2400, 0.04, 0.5, 2}}, Bed::Glass, 4, 0.35},
        {"Venus", {45, 52}, 1.8, 0.17, {{100, 500, 0.9, 0.6, 2}}},
        {"Earth", {57, 64, 69}, 2, 0.11, {{250, 900, 0.4, 0.7, 3}}},
        {"Earth Chirps", {}, 1, 0, {{900, 2600, 0.02, 0.5, 2}}, Bed::Chirps, 46, 0.6},
        {"Moon", {62, 69}, 2.4, 0.11, {{700, 1800, 0.03, 0.5, 2}}, Bed::Glass, 3, 0.3},
        {"Mars", {50, 57}, 2, 0.11, {{300, 900, 0.8, 0.8, 3}, {900, 2000, 0.08, 0.9, 5}}},
        {"Jupiter", {33, 40, 45}, 1.1, 0.45, {{40, 160, 0.35, 0.6, 2}}},
        {"Jupiter Crackle", {}, 1, 0, {{200, 1500, 0.03, 0.8, 4}}, Bed::Crackle, 160, 0.8},
        {"Saturn", {45, 52, 59}, 2, 0.11, {{200, 700, 0.12, 0.6, 2}}, Bed::Whistles, 7, 0.22},
        {"Uranus", {52, 59}, 3, 0.22, {{300, 420, 0.5, 0.6, 2}}},
        {"Neptune", {40, 47}, 1.8, 0.11, {{50, 260, 0.9, 0.9, 3}, {300, 900, 0.12, 1, 3}}},
        {"Pluto", {57, 64}, 2.6, 0.06, {{500, 1200, 0.02, 0.5, 2}}, Bed::Glass, 2, 0.25}};
    // Static, so the clips that AllClips makes may keep references to the beds.
    return beds;
}

Sound MakeBed(const Bed& bed) {
    Sound sound(1, Seconds);
    Dice dice(SeedOf(bed.name));
    AddHum(sound, bed, dice);
    for (const Wind& wind : bed.winds)
        AddWind(sound, wind, dice);
    AddEvents(sound, bed, dice);
    const bool isFar = bed.event != Bed::None && bed.event != Bed::Crackle;
    if (isFar)
        AddRoom(sound, 0.6, 3.5, true);
    // Brings the mean to −31 dB unless that takes the peak above −18. With a peak of −6 and a mean
    // of −20 it would be −17, so −18 wins and the mean ends at −32.
    SetPeak(sound, std::min(PeakDecibels(sound) + Mean - MeanDecibels(sound), HighestPeak));
    return sound;
}

}  // namespace Sounds
