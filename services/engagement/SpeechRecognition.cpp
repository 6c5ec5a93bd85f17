/*
 * Passes what the device's speech recogniser reports on to the listeners of one shared instance.
 * The constructor ties the device's error, result and partial result to static handlers, and these
 * raise the matching event of `Instance()`. The permission takes a path of its own:
 * `RequestAuthorization` waits for the system's answer and then calls the handlers itself.
 */
#include "services/engagement/SpeechRecognition.h"

#include "engine/bridge/Bridge.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/device/AndroidPermissions.h"

namespace Corvane {

namespace {

using AndroidPermissions::RECORD_AUDIO;
using AndroidPermissions::RequestCode;

constexpr int NoPermission = 1;  // an error's code

Engine::Android::SpeechRecognition& Device() {
    return Engine::Bridge::Current().SpeechRecognition();
}

const char* ToText(bool value) {
    return value ? "True" : "False";
}

}  // namespace

SpeechRecognition& SpeechRecognition::Instance() {
    return Engine::Application::Shared<SpeechRecognition>();
}

SpeechRecognition::SpeechRecognition()
    : callbackError_(Device().Error.Add(OnErrorStatic)),
      callbackResult_(Device().Result.Add(OnResultStatic)),
      callbackPartial_(Device().Partial.Add(OnPartialResultStatic)) {}

bool SpeechRecognition::isAvailable() const {
    return Device().Available();
}

void SpeechRecognition::RequestAuthorization() {
    // With the permission already granted the event is raised before this method returns, so
    // listeners have to be added before the call.
    if (AndroidPermissions::HasPermissions(RECORD_AUDIO))
        return OnRecognitionPermissionStatic(true);
    // Subscribed before the request goes out, so that even an immediate answer is heard.
    permissionResult_ = AndroidPermissions::OnPermissionResult().Add(
        [this](RequestCode code, AndroidPermissions::Result result) {
            // Answers with another code belong to other requests; they leave the subscription in
            // place.
            if (code != RequestCode::RECORD_AUDIO)
                return;
            // One answer is enough. From here on the handler uses its parameters and static
            // methods, not the captured `this`.
            permissionResult_.Reset();
            const bool granted = result == AndroidPermissions::Result::Granted;
            // A refusal raises two events in this order: the error with code 1, then the
            // permission with false.
            if (!granted)
                OnErrorStatic(NoPermission, "No RECORD_AUDIO permission");
            OnRecognitionPermissionStatic(granted);
        });
    AndroidPermissions::RequestPermissions(RECORD_AUDIO, RequestCode::RECORD_AUDIO);
}

// Returns nothing about success: words and errors come through the events.
void SpeechRecognition::Start(const std::string& localeId) {
    Device().Start(localeId);
}

void SpeechRecognition::Stop() {
    Device().Stop();
}

void SpeechRecognition::OnErrorStatic(int code, const std::string& message) {
    Engine::Log::Info("OnError " + message);
    Instance().onSpeechRecognitionError.Raise(code, message);
}

void SpeechRecognition::OnResultStatic(const Transcriptions& transcriptions) {
    Instance().onSpeechRecognitionResult.Raise(transcriptions);
}

void SpeechRecognition::OnPartialResultStatic(const Transcriptions& transcriptions) {
    Instance().onSpeechRecognitionPartialResult.Raise(transcriptions);
}

void SpeechRecognition::OnAvailabilityStatic(bool available) {
    Engine::Log::Info(std::string("OnAvailability ") + ToText(available));
    Instance().onSpeechRecognitionAvailabilityChange.Raise(available);
}

void SpeechRecognition::OnRecognitionPermissionStatic(bool granted) {
    Engine::Log::Info(std::string("OnPermission ") + ToText(granted));
    Instance().onSpeechRecognitionPermission.Raise(granted);
}

}  // namespace Corvane
