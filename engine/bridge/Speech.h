#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Engine::Android {

/// Writes down what somebody says. Not available here.
class SpeechRecognition {
public:
    static constexpr int NotAvailable = 2;  // an error's code

    virtual ~SpeechRecognition() = default;

    virtual bool Available() { return false; }
    virtual void Start(const std::string& locale) {
        (void)locale;
        Error.Raise(NotAvailable, "Nothing here writes down what is said");
    }
    virtual void Stop() {}

    /// All from any thread. Results are several readings of the same, the best one first.
    Event<int, std::string> Error;
    Event<std::vector<std::string>> Result;
    Event<std::vector<std::string>> Partial;
};

/// Reads texts aloud. Not available here.
class TextToSpeech {
public:
    virtual ~TextToSpeech() = default;

    /// False when there is no voice.
    virtual bool Start() { return false; }
    virtual bool Speak(const std::string& text) {
        (void)text;
        return false;
    }
    virtual void Stop() {}

    /// "de", "zh_CN": that of the texts that follow.
    virtual void SetLanguage(const std::string& language) { (void)language; }
    /// 1 is the usual rate, pitch and volume; 0 is what there is without a voice.
    virtual float Rate() { return 0; }
    virtual void SetRate(float rate) { (void)rate; }
    virtual float Pitch() { return 0; }
    virtual void SetPitch(float pitch) { (void)pitch; }
    virtual float Volume() { return 0; }
    virtual void SetVolume(float volume) { (void)volume; }
};

}  // namespace Engine::Android
