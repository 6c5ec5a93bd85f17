/*
 * Checks what a tap on the screen selects, how the selection keeps its history and tells its
 * listeners, and how SelectTime picks the date that goes with an object. For taps, Sight looks at
 * the Earth, puts bodies, labels and stars at chosen pixels, and Touch reports the tag of what
 * Click selected. For dates, the tests set the clock, call Select on a SelectTime, and examine
 * where the clock then finds the spacecraft. Label and star components replace those of the
 * selection through its pointers, so a test that adds a star takes it out before it ends.
 */
#include "app/core/selection/SelectionScript.h"

#include <gtest/gtest.h>

#include "app/core/scene/ICaptions.h"
#include "app/core/stars/IStarField.h"
#include "app/core/state/LockObjectManager.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "astronomy/frames/AstroConstants.h"
#include "astronomy/motion/LaunchBodyMath.h"
#include "astronomy/time/DateText.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/Star.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"
#include "ui/toolkit/drawing/SpriteText.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using Engine::Vector2;
using MathLib::Vector3D;
using Sky::SolarObject;

namespace {

class SomeLabels : public Engine::Component, public ICaptions {
public:
    const std::vector<Label>& Labels() override { return labels; }
    void KeepClear(Engine::Vector2, Engine::Vector2) override {}
    // Each label is 60 by 20 pixels. They are kept in the order of adding, which decides between
    // two that overlap.
    void Add(Sky::SkyObject* object, Vector2 position) {
        auto* text = Engine::Node::Create("Label", GetNode())->Add<Interface::SpriteText>();
        text->position = position;
        text->size = {60, 20};
        labels.push_back({object, text});
    }
    std::vector<Label> labels;
};

/// One star in the middle of the view
class OneStar : public Engine::Component, public IStarField {
public:
    bool IsActive() override { return true; }
    void UpdateSelectedStar(Sky::SkyObject*) override {}
    void UpdateStarsPositions(const Vector3D&) override {}
    int BufferCount() override { return 1; }
    StarBuffer Buffer(int) override { return {true, 1, 1, 1}; }
    Engine::Vector3 GetStarPosition(int, int) override { return position; }
    float GetStarRadius(int, int) override { return 2; }
    Sky::Star* GetStar(int, int) override { return &star; }
    float MinRadius() override { return 0; }

    Engine::Vector3 position;
    Sky::Star star;
};

/// The Earth in the middle of a wide view, and other bodies where a test wants them.
struct Sight : SceneInTest {
    static constexpr float StarPlace = 134;

    Sight() {
        Open();
        Select("Earth");
        Arrive();
        LookFromNorth(500);
    }
    /// Pixels from the middle, by a distance from the camera; so many pixels across.
    void Put(SolarObject& body, float x, float y, double distance, double pixels) {
        // The length of one pixel at that distance. Half the screen's height is 360 pixels and
        // spans Tan() * distance: with a tangent of 0.5 and a distance of 300, a pixel is 150 /
        // 360 = 0.417.
        const double unit = Viewer().Tan() * distance / 360;
        body.position = Viewer().Position() + Viewer().Forward() * distance +
                        Viewer().Right() * (x * unit) + Viewer().Up() * (y * unit);
        // Scales the body until its radius covers half the wanted pixels: 40 pixels at 0.417 each
        // need a radius of 8.3.
        body.currentRadiusScale =
            static_cast<float>(pixels / 2 * unit / body.SurfaceRadiusAtMaximalZoom());
        // The viewer would otherwise go on with the place and size from before.
        Viewer().InvalidateCaches();
    }
    /// At `StarPlace`, in pixels from the middle to the right.
    OneStar& AddStar(int number) {
        auto* stars = Engine::Node::Create("Field")->Add<OneStar>();
        stars->star.HR = number;
        Selection().starsScript = stars;
        // 134 of the 360 pixels from the middle to the edge are 0.372 of the tangent, to the right
        // of the view's direction. At 1e9 the star is so far away that only its direction counts.
        stars->position = Engine::Vector3(
            Viewer().Position() + Viewer().ZeroPoint() +
            (Viewer().Forward() + Viewer().Right() * (StarPlace / 360 * Viewer().Tan())) * 1e9);
        return *stars;
    }
    /// The scene must not keep a star that goes with the test.
    void LeaveStar() {
        Selection().starsScript = nullptr;
        // Selecting the Sun makes the star the previous object, so that one is cleared after it.
        // The flight and the follow stack may still refer to the star as well.
        Selection().SetSelectedObject(&Body("Sun"));
        Selection().SetPreviousSelectedObject(nullptr);
        Camera().Flight().StopAnimation();
        Viewer().ResetFollowStack();
    }
    std::string Touch(float x, float y) {
        // Starts each tap from the same selection, so the answer doesn't depend on the tap before.
        Selection().SetSelectedObject(&Body("Earth"));
        Viewer().InvalidateCaches();
        // The middle of the screen is at 640, 360; tests count pixels from there.
        const bool hit = Selection().Click({640 + x, 360 + y});
        return hit ? Selection().SelectedObject()->tag() : "nothing";
    }
};

}  // namespace

TEST(SelectionScript, FindsTheNearestDiscAndOfTwoTheFrontOne) {
    Sight sight;
    SolarObject &venus = sight.Body("Venus"), &jupiter = sight.Body("Jupiter");
    // Venus covers x from 80 to 120 and Jupiter, farther away, from 100 to 160, so they overlap
    // between 100 and 120. The last touch is 25 pixels beyond the edge of Venus and 24 beyond that
    // of Jupiter, too far for either.
    sight.Put(venus, 100, 0, 300, 40);
    sight.Put(jupiter, 130, 0, 400, 60);
    struct Case {
        float x, y;
        const char* expected;
    };
    const Case cases[] = {{85, 0, "Venus"},     // on the one
                          {115, 0, "Venus"},    // on both: in front
                          {150, 0, "Jupiter"},  // on the other
                          {100, 28, "Venus"},   // beside it by 8 pixels
                          {100, 45, "nothing"}};
    for (const Case& c : cases)
        EXPECT_EQ(sight.Touch(c.x, c.y), c.expected) << c.x << " " << c.y;
}

TEST(SelectionScript, LabelsComeFirstAndTheLaterOneWins) {
    Sight sight;
    sight.Put(sight.Body("Venus"), 100, 0, 300, 40);
    auto* labels = Engine::Node::Create("Labels")->Add<SomeLabels>();
    labels->Add(&sight.Body("Mars"), {100, 0});
    labels->Add(&sight.Body("Saturn"), {120, 0});
    sight.Selection().captionsScript = labels;
    // Here only the label of Mars reaches, from 70 to 130, and it wins over the disc of Venus
    // below it. At 100 Saturn's label, from 90 to 150, lies there too and was added later.
    EXPECT_EQ(sight.Touch(80, 0), "Mars");
    EXPECT_EQ(sight.Touch(100, 0), "Saturn");
    // A label that is nearly invisible no longer takes the tap; the next one under it does.
    labels->labels[1].second->alpha = 0.05f;
    EXPECT_EQ(sight.Touch(100, 0), "Mars");
}

// There is hardly a place without one.
TEST(SelectionScript, FaintStarsWithoutANameCantBeTapped) {
    Sight sight;
    struct Case {
        int number;
        float magnitude;
        const char* expected;
    };
    // Larger magnitudes are fainter. Without a name the limit lies between 3.4 and 3.6, with one
    // between 5.9 and 6.1.
    const Case cases[] = {{4711, 3.4f, "hr4711"},
                          {4711, 3.6f, "nothing"},
                          {111767, 5.9f, "hr111767"},
                          {111767, 6.1f, "nothing"}};  // Polaris has a name.
    for (const Case& c : cases) {
        OneStar& stars = sight.AddStar(c.number);
        stars.star.SetMagnitude(c.magnitude);
        EXPECT_EQ(sight.Touch(sight.StarPlace, 0), c.expected) << c.number << " " << c.magnitude;
    }
    sight.LeaveStar();
}

TEST(SelectionScript, TakesAStarOnlyFarFromBodies) {
    Sight sight;
    sight.AddStar(4711);
    const float x = sight.StarPlace;
    EXPECT_EQ(sight.Touch(x + 5, 0), "hr4711");
    sight.Put(sight.Body("Venus"), x + 20, 0, 300, 10);
    // The star is 5 pixels from the finger and the edge of Venus 10: 15 to its centre, less its
    // radius of 5. The body wins although the star is nearer.
    EXPECT_EQ(sight.Touch(x + 5, 0), "Venus");
    sight.LeaveStar();
}

// Stars are nearly everywhere.
TEST(SelectionScript, AMovingMoonMayBePressedWhereItWas) {
    Sight sight;
    sight.Select("Jupiter");
    sight.Arrive();
    sight.LookFromNorth(400);
    SkyCore::Instance->blockSpeed = true;
    KelvaraTimeManager::Instance().UpdateSpeeds(0.3);
    KelvaraTimeManager::Instance().SetProgress(1);
    SkyViewerScript& viewer = sight.Viewer();
    auto* stars = Engine::Node::Create("Field")->Add<OneStar>();
    stars->star.HR = 4711;
    sight.Selection().starsScript = stars;
    // Computed anew at each call, relative to the camera; the value kept in seen is that before
    // the frames.
    const auto place = [&] { return sight.Body("Europa").position - viewer.Position(); };
    const Vector3D seen = place();
    const Vector3D screen = viewer.WorldToScreenCenteredPoint(seen);
    sight.Frames(15);  // 0.3 s
    // The star stands almost where the moon was seen, so it competes for exactly the place that is
    // pressed.
    stars->position = Engine::Vector3(viewer.Position() + viewer.ZeroPoint() +
                                      (seen + viewer.Right() * 2).normalized() * 1e9);
    const Vector3D now = viewer.WorldToScreenCenteredPoint(place());
    // If the moon had hardly moved, the tap would hit it anyway and show nothing about its earlier
    // place.
    ASSERT_GT(Vector3D::Distance(screen, now), 40);
    EXPECT_TRUE(sight.Selection().Click({640 + float(screen.x), 360 + float(screen.y)}));
    EXPECT_EQ(sight.Selection().SelectedObject()->tag(), "Europa");
    sight.Selection().starsScript = nullptr;
}

TEST(SelectionScript, KeepsAHistoryAndTellsEverybodyInOrder) {
    SceneInTest scene;
    scene.Open();
    SelectionScript& selection = scene.Selection();
    std::string trace;
    const auto handler = selection.UpdateSelection.Add([&] {
        // The viewer's answer was first: the flight is planned.
        trace += selection.SelectedObject()->tag() +
                 (scene.Camera().Flying() ? " planned, " : " at rest, ");
    });
    // Selecting Mars twice tells the listeners twice, but enters the history once: the previous
    // object is still the Earth.
    scene.Select("Earth");
    scene.Select("Mars");
    scene.Select("Mars");
    EXPECT_EQ(trace, "Earth planned, Mars planned, Mars planned, ");
    EXPECT_EQ(selection.PreviousInHistory(), &scene.Body("Earth"));
    // Going back takes the Earth out of the history, so the Sun, selected at the start, comes
    // next.
    selection.SelectPrevious();
    EXPECT_EQ(selection.SelectedObject(), &scene.Body("Earth"));
    EXPECT_EQ(selection.PreviousInHistory(), &scene.Body("Sun"));
}

TEST(SelectionScript, JumpsToAnotherDateBehindABlackPicture) {
    SceneInTest scene;
    scene.Open();
    const double date = 2451545;
    scene.Selection().SelectObjectFromSearch(&scene.Body("Mars"), SelectTime::Exact(date));
    // Nothing is selected yet: the jump waits until the picture is black, which 55 frames are
    // enough for.
    EXPECT_NE(scene.Selection().SelectedObject(), &scene.Body("Mars"));
    scene.Frames(55);
    EXPECT_EQ(scene.Selection().SelectedObject(), &scene.Body("Mars"));
    // The clock goes on running after the jump, hence a whole day of tolerance.
    EXPECT_NEAR(Sky::TimeManager::Instance().JD(), date, 1);
    scene.Frames(60);
    EXPECT_FALSE(scene.Camera().NoAnimation);
    EXPECT_NEAR(scene.Camera().CameraDistance(), 2.84, 0.01);
}

TEST(SelectionScript, TheLastOfTwoJumpsCounts) {
    SceneInTest scene;
    scene.Open();
    scene.Selection().SelectObjectFromSearch(&scene.Body("Mars"), SelectTime::Exact(2451545));
    // After 0.4 s the first jump is still waiting for the black picture, so the second one has to
    // replace it.
    scene.Frames(20);
    scene.Selection().SelectObjectFromSearch(&scene.Body("Venus"), SelectTime::Exact(2460000));
    scene.Frames(130);
    EXPECT_EQ(scene.Selection().SelectedObject(), &scene.Body("Venus"));
    EXPECT_NEAR(Sky::TimeManager::Instance().JD(), 2460000, 10);
    EXPECT_FALSE(scene.Camera().NoAnimation);
}

TEST(SelectTime, AClockThatFollowsThePresentGoesOnUnlessItIsSentElsewhere) {
    SceneInTest scene;
    scene.Open();
    Sky::TimeManager& clock = Sky::TimeManager::Instance();
    const auto followsAfter = [&](const SelectTime& time) {
        // Switched on before each choice, so that an earlier one can't decide the answer.
        clock.SetNowMode(true);
        time.Select(&scene.Body("Mars"));
        return clock.NowMode();
    };
    EXPECT_TRUE(followsAfter(SelectTime::Nothing()));
    EXPECT_TRUE(followsAfter(SelectTime::Now()));
    EXPECT_FALSE(followsAfter(SelectTime::Exact(2451545)));
    // Now keeps a clock in the present if it was there, but doesn't bring back one that runs at a
    // speed of its own.
    clock.SetJDspeed(1);
    SelectTime::Now().Select(&scene.Body("Mars"));
    EXPECT_FALSE(clock.NowMode());
}

TEST(SelectTime, MeetsEverySpacecraftWhereThereIsSomethingToSee) {
    SceneInTest scene;
    scene.Open();
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    for (const char* before : {"1950-01-01", "1969-07-18", "2026-12-26", "2090-01-01"})
        for (Sky::MissionSolarObject* craft : Sky::Objects::Instance().missionObjects) {
            if (craft->id == 0)  // the sleigh
                continue;
            SCOPED_TRACE(craft->name + " from " + before);
            // The wide limits undo those of the craft before, which could otherwise shift the
            // starting date.
            clock.SetJDAndLimits(Astronomy::ParseDate(before), 0, 1e9);
            SelectTime::Nothing().Select(craft);
            const Sky::SolarOrbit& piece = craft->baseObject->OrbitByJD(clock.JD());
            // The piece of the orbit at the chosen date must not be the launch.
            EXPECT_FALSE(dynamic_cast<Astronomy::LaunchBodyMath*>(piece.bodyMath.get()));
            EXPECT_EQ(craft->IsStationaryMission(), piece.orbitType == Sky::SolarOrbit::Stationary);
            // 1 / 1440 of a day is one minute.
            EXPECT_GT(piece.finishJD - clock.JD(), 1 / 1440.0) << "it is gone at once";
            // Time may run by ten minutes a second.
            const double later = std::min(clock.JD() + 0.5, craft->StopJD());
            EXPECT_TRUE(craft->HasModelOn(craft->baseObject->OrbitByJD(later)))
                << "only a dot is left";
            if (!craft->IsStationaryMission()) {
                // On a piece of more than ten days at least half a day must remain; on a short one
                // 0.02 days, about 29 minutes, will do.
                const bool isLong = piece.finishJD - piece.startJD > 10;  // days
                EXPECT_GT(craft->StopJD() - clock.JD(), isLong ? 0.5 : 0.02)
                    << "it falls while people look";
            }
            // Measured from the centre of the body that the piece belongs to, so the craft isn't
            // below its surface.
            EXPECT_GE(craft->baseObject->GetEclipticPosition(clock.JD()).magnitude(),
                      piece.parent->Radius);
        }
}

TEST(SelectTime, MeetsSpacecraftAtTheWorldThatListsThem) {
    constexpr double Near = 300;        // radii of the world,
    constexpr double OrNearKm = 10000;  // for comets
    SceneInTest scene;
    scene.Open();
    KelvaraTimeManager& clock = KelvaraTimeManager::Instance();
    for (const Sky::MissionData& mission : Sky::MissionDataProvider::Instance().AllMissions())
        for (const Sky::ObjectLink& visit : mission.tagLinks) {
            Sky::MissionSolarObject* craft = Sky::Objects::Instance().FindMissionById(mission.id);
            const auto& bodies = Sky::Objects::Instance().solarObjects;
            const auto world = std::ranges::find(bodies, visit.objID, &SolarObject::objString);
            const bool isOnTheWay = mission.name == "Deep Impact impactor";  // all its life
            if (!craft || isOnTheWay || world == bodies.end() || *world == Sky::Objects::sun())
                continue;
            // Every visit starts from the same date with wide limits, whatever the visit before
            // chose.
            clock.SetJDAndLimits(2461400, 0, 1e9);
            SelectTime::Visit(visit.startJD, visit.endJD).Select(craft);
            const auto place = [&](SolarObject& body) {
                // Both places are taken from the Sun, because the craft and the world may move
                // around different parents.
                return body.baseObject->GetHeliocentricEclipticPosition(clock.JD(), false);
            };
            EXPECT_LT(Vector3D::Distance(place(*craft), place(**world)),
                      std::max(Near * (*world)->baseObject->Radius,
                               OrNearKm / Astronomy::AstroConstants::EarthRadiusKM))
                << craft->name << " " << (*world)->name << " " << clock.JD();
        }
}

TEST(SelectTime, IsAKey) {
    // The second number takes no part in the comparison, so it must not enter the hash either:
    // equal keys need equal hashes to be found again.
    EXPECT_EQ(SelectTime::ExactOrNothing(5, 6), SelectTime::ExactOrNothing(5, 7));
    EXPECT_EQ(SelectTime::ExactOrNothing(5, 6).GetHashCode(),
              SelectTime::ExactOrNothing(5, 7).GetHashCode());
    EXPECT_FALSE(SelectTime::Exact(5) == SelectTime::Exact(6));
    // The kind counts as well as the date, so a date of 0 isn't taken for the present.
    EXPECT_FALSE(SelectTime::Exact(0) == SelectTime::Now());
}
