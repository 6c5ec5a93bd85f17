/*
 * Keeps an alert in step with speech recognition by asking for the state at each layout. OnLayout
 * sets the text for that state, shows either the voice picture or the OK button, and presses OK
 * itself once when recognition is finishing. UpdateBox stacks microphone, text and the visible one
 * of the two, and derives the height of the box from them.
 */
#include "ui/toolkit/alerts/SpeechRecognitionAlert.h"

#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/device/LaterServices.h"

namespace Corvane::Interface {

ENGINE_REGISTER(SpeechRecognitionAlert, "Corvane.Interface.SpeechRecognitionAlert")

void SpeechRecognitionAlert::Describe(Engine::ClassBuilder<SpeechRecognitionAlert>& c) {
    c.Field("voiceImage", &SpeechRecognitionAlert::voiceImage)
        .Field("micPicControl", &SpeechRecognitionAlert::micPicControl);
}

namespace {

// Points
constexpr float TextWidth = 240;
constexpr float RoomAbove = 20;
constexpr float RoomBelow = 10;
constexpr float RoomBetween = 5;

std::string Common(const std::string& key) {
    return LaterServices::Current().Localize(key, "common");
}

std::string PermissionError() {
    constexpr std::string_view Mark = "%%APPNAME%%";
    std::string text = Common("COMMON_SPEECH_RECOGNITION_PERMISSION_ERROR");
    // Only the first mark is replaced; a text without one stays as it is.
    if (const size_t at = text.find(Mark); at != text.npos)
        text.replace(at, Mark.size(), Engine::Application::ProductName());
    return text;
}

}  // namespace

bool SpeechRecognitionAlert::StateIsActive(RecognitionState state) {
    return state == RecognitionState::Listen || state == RecognitionState::Process ||
           state == RecognitionState::Finishing;
}

void SpeechRecognitionAlert::OnCreate() {
    if (buttonOkCaption)
        buttonOkCaption->SetText(Common("COMMON_OK"));
    // Localised once here; OnLayout only looks the texts up.
    texts_ = {
        {RecognitionState::Listen, Common("COMMON_SPEECH_RECOGNITION_LISTENING")},
        {RecognitionState::Process, Common("COMMON_SPEECH_RECOGNITION_PROCESSING")},
        {RecognitionState::PermissionError, PermissionError()},
        {RecognitionState::FinalError, Common("COMMON_SPEECH_RECOGNITION_FINAL_ERROR")},
        {RecognitionState::Error, Common("COMMON_SPEECH_RECOGNITION_ERROR")},
        {RecognitionState::Unavailable, Common("COMMON_SPEECH_RECOGNITION_UNAVAILABLE")},
        {RecognitionState::Finishing, Common("COMMON_SPEECH_RECOGNITION_PROCESSING")},
    };
    if (buttonOk) {
        buttonOk->SetActive(false);
        if (voiceImage)
            voiceImage->SetActive(false);
    }
    UpdateBox();
    Alert::OnCreate();
}

void SpeechRecognitionAlert::WillOpen() {
    // Lets an alert that is opened again press its button again.
    finished_ = false;
    Alert::WillOpen();
}

void SpeechRecognitionAlert::OnLayout() {
    // CurrentState calls the function unchecked, and an empty std::function throws, so nothing is
    // laid out until one is installed.
    if (!ChangeRecognitionState)
        return;
    const RecognitionState state = CurrentState();
    if (const auto text = texts_.find(state); text != texts_.end())
        SetText(text->second);
    if (state == RecognitionState::Finishing && !finished_ && buttonOk) {
        // Set before the event is raised: layouts repeat while the state stays Finishing, and a
        // handler may cause one itself, yet the button must be pressed only once.
        finished_ = true;
        buttonOk->OnButtonClick.Raise(*buttonOk);
    }
    if (buttonOk)
        buttonOk->SetActive(!StateIsActive(state));
    if (voiceImage)
        voiceImage->SetActive(StateIsActive(state));
    Alert::OnLayout();
}

void SpeechRecognitionAlert::UpdateLayout() {
    // The box keeps its size while it appears and disappears.
    if (awakeComplete_ && (AppearanceProgress() == CLOSED || AppearanceProgress() == OPENED))
        UpdateBox();
}

void SpeechRecognitionAlert::UpdateBox() {
    if (!boxControl || !alertText || !micPicControl || !buttonOk || !voiceImage)
        return;
    alertText->SetExpectedWidth(TextWidth);
    micPicControl->BorderMax.y = RoomAbove;
    alertText->BorderMax.y = RoomAbove + micPicControl->DesignSize.y + RoomBetween;
    const float below = alertText->BorderMax.y + alertText->DesignSize.y + RoomBetween;
    // Both take the same place, since OnLayout shows only one of them at a time.
    buttonOk->BorderMax.y = voiceImage->BorderMax.y = below;
    const Control& last =
        voiceImage->GetNode()->ActiveSelf() ? *voiceImage : static_cast<Control&>(*buttonOk);
    // With a microphone 60 high, text 40 and button 44, the text starts at 20 + 60 + 5 = 85, the
    // button at 85 + 40 + 5 = 130, and the box is 130 + 44 + 10 = 184 high.
    boxControl->DesignSize.y = below + last.DesignSize.y + RoomBelow;
    InitAnimation();
}

}  // namespace Corvane::Interface
