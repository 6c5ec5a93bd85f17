#include "engine/demo/DemoSounds.h"

#include "engine/scene/Node.h"

namespace Engine {

ENGINE_REGISTER(DemoSounds, "DemoSounds")

void DemoSounds::Describe(ClassBuilder<DemoSounds>& c) {
    c.Field("clickButton", &DemoSounds::ClickButton)
        .Field("toneButton", &DemoSounds::ToneButton)
        .Field("click", &DemoSounds::Click)
        .Field("tone", &DemoSounds::Tone);
}

void DemoSounds::OnCreate() {
    click_ = ClickButton->Clicked.Add([this] { PlayClick(); });
    tone_ = ToneButton->Clicked.Add([this] { SwitchTone(); });
}

void DemoSounds::PlayClick() {
    GetNode()->Get<AudioSource>()->PlayOneShot(Click);
}

void DemoSounds::SwitchTone() {
    ToneButton->On = !ToneButton->On;
    if (ToneButton->On)
        Tone->Play();
    else
        Tone->Stop();
}

}  // namespace Engine
