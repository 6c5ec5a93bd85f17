/*
 * Keeps the one OpenAL device and the list of voices playing on it. Play opens the device when
 * needed and adds a voice; Advance, run in each frame's Loads step, drops ended voices and refills
 * the rest. A real device then plays by itself, but the silent one moves only as far as Advance
 * renders it. Close returns everything to the start, so a later Play can open again.
 */
#include "engine/audio/AudioDevice.h"

#define AL_ALEXT_PROTOTYPES
#include <AL/alext.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Time.h"

namespace Engine {

namespace {

constexpr size_t MostVoices = 32;
constexpr int LongestStep = AudioDevice::MixRate / 4;  // samples between two refills of streams

// Unscaled time, so a changed time scale doesn't alter how much sound is mixed.
const bool Registered = Runtime::AtStep(
    FrameStep::Loads, [] { AudioDevice::Current().Advance(Time::UnscaledDelta()); });

/// Looking for a device on a machine without any makes its libraries complain at length.
bool HasSoundSystem() {
    const char* runtime = std::getenv("XDG_RUNTIME_DIR");
    const std::filesystem::path sockets = runtime ? runtime : "/run";
    // With an error code, `exists` reports an unreadable path as false and doesn't throw.
    std::error_code ignored;
    return std::getenv("PULSE_SERVER") || std::filesystem::exists("/dev/snd", ignored) ||
           std::filesystem::exists(sockets / "pulse/native", ignored) ||
           std::filesystem::exists(sockets / "pipewire-0", ignored);
}

bool WantsSilence() {
    const Runtime* runtime = Runtime::Current();
    return !runtime || runtime->GetOptions().silent || runtime->GetOptions().frameTime;
}

}  // namespace

AudioDevice& AudioDevice::Current() {
    static AudioDevice device;
    // Initialized once, so the reset handler is added a single time however often this is called.
    [[maybe_unused]] static const bool closes = [] {
        Application::OnReset([] { device.Close(); });
        return true;
    }();
    return device;
}

std::shared_ptr<AudioVoice> AudioDevice::Play(const AudioClip& clip, bool loop, bool spatial,
                                              float loudness, bool oneShot) {
    if (!device_)
        Open();
    // Ended voices go first, so that they don't count towards the limit and cost a one-shot its
    // place.
    DropEnded();
    if (voices_.size() >= MostVoices)
        EndOldestOneShot();
    auto voice = std::make_shared<AudioVoice>(clip, loop, spatial);
    voice->SetLoudness(loudness);
    voice->Play();
    // The list holds voices weakly: the caller has to keep the returned pointer, or the entry is
    // dropped.
    voices_.push_back({voice, oneShot});
    return voice;
}

void AudioDevice::Advance(double seconds) {
    if (!device_)
        return;
    DropEnded();
    const auto refill = [this] {
        for (const Entry& entry : voices_) {
            if (const auto voice = entry.voice.lock())
                voice->Refill();
        }
    };
    refill();
    if (!silent_)
        return;
    // At 144 frames a second, one frame is 306.25 samples: 306 are mixed and 0.25 is carried over,
    // so each fourth frame mixes 307.
    owed_ += seconds * MixRate;
    const int count = static_cast<int>(owed_);
    owed_ -= count;
    mixed_.resize(static_cast<size_t>(count) * 2);
    // A long frame is mixed in pieces, with streams refilled in between so that they don't run
    // dry: one second is four pieces of 11025.
    for (int at = 0; at < count; at += LongestStep) {
        if (at > 0)
            refill();
        alcRenderSamplesSOFT(device_, &mixed_[static_cast<size_t>(at) * 2],
                             std::min(LongestStep, count - at));
    }
}

void AudioDevice::Open() {
    if (!WantsSilence() && HasSoundSystem())
        device_ = alcOpenDevice(nullptr);
    // Also null when opening failed, which falls back to the silent device.
    if (device_) {
        context_ = alcCreateContext(device_, nullptr);
        alcMakeContextCurrent(context_);
        paused_ = Application::Paused().Add([this](bool paused) { Pause(paused); });
    } else {
        OpenSilent();
    }
}

void AudioDevice::OpenSilent() {
    silent_ = true;
    device_ = alcLoopbackOpenDeviceSOFT(nullptr);
    // Pairs of key and value, ended by 0. Stereo floats at MixRate have to match what Advance
    // renders, two floats a sample.
    const ALCint format[] = {ALC_FORMAT_CHANNELS_SOFT,
                             ALC_STEREO_SOFT,
                             ALC_FORMAT_TYPE_SOFT,
                             ALC_FLOAT_SOFT,
                             ALC_FREQUENCY,
                             MixRate,
                             ALC_HRTF_SOFT,
                             ALC_FALSE,
                             ALC_OUTPUT_LIMITER_SOFT,
                             ALC_FALSE,
                             0};
    context_ = alcCreateContext(device_, format);
    alcMakeContextCurrent(context_);
}

void AudioDevice::DropEnded() {
    std::erase_if(voices_, [](const Entry& entry) {
        const auto voice = entry.voice.lock();
        return !voice || !voice->IsPlaying();
    });
}

// The first match is the oldest, as Play appends. If none is a one-shot, nothing ends and the list
// grows past the limit.
void AudioDevice::EndOldestOneShot() {
    const auto oldest =
        std::find_if(voices_.begin(), voices_.end(), [](const Entry& e) { return e.oneShot; });
    if (oldest == voices_.end())
        return;
    if (const auto voice = oldest->voice.lock())
        voice->Stop();
    voices_.erase(oldest);
}

void AudioDevice::Pause(bool paused) {
    if (paused)
        alcDevicePauseSOFT(device_);
    else
        alcDeviceResumeSOFT(device_);
}

void AudioDevice::Close() {
    // First, so that no pause event can reach a closed device. Then the context is released before
    // it is destroyed, and destroyed before its device closes. The exchanges leave null, so
    // closing twice does no harm.
    paused_.Reset();
    voices_.clear();
    mixed_.clear();
    owed_ = 0;
    silent_ = false;
    alcMakeContextCurrent(nullptr);
    if (context_)
        alcDestroyContext(std::exchange(context_, nullptr));
    if (device_)
        alcCloseDevice(std::exchange(device_, nullptr));
}

}  // namespace Engine
