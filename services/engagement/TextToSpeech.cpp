/*
 * Speaks through the device's voice, provided that starting it in the constructor succeeded.
 * `hasPlugin_` keeps that answer, and the methods check it before they reach for the device.
 * `Dispose` clears it, which makes the object silent from then on.
 */
#include "services/engagement/TextToSpeech.h"

#include <utility>

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "ui/texts/Localization.h"

namespace Corvane {

namespace {

Engine::Android::TextToSpeech& Device() {
    return Engine::Bridge::Current().TextToSpeech();
}

}  // namespace

ITextToSpeechImpl& TextToSpeech::Instance() {
    return Engine::Application::Shared<TextToSpeechAndroidImpl>();
}

TextToSpeechAndroidImpl::TextToSpeechAndroidImpl() : hasPlugin_(Device().Start()) {}

float TextToSpeechAndroidImpl::SpeechRate() const {
    return hasPlugin_ ? Device().Rate() : 0;
}

void TextToSpeechAndroidImpl::SetSpeechRate(float value) {
    if (hasPlugin_)
        Device().SetRate(value);
}

float TextToSpeechAndroidImpl::Pitch() const {
    return hasPlugin_ ? Device().Pitch() : 0;
}

void TextToSpeechAndroidImpl::SetPitch(float value) {
    if (hasPlugin_)
        Device().SetPitch(value);
}

float TextToSpeechAndroidImpl::Volume() const {
    return hasPlugin_ ? Device().Volume() : 0;
}

void TextToSpeechAndroidImpl::SetVolume(float value) {
    if (hasPlugin_)
        Device().SetVolume(value);
}

void TextToSpeechAndroidImpl::Speak(const std::string& stringToSpeak, const std::string&) {
    if (!hasPlugin_ || stringToSpeak.empty())
        return;
    // Set anew before each text, so that a change of the program's language counts from the next
    // text on.
    Device().SetLanguage(Localization::activeLanguage());
    Device().Speak(stringToSpeak);
}

void TextToSpeechAndroidImpl::Dispose() {
    // The exchange clears the flag and yields its old value, so a second call doesn't stop the
    // device again.
    if (std::exchange(hasPlugin_, false))
        Device().Stop();
}

void TextToSpeechFakeImpl::Speak(const std::string& stringToSpeak, const std::string&) {
    Engine::Log::Info("TextToSpeech: " + stringToSpeak);
}

}  // namespace Corvane
