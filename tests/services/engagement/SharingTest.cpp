/*
 * Shares texts, files and pictures through the Sharing singleton and compares what the recorded
 * device was asked with what SharingFinished reported. A result comes at once, after the answer to
 * a permission request, or through a callback of the dispatcher that carries a number as text.
 * TakeResults and TakeCalls empty their lists, so a check sees just what happened since the last
 * one.
 */
#include "services/engagement/Sharing.h"

#include <gmock/gmock.h>

#include "engine/core/Errors.h"
#include "tests/services/ServiceTest.h"

using namespace Corvane::Interface;
using Engine::Android::Permissions;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class SharingTest : public ServiceTest {
protected:
    SharingTest() {
        // Both are granted from the start, so that only the test that clears them has to answer a
        // request.
        device_->permissions.granted = {"android.permission.READ_EXTERNAL_STORAGE",
                                        "android.permission.WRITE_EXTERNAL_STORAGE"};
        result_ = AlertServices::Current().SharingFinished.Add(
            [this](SharingMode mode, SharingResult result) {
                results_.push_back({mode, result});
            });
    }

    using Result = std::pair<SharingMode, SharingResult>;
    std::vector<Result> TakeResults() { return std::exchange(results_, {}); }

    std::vector<Result> results_;
    // Stands after results_, since members are destroyed in reverse order and the listener writes
    // to that list.
    Engine::Subscription result_;
    Sharing& sharing_ = Sharing::Instance();
};

}  // namespace

TEST_F(SharingTest, TagAndLinkStandBehindTheText) {
    // An empty tag or link adds no blank of its own: "Look" stays "Look", and with "#k" it becomes
    // "Look #k".
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"", "", "Look"}, {"#k", "", "Look #k"}, {"#k", "https://a", "Look #k https://a"}};
    for (const auto& [tag, url, text] : cases) {
        device_->TakeCalls();
        sharing_.ShareActivity("Look", "", url, tag, "", "text/plain");
        EXPECT_THAT(device_->TakeCalls(),
                    ElementsAre("Sharing.OpenSharePanel(" + std::string(text) + ", , text/plain)"));
    }
}

TEST_F(SharingTest, FilesNeedThePermission) {
    device_->permissions.granted.clear();
    // The answer, the result it leads to, and how many panels open after it.
    const std::tuple<int, SharingResult, int> cases[] = {
        {Permissions::Granted, SharingResult::Success, 1},
        {Permissions::Denied, SharingResult::Denied, 0},
        {Permissions::Cancelled, SharingResult::UserCancelled, 0}};
    for (const auto& [answer, result, panels] : cases) {
        sharing_.ShareActivity("Look", "", "", "", "/a.png", "image/png");
        // Nothing is reported while the question is open.
        EXPECT_THAT(TakeResults(), IsEmpty());
        // Drops the calls made for the request, so that the count below holds the panel alone.
        device_->TakeCalls();
        device_->permissions.results.AnswerFromAnotherThread(answer);
        runtime_->Step();
        runtime_->Step();
        EXPECT_THAT(TakeResults(), ElementsAre(Result{SharingMode::Activity, result}));
        EXPECT_EQ(device_->TakeCalls().size(), panels);
    }
    // Saving asks for the permission too, and its refusal is reported under its own mode.
    sharing_.SaveImageToGallery("", "", "", "/a.png");
    device_->permissions.results.AnswerFromAnotherThread(Permissions::Denied);
    runtime_->Step();
    runtime_->Step();
    EXPECT_THAT(TakeResults(), ElementsAre(Result{SharingMode::Gallery, SharingResult::Denied}));
}

TEST_F(SharingTest, NothingThatFailedIsASuccess) {
    for (const bool works : {true, false}) {
        device_->sharing.works = works;
        const SharingResult result = works ? SharingResult::Success : SharingResult::Error;
        sharing_.ShareEmail("Hello", "", "Subject", "a@b.org");
        // Mail that could be opened is finished only by the callback, where "0" means success. If
        // it can't be opened, the error comes without one. Calling it before the next share keeps
        // the results in the order expected below.
        if (works)
            sharing_.dispatcher->SharingEmailCallback("0");
        sharing_.ShareFacebook("Hello", "", "");
        sharing_.ShareInstagram("Hello", "");
        sharing_.ShareActivity("Hello", "", "", "", "", "");
        EXPECT_THAT(TakeResults(), ElementsAre(Result{SharingMode::Email, result},
                                               Result{SharingMode::Facebook, result},
                                               Result{SharingMode::Instagram, result},
                                               Result{SharingMode::Activity, result}));
    }
    sharing_.SaveImageToGallery("", "", "", "");
    EXPECT_THAT(TakeResults(), ElementsAre(Result{SharingMode::Gallery, SharingResult::Error}));
    // "1" stands for a user who cancelled; text that is no number throws instead of passing for a
    // result.
    sharing_.dispatcher->SharingGalleryCallback("1");
    EXPECT_THAT(TakeResults(),
                ElementsAre(Result{SharingMode::Gallery, SharingResult::UserCancelled}));
    EXPECT_THROW(sharing_.dispatcher->SharingGalleryCallback("fine"), Engine::FormatError);
}

TEST_F(SharingTest, WithoutAPictureNothingIsShared) {
    const auto start = [&](Engine::Routine routine) {
        sharing_.dispatcher->StartRoutine(std::move(routine));
    };
    // The picture is never written, so the action must not run: FAIL() would end the test, and an
    // error has to be reported in its place.
    start(Sharing::actionWithScreenshot([] { FAIL(); }, folder_ / "missing.png"));
    runtime_->Step();
    runtime_->Step();
    EXPECT_THAT(TakeResults(), ElementsAre(Result{SharingMode::Activity, SharingResult::Error}));
}
