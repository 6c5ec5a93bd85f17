/*
 * Checks when a body seen from close by opens its detailed surfaces and what makes it close them
 * again. Tests follow a body, place the camera at a distance in radii, let some frames pass and
 * read the surface mode, where an empty string means that no mode is open. Captions, the info
 * panel's section and the orrery flag are then changed to see which of them wins.
 */
#include "app/core/scene/CloseLook.h"

#include <gtest/gtest.h>

#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/state/States.h"
#include "sky/render/atlas/AtlasSurface.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {
namespace {

class CloseLookTest : public testing::Test {
protected:
    // Comes before Stand, so that the journey to the body is over when the camera is placed.
    void Follow(const char* tag) {
        SceneInTest::Select(tag);
        scene_.Arrive();
    }
    /// Radii from the followed body's centre.
    void Stand(const char* tag, double distance) {
        SceneInTest::LookFromNorth(distance * SceneInTest::Body(tag).baseObject->Radius);
        scene_.Frames(3);
    }
    static std::string ModeOf(const char* tag) {
        return SkyCore::solar->FindObjectByTag(tag)->surfaceBody->SurfaceMode();
    }
    // Raises the event directly, so no real panel is needed.
    void ShowInPanel(const std::string& section, const char* tag) {
        SceneLinks::Current().InfoModeChanged.Raise(section, &SceneInTest::Body(tag));
        scene_.Frames(3);
    }

    SceneInTest scene_;
};

TEST_F(CloseLookTest, ShowsDetailFromNearWithoutFlicker) {
    Follow("Moon");
    // The same 8.2 radii gives different answers depending on the way there. Coming from 12 the
    // mode is still closed, after 7 it stays open, and after 10 it is closed again. This gap
    // between opening and closing prevents flicker at the border.
    const std::pair<double, const char*> way[] = {{12, ""},           {8.2, ""}, {7, "AtlasMode"},
                                                  {8.2, "AtlasMode"}, {10, ""},  {8.2, ""}};
    for (const auto& [distance, mode] : way) {
        Stand("Moon", distance);
        EXPECT_EQ(ModeOf("Moon"), mode) << distance << " radii";
    }
}

TEST_F(CloseLookTest, ShowsNamesWhileAllNamesAreOn) {
    Follow("Moon");
    States::isCaptions = false;
    Stand("Moon", 4);
    const auto isOpen = [](const char* layer) {
        const auto& body = *SkyCore::solar->FindObjectByTag("Moon")->surfaceBody;
        // A layer that has not been created counts as closed.
        return body.GetSurface(layer) && body.SurfaceEnabled(layer);
    };
    // Thirty frames instead of Stand's three, so that a layer has time to open or close before it
    // is checked.
    scene_.Frames(30);
    EXPECT_FALSE(isOpen("Atlas"));
    // Switching back on after off shows that the names can return, and leaves them open for the
    // queue check below. The HD layer must not depend on the captions at all.
    for (const bool on : {true, false, true}) {
        States::isCaptions = on;
        scene_.Frames(30);
        EXPECT_EQ(isOpen("Atlas"), on);
        EXPECT_TRUE(isOpen("HD"));
    }
    const auto queueOf = [](const char* layer) {
        const auto& body = *SkyCore::solar->FindObjectByTag("Moon")->surfaceBody;
        return body.GetSurface(layer)->meshRenderer->SharedMaterial()->QueueInUse();
    };
    // A higher queue is drawn later, so the names must come after the globe they lie on.
    EXPECT_GT(queueOf("Atlas"), queueOf("Moon")) << "the globe would cover its names";
    Follow("Earth");
    Stand("Earth", 3);
    scene_.Frames(30);
    const auto& earth = *SkyCore::solar->FindObjectByTag("Earth")->surfaceBody;
    // The cast also gives null when Earth has no such layer, which is as good as a layer without
    // names.
    const auto* names = dynamic_cast<Sky::AtlasSurface*>(earth.GetSurface("Atlas"));
    EXPECT_TRUE(!names || names->ShownNames().empty()) << "those of the Moon";
}

TEST_F(CloseLookTest, GivesWayToThePanelTheOrreryAndOtherWorlds) {
    Follow("Moon");
    Stand("Moon", 4);
    // Without this start the checks below would say nothing about giving way.
    ASSERT_EQ(ModeOf("Moon"), "AtlasMode");
    // Sections with a mode of their own replace the atlas, while Figures leaves it alone. The
    // empty section comes last and shows that the atlas returns after Missions.
    const std::pair<const char*, const char*> sections[] = {{"Figures", "AtlasMode"},
                                                            {"Interior", "InteriorMode"},
                                                            {"Missions", "MissionsMode"},
                                                            {"", "AtlasMode"}};
    for (const auto& [section, mode] : sections) {
        ShowInPanel(section, "Moon");
        EXPECT_EQ(ModeOf("Moon"), mode) << section;
    }

    States::isOrreryMode = true;
    // One frame is enough in both directions; the camera hasn't moved, so only the flag can cause
    // the change.
    scene_.Frames(1);
    EXPECT_EQ(ModeOf("Moon"), "");
    States::isOrreryMode = false;
    scene_.Frames(1);
    EXPECT_EQ(ModeOf("Moon"), "AtlasMode");

    Follow("Jupiter");  // It has neither tiles nor names.
    // Three radii is well inside the range where the Moon opens its atlas, so distance can't be
    // the reason for the empty mode.
    Stand("Jupiter", 3);
    EXPECT_EQ(ModeOf("Moon"), "");
    EXPECT_EQ(ModeOf("Jupiter"), "");
}

}  // namespace
}  // namespace Corvane::Kelvara2
