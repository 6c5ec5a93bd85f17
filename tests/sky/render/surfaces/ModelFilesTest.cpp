// What the catalogue of spacecraft names is there and can be shown.

#include <gtest/gtest.h>

#include <filesystem>

#include "engine/assets/AssetBundle.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture2D.h"
#include "engine/scene/Node.h"
#include "sky/model/SearchIcon.h"
#include "sky/model/database/ObjectsDB.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;

namespace {

/// The radius of what a packaged template shows; 0 when it shows nothing, or only grey.
float ReachOf(const std::string& bundle) {
    // The path is relative, so the tests have to be started in the folder that holds "content".
    const std::filesystem::path file = "content/data/" + bundle + ".bundle";
    if (!std::filesystem::exists(file))
        return 0;
    const auto assets = Engine::Make<Engine::AssetBundle>(std::filesystem::absolute(file));
    // The template is named like its file without the extension: "Missions/Template/Apollo.bundle"
    // holds "Apollo".
    const auto model = assets->LoadAsset<Engine::Template>(file.stem().string());
    if (!model)
        return 0;
    // Looks at the first mesh and the first renderer only, including those on inactive nodes.
    const auto* filter = model->Root().GetInChildren<Engine::MeshFilter>(true);
    const auto* renderer = model->Root().GetInChildren<Engine::MeshRenderer>(true);
    if (!filter || !filter->SharedMesh() || !renderer || !renderer->SharedMaterial() ||
        !renderer->SharedMaterial()->MainTexture())
        return 0;
    float reach = 0;
    // Measures from the model's origin and not from the middle of its mesh, so a shifted model
    // reaches farther. Transforms of nodes are not applied.
    for (const Engine::Vector3& point : filter->SharedMesh()->Vertices())
        reach = std::max(reach, point.Length());
    return reach;
}

class ModelFiles : public testing::Test {
protected:
    SkyInTest sky_{1 / 60.0};
};

}  // namespace

TEST_F(ModelFiles, EverySpacecraftHasAModelInsideItsBall) {
    for (const MissionData& mission : MissionDataProvider::Instance().AllMissions()) {
        const bool isSatellite = mission.type == "Satellite";
        // Satellites are stored by level of detail and the finest name is taken here; Santa has a
        // folder of its own, and other craft have one file each.
        const std::string bundle = isSatellite ? "Satellites/Template/" + mission.model + "_00"
                                   : mission.model == "Santa"
                                       ? "Santa/Template/Santa"
                                       : "Missions/Template/" + mission.model;
        // Beside their asteroids, two craft are drawn far smaller than others.
        const bool isTiny = mission.name == "Hayabusa2" || mission.name == "OSIRIS-REx";
        // Craft must reach between 0.6 and 1, the tiny ones between 0.006 and 0.01. The lower
        // bound also catches missing files, for which ReachOf gives 0.
        const float radius = isTiny ? 0.01f : 1;
        EXPECT_LE(ReachOf(bundle), radius) << mission.name;
        EXPECT_GT(ReachOf(bundle), 0.6f * radius) << mission.name;
        EXPECT_TRUE(LoadSearchIcon(mission.Icon())) << mission.Icon();
        // A satellite makes do with the icon of its record, while other missions need one under
        // their own name too.
        EXPECT_TRUE(isSatellite || LoadSearchIcon("Missions/" + mission.name)) << mission.name;
    }
    EXPECT_GT(ReachOf("Santa/Template/Santa"), 0.6f);  // Also outside of its season
}

TEST_F(ModelFiles, LandedCraftHaveAGroundToStandOn) {
    int landed = 0;
    // The list of mission objects is filled from the provider here, before the loop reads it.
    Objects::Instance().FillMissionsFromProvider(MissionDataProvider::Instance());
    for (MissionSolarObject* mission : Objects::Instance().missionObjects) {
        if (!mission->StationaryOrbit)
            continue;
        std::string ground = mission->StationaryOrbit->parent->Name;
        // A slash in a body's name would be taken for a folder, so a name like "A/B" is looked up
        // as "A_B".
        std::replace(ground.begin(), ground.end(), '/', '_');
        // Landings on the Earth and on asteroids end a mission.
        if (!mission->IsStationaryMission())
            continue;
        ++landed;
        // The ground has to extend well beyond the craft, whose model stays within a radius of 1.
        EXPECT_GT(ReachOf("Lands/Template/" + ground), 3) << mission->name << " on " << ground;
        const auto model = ObjectsDB::MissionModelTag(mission->id, *mission->StationaryOrbit);
        EXPECT_TRUE(Engine::Resources::Load<Engine::Texture2D>("Textures/Sky/Shadows/" +
                                                               model.value_or("")))
            << mission->name << " has no shadow";
    }
    // Keeps the test from passing when the conditions above skip nearly all missions.
    EXPECT_GT(landed, 25);
}

TEST_F(ModelFiles, SmallBodiesHaveTheirShapes) {
    // Bodies with irregular shapes may stick out far beyond a radius of 1, so the upper bound is
    // wider than for craft. Both levels have to keep to it, or the body would change its size when
    // the level changes.
    for (const char* body :
         {"Asteroids/Template/Eros", "Asteroids/Template/Vesta", "Asteroids/Template/Bennu",
          "Asteroids/Template/Ryugu", "Asteroids/Template/Default_Asteroid",
          "Dwarfs/Template/Default_Dwarf", "Dwarfs/Template/Ceres",
          "Comets/Template/67P_Churyumov-Gerasimenko", "Comets/Template/9P_Tempel"}) {
        for (const char* level : {"_00", "_02"}) {
            EXPECT_GT(ReachOf(std::string(body) + level), 0.9f) << body << level;
            EXPECT_LT(ReachOf(std::string(body) + level), 2.4f) << body << level;
        }
    }
}
