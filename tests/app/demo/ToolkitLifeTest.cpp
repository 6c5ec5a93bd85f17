/*
 * Runs the demo scene ten times in one process, each time in a runtime of its own that ends while
 * a panel and an alert are still open. What outlives a runtime is then checked: two static handler
 * lists and the focused control. The number of living objects has to match from run to run.
 */
#include <gtest/gtest.h>

#include "engine/assets/Scenes.h"
#include "engine/core/Object.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "tests/support/FixedTime.h"
#include "ui/toolkit/alerts/AlertManager.h"
#include "ui/toolkit/controls/HardwareInputManager.h"
#include "ui/toolkit/controls/MouseManager.h"
#include "ui/toolkit/controls/Styles.h"

using namespace Corvane::Interface;

TEST(ToolkitLife, EachRunBeginsAnewAndLeavesNothing) {
    int aliveAfterFirst = 0;
    for (int run = 0; run < 10; ++run) {
        {
            Engine::Runtime runtime(FixedTime("phone"));
            Engine::Scenes::Load("ToolkitDemo");
            const auto step = [&](int frames) {
                while (frames-- > 0)
                    runtime.Step();
            };
            step(2);
            Engine::Node::FindFirst<PanelManager>()->Open("Buttons");
            Engine::Node::FindFirst<AlertManager>()->ShowAlertOk("", "Title", "Text", {});
            step(10);  // The end comes while both are moving.
        }
        EXPECT_FALSE(HardwareInputManager::BackPressed().HasHandlers());
        EXPECT_FALSE(Styles::Instance().OnModeChanged.HasHandlers());
        EXPECT_EQ(MouseManager::FocusControl(), nullptr);
        // The first run sets the mark, so what is made once and then kept is no leak, while growth
        // in a later run is.
        if (run == 0)
            aliveAfterFirst = Engine::Object::AliveCount();
        else
            EXPECT_EQ(Engine::Object::AliveCount(), aliveAfterFirst) << "after run " << run;
    }
}
