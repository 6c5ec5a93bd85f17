/*
 * Checks the viewer in the full scene: which bodies it follows and where it puts the origin, what
 * is visible from where, and how large and how detailed things are. The follow stack is compared
 * as text, which Stack writes. The tests of size and visibility set the viewer's position by hand
 * and then call InvalidateCaches, since its answers would otherwise still belong to the former
 * place. SceneInTest supplies the scene, and the small body Traveller the spacecraft whose parent
 * changes with the date.
 */
#include "app/core/viewer/SkyViewerScript.h"

#include <gtest/gtest.h>

#include "app/core/state/States.h"
#include "app/core/viewer/SkyObjectExtensions.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using MathLib::Vector3D;
using Sky::SolarObject;

namespace {

// Writes the entries from the selected body upwards, with a comma after the last one too, which
// the expected texts repeat.
std::string Stack() {
    std::string text;
    for (const FollowEntry& entry : SceneInTest::Viewer().FollowStack())
        text += entry->SkyObj->name + " " + entry->Tag + ", ";
    return text;
}

/// Flies a straight way from the Earth to Mars.
struct Traveller {
    Traveller() : earth(SceneInTest::Body("Earth")), mars(SceneInTest::Body("Mars")) {
        const double now = Sky::TimeManager::Instance().JD();
        // Borrows the Earth's orbit for its shape, which doesn't matter here: Place sets the
        // position itself, and what counts is the parent and the span of days.
        const auto segment = [&](SolarObject* parent, double from, double to) {
            auto orbit = std::make_shared<Sky::SolarOrbit>(
                "segment", parent->baseObject.get(), earth.baseObject->orbits()[0]->bodyMath, true,
                earth.baseObject->orbits()[0]->orbit->Accuracy());
            orbit->startJD = now + from;
            orbit->finishJD = now + to;
            return orbit;
        };
        // The spans join without a gap: the Earth until day 10, the Sun until day 20, then Mars.
        base->SetOrbits({segment(&earth, -10, 10), segment(Sky::Objects::sun(), 10, 20),
                         segment(&mars, 20, 100)});
    }
    /// The day decides about its parent.
    void Place(double days, const SolarObject& near, double distance) {
        Sky::TimeManager::Instance().SetJD(start + days);
        // Bodies stay where they were at the start, whatever the day, so that the day decides
        // about the parent and the distance alone about nearness.
        for (SolarObject* body : Sky::Objects::Instance().solarObjects)
            body->realPosition = body->baseObject->GetHeliocentricEclipticPosition(start, false);
        mission.realPosition = near.realPosition + Vector3D{0, distance, 0};
        // A step of 0 climbs nowhere but lets the viewer look again at whom it should follow.
        SceneInTest::Viewer().UpdateFollowedObject(0);
    }

    SolarObject &earth, &mars;
    const double start = Sky::TimeManager::Instance().JD();
    // Stands before the mission, which is built from it.
    std::shared_ptr<Sky::BaseSolarObject> base =
        std::make_shared<Sky::BaseSolarObject>("Traveller", 1);
    Sky::MissionSolarObject mission{209900101, "Traveller", base};
};

}  // namespace

TEST(SkyViewerScript, ClimbsFromBodyToBodyAndToTheStars) {
    const std::pair<const char*, const char*> cases[] = {
        {"Earth", "Earth base, Sun base, Sun solar, Sun star, "},
        {"Sun", "Sun base, Sun star, "},
        {"Charon", "Charon base, Pluto base, Sun base, Sun solar, Sun star, "}};
    SceneInTest scene;
    scene.Open();
    for (const auto& [tag, expected] : cases) {
        scene.Select(tag);
        // The longest stack has five entries, so six steps run past the end in both directions and
        // must do no harm there.
        for (int i = 0; i < 6; ++i)
            scene.Viewer().UpdateFollowedObject(1);
        EXPECT_EQ(Stack(), expected);
        for (int i = 0; i < 6; ++i)
            scene.Viewer().UpdateFollowedObject(-1);
        EXPECT_EQ(Stack(), tag + std::string(" base, "));
        scene.Camera().Flight().StopAnimation();
    }
    // Selecting nothing doesn't end the following: Charon, the last of the cases, is kept.
    scene.Selection().SetSelectedObject(nullptr);
    EXPECT_EQ(scene.Viewer().FollowObject(), &scene.Body("Charon"));
}

TEST(SkyViewerScript, GoesWithASpacecraftFromBodyToBody) {
    SceneInTest scene;
    scene.Open();
    Traveller traveller;
    scene.Selection().SetSelectedObject(&traveller.mission);
    scene.Viewer().UpdateFollowedObject(1);
    EXPECT_EQ(Stack(), "Traveller base, Earth base, ");
    struct Case {
        double day;
        const SolarObject& near;
        double distance;
        const char* stack;
    };
    // The order matters, as each case starts from the stack the one before has left. On day 12 the
    // Sun is the parent, though the Earth is just 100 away. On day 21 it is already Mars, but at
    // 3000 the viewer stays with the Sun and changes at 2000.
    const Case cases[] = {
        {5, traveller.earth, 1000, "Traveller base, Earth base, "},  // far, but still its parent
        {12, traveller.earth, 100, "Traveller base, Sun auto, "},
        {21, traveller.mars, 3000, "Traveller base, Sun auto, "},
        {22, traveller.mars, 2000, "Traveller base, Mars base, "}};  // 20 radii of the Sun
    for (const Case& c : cases) {
        traveller.Place(c.day, c.near, c.distance);
        EXPECT_EQ(Stack(), c.stack) << c.day;
    }
    // The traveller is a local and goes before the scene does, so neither the present nor the
    // previous selection may still point to its mission.
    scene.Select("Sun");
    scene.Selection().SetPreviousSelectedObject(nullptr);
    scene.Camera().Flight().StopAnimation();
}

// Where a body stays on the screen while the origin changes its owner.
TEST(SkyViewerScript, MovesTheOriginWithoutMovingTheView) {
    SceneInTest scene;
    scene.Open();
    SkyViewerScript& viewer = scene.Viewer();
    scene.Select("Earth");
    scene.Arrive();
    EXPECT_EQ(viewer.TrackedObject(), &scene.Body("Earth"));
    // The tracked body carries the origin, so its own position is practically zero.
    EXPECT_LT(scene.Body("Earth").position.magnitude(), 1e-9);
    scene.Camera().NoAnimation = true;
    scene.Select("Mars");
    scene.Frames(1);  // The camera jumps at its end; the origin follows in the next frame.
    // The first of these frames hands the origin from the Earth to Mars. The distance has to stay
    // the same through it, or the view would jump.
    for (int i = 0; i < 3; ++i) {
        scene.Frames(1);
        EXPECT_NEAR(Vector3D::Distance(viewer.Position(), scene.Body("Mars").position), 2.84, 0.01)
            << i;
    }
    EXPECT_EQ(viewer.TrackedObject(), &scene.Body("Mars"));
}

TEST(SkyViewerScript, ShowsWhatIsLargeEnough) {
    SceneInTest scene;
    scene.Open();
    SkyViewerScript& viewer = scene.Viewer();
    SolarObject& earth = scene.Body("Earth");
    // How far away its orbit is so many pixels high
    const auto look = [&](double pixels) {
        // Turns the formula for the size round: half the distance gives twice the pixels, at a
        // height of 720. Stepping back against the forward direction keeps the Earth ahead.
        const double radius = viewer.OrbitRadius(earth);
        viewer.SetPosition(earth.position -
                           Vector3D::forward * (radius * 720 / viewer.Tan() / pixels));
        viewer.InvalidateCaches();
    };
    // 19 and 21 enclose the limit of 20 pixels from both sides.
    look(19);
    EXPECT_FALSE(viewer.IsVisible(earth));
    look(21);
    EXPECT_FALSE(viewer.PixelOrbitSize(earth) < 20);
    EXPECT_TRUE(viewer.IsVisible(earth));

    // Inside other planets nothing is to be seen of them.
    for (const auto& [tag, visible] : {std::pair{"Earth", true}, {"Venus", false}}) {
        viewer.SetPosition(scene.Body(tag).position);
        viewer.InvalidateCaches();
        EXPECT_EQ(viewer.IsVisible(scene.Body(tag)), visible) << tag;
    }

    // Comets only when they are selected
    SolarObject& comet =
        dynamic_cast<SolarObject&>(*Sky::Objects::Instance().map[Sky::SkyObjectType::Comet].at(0));
    EXPECT_FALSE(viewer.IsVisible(comet));
    // What isn't visible has no size either.
    EXPECT_EQ(viewer.PixelSize(comet), 0);
    // Nothing but the selection changes here; the viewer stays where it is.
    scene.Selection().SetSelectedObject(&comet);
    viewer.InvalidateCaches();
    EXPECT_TRUE(viewer.IsVisible(comet));
    EXPECT_GT(viewer.PixelSize(comet), 0);
}

// They would stand beside the Sun, which is a star among others there.
TEST(SkyViewerScript, ShowsNoSpacecraftAndNoPlanetFromAnotherStar) {
    SceneInTest scene;
    scene.Open();
    scene.Camera().NoAnimation = true;
    const auto find = [](const char* name) {
        return Sky::Objects::Instance().SkyObjectByAnyName(name);
    };
    // The look from the Earth comes first as a check: without it, names that are hidden from
    // everywhere would pass too.
    for (const auto& [from, isSeen] : {std::pair{"Earth", true}, {"Sirius", false}}) {
        scene.Selection().SetSelectedObject(find(from));
        scene.Frames(3);
        EXPECT_EQ(scene.Viewer().IsVisible(*find("Pioneer 10")), isSeen) << from;
        EXPECT_EQ(scene.Viewer().IsVisible(scene.Body("Ninth")), isSeen) << from;
    }
}

TEST(SkyViewerScript, PointsGrowWithTheWindow) {
    SceneInTest scene;
    scene.Open();
    for (const char* name : {"Mars", "M13"}) {
        const auto sizeAt = [&](int height) {
            // The width goes along, 1280 for 720 and 2560 for 1440, so the shape of the view stays
            // and just the number of pixels doubles.
            Engine::Screen::SetSize(height * 16 / 9, height);
            scene.Frames(2);
            return scene.Viewer().PixelSize(*Sky::Objects::Instance().SkyObjectByAnyName(name));
        };
        const float before = sizeAt(720);
        // Asks for less than the full factor of 2, as a point need not grow quite in proportion.
        EXPECT_GT(sizeAt(1440), 1.6f * before) << name;
    }
}

TEST(SkyViewerScript, ChoosesDetailBySize) {
    SceneInTest scene;
    scene.Open();
    SkyViewerScript& viewer = scene.Viewer();
    SolarObject& sun = scene.Body("Sun");
    // Pairs close to each other enclose the borders, such as 31 and 33 or 383 and 385. Beyond the
    // last one the level stays at 5, however large the Sun is.
    const std::pair<double, int> cases[] = {{31, 0},  {33, 1},  {65, 2},   {383, 2},
                                            {385, 3}, {769, 4}, {1537, 5}, {9999, 5}};
    for (const auto& [pixels, level] : cases) {
        // The distance at which the Sun's radius takes up so many pixels.
        const double distance = viewer.SurfaceRadius(sun) * 720 / viewer.Tan() / pixels;
        viewer.SetPosition(sun.position - Vector3D::forward * distance);
        viewer.InvalidateCaches();
        EXPECT_EQ(viewer.LODNumber(sun), level) << pixels;
    }
}

TEST(SkyViewerScript, LinesFadeWhenTheyAreSmallOrEdgeOn) {
    SceneInTest scene;
    scene.Open();
    SkyViewerScript& viewer = scene.Viewer();
    SolarObject& mars = scene.Body("Mars");
    // The line's present opacity is 0 and moves by at most 0.1 a frame.
    const auto alpha = [&](const Vector3D& from, double distance) {
        // The viewer stands in the given direction from the Sun and is turned to look back at it.
        viewer.SetPosition(scene.Body("Sun").position + from * distance);
        viewer.SetRotation(MathLib::QuaternionD::FromToRotation(Vector3D::forward, -from));
        viewer.InvalidateCaches();
        return viewer.TrajectoryAlpha(*mars.TrajectoryObject);
    };
    const Vector3D north = Vector3D{0.01, 1, 0}.normalized();
    // The direction from the Sun to Mars lies in the plane of its orbit, so from there the line is
    // seen edge-on.
    const Vector3D inPlane = mars.realPosition.normalized();
    // 0.1 is the first step of fading in, the most that one frame allows. From 1e8, 500 times as
    // far, the orbit is too small for that.
    EXPECT_NEAR(alpha(north, 2e5), 0.1, 1e-6);
    EXPECT_EQ(alpha(inPlane, 2e5), 0);
    EXPECT_EQ(alpha(north, 1e8), 0);
}

TEST(SkyObjectExtensions, FindsTheBodyRoundWhichBothRun) {
    SceneInTest scene;
    struct Case {
        const char *a, *b, *parent;
    };
    // A body counts as its own parent here: the Moon and the Earth meet in the Earth, and Io with
    // itself in Io.
    for (const Case& c : {Case{"Moon", "Earth", "Earth"},
                          {"Moon", "Mars", "Sun"},
                          {"Io", "Europa", "Jupiter"},
                          {"Io", "Io", "Io"}})
        EXPECT_EQ(SkyObjectExtensions::GetCommonParent(&scene.Body(c.a), &scene.Body(c.b)),
                  &scene.Body(c.parent))
            << c.a << " " << c.b;
    // Null is allowed and gives null, so callers may pass on an empty selection.
    EXPECT_EQ(SkyObjectExtensions::GetCommonParent(&scene.Body("Moon"), nullptr), nullptr);
    EXPECT_FALSE(SkyObjectExtensions::IsStationar(nullptr));
}
