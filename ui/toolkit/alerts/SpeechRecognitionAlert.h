#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "ui/toolkit/alerts/Alert.h"

namespace Corvane::Interface {

enum class RecognitionState : int32_t {
    Listen,
    Process,
    PermissionError,
    FinalError,
    Error,
    Unavailable,
    Finishing
};

/// Accompanies spoken input: a picture while somebody listens, an error with a button, and
/// "ButtonOk" by itself at the end. Whoever recognises speech installs the question for the state.
class SpeechRecognitionAlert : public Alert {
    ENGINE_CLASS(SpeechRecognitionAlert)

public:
    Engine::Ref<Control> voiceImage;
    Engine::Ref<Control> micPicControl;
    std::function<RecognitionState()> ChangeRecognitionState;

    RecognitionState CurrentState() const { return ChangeRecognitionState(); }
    static bool StateIsActive(RecognitionState state);

    void OnCreate() override;
    void OnLayout() override;

protected:
    void WillOpen() override;
    void UpdateLayout() override;

private:
    void UpdateBox();

    std::map<RecognitionState, std::string> texts_;
    bool finished_ = false;  // Answered since it was opened
};

}  // namespace Corvane::Interface
