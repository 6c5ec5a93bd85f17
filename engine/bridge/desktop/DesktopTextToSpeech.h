#pragma once

#include <memory>

#include "engine/bridge/Speech.h"

namespace Engine::Desktop {

/// Speaks through speech-dispatcher, which starts when it is needed. That may take seconds, so a
/// thread of its own talks to it. A new text takes the place of the one that is being read.
class DesktopTextToSpeech : public Android::TextToSpeech {
public:
    /// Nothing more is heard.
    ~DesktopTextToSpeech() override;

    /// Whether the service is there, or can be started.
    bool Start() override;
    bool Speak(const std::string& text) override;
    void Stop() override;

    void SetLanguage(const std::string& language) override { language_ = language; }
    float Rate() override { return Speaks() ? rate_ : 0; }
    void SetRate(float rate) override { rate_ = rate; }
    float Pitch() override { return Speaks() ? pitch_ : 0; }
    void SetPitch(float pitch) override { pitch_ = pitch; }
    float Volume() override { return Speaks() ? volume_ : 0; }
    void SetVolume(float volume) override { volume_ = volume; }

private:
    class Speaker;

    bool Speaks() const;

    std::shared_ptr<Speaker> speaker_;  // from `Start` to `Stop`
    std::string language_ = "en";
    float rate_ = 1, pitch_ = 1, volume_ = 1;
};

}  // namespace Engine::Desktop
