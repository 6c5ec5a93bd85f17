/*
 * Compares the stored meshes of constellation figures with the pairs of stars in the database, and
 * checks that showing the figures leaves nothing in the loader's queue. Both tests make a scene
 * object from the template for each constellation. The first loads the mesh from its bundle and
 * uses the object's image node to turn places in the mesh into directions in the sky. Middles then
 * reduces the mesh to one direction a line.
 */
#include "sky/render/stars/ConstellationSceneObject.h"

#include <gtest/gtest.h>

#include "engine/assets/AssetBundle.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "foundation/Utils.h"
#include "foundation/numbers/MathEx.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/loader/LodResourceLoader.h"
#include "sky/model/Constellation.h"
#include "sky/model/SkyUtils.h"
#include "sky/model/Star.h"
#include "sky/model/database/ObjectsDB.h"
#include "tests/sky/model/SkyInTest.h"

namespace Corvane::Sky {

using Engine::Mesh;
using MathLib::Vector3D;

namespace {

Vector3D DirectionOf(const Star& star) {
    return SkyUtils::RaDecToWorld(star.ra(), star.dec());
}

/// The middles of all ribbons, as the node shows them.
std::vector<Vector3D> Middles(const Mesh& mesh, const Engine::Node& image) {
    // Of every two vertices the first is looked at, and it counts when its u is 0. The normal
    // serves as an offset that is taken off the place. Two ends in a row belong to one line.
    std::vector<Vector3D> ends;
    for (size_t i = 0; i < mesh.Vertices().size(); i += 2)
        if (mesh.Uv()[i].x == 0)
            ends.push_back(Vector3D(image.TransformPoint(mesh.Vertices()[i] - mesh.Normals()[i]))
                               .normalized());
    // The sum of two unit vectors, normalized, points halfway between them.
    std::vector<Vector3D> middles;
    for (size_t i = 0; i + 1 < ends.size(); i += 2)
        middles.push_back((ends[i] + ends[i + 1]).normalized());
    return middles;
}

}  // namespace

TEST(ConstellationSceneObject, EachLineLeadsFromStarToStar) {
    const SkyInTest sky;
    Objects::Instance().FillConstellations();
    ASSERT_EQ(Objects::Instance().constellations.size(), 88u);
    const auto original = Engine::Resources::Load<Engine::Template>("Templates/Sky/Constellation");
    for (Constellation* constellation : Objects::Instance().constellations) {
        auto* node = Engine::Instantiate(original)->Get<ConstellationSceneObject>();
        node->Create(*constellation);
        const std::string file =
            Utils::GetAssetBundlesPath("Constellations/Mesh/" + constellation->model);
        const auto bundle = Engine::Make<Engine::AssetBundle>(file);
        const auto mesh = bundle->LoadAsset<Mesh>(constellation->model);
        ASSERT_TRUE(mesh) << file;
        const std::vector<Vector3D> middles = Middles(*mesh, *node->image);
        const auto figure = ObjectsDB::GetStarsPairs(*constellation);
        // Has to stop the test on a mismatch, as the loop uses the number of middles to index the
        // arcs.
        ASSERT_EQ(middles.size(), figure->arcs.size()) << constellation->name;
        for (size_t i = 0; i < middles.size(); ++i) {
            const auto& [a, b] = figure->arcs[i];
            // Lines are compared by their position in the list, so mesh and database need the same
            // order. Which star of a pair comes first does not change the sum.
            const Vector3D wanted = (DirectionOf(*a) + DirectionOf(*b)).normalized();
            EXPECT_LT(Vector3D::Angle(middles[i], wanted) * MathLib::MathEx::Rad2Deg, 0.01)
                << constellation->name << ", line " << i;
        }
    }
}

TEST(ConstellationSceneObject, WorldsNeedntWaitForFigures) {
    const SkyInTest sky;
    Dispatcher::Instance()->Ensure();
    Objects::Instance().FillConstellations();
    const auto original = Engine::Resources::Load<Engine::Template>("Templates/Sky/Constellation");
    for (Constellation* constellation : Objects::Instance().constellations) {
        auto* node = Engine::Instantiate(original)->Get<ConstellationSceneObject>();
        node->Create(*constellation);
        node->SetImageState(true);
    }
    // No frame is run after the figures are switched on, so a load waiting in the queue would
    // still be seen here.
    EXPECT_FALSE(LodResourceLoader::MainLoader().IsProcessingEnqueuedLoads());
}

}  // namespace Corvane::Sky
