/*
 * Listens to the speech facade while the device grants, refuses or hears something. Ears joins the
 * events of four signals into one string, so a comparison checks their order as well as their
 * content. The first test goes through the ways a permission can be answered, the second raises
 * the device's own signals by hand.
 */
#include "services/engagement/SpeechRecognition.h"

#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "foundation/device/AndroidPermissions.h"
#include "foundation/threads/Dispatcher.h"
#include "tests/support/RecordingBridge.h"

using Corvane::SpeechRecognition;

namespace {

/// What listeners of the facade hear.
class Ears {
public:
    std::string Take() { return std::exchange(heard_, ""); }

private:
    void Add(const std::string& what) { heard_ += what + "; "; }

    SpeechRecognition& speech_ = SpeechRecognition::Instance();
    std::string heard_;
    // Declared last: the listeners need speech_ when they are added and write to heard_, which
    // therefore has to be destroyed after them.
    const Engine::Subscription subscriptions_[4] = {
        speech_.onSpeechRecognitionPermission.Add(
            [this](bool granted) { Add(granted ? "granted" : "refused"); }),
        speech_.onSpeechRecognitionError.Add([this](int code, const std::string& message) {
            Add(fmt::format("error {} {}", code, message));
        }),
        speech_.onSpeechRecognitionResult.Add(
            [this](const auto& texts) { Add(fmt::format("{}", fmt::join(texts, "|"))); }),
        speech_.onSpeechRecognitionPartialResult.Add(
            [this](const auto& texts) { Add(fmt::format("{}…", fmt::join(texts, "|"))); })};
};

}  // namespace

TEST(SpeechRecognition, AsksForTheMicrophone) {
    using Engine::Android::Permissions;
    // A refusal is told twice, first as an error and then to the permission's listeners;
    // cancelling counts as refusing.
    const std::string refused = "error 1 No RECORD_AUDIO permission; refused; ";
    // The first case has the permission already, so "granted" comes at once and the later Denied
    // must change nothing.
    const struct {
        bool isGranted;
        int answer;
        std::string atOnce, later;
    } cases[] = {{true, Permissions::Denied, "granted; ", ""},
                 {false, Permissions::Granted, "", "granted; "},
                 {false, Permissions::Cancelled, "", refused},
                 {false, Permissions::Denied, "", refused}};
    for (const auto& c : cases) {
        Engine::Runtime runtime;
        Engine::RecordingBridge device;
        Corvane::Dispatcher::Instance()->Ensure();
        if (c.isGranted)
            device.permissions.granted = {"android.permission.RECORD_AUDIO"};
        Ears ears;
        SpeechRecognition::Instance().RequestAuthorization();
        // Answers for other permissions come through the same signal. A granted camera must not
        // pass for the microphone, so the cases still waiting hear nothing yet.
        AndroidPermissions::OnPermissionResult().Raise(AndroidPermissions::RequestCode::CAMERA,
                                                       AndroidPermissions::Result::Granted);
        EXPECT_EQ(ears.Take(), c.atOnce);
        device.permissions.results.AnswerFromAnotherThread(c.answer);
        runtime.Step();
        EXPECT_EQ(ears.Take(), c.later);
    }
}

TEST(SpeechRecognition, HandsOnWhatTheDeviceHears) {
    Engine::Runtime runtime;
    SpeechRecognition& speech = SpeechRecognition::Instance();
    Ears ears;
    EXPECT_FALSE(speech.isAvailable());
    speech.Start("de_DE");
    EXPECT_EQ(ears.Take(), "error 2 Nothing here writes down what is said; ");

    const auto& device = Engine::Bridge::Current().SpeechRecognition();
    // A partial result is marked with "…" by Ears, and the alternatives of a final one are joined
    // with "|".
    device.Partial.Raise({"sat"});
    device.Result.Raise({"Saturn", "Sat urn"});
    EXPECT_EQ(ears.Take(), "sat…; Saturn|Sat urn; ");
}
