/*
 * Opens the television's info panel over the whole main screen and checks what it shows, how it
 * closes and how it divides gestures between its list and the camera. Television selects an
 * object, waits for the camera and opens the panel; Gesture then feeds movements straight to the
 * view and measures both results. A gesture must move one of the two or neither, never both.
 */
#include "app/screens/info/InfoViewTV.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/time/KelvaraTimeManager.h"
#include "tests/app/screens/main_screen/MainScreenInTest.h"

using Engine::Vector2;

namespace Corvane::Kelvara2 {
namespace {

// The camera arrives before the panel opens, and sixty frames let the panel settle, so later
// measurements start from rest.
struct Television : MainScreenInTest {
    explicit Television(const char* object) {
        Select(object);
        Arrive();
        screen->OpenPanel("InfoViewTV");
        Frames(60);
    }
    InfoViewTV& View() { return dynamic_cast<InfoViewTV&>(At("Panels/InfoViewTV")); }
    /// How far the list and the camera go during a gesture of these steps.
    std::pair<float, double> Gesture(const std::vector<Vector2>& steps) {
        const float position = View().infographicsList->ScrollPosition();
        // Taken relative to Phobos, so the moon's own path does not count as a turn of the camera.
        // The result is divided by the distance: 0.02 means two percent of it. Scenes with another
        // object cannot use this.
        const auto viewer = FromObject();
        View().OnBegin({700, 300});
        for (const Vector2& step : steps) {
            View().OnMove({700, 300}, step);
            Frames(1);
        }
        View().OnEnd();
        // Gives the list and the camera time to run out after the finger is lifted.
        Frames(40);
        return {View().infographicsList->ScrollPosition() - position,
                MathLib::Vector3D::Distance(viewer, FromObject()) / viewer.magnitude()};
    }

private:
    MathLib::Vector3D FromObject() { return Viewer().Position() - Body("Phobos").position; }
};

}  // namespace

TEST(InfoViewTV, ShowsTheInsideAndClosesItAgain) {
    Television scene("Mars");
    const InfoProvider& provider = InfoProvider::Instance();
    EXPECT_EQ(provider.InfoMode(), "MenuInterior");
    EXPECT_GT(scene.View().infographicsList->TotalSpace(), 0);
    // Closing must also clear the provider, or the mode and object would outlive the panel.
    scene.CloseAll();
    EXPECT_EQ(provider.InfoMode(), "");
    EXPECT_EQ(provider.InfoObject(), nullptr);
    EXPECT_TRUE(scene.OpenPanels().empty());
}

/// The first clear movement decides for the whole gesture.
TEST(InfoViewTV, AGestureMovesEitherTheListOrTheCamera) {
    Television scene("Phobos");
    EXPECT_EQ(InfoProvider::Instance().InfoMode(), "MenuFigures");
    KelvaraTimeManager::Instance().Stop();  // else the camera turns with the moon
    scene.Frames(20);
    // Five steps each: `across` adds up to (200, 40), `along` to (15, 200) and `between` to (150,
    // 150), a diagonal that settles for neither.
    const std::vector<Vector2> across(5, {40, 8}), along(5, {3, 40}), between(5, {30, 30});
    // Joins two movements into one gesture without lifting the finger. The expected result is that
    // of the first part alone.
    const auto then = [](std::vector<Vector2> first, const std::vector<Vector2>& second) {
        first.insert(first.end(), second.begin(), second.end());
        return first;
    };
    struct {
        std::vector<Vector2> steps;
        bool list, camera;
    } const cases[] = {{across, false, true},
                       {along, true, false},
                       {between, false, false},
                       {then(across, along), false, true},
                       {then(along, across), true, false}};
    for (const auto& [steps, list, camera] : cases) {
        // Puts the list back to its top, so the cases do not depend on how far the one before
        // scrolled.
        scene.View().infographicsList->ScrollToPos(0, false, false);
        const auto [scrolled, turned] = scene.Gesture(steps);
        // Small movements do not count: the list must go more than 10 points, and the camera more
        // than two percent of its distance.
        EXPECT_EQ(scrolled > 10, list) << scrolled;
        EXPECT_EQ(turned > 0.02, camera) << turned;
    }
    // None of the gestures may have closed the panel or opened another.
    EXPECT_EQ(scene.OpenPanels(), std::vector<std::string>{"InfoViewTV"});
}

}  // namespace Corvane::Kelvara2
