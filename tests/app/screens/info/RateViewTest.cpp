/*
 * Checks where the rating strip leads and whether it fits its width. Strip replaces the services
 * for the market and for mail with lambdas that note which one was called, then puts a RateView
 * into a screen of the given width. The tests press the buttons through OnClick, or compare the
 * places of the parts after layout.
 */
#include "app/screens/info/RateView.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Kelvara2 {
namespace {

using Interface::AlertServices;
using Interface::Button;
using Interface::Control;

struct Strip {
    explicit Strip(float width) : runtime(FixedTime("phone")) {
        // Accepts whatever arguments the service is given, since just the way taken matters.
        AlertServices::Current().OpenMarketToRate = [this](auto&&...) { answer = "market"; };
        AlertServices::Current().ShareEmail = [this](auto&&...) { answer = "mail"; };
        Engine::Node::Create("PanelManager")->Add<Interface::AlertManager>();
        screen = Engine::Node::Create("Interface")->Add<Control>();
        screen->DesignSize = {width, 360};
        view = Interface::UIUtils::MakeStyled<RateView>("Templates/Interface/Info/RateView");
        view->GetNode()->SetParent(screen->GetNode(), false);
        Frames();
    }
    // Layout and step are repeated three times, as the size of one part can depend on a place
    // found in the pass before.
    void Frames() {
        for (int i = 0; i < 3; ++i) {
            screen->Layout(nullptr);
            runtime.Step();
        }
    }
    // The path must exist and carry a T, because the results are used without a check.
    template <class T = Control>
    T& Part(const std::string& path) {
        return *view->GetNode()->Find(path)->Get<T>();
    }

    // Declared first, so it is built before the nodes and destroyed after the other members.
    Engine::Runtime runtime;
    std::string answer;
    Control* screen = nullptr;
    RateView* view = nullptr;
};

TEST(RateView, StarsAreAllOnUntilOneIsTapped) {
    // Without a tap all stars count, so the answer is the market. The limit lies between star3,
    // which still leads there, and star2, which leads to mail.
    const std::pair<const char*, const char*> cases[] = {
        {nullptr, "market"}, {"Stars/star3", "market"}, {"Stars/star2", "mail"}};
    for (const auto& [star, answer] : cases) {
        // A new strip for each case, since a tapped star would stay chosen.
        Strip strip(360);
        bool isSubmitted = false;
        const auto submit = strip.view->OnSubmit().Add([&] { isSubmitted = true; });
        if (star)
            strip.Part<Button>(star).OnClick({});
        strip.Part<Button>("Submit").OnClick({});
        EXPECT_EQ(strip.answer, answer) << (star ? star : "none");
        EXPECT_TRUE(isSubmitted);
    }
}

TEST(RateView, FitsEveryWidth) {
    for (const auto& [width, isOneLine] :
         {std::pair(320.0f, false), {360.0f, false}, {700.0f, true}}) {
        Strip strip(width);
        const Control& stars = strip.Part("Stars");
        const Control& submit = strip.Part("Submit");
        // Equal heights mean that stars and button share a line; at 320 and 360 the button must
        // move to a line of its own.
        EXPECT_EQ(stars.position.y == submit.position.y, isOneLine) << width;
        for (const Control* part : {&stars, &submit}) {
            // Distance from the middle to the farther edge: a part at 100 with a size of 80
            // reaches 140, which may not be more than half the size of the view.
            const auto reach = [](float position, float size) {
                return std::abs(position) + size / 2;
            };
            EXPECT_LE(reach(part->position.x - strip.view->position.x, part->size.x),
                      strip.view->size.x / 2)
                << width;
            EXPECT_LE(reach(part->position.y - strip.view->position.y, part->size.y),
                      strip.view->size.y / 2)
                << width;
        }
    }
}

}  // namespace
}  // namespace Corvane::Kelvara2
