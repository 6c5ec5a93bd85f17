/*
 * Adds struck notes to a buffer, gives it echo, fades it and sets its level, all in place on the
 * caller's Sound. Notes may add up beyond 1 on the way, as floats don't clip, so SetPeak belongs
 * after whatever changes the level. Strike wraps around the end of the buffer, and AddRoom can
 * carry echoes across it, so that a loop stays seamless.
 */
#include "tools/sounds/Sound.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

namespace Sounds {

namespace {

constexpr double Pi = std::numbers::pi;

double Decibels(double amplitude) {
    // The floor makes silence −180 dB instead of minus infinity, so SetPeak gets a finite factor.
    return 20 * std::log10(std::max(amplitude, 1e-9));
}

/// Spreads a click over time without colouring it.
class Diffuser {
public:
    explicit Diffuser(int delay) : line_(delay) {}

    double Step(double in) {
        const double delayed = line_[at_];
        // An all-pass filter: a click of 1 comes out as −0.6 at once, 0.64 one delay later, then
        // 0.384, 0.23 and so on, and the squares add up to 1.
        const double out = delayed - Gain * in;
        line_[at_] = in + Gain * out;
        at_ = (at_ + 1) % line_.size();
        return out;
    }

private:
    static constexpr double Gain = 0.6;
    std::vector<double> line_;
    size_t at_ = 0;
};

/// A feedback delay network: eight lines whose echoes are mixed into one another by a reflection
/// (a Householder matrix), which keeps their energy. Each line darkens what passes through it.
class Room {
public:
    explicit Room(double seconds) {
        for (size_t i = 0; i < Lines; ++i) {
            lines_[i].resize(Delays[i]);
            // A pass through a line costs what the sound should lose in that time, at 60 dB in
            // `seconds`. For 1.4 seconds, 1427 of 61740 samples give a gain of about 0.85.
            gains_[i] = std::pow(10, -3.0 * Delays[i] / (seconds * SampleRate));
        }
    }

    struct Echo {
        double left, right;
    };

    Echo Step(double in) {
        for (Diffuser& diffuser : diffusers_)
            in = diffuser.Step(in);
        std::array<double, Lines> out;
        double sum = 0;
        for (size_t i = 0; i < Lines; ++i) {
            // The oldest sample is read before the new one takes its place, so the delay is the
            // full length of the line.
            dark_[i] += Softness * (lines_[i][at_[i]] - dark_[i]);
            out[i] = dark_[i] * gains_[i];
            sum += out[i];
        }
        // Odd lines go left and even ones right, half of each with the sign turned, so the two
        // sides hear different echoes.
        Echo echo{0, 0};
        for (size_t i = 0; i < Lines; ++i) {
            // The reflection takes a quarter of the sum from each line. A single 1 becomes 0.75 in
            // its own line and −0.25 in the seven others, whose squares again add up to 1.
            lines_[i][at_[i]] = in + out[i] - sum * 2 / Lines;
            at_[i] = (at_[i] + 1) % lines_[i].size();
            (i % 2 ? echo.left : echo.right) += out[i] * (i % 4 < 2 ? 0.5 : -0.5);
        }
        return echo;
    }

private:
    static constexpr size_t Lines = 8;
    // No two share a divisor, so their echoes don't fall together.
    static constexpr std::array<int, Lines> Delays{1427, 1637, 1871, 2053, 2347, 2549, 2777, 3011};
    static constexpr double Softness = 0.55;  // share of a step that passes the low-pass filter
    std::array<Diffuser, 4> diffusers_{Diffuser(113), Diffuser(229), Diffuser(347), Diffuser(541)};
    std::array<std::vector<double>, Lines> lines_;
    std::array<size_t, Lines> at_{};
    std::array<double, Lines> gains_, dark_{};
};

}  // namespace

Sound::Sound(int channels, double seconds)
    : channels(channels, std::vector<float>(std::lround(seconds * SampleRate))) {}

double Frequency(double note) {
    return 440 * std::exp2((note - 69) / 12);
}

void Strike(Sound& sound, double start, double note, const Timbre& timbre, double loudness,
            double pan) {
    struct Partial {
        double multiple, loudness;
    };
    const double b = timbre.brightness;
    const Partial partials[] = {{1, 1}, {2, 0.5 * b}, {2.99, 0.25 * b}, {4.2, 0.12 * b}};
    constexpr double Silence = 9;  // decays until nothing is left of a partial: −78 dB

    const int length = sound.Length();
    // `start` must not be negative: the remainder below would keep the sign and point before the
    // buffer.
    const int first = static_cast<int>(std::lround(start * SampleRate));
    const std::array<double, 2> sides{std::cos(pan * Pi / 2), std::sin(pan * Pi / 2)};
    for (int i = 0; i < 4; ++i) {
        // Of a decay of 1 second the fourth partial gets 0.32.
        const double decay = timbre.decay / (1 + 0.7 * i);
        const double frequency = Frequency(note) * partials[i].multiple;
        const double step = 2 * Pi * frequency / SampleRate;
        // High partials are held back: ears find them shrill, and hear these sounds often.
        const double peak = loudness * partials[i].loudness / (1 + std::pow(frequency / 5000, 2));
        const int end = static_cast<int>((timbre.attack + decay * Silence) * SampleRate);
        for (int n = 0; n < end; ++n) {
            const double time = static_cast<double>(n) / SampleRate;
            const double attack =
                time < timbre.attack ? 0.5 - 0.5 * std::cos(Pi * time / timbre.attack) : 1;
            const double value = peak * attack * std::exp(-time / decay) * std::sin(step * n);
            const int at = (first + n) % length;
            if (sound.channels.size() == 1)
                sound.channels[0][at] += static_cast<float>(value);
            else
                for (int side = 0; side < 2; ++side)
                    sound.channels[side][at] += static_cast<float>(value * sides[side]);
        }
    }
}

void AddRoom(Sound& sound, double share, double seconds, bool loop) {
    Room room(seconds);
    const bool stereo = sound.channels.size() == 2;
    // A copy, as the second round must hear the dry sound and not the result of the first.
    const Sound dry = sound;
    // A loop goes round twice through the same room: the first round leaves the echoes of the end
    // in it, and the second overwrites the result.
    for (int round = loop ? 0 : 1; round < 2; ++round) {
        for (int n = 0; n < sound.Length(); ++n) {
            const double left = dry.channels[0][n];
            // `stereo` serves as an index: with one channel both sides are channel 0.
            const double right = dry.channels[stereo][n];
            const Room::Echo echo = room.Step((left + right) / 2);
            const auto mix = [&](double own, double heard) {
                return static_cast<float>((1 - share) * own + share * heard);
            };
            sound.channels[0][n] = mix(left, stereo ? echo.left : (echo.left + echo.right) / 2);
            if (stereo)
                sound.channels[1][n] = mix(right, echo.right);
        }
    }
}

void FadeOut(Sound& sound) {
    const int begin = sound.Length() * 3 / 4;
    for (auto& channel : sound.channels) {
        for (int n = begin; n < sound.Length(); ++n) {
            // Runs from 0 to just under 1: of 4000 samples, number 3500 is halved.
            const double place = static_cast<double>(n - begin) / (sound.Length() - begin);
            channel[n] *= static_cast<float>(0.5 + 0.5 * std::cos(Pi * place));
        }
    }
}

void SetPeak(Sound& sound, double decibels) {
    // From about −6 dB to −20 dB the factor is 0.2, so a peak of 0.5 becomes 0.1. Silence stays
    // silent.
    const double factor = std::pow(10, (decibels - PeakDecibels(sound)) / 20);
    for (auto& channel : sound.channels) {
        for (float& sample : channel)
            sample *= static_cast<float>(factor);
    }
}

double PeakDecibels(const Sound& sound) {
    double peak = 0;
    for (const auto& channel : sound.channels) {
        for (const float sample : channel)
            peak = std::max<double>(peak, std::abs(sample));
    }
    return Decibels(peak);
}

double MeanDecibels(const Sound& sound) {
    double sum = 0;
    for (const auto& channel : sound.channels) {
        for (const float sample : channel)
            sum += static_cast<double>(sample) * sample;
    }
    return Decibels(std::sqrt(sum / sound.Length() / sound.channels.size()));
}

}  // namespace Sounds
