/*
 * Checks which sky objects get a name on the screen, where the name stands and what hides it. The
 * fixture flies to the Earth, lets the scene settle and switches SkyCore off, so that tests can
 * put bodies at chosen pixels and depths. A test then runs enough frames for names to fade in or
 * out and reads the outcome from the script's list of labels, where an alpha of 0 counts as
 * hidden. Tests that need real motion, spacecraft or dates switch SkyCore on again first.
 */
#include "app/screens/captions/CaptionsScript.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/scene/SolarScript.h"
#include "app/core/stars/IFarSky.h"
#include "app/core/state/States.h"
#include "app/core/time/KelvaraTimeManager.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "sky/model/StaticObject.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/render/bodies/SolarSceneObject.h"
#include "tests/app/core/SceneInTest.h"

namespace Corvane::Kelvara2 {
namespace {

using MathLib::Vector3D;
using Sky::SolarObject;

/// The Earth from afar, in the middle of the view. The catalogue stands still, and bodies are where
/// a test puts them.
struct NamesInTest : SceneInTest {
    // The order matters: SkyCore has to run for the flight to the Earth and for the two frames
    // that settle the view, and it is switched off last, so that it no longer moves the bodies
    // that Put places.
    NamesInTest() {
        SkyCore::BreakInitialFlight();
        Select("Earth");
        Arrive();
        LookFromNorth(500);
        Frames(2);
        SkyCore::Instance->SetEnabled(false);
    }
    /// Around on the ecliptic
    void Look(double angle) {
        // The angle is in radians. The hundred frames leave time for names to fade before a test
        // reads them.
        Camera().FixCamera(500, MathLib::QuaternionD::AngleAxis(angle, Vector3D::up), true);
        Frames(100);
    }
    /// Pixels from the middle, by a distance from the camera; so many pixels across.
    void Put(std::string_view tag, float x, float y, double distance, double pixels) {
        SolarObject& body = Body(tag);
        // The length that one pixel covers at this distance: half the height of the view there,
        // divided by the 360 pixels of half a window 720 high. At twice the distance it is twice
        // as long.
        const double unit = Viewer().Tan() * distance / 360;
        body.position = Viewer().Position() + Viewer().Forward() * distance +
                        Viewer().Right() * (x * unit) + Viewer().Up() * (y * unit);
        // The scale is the wanted radius over the radius that the body has at scale 1. For 12
        // pixels the wanted radius is 6 units.
        body.currentRadiusScale =
            static_cast<float>(pixels / 2 * unit / body.SurfaceRadiusAtMaximalZoom());
    }
    // A negative distance puts the body behind the camera, where it neither has a name nor hides
    // one.
    void Remove(std::string_view tag) { Put(tag, 0, 0, -1000, 1); }
    // Null means either that there is no label or that its alpha is 0, so a name that has faded
    // out counts as absent. One that is still fading counts as present, hence the many frames
    // before each check.
    const Caption* Name(std::string_view tag) const {
        for (const auto& [object, text] : names->Labels())
            if (object == &Body(tag) && text->alpha > 0)
                return text.As<Caption>().Get();
        return nullptr;
    }
    int Count(Sky::SkyObjectType type) const {
        return static_cast<int>(std::ranges::count_if(names->Labels(), [&](const auto& label) {
            return label.first->type() == type && label.second->alpha > 0;
        }));
    }

    // Set after the base has been constructed and before the fixture's own constructor body runs,
    // so the base must already have loaded the scene with the script in it.
    Engine::Ref<CaptionsScript> names = Engine::Node::FindFirst<CaptionsScript>();
};

TEST(CaptionsScript, NamesFadeTowardsTheEdgesOfTheScreen) {
    struct Case {
        float screen, place, border, alpha;
    };
    // With a border of 12 on a screen of 1000 a name is gone from 988 on and fades over the 12
    // pixels before that: at 982 it has 6 of 12 left, which is 0.5. The near side mirrors this. A
    // screen of size 0 gives 0.
    const Case cases[] = {
        {1000, 500, 12, 1},    {1000, 960, 12, 1}, {1000, 40, 12, 1},
        {1000, 982, 12, 0.5f}, {1000, 988, 12, 0}, {1000, 995, 12, 0},
        {1000, 5, 12, 0},      {1000, -50, 12, 0}, {0, 0, 12, 0},
    };
    for (const Case& c : cases)
        EXPECT_NEAR(CaptionsScript::CalculateAlphaFromScreenPosition(c.screen, c.place, c.border),
                    c.alpha, 1e-3)
            << c.place << " of " << c.screen;
}

TEST(CaptionsScript, NamesKeepClearOfRoundCorners) {
    NamesInTest scene;
    // The middle of the view is 360 above the lower edge, so the Moon is 80 above it and its name,
    // which stands below the disc, is closer still. That is enough room until 60 of those pixels
    // become unsafe.
    scene.Put("Moon", 0, -280, 400, 4);
    scene.Frames(60);
    EXPECT_TRUE(scene.Name("Moon"));
    Engine::DeviceProfile::Current().unsafeBorder = {0, 0, 0, 60};
    scene.Frames(60);
    EXPECT_FALSE(scene.Name("Moon"));
}

TEST(CaptionsScript, NamesGiveWayToOtherText) {
    NamesInTest scene;
    scene.Put("Venus", 100, 50, 300, 12);
    // The last round makes no claim on the place and expects the name back, so a claim must not
    // outlast the frames in which it is made.
    for (const bool isTaken : {false, true, false}) {
        for (int i = 0; i < 60; ++i) {
            if (isTaken)
                scene.names->KeepClear({130, 40}, {50, 20});
            // The claim comes before the step, since the step is what decides about the names. It
            // is repeated for each frame.
            scene.Frames(1);
        }
        EXPECT_EQ(scene.Name("Venus") == nullptr, isTaken);
    }
}

TEST(CaptionsScript, NamesStandBelowTheirDiscs) {
    NamesInTest scene;
    // Pixels across, and from the disc's middle to the name's
    const std::pair<double, float> cases[] = {{12, 12}, {18, 18}, {100, 62}};
    // Small discs have the name as far below the middle as they are wide. For the disc of 100 it
    // is the radius of 50 and 12 more, so the name clears the edge.
    for (const auto& [pixels, way] : cases) {
        scene.Put("Venus", 100, 50, 300, pixels);
        scene.Frames(40);
        const Caption* name = scene.Name("Venus");
        ASSERT_NE(name, nullptr);
        EXPECT_EQ(name->alpha, 1);
        EXPECT_NEAR(name->position.x, 100, 0.5) << pixels;
        // As y points up, below means less: for the disc of 100 the name is expected at 50 - 62 =
        // -12.
        EXPECT_NEAR(name->position.y, 50 - way, 0.5) << pixels;
    }
}

TEST(CaptionsScript, ANearerBodyHidesWhatLiesBehindIt) {
    NamesInTest scene;
    // Venus has a radius of 50 pixels around (150, 0). Mars at (160, 20) is 22 pixels from that
    // middle, so it is hidden at distance 400 and shown at 200, in front of Venus. At (230, 20) it
    // is 82 pixels away and shown although it is farther.
    scene.Put("Venus", 150, 0, 300, 100);
    struct Case {
        float x;
        double distance;
        bool isShown;
    };
    const Case cases[] = {{160, 400, false}, {160, 200, true}, {230, 400, true}};
    for (const Case& c : cases) {
        scene.Put("Mars", c.x, 20, c.distance, 4);
        scene.Frames(40);
        EXPECT_EQ(scene.Name("Mars") != nullptr, c.isShown) << c.x << " at " << c.distance;
    }
}

TEST(CaptionsScript, ALongBodyHidesWhatLiesBehindItsEnds) {
    NamesInTest scene;
    // The comet has to be reached and drawn in the usual way before its shape can be measured.
    // Then SkyCore stops, and both the comet and the view stay as measured.
    SkyCore::Instance->SetEnabled(true);
    scene.Select("1P_Halley");
    scene.Arrive();
    scene.LookFromNorth(0.01);
    scene.Frames(60);
    SkyCore::Instance->SetEnabled(false);
    SolarObject& comet = scene.Body("1P_Halley");
    SkyViewerScript& viewer = scene.Viewer();
    const auto& shown = *SkyCore::solar->GetSolarSceneObject(&comet)->surfaceBody;
    // The model's own x axis, turned into the world, is taken as the long one. The dot products
    // below give its parts to the right and upwards on the screen.
    const Vector3D longAxis = shown.bodyObject->Rotation() * Vector3D::right;
    const double x = Vector3D::Dot(longAxis, viewer.Right());
    const double y = Vector3D::Dot(longAxis, viewer.Up());
    const double length = std::hypot(x, y);
    // The axis has length 1, so this is the share of it that is seen from the side. If it pointed
    // at the viewer, the comet would look round and the cases would prove nothing.
    ASSERT_GT(length, 0.9) << "its side is to be seen";

    // Dividing by length makes up for the foreshortened axis: (x, y) times away is 1.2 radii long,
    // with half of PixelSize as the radius. A round disc of that radius would hide none of the
    // four places.
    const double away = 1.2 * viewer.PixelSize(comet) / 2 / length;
    // The first two places lie along the long axis, one beyond each end. The other two are the
    // same vector turned by a quarter, equally far out but beside the body, so only the shape can
    // make the difference.
    const std::pair<Vector3D, bool> cases[] = {
        {{x, y, 0}, false}, {{-x, -y, 0}, false}, {{-y, x, 0}, true}, {{y, -x, 0}, true}};
    for (const auto& [way, isShown] : cases) {
        scene.Put("Venus", float(way.x * away), float(way.y * away), 300, 4);
        scene.Frames(40);
        EXPECT_EQ(scene.Name("Venus") != nullptr, isShown) << way.x << " " << way.y;
    }
}

TEST(CaptionsScript, AStarsNameDoesntLieAcrossADisc) {
    NamesInTest scene;
    scene.Frames(60);
    const auto star = std::ranges::find_if(scene.names->Labels(), [](const auto& label) {
        return label.first->type() == Sky::SkyObjectType::Star && label.second->alpha > 0.2f;
    });
    ASSERT_NE(star, scene.names->Labels().end());
    // The object's address and a copy of the place are kept, because the list of labels may change
    // in the frames below and the iterator must not be used after them.
    const Sky::SkyObject* named = star->first;
    const Engine::Vector2 place = star->second.As<Caption>()->position;
    // Venus has a radius of 20 here. Put 40 below the middle of the name, its upper edge is 20
    // away from it; put 22 below, the edge is only 2 away and the disc reaches into the text.
    for (const auto& [below, isShown] : {std::pair{40.0f, true}, {22.0f, false}}) {
        scene.Put("Venus", place.x, place.y - below, 300, 40);
        scene.Frames(60);
        const bool hasName = std::ranges::any_of(scene.names->Labels(), [&](const auto& label) {
            return label.first == named && label.second->alpha > 0;
        });
        EXPECT_EQ(hasName, isShown) << below;
    }
}

TEST(CaptionsScript, AStarThatSomebodyVisitsHidesTheNamesBehindIt) {
    NamesInTest scene;
    SkyCore::Instance->SetEnabled(true);
    const auto& stars = Sky::Objects::Instance().map.at(Sky::SkyObjectType::Star);
    const auto found = std::ranges::find_if(
        stars, [](Sky::SkyObject* star) { return star->Title() == "Proxima"; });
    ASSERT_NE(found, stars.end());
    Sky::SkyObject* star = *found;
    scene.Selection().SetSelectedObject(star);
    scene.Arrive();
    scene.Frames(100);
    const float radius = scene.Viewer().PixelSize(*star) / 2;
    // The star must fill a good part of the view, and the next line wants some names of stars
    // left, or the loop below would have nothing to prove.
    ASSERT_GT(radius, 200);
    EXPECT_GT(scene.Count(Sky::SkyObjectType::Star), 0);
    for (const auto& [object, text] : scene.names->Labels()) {
        const Engine::Vector2 place = text.As<Caption>()->position;
        // The star is in the middle of the view and places are measured from there, so the length
        // of a place is its distance from the star's centre. Labels inside the disc may exist, but
        // only with an alpha of 0.
        EXPECT_TRUE(text->alpha == 0 || place.Length() > radius) << object->tag();
    }
}

TEST(CaptionsScript, OfNamesThatMeetTheMostImportantIsShown) {
    NamesInTest scene;
    struct Case {
        std::vector<const char*> nearestFirst;
        const char* shown;
    };
    // Two planets in both orders show that the nearer one wins among equals. In the other three
    // the nearer body is a moon or a dwarf planet, and the farther one wins by its rank.
    const Case cases[] = {{{"Venus", "Mars"}, "Venus"},
                          {{"Mars", "Venus"}, "Mars"},
                          {{"Europa", "Jupiter"}, "Jupiter"},
                          {{"Charon", "Pluto"}, "Pluto"},
                          {{"Ceres", "Mars"}, "Mars"}};
    for (const Case& c : cases) {
        double distance = 300;
        for (const char* tag : c.nearestFirst)
            scene.Put(tag, 150, 0, distance += 50, 4);
        scene.Frames(60);
        // The tag is a std::string so that the comparison with c.shown is one of text and not of
        // pointers.
        for (const std::string tag : c.nearestFirst)
            EXPECT_EQ(scene.Name(tag) != nullptr, tag == c.shown) << tag;
        // Both go behind the camera again, or they would compete with the bodies of the next case
        // at the same place.
        for (const char* tag : c.nearestFirst)
            scene.Remove(tag);
    }
    // Jupiter comes before its moon, the moon before the farther Venus, and Venus before Jupiter.
    scene.Put("Europa", 150, 0, 300, 4);
    scene.Put("Venus", 150, 0, 350, 4);
    scene.Put("Jupiter", 150, 0, 400, 4);
    scene.Frames(60);
    // The preferences form a ring, so the test leaves open who wins. It asks that the choice ends
    // with exactly one name, neither none nor two that overlap.
    EXPECT_EQ(!!scene.Name("Europa") + !!scene.Name("Venus") + !!scene.Name("Jupiter"), 1);
}

TEST(CaptionsScript, ConstellationsAndTheFiveBrightestGalaxiesAreNamedWhileTheSkyShowsThem) {
    using enum Sky::SkyObjectType;
    NamesInTest scene;
    const auto* galaxy =
        dynamic_cast<Sky::StaticObject*>(Sky::Objects::Instance().SkyObjectByTag("M87"));
    scene.Camera().FixCamera(500, MathLib::QuaternionD::LookRotation(galaxy->direction), true);
    scene.Frames(120);
    EXPECT_EQ(scene.Count(DeepSpace), 5) << "of the Virgo cluster";
    std::vector<std::string> constellations;
    for (const auto& [object, text] : scene.names->Labels())
        if (object->type() == Constellation && text->alpha > 0)
            constellations.push_back(text->Text());
    EXPECT_THAT(constellations, testing::Contains("VIRGO"));

    struct Case {
        const char* name;
        // A reference to the setting itself, so that the loop can switch it through the case.
        bool& setting;
        bool hides;
    };
    // Each setting is put to the value that hides the names and then to its opposite, which brings
    // them back. The next case thus starts with the names shown, and a failure points at one
    // setting.
    for (const Case& c : {Case{"stars can't be selected", States::isStarsSelectable, false},
                          Case{"orrery", States::isOrreryMode, true},
                          Case{"no names", States::isCaptions, false}}) {
        c.setting = c.hides;
        scene.Frames(120);
        EXPECT_EQ(scene.Count(DeepSpace) + scene.Count(Constellation), 0) << c.name;
        c.setting = !c.hides;
        scene.Frames(120);
        EXPECT_EQ(scene.Count(DeepSpace), 5) << "again after: " << c.name;
    }
}

TEST(CaptionsScript, TheConstellationThatPeopleLookAtIsNamedBesideThePlanet) {
    NamesInTest scene;
    const float earth = scene.Viewer().PixelSize(scene.Body("Earth")) / 2;
    // Twenty steps of 18 degrees make one full turn.
    for (int i = 0; i < 20; ++i) {
        scene.Look(i * std::numbers::pi / 10);
        const Sky::SkyObject* lit = SkyCore::farSky->LitConstellation();
        ASSERT_NE(lit, nullptr) << i;
        // The labels are searched by address. The cast gives the projection the same pointer type
        // as lit, which the comparison in find needs.
        const auto name = std::ranges::find(scene.names->Labels(), lit, [](const auto& label) {
            return static_cast<const Sky::SkyObject*>(label.first);
        });
        ASSERT_NE(name, scene.names->Labels().end()) << i;
        EXPECT_EQ(name->second->alpha, 1) << name->second->Text();
        // Places are measured from the middle, where the Earth is, so a name farther out than the
        // Earth's radius has its middle beside the disc.
        EXPECT_GT(name->second->position.Length(), earth) << name->second->Text();
    }
}

TEST(CaptionsScript, NamesOfStarsKeepOffRingsAndSpacecraft) {
    NamesInTest scene;
    SkyCore::Instance->SetEnabled(true);
    scene.Camera().NoAnimation = true;
    SkyViewerScript& viewer = scene.Viewer();
    struct Case {
        SolarObject& followed;
        double within, beyond;  // radii
    };
    // Saturn's rings reach from 1.1 to 2.3 of its radii.
    for (const Case& c : {Case{scene.Body("Saturn"), 1.8, 2.6},
                          Case{*Sky::Objects::Instance().MissionByName("Hayabusa2"), 0.9, 1.2}}) {
        scene.Selection().SetSelectedObject(&c.followed);
        scene.Frames(100);
        const auto& shown = *SkyCore::solar->GetSolarSceneObject(&c.followed)->surfaceBody;
        // The body's own up axis in the world. For Saturn it stands upright on the plane of the
        // rings.
        const Vector3D pole = shown.bodyObject->Rotation() * Vector3D::up;
        // The cross product is at right angles to the pole and to the line of sight. It lies in
        // the plane of the rings and isn't foreshortened, and its length is one radius, so
        // multiples of it are distances in radii: 1.8 falls on the rings, 2.6 outside.
        const Vector3D aside = Vector3D::Cross(pole, viewer.Forward()).normalized() *
                               viewer.SurfaceRadius(c.followed) * c.followed.modelRadius;
        NameCovers covers;
        covers.Find(viewer);
        for (const double radii : {c.within, c.beyond}) {
            const Vector3D place = viewer.WorldToScreenCenteredPoint(
                c.followed.position + aside * radii - viewer.Position());
            // The point comes measured from the middle, while Touch wants it from a corner: 640
            // and 360 are half of a window of 1280 by 720.
            EXPECT_EQ(covers.Touch({640 + float(place.x), 360 + float(place.y)}, {2, 2}),
                      radii == c.within)
                << c.followed.name << " " << radii;
        }
    }
}

TEST(CaptionsScript, ADaylitSkyHasNoNamesOfStars) {
    struct Case {
        const char* craft;
        double jd;
        bool hasNames;
    };
    // Julian days begin at noon, so a fraction of 0.157 is 3 hours and 46 minutes after it, 15:46.
    // Taking off 0.25 gives the six hours before.
    for (const Case& c : {Case{"Spirit", 2455276.157, false},   // 20 March 2010, 15:46
                          {"Spirit", 2455275.907, true},        // six hours before
                          {"Vostok 1", 2437401.7576, false},    // on its way up, at 06:11
                          {"Apollo 11", 2440423.436, true}}) {  // without air
        // A new scene for each case, so that no time, selection or half-faded name is carried
        // over.
        NamesInTest scene;
        SkyCore::Instance->SetEnabled(true);
        scene.Camera().NoAnimation = true;
        scene.Selection().SetSelectedObject(Sky::Objects::Instance().MissionByName(c.craft));
        KelvaraTimeManager::Instance().SetJD(c.jd);
        scene.Frames(200);
        EXPECT_EQ(scene.Count(Sky::SkyObjectType::Star) > 0, c.hasNames) << c.craft << c.jd;
    }
}

TEST(CaptionsScript, WhatPeopleFollowIsNamedBeforeNearerSpacecraft) {
    NamesInTest scene;
    SkyCore::Instance->SetEnabled(true);
    scene.Camera().NoAnimation = true;
    Sky::SkyObject* nearer = Sky::Objects::Instance().MissionByName("Pioneer 11");
    SolarObject* const voyager = Sky::Objects::Instance().MissionByName("Voyager 2");
    for (SolarObject* followed : {voyager, &scene.Body("C_1995 O1 (Hale-Bopp)")}) {
        scene.Selection().SetSelectedObject(followed);
        scene.Frames(3);
        // The selection stays with the body while the view is moved on until it follows the Sun.
        // Only from there can the camera be set so far out that both bodies are in sight.
        while (scene.Followed() != "Sun solar") {
            scene.Viewer().UpdateFollowedObject(1);
            scene.Frames(3);
        }
        // Looking along the line from the nearer craft to the followed body puts the two at almost
        // the same place on the screen, the craft in front. By distance alone its name would win.
        const Vector3D way = followed->position - nearer->position;
        scene.Camera().FixCamera(2e7, MathLib::QuaternionD::LookRotation(way.normalized()), true);
        scene.Frames(100);
        for (const auto& [object, text] : scene.names->Labels()) {
            if (object == followed || object == nearer) {
                EXPECT_EQ(text->alpha > 0, object == followed) << text->Text();
            }
        }
    }
}

TEST(CaptionsScript, SatellitesThatRaceRoundTheEarthHaveNoNames) {
    NamesInTest scene;
    SkyCore::Instance->SetEnabled(true);
    scene.Camera().FixCamera(20, {}, true);
    SkyCore::Instance->blockSpeed = true;
    KelvaraTimeManager& time = KelvaraTimeManager::Instance();
    time.UpdateSpeeds(1 / 24.0);  // at most an hour a second
    // Time stands, runs at full speed and stands again, so the names have to go and also come
    // back.
    for (const float speed : {0.0f, 1.0f, 0.0f}) {
        time.SetProgress(speed);
        scene.Frames(100);
        const int named = scene.Count(Sky::SkyObjectType::Satellite);
        if (speed == 0)
            EXPECT_GT(named, 3);
        else
            EXPECT_LE(named, 2) << "far out they are slow enough";
    }
}

TEST(CaptionsScript, NamesOfStarsStandTenPointsBelowThemInWindowsOfAllSizes) {
    NamesInTest scene;
    for (const int height : {720, 1440}) {
        // Multiplying first keeps the integer division exact: 1280 for 720 and 2560 for 1440.
        Engine::Screen::SetSize(height * 16 / 9, height);
        scene.Frames(100);
        ASSERT_GT(scene.Count(Sky::SkyObjectType::Star), 0) << height;
        for (const auto& [object, text] : scene.names->Labels())
            if (object->type() == Sky::SkyObjectType::Star) {
                const Vector3D way = object->position - scene.Viewer().Position();
                const double star = scene.Viewer().WorldToScreenCenteredPoint(way).y;
                // The caption's centre is counted from the edge of the window and the star from
                // its middle, so half the height comes off before they are compared.
                const double name = text.As<Caption>()->center.y - height / 2.0;
                // Dividing by the scale turns pixels into points: at a scale of 2 the gap is 20
                // pixels and still 10 points.
                EXPECT_NEAR((star - name) / text->PixelScale(), 10, 0.1) << height;
            }
    }
}

TEST(CaptionsScript, NamesAreUsedAgain) {
    NamesInTest scene;
    const Engine::Node& node = *scene.names->GetNode();
    int stars = 0;
    // The angle 0 comes last, and the camera stays there. So stars ends as the count for the very
    // view in which the names are switched off and on below.
    for (const double angle : {3.0, 2.0, 1.0, 0.0}) {
        scene.Look(angle);
        stars = scene.Count(Sky::SkyObjectType::Star);
        EXPECT_LE(stars, 5);
    }
    EXPECT_GT(stars, 0);
    States::isCaptions = false;
    scene.Frames(30);
    EXPECT_TRUE(scene.names->Labels().empty());
    // No label is in use now, so these children are the ones kept for later. Showing the same view
    // again must not add to them.
    const int made = node.ChildCount();
    States::isCaptions = true;
    scene.Frames(30);
    EXPECT_EQ(scene.Count(Sky::SkyObjectType::Star), stars);
    EXPECT_EQ(node.ChildCount(), made);

    SkyCore::Instance->SetEnabled(true);
    scene.Select("Jupiter");
    KelvaraTimeManager::Instance().SetProgress(1);
    // Starts at the number already made, because those nodes remain even if fewer labels are
    // needed from here on.
    size_t most = made;
    for (int i = 0; i < 3000; ++i) {
        scene.Frames(1);
        most = std::max(most, scene.names->Labels().size());
    }
    // Over 3000 frames of changing names the nodes may grow with the most labels in use at one
    // time, plus one, but not with the number of names that came and went.
    EXPECT_LE(node.ChildCount(), static_cast<int>(most) + 1);
}

}  // namespace
}  // namespace Corvane::Kelvara2
