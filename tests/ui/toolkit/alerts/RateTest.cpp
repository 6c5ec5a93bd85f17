/*
 * Opens one rating dialog again and again, answers it with OK or the back button, and checks what
 * it reports. Every case runs twice, since one callback gets the number of stars and the other the
 * meaning of the answer.
 */
#include "ui/toolkit/alerts/Rate.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/controls/UIUtils.h"

using namespace Corvane::Interface;

TEST(Rate, TellsHowManyStarsAreOnOrWhatTheyMean) {
    Engine::Runtime runtime(FixedTime("phone"));
    auto* screen = Engine::Node::Create("Interface")->Add<Control>();
    screen->Anchor = {anchor::BOTH_SIDE, anchor::BOTH_SIDE};
    auto& dialog = *UIUtils::MakeStyled<Rate>("Templates/Interface/Alerts/Rate");
    dialog.GetNode()->SetParent(screen->GetNode(), false);
    struct Case {
        int tapped;  // 0: none
        bool isRefused;
        int stars;
        UserActionType meaning;
    };
    // OK without a tap reports 5 stars. Of the tapped counts, 4 means Like, while 1 and 3 mean
    // Feedback.
    const Case cases[] = {{0, false, 5, UserActionType::Like},
                          {3, false, 3, UserActionType::Feedback},
                          {4, false, 4, UserActionType::Like},
                          {1, false, 1, UserActionType::Feedback},
                          {0, true, 0, UserActionType::Ignore}};
    for (const Case& c : cases) {
        const auto answer = [&] {
            dialog.Open();
            for (int i = 0; i < 20; ++i)
                runtime.Step();
            // Cases count stars from 1, the dialog from 0: a tap on 3 goes to stars[2].
            if (c.tapped > 0)
                dialog.stars[c.tapped - 1]->OnClick({});
            c.isRefused ? dialog.OnBackButtonPressed() : dialog.buttonOk->OnClick({});
            EXPECT_TRUE(dialog.IsClosing());
        };
        testing::MockFunction<void(int)> stars;
        EXPECT_CALL(stars, Call(c.stars));
        // The mocks die with their case, so the callback left by the case before has to go before
        // the dialog answers again.
        dialog.OnSubmit = nullptr;
        dialog.OnSubmitWithValue = stars.AsStdFunction();
        answer();
        testing::MockFunction<void(UserActionType)> meaning;
        EXPECT_CALL(meaning, Call(c.meaning));
        dialog.OnSubmitWithValue = nullptr;
        dialog.OnSubmit = meaning.AsStdFunction();
        answer();
    }
}
