/*
 * Connects touches and keys to the audio functions: it installs the callbacks for music and
 * volume, launches the audio, and then checks the input in each frame.
 */
#include "foundation/demo/DemoSoundKeys.h"

#include <array>

#include "engine/core/Log.h"
#include "engine/input/Input.h"
#include "foundation/device/Audio.h"

namespace Corvane {

ENGINE_REGISTER(DemoSoundKeys, "Corvane.DemoSoundKeys")

void DemoSoundKeys::Describe(Engine::ClassBuilder<DemoSoundKeys>&) {}

namespace {

constexpr std::array Categories = {"Buttons", "Planets",    "Stars", "Constellations",
                                   "DSO",     "Satellites", "ISS",   "Tiangong"};

Engine::Key Digit(size_t number) {
    // The engine's key values for digits are taken to equal their character codes, so 1 becomes
    // '1'.
    return static_cast<Engine::Key>('0' + number);
}

}  // namespace

void DemoSoundKeys::OnStart() {
    // This callback is stored outside the component, so it tests the reference first and answers
    // "off" once the component is gone.
    Audio::IsMusicOn = [self = Engine::Ref<DemoSoundKeys>(this)] {
        return self && self->musicIsOn_;
    };
    Audio::CustomVolume = [] { return 1.0f; };
    Audio::Launch();
}

void DemoSoundKeys::OnFrame() {
    using namespace Engine;
    if (Input::TouchCount() == 1 && Input::GetTouch(0).Phase == TouchPhase::Began)
        Audio::PlayClick();
    for (size_t i = 0; i < Categories.size(); ++i)
        if (Input::KeyDown(Digit(i + 1))) {
            Audio::PlayOneOfCategory(Categories[i]);
            Log::Info(std::string("Played a sound of ") + Categories[i]);
        }
    if (Input::KeyDown(Key::M)) {
        // Only the flag changes here. The audio learns of it through the IsMusicOn callback.
        musicIsOn_ = !musicIsOn_;
        Log::Info(musicIsOn_ ? "Music on" : "Music off");
    }
}

}  // namespace Corvane
