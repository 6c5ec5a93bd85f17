#pragma once

#include <string>
#include <vector>

#include "engine/core/Event.h"

namespace Corvane {

/// Writes down what somebody says, where the device can do that. Its events come on the device's
/// thread, that of the permission on the main one.
class SpeechRecognition {
public:
    using Transcriptions = std::vector<std::string>;  // of the same words, the best one first

    static SpeechRecognition& Instance();
    SpeechRecognition();

    bool isAvailable() const;
    /// Asks for the microphone.
    void RequestAuthorization();
    /// "de_DE"
    void Start(const std::string& localeId);
    void Stop();

    Engine::Event<bool> onSpeechRecognitionPermission;
    Engine::Event<int, const std::string&> onSpeechRecognitionError;
    Engine::Event<bool> onSpeechRecognitionAvailabilityChange;
    Engine::Event<const Transcriptions&> onSpeechRecognitionResult;
    Engine::Event<const Transcriptions&> onSpeechRecognitionPartialResult;

    /// For the device.
    static void OnErrorStatic(int code, const std::string& message);
    static void OnResultStatic(const Transcriptions& transcriptions);
    static void OnPartialResultStatic(const Transcriptions& transcriptions);
    static void OnAvailabilityStatic(bool available);
    static void OnRecognitionPermissionStatic(bool granted);

private:
    Engine::Subscription callbackError_, callbackResult_, callbackPartial_;
    Engine::Subscription permissionResult_;
};

}  // namespace Corvane
