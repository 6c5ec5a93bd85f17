#pragma once

#include "engine/audio/AudioSource.h"
#include "engine/demo/DemoButton.h"

namespace Engine {

/// One button plays a click; the other switches a tone that comes from the globe, so it grows
/// louder as the camera, with the listener on it, comes nearer.
class DemoSounds : public Component {
    ENGINE_CLASS(DemoSounds)

public:
    Ref<DemoButton> ClickButton;
    Ref<DemoButton> ToneButton;
    Ref<AudioClip> Click;
    Ref<AudioSource> Tone;

protected:
    void OnCreate() override;

private:
    void PlayClick();
    void SwitchTone();

    Subscription click_;
    Subscription tone_;
};

}  // namespace Engine
