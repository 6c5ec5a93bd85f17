/*
 * Loads the main scene with its catalogue and checks how SolarScript relates bodies, missions and
 * satellites to each other and to their nodes, and how it takes in and drops comets while the
 * scene runs. The fixture loads the scene and steps one frame before a test starts; later steps
 * are the test's own, because a removed comet goes only as frames pass. Bodies, selection and lock
 * are shared through singletons and statics. The last test builds a bare SkyCore instead and reads
 * the errors it logs.
 */
#include "app/core/scene/SolarScript.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/scene/LinkedMission.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/state/LockObjectManager.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Log.h"
#include "engine/runtime/Preferences.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/satellites/SatellitesCollection.h"
#include "sky/render/bodies/SolarSceneObject.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using Sky::EllipticalObject;
using Sky::Objects;
using Sky::SkyObjectType;
using Sky::SolarObject;
using testing::ElementsAre;

namespace {

// Every frame lasts 0.02 s whatever the machine does, so numbers of frames can be read as times:
// 50 are one second.
Engine::Options Fixed() {
    Engine::Options options;
    options.frameTime = 0.02;
    options.offline = true;
    return options;
}

// A null body becomes "-", so a gap in a list shows up in the comparison instead of crashing it.
std::vector<std::string> TagsOf(const std::vector<SolarObject*>& bodies) {
    std::vector<std::string> tags;
    for (SolarObject* body : bodies)
        tags.push_back(body ? body->tag() : "-");
    return tags;
}

/// The real scene with the real catalogue.
class SolarScriptTest : public testing::Test {
protected:
    static SolarScript& LoadMain(Engine::Runtime& runtime) {
        Engine::Scenes::Load("Main");
        // The scene's scripts need a frame to start before SkyCore::solar can be handed out.
        runtime.Step();
        return *SkyCore::solar;
    }

    static SolarObject* Body(const char* tag) { return Objects::Instance().SolarObjectByTag(tag); }
    static EllipticalObject Comet(int32_t id, SkyObjectType type = SkyObjectType::Comet) {
        // A copy of a real row, so the orbit is a usable one; only the id, type and name are
        // replaced.
        EllipticalObject row = Sky::ObjectsDB::EllipticalObjects().front();
        row.id = id;
        row.type = type;
        row.name = "Test " + std::to_string(id);
        return row;
    }
    static SolarObject* Find(int32_t id) { return Objects::Instance().FindSolarObjectById(id); }

    // Must stay before solar_: members are initialized in the order of their declaration, and
    // loading the scene needs the runtime.
    Engine::Runtime runtime_{Fixed()};
    SolarScript& solar_ = LoadMain(runtime_);
};

}  // namespace

TEST_F(SolarScriptTest, KnowsFamilies) {
    EXPECT_THAT(TagsOf(solar_.GetMoons(Body("Earth"))), ElementsAre("Moon"));
    EXPECT_THAT(TagsOf(solar_.GetMoons(Find(9))), ElementsAre("Pluto", "Charon"));
    EXPECT_THAT(TagsOf(solar_.Planets()),
                ElementsAre("Mercury", "Venus", "Earth", "Mars", "Jupiter", "Saturn", "Uranus",
                            "Neptune", "Ninth"));
    EXPECT_THAT(TagsOf(solar_.GetMoons(Body("Sun"))), testing::Not(testing::Contains("Ninth")));
    EXPECT_EQ(solar_.GetParentSolarObject(Body("Titan"), -1), Body("Saturn"));
    EXPECT_EQ(solar_.GetParentSolarObject(Body("Sun"), -1), nullptr);
    // The middle between Pluto and Charon has nothing to show.
    EXPECT_EQ(solar_.GetSolarSceneObject(Find(9)), nullptr);
    EXPECT_EQ(solar_.GetSolarSceneObject(Body("Moon"))->GetNode()->Path(), "/Sky/Solar/moons/Moon");
}

TEST_F(SolarScriptTest, MissionsOfABodyComeBeforeItsSatellites) {
    const std::vector<LinkedMission> missions = solar_.GetMissions(*Body("Earth"));
    ASSERT_FALSE(missions.empty());
    const size_t satellites = solar_.MissionsForEarth().size();
    EXPECT_GT(satellites, 0u);
    // Satellites are exactly the tail of the list. With 10 missions and 4 satellites, 0 to 5 are
    // others and 6 to 9 satellites.
    for (size_t i = 0; i < missions.size(); ++i)
        EXPECT_EQ(missions[i].Mission->type() == SkyObjectType::Satellite,
                  i >= missions.size() - satellites);

    // A category that is loaded again brings no second nodes.
    const int nodes = Engine::Node::FindGlobal("Sky/Solar/satellites")->ChildCount();
    Sky::SatellitesCollection::RefreshNeeded().Raise(SolarScript::MainCategoryName());
    EXPECT_EQ(Engine::Node::FindGlobal("Sky/Solar/satellites")->ChildCount(), nodes);
}

TEST_F(SolarScriptTest, ARemovedCometStaysWhileSomebodyLooksAtIt) {
    constexpr int Id = 1999999;
    // The first list brings rows in and the third takes them away. Two comets arrive, so that one
    // can be selected and the other not.
    solar_.RefreshEllipticals({Comet(Id), Comet(Id + 1)}, {}, {});
    EXPECT_EQ(Engine::Preferences::GetString("SSBCount"), "5");
    SolarObject* comet = Find(Id);
    ASSERT_TRUE(comet && Find(Id + 1));

    SkyCore::selection->SetSelectedObject(comet);
    // Both are removed, but only the unselected one disappears at once.
    solar_.RefreshEllipticals({}, {}, {Comet(Id), Comet(Id + 1)});
    EXPECT_EQ(Find(Id), comet);
    EXPECT_EQ(Find(Id + 1), nullptr);
    // 24 seconds, long enough to show that the selected comet isn't merely removed late.
    for (int i = 0; i < 1200; ++i)
        runtime_.Step();
    const MathLib::Vector3D place = comet->realPosition;
    runtime_.Step();
    EXPECT_NE(comet->realPosition.x, place.x);  // It still moves.

    // Once the selection moves on, the comet must go within the same 24 seconds; the loop ends as
    // soon as it has.
    SkyCore::selection->SetSelectedObject(Objects::earth());
    for (int i = 0; i < 1200 && Find(Id); ++i)
        runtime_.Step();
    EXPECT_EQ(Find(Id), nullptr);
    EXPECT_EQ(solar_.GetSolarSceneObject(comet), nullptr);
    // The history has to let go of it too, or going back would lead to a body that no longer
    // exists.
    EXPECT_NE(SkyCore::selection->PreviousInHistory(), comet);
}

TEST_F(SolarScriptTest, ARowOfAnotherKindIsLoggedAndLeftOut) {
    const Engine::Log::Capture log;
    // The bad row comes first, which shows that the rest of the list is still taken in.
    solar_.RefreshEllipticals({Comet(7777, SkyObjectType::Star), Comet(1999999)}, {}, {});
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
    EXPECT_EQ(Find(7777), nullptr);
    EXPECT_TRUE(Find(1999999));
}

TEST_F(SolarScriptTest, ALockedPlanetOffersItselfAndItsMoons) {
    using namespace LockObjectManager;
    EXPECT_TRUE(IsObjectAvailable(nullptr));
    SetLockObject(Body("Jupiter"));
    const std::pair<const char*, bool> cases[] = {
        {"Jupiter", true}, {"Io", true}, {"Titan", false}, {"Sun", false}};
    for (const auto& [tag, available] : cases)
        EXPECT_EQ(IsObjectAvailable(Body(tag)), available) << tag;
    // No object at all is available only as long as nothing is locked.
    EXPECT_FALSE(IsObjectAvailable(nullptr));
}

TEST(SkyCoreTest, ASceneWithoutItsPartsSaysWhatIsMissing) {
    Engine::Runtime runtime(Fixed());
    // Captures from before the nodes exist, because SkyCore may already complain while it is being
    // added.
    const Engine::Log::Capture log;
    const Engine::Node* other = Engine::Node::Create("SkyViewer");
    Engine::Node::Create("SkyCore")->Add<SkyCore>();
    EXPECT_FALSE(other->ActiveSelf());  // It would stumble over what is missing.
    runtime.Step();
    const auto errors = log.Texts(Engine::LogLevel::Error);
    // One error for each missing part, in this order, and a final one that gives up.
    EXPECT_THAT(errors,
                ElementsAre(testing::HasSubstr("SkyViewer"), testing::HasSubstr("Sky/Solar"),
                            testing::HasSubstr("Selection"), testing::HasSubstr("can't start")));
}
