// Layers of spacecraft, comets and asteroids, without a graphics context.

#include <gtest/gtest.h>

#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/PathManager.h"
#include "sky/model/SkyCoreBase.h"
#include "sky/model/TimeManager.h"
#include "sky/model/missions/MissionDataProvider.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "sky/model/satellites/SatelliteSolarObject.h"
#include "sky/render/bodies/SolarBody.h"
#include "sky/render/bodies/SolarBodyProvider.h"
#include "sky/render/surfaces/ComaSurface.h"
#include "sky/render/surfaces/CometSurface.h"
#include "sky/render/surfaces/CometTailSurface.h"
#include "sky/render/surfaces/FakeLandSurface.h"
#include "sky/render/surfaces/MissionSurface.h"
#include "sky/render/surfaces/SmallBodyTemplates.h"
#include "sky/studio/BodyViewer.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane;
using namespace Corvane::Sky;
using MathLib::Vector3D;
using Source = ResourceSourceType;

namespace {

// Takes the first record that has both this name and orbit data; one without an orbit is passed
// over. The caller owns the result, and an unknown name throws, which fails the test at once.
std::unique_ptr<MissionSolarObject> Mission(const std::string& name) {
    for (MissionData& record : MissionDataProvider::Instance().AllMissions())
        if (record.name == name && record.OrbitData)
            return MissionSolarObject::CreateFromMissionData(record);
    throw std::runtime_error("no mission is called " + name);
}

/// Answers what a test wants to hear.
struct Place : IBodyProvider {
    // Tests change these two between calls, and the layers see the change at their next update.
    // The light's position is derived from its direction, so both stay consistent.
    Vector3D position, light{1, 0, 0};

    // Comes back as the level that a satellite's loader asks for.
    int LODNumber() override { return 2; }
    void CalculateMatrix(Engine::Matrix4x4&, Engine::Node&) override {}
    Vector3D Position() override { return position; }
    MathLib::QuaternionD Rotation() override { return {}; }
    Vector3D LightPosition() override { return light * 1e4; }
    Vector3D LightDirection() override { return light; }
    float PixelSize() override { return 100; }
    double SurfaceRadius() override { return 0.001; }
    double Radius() override { return 0.001; }
    float CurrentRadiusScale() override { return 1; }
    bool UseFakeDistance() override { return false; }
};

class CraftSurfaces : public testing::Test {
protected:
    CraftSurfaces() {
        Dispatcher::Instance();
        viewer_.Show(2451545);
        body_ = Engine::Node::Create("Body")->Add<SolarBody>();
        PathManager& paths = PathManager::Current();
        // A fixed prefix makes the expected paths independent of where content is installed. Tests
        // that load real files through such a path have to clear it.
        paths.CometSurfacePathPrefix = paths.AsteroidSurfacePathPrefix =
            paths.DwarfSurfacePathPrefix = [] { return std::string("prefix"); };
        paths.FakelandSurfacePathPrefix = [](SolarObject&) { return std::string("prefix"); };
    }

    // Builds a layer as a child of the body and initializes it. The body needs its object first,
    // and the loader needs its path before the layer's Init, which replaces that path with the
    // final one. A further call gives the same body another object, so earlier layers should no
    // longer be updated.
    template <class T>
    T& Layer(SolarObject& object, const std::string& path) {
        body_->Init(&object, place_, nullptr);
        Engine::Node* node = Engine::Node::Create("Layer", body_->GetNode());
        auto* loader = node->Add<TemplateResourceLoaderObject>();
        loader->sourcePath = path;
        T* layer = node->Add<T>();
        layer->templateLoader = loader;
        layer->Init(body_);
        return *layer;
    }

    template <class T>
    std::string PathOf(SolarObject& object, const std::string& path) {
        return Layer<T>(object, path).templateLoader->sourcePath;
    }

    // Declared first, so that the model exists before the viewer looks up the Earth, and outlives
    // the viewer at the end.
    SkyInTest sky_{1 / 60.0};
    BodyViewer viewer_{SkyInTest::Body("Earth")};
    // Shared with the body, so that a test can move the body or its light after Init.
    std::shared_ptr<Place> place_ = std::make_shared<Place>();
    SolarBody* body_;
};

}  // namespace

TEST_F(CraftSurfaces, EachKindHasItsOwnPath) {
    SolarObject& vesta = SkyInTest::Body("Vesta");
    // The folder stands between the prefix and the body's name. The closing underscore leaves room
    // for a level of detail, as in "_00".
    EXPECT_EQ(PathOf<AsteroidTemplateSurface>(vesta, "A/B"), "prefix/A/B/Vesta_");
    EXPECT_EQ(PathOf<DefaultAsteroidTemplateSurface>(vesta, "A/B"), "prefix/A/B/Default_Asteroid_");
    EXPECT_EQ(PathOf<DefaultDwarfTemplateSurface>(SkyInTest::Body("Quaoar"), "Dwarfs"),
              "prefix/Dwarfs/Default_Dwarf_");
    // The same class serves both dwarfs: Ceres has a model of its own, while Quaoar falls back to
    // the common one.
    EXPECT_EQ(PathOf<DefaultDwarfTemplateSurface>(SkyInTest::Body("Ceres"), "Dwarfs"),
              "prefix/Dwarfs/Ceres_");
    EXPECT_EQ(PathOf<CometTemplateSurface>(SkyInTest::Body("67P_Churyumov-Gerasimenko"), "Comets"),
              "prefix/Comets/67P_Churyumov-Gerasimenko_");

    const auto apollo = Mission("Apollo 11");
    auto& craft = Layer<MissionSurface>(*apollo, "Missions");
    EXPECT_EQ(craft.templateLoader->sourcePath, "Missions/Apollo");
    EXPECT_EQ(craft.templateLoader->sourceType, Source::StreamingAssetsAssetBundle);
    // Craft come in a single level, so the loader gets no function to ask for one, and the path
    // has no closing underscore.
    EXPECT_FALSE(craft.templateLoader->NeededLOD);
    // The ground is named after the body landed on, not after the craft.
    EXPECT_EQ(PathOf<FakeLandSurface>(*apollo, "Lands"), "prefix/Lands/Moon");

    // The tag is read when a layer is initialized, so each assignment counts for the layers made
    // after it. This one replaces the folder as well as the model; an empty tag falls back to a
    // number within the given folder.
    SkyCoreBase::Instance().ModelTag = [](MissionSolarObject*) { return std::string("Santa"); };
    EXPECT_EQ(PathOf<MissionSurface>(*apollo, "Missions"), "Santa/Santa");
    SkyCoreBase::Instance().ModelTag = [](MissionSolarObject*) { return std::string(); };
    EXPECT_EQ(PathOf<MissionSurface>(*apollo, "Missions"), "Missions/196905903");

    // Two-line elements are read by column, so the runs of spaces in these strings matter.
    SatelliteSolarObject station(
        25544, "ISS", "1 25544U 98067A   24001.50000000  .00016717  00000-0  10270-3 0  9993",
        "2 25544  51.6400 208.9163 0006703  69.9862  25.2906 15.49560000 10009");
    SkyCoreBase::Instance().ModelTag = [](MissionSolarObject*) { return std::string("25544"); };
    auto& satellite = Layer<MissionSurface>(station, "Missions");
    EXPECT_EQ(satellite.templateLoader->sourcePath, "Satellites/25544_");
    // Unlike other craft, a satellite has levels of detail, and the number comes from the place
    // given to the body.
    EXPECT_EQ(satellite.templateLoader->NeededLOD(), 2);
}

TEST_F(CraftSurfaces, CometsWithoutFilesOfTheirOwnLookAlike) {
    for (const auto& [type, path] : {std::pair{ModelType::Default, "prefix/Comets/Default"},
                                     {ModelType::Custom, "prefix/Comets/2P_Encke"}}) {
        SolarObject& comet = SkyInTest::Body("2P_Encke");
        // Has to be set before Init, where the layer chooses between the common files and those of
        // the comet.
        comet.ObjectModelType = type;
        body_->Init(&comet, place_, nullptr);
        Engine::Node* node = Engine::Node::Create("Comet", body_->GetNode());
        // Nobody hands this loader to the surface, so it must already be on the node when the
        // surface is initialized.
        auto* loader = node->Add<LodResourceLoaderObject>();
        node->Add<CometSurface>()->Init(body_);
        EXPECT_EQ(loader->meshPath, path);
        EXPECT_EQ(loader->texturesPath, path);
    }
}

TEST_F(CraftSurfaces, CraftAreDarkerOverTheNightOfWhatTheyCircle) {
    const auto sputnik = Mission("Sputnik 1");
    const double JD = 2436150;
    viewer_.Show(JD);
    // The observer may stand far from what the camera follows.
    const auto observer =
        SkyCoreBase::Instance().GetNavigatorCenter.Add([] { return Vector3D(0, 1e5, 0); });
    place_->light = {1, 0, 0};
    auto& craft = Layer<MissionSurface>(*sputnik, "Missions");
    craft.LoadResources();
    // Files arrive over several frames. The limit turns a load that never finishes into a failed
    // assertion instead of an endless loop.
    for (int i = 0; i < 100 && !craft.IsReady(); ++i)
        sky_.runtime.Step();
    ASSERT_TRUE(craft.IsReady());
    const auto material =
        craft.GetNode()->GetInChildren<Engine::MeshRenderer>(true)->SharedMaterial();
    // The light stands towards +x, so the craft is over the day side, the border and the night
    // side in turn. The values fit 0.35 - 0.15 * cosine: 0.2 for a cosine of 1, 0.35 for 0 and 0.5
    // for -1. The second component is what remains to 1.
    const struct {
        Vector3D overEarth;
        float dark;
    } cases[] = {{{2, 0, 0}, 0.2f}, {{0, 2, 0}, 0.35f}, {{-2, 0, 0}, 0.5f}};
    for (const auto& [overEarth, dark] : cases) {
        place_->position = Objects::earth()->position + overEarth;
        craft.UpdateMaterial();
        EXPECT_NEAR(material->GetVector("_ShadowIntensity").x, dark, 1e-4f) << overEarth.x;
        EXPECT_NEAR(material->GetVector("_ShadowIntensity").y, 1 - dark, 1e-4f) << overEarth.x;
    }
}

TEST_F(CraftSurfaces, GroundComesInAtTheEndOfTheFlight) {
    const auto apollo = Mission("Apollo 11");
    viewer_.Show(2440424);
    // The fixture's prefix leads to no files, and this test needs the real ground.
    PathManager::Current().FakelandSurfacePathPrefix = nullptr;
    auto& ground = Layer<FakeLandSurface>(*apollo, "Lands");
    ground.LoadResources();
    for (int i = 0; i < 100 && !ground.IsReady(); ++i)
        sky_.runtime.Step();
    ASSERT_TRUE(ground.IsReady());
    const auto material =
        ground.GetNode()->GetInChildren<Engine::MeshRenderer>(true)->SharedMaterial();
    EXPECT_TRUE(material->GetTexture("_ShadowTex")) << "the craft casts no shadow";
    // The alpha rises over the last fiftieth of the flight: at 0.99 half of the way from 0.98 to 1
    // is done, which gives 0.5, and at 0.97 nothing shows yet.
    for (const auto& [flight, alpha] : {std::pair{0.97f, 0.f}, {0.99f, 0.5f}, {1.f, 1.f}}) {
        // The function outlives this turn of the loop, so it keeps its own copy of the number.
        SkyCoreBase::Instance().FlyShift = [flight = flight](SkyObject&) { return flight; };
        ground.UpdateMaterial();
        EXPECT_NEAR(material->GetColor("_Color").a, alpha, 1e-3f) << flight;
    }
}

TEST_F(CraftSurfaces, HazeSurroundsCometsNearTheSunOnly) {
    body_->Init(&SkyInTest::Body("1P_Halley"), place_, nullptr);
    // The body creates this layer itself, which takes an object given by Init beforehand.
    ASSERT_TRUE(body_->AddSurface("Coma", true));
    auto& coma = dynamic_cast<ComaSurface&>(*body_->GetSurface("Coma"));
    for (const auto& [AU, isSeen] : {std::pair{0.6, true}, {1.5, true}, {3.0, false}}) {
        place_->position =
            Objects::sun()->position + Vector3D(0, AU * SolarObject::MaxCometTailDistance, 0);
        coma.UpdateMaterial();
        // Visibility is tested twice, since a renderer that is switched on with zero opacity would
        // show nothing as well.
        EXPECT_EQ(coma.meshRenderer->Enabled(), isSeen) << AU;
        EXPECT_EQ(coma.meshRenderer->OwnMaterial()->GetFloat("_Opacity") > 0, isSeen) << AU;
    }
}

// The parts are put together by hand: a point with its mesh renderer, and below it a line for the
// tail. All of them must be linked before Init.
TEST_F(CraftSurfaces, TailsPointAwayFromTheSun) {
    SolarObject& comet = SkyInTest::Body("1P_Halley");
    body_->Init(&comet, place_, nullptr);
    Engine::Node* node = Engine::Node::Create("Point", body_->GetNode());
    node->Add<Engine::MeshFilter>();
    auto* renderer = node->Add<Engine::MeshRenderer>();
    const auto material = Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/Point"));
    renderer->SetSharedMaterials({material});
    auto* point = node->Add<CometTailSurface>();
    point->meshRenderer = renderer;
    point->scaleDistanceKoef = 20;
    Engine::Node* line = Engine::Node::Create("Tail", node);
    point->tail = line->Add<PlainLineMesh>();
    const auto gas = Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/Tail"));
    point->tail->meshRenderer->SetOwnMaterial(gas);
    point->Init(body_);

    const double AU = SolarObject::MaxCometTailDistance;
    const Vector3D sun = Objects::sun()->position, direction = Vector3D(1, 2, -2).normalized();
    viewer_.fieldOfView = 90;
    for (const double d : {0.3, 0.7, 0.9}) {
        place_->position = sun + direction * (d * AU);
        viewer_.Stand(place_->position, {});
        point->OnFrame();
        ASSERT_TRUE(line->ActiveSelf()) << d;
        // The path runs from the far end at index 0 to the comet at index 7.
        ASSERT_EQ(point->tailPath.size(), 8u);
        const Vector3D tail = point->tailPath[0] - place_->position;
        EXPECT_LT(Vector3D::Angle(tail, direction), 1e-6) << d;
        // For a comet at 0.3 AU the tail may be 0.15 AU long plus one unit, but has to exceed 0.02
        // AU.
        EXPECT_LT(tail.magnitude(), d * AU / 2 + 1) << "it never reaches far beyond the comet";
        EXPECT_GT(tail.magnitude(), 0.02 * AU) << d;
        EXPECT_LT(Vector3D::Distance(point->tailPath[7], place_->position), 1e-6);

        const Engine::Vector4 v = gas->GetVector("_Lag");
        const Vector3D lag(v.x, v.y, v.z);
        const double JD = ShownJD();
        // The lag has no part along the tail, so it bends the tail sideways without making it
        // longer. The next check compares it with one day of the comet's motion, which it must
        // oppose.
        EXPECT_NEAR(Vector3D::Dot(lag, direction), 0, 1e-6) << d;
        EXPECT_LT(Vector3D::Dot(lag, comet.GetPosition(JD + 1, {}) - comet.GetPosition(JD, {})), 0)
            << "dust falls behind";
    }
    // Somebody who sees all planets' orbits sees it, too.
    viewer_.Stand(place_->position + Vector3D(0, 40 * AU, 0), {});
    point->OnFrame();
    EXPECT_GT(Vector3D::Distance(point->tailPath[0], place_->position), AU);
    // In the Sun itself there is no direction away from it, and the limit of 1 AU already counts
    // as too far.
    for (const double d : {0.0, 1.0, 2.0}) {
        place_->position = sun + direction * (d * AU);
        point->OnFrame();
        EXPECT_FALSE(line->ActiveSelf()) << d;
    }
    // The measured model of a tail near the Sun
    float diameter, length;
    // Lengths are returned through the references. The tail shrinks to about a third between 0.3
    // and 1 AU.
    CometTailSurface::CalculateComaParameters(0.3 * AU, diameter, length);
    EXPECT_NEAR(length, 0.0176f, 0.0002f);
    CometTailSurface::CalculateComaParameters(AU, diameter, length);
    EXPECT_NEAR(length, 0.0058f, 0.0001f);
}
