/*
 * Checks the scene object that turns a star into a sun with a surface once it looks large enough,
 * and the colours such a sun gets from its spectral type. The colour tests only read the settings
 * for a type. The others put a node into a small runtime, give it a star with Init, and then run
 * frames in which the visibility is updated first and the runtime steps after it. The apparent
 * size is a number the test sets, so no camera is needed.
 */
#include "app/core/stars/StarSceneObject.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/scene/Node.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/Star.h"
#include "sky/model/VisualState.h"
#include "sky/render/surfaces/CoronaSurface.h"
#include "sky/render/surfaces/NewStarSurface.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using namespace Corvane::Kelvara2;
using Engine::Color;
using SkyUtils::SpectralType;

namespace {

// Everything is visible and needed, which leaves the size in pixels as the only thing that decides
// whether the sun is shown.
class StarViewer : public SkyStandIn {
public:
    float pixels = 1;
    float PixelSize(SkyObject&) override { return pixels; }
    bool IsVisible(SkyObject&) override { return true; }
    bool IsNeeded(SkyObject&) override { return true; }
};

class StarSceneObjectTest : public testing::Test {
protected:
    StarSceneObjectTest() {
        Corvane::Dispatcher::Instance();
        VisualState::Current().SupportHiEarth = [] { return true; };
        SkySceneObject::getSorter() = [] { return nullptr; };
        node_ = Engine::Node::Create("Star");
        object_ = node_->Add<StarSceneObject>();
    }

    static void Prepare(Star& star, int32_t HR, float bv) {
        star.HR = HR;
        star.id = HR;
        star.bv = bv;
        // Both stars stand at the same place, so a difference between them comes from number,
        // colour or spectral type.
        star.Place(5, 20, 40);
    }

    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            object_->UpdateVisibility();
            sky_.runtime.Step();
        }
    }

    Engine::Vector3 GlobeColor() {
        // The cast throws when the surface has another type, so a changed model fails the test
        // here instead of giving a wrong colour.
        return dynamic_cast<NewStarSurface&>(*object_->model->GetSurface("Sun2")).detailColor;
    }

    // Declared first, so the runtime is there before the node is made and goes away last.
    SkyInTest sky_{1 / 60.0};
    StarViewer viewer_;
    Star blue_, red_;
    Engine::Node* node_;
    StarSceneObject* object_;
};

}  // namespace

TEST(BaseStarBody, ProminencesAreDimmerThanTheCorona) {
    const auto sun = BaseStarBody::GetColorSettings(SpectralType::G);
    // The prominences of a G star have a quarter of the corona's alpha of 1; for an M star the
    // value is a third.
    EXPECT_EQ(sun.prominenceColor, (Color{0.25f, 0.1125f, 0, 0.25f}));
    EXPECT_EQ(sun.coronaColor.a, 1);
    const auto dwarf = BaseStarBody::GetColorSettings(SpectralType::M);
    EXPECT_NEAR(dwarf.prominenceColor.r, 1 / 3.0f, 1e-6f);
    EXPECT_NEAR(dwarf.prominenceColor.a, 1 / 3.0f, 1e-6f);
}

TEST(BaseStarBody, NoGlobeIsAWhiteDisc) {
    constexpr float BrightestGrains = 5, BrightestGround = 2;
    for (const auto type : {SpectralType::O, SpectralType::B, SpectralType::A, SpectralType::F,
                            SpectralType::G, SpectralType::K, SpectralType::M}) {
        const auto globe = BaseStarBody::GetColorSettings(type);
        const Engine::Vector3 grains = globe.detailColor, ground = globe.detail2Color;
        // White needs all three channels to be bright, so it is enough that the weakest one of the
        // grains stays low. The ground is held to the stricter rule: even its strongest channel
        // has a limit.
        EXPECT_LE(std::min({grains.x, grains.y, grains.z}), BrightestGrains) << int(type);
        EXPECT_LE(std::max({ground.x, ground.y, ground.z}), BrightestGround) << int(type);
    }
}

TEST_F(StarSceneObjectTest, BecomesASunWhenItIsLargeEnough) {
    Prepare(blue_, 1, -0.3f);
    object_->Init(&blue_);
    ASSERT_TRUE(object_->model);
    // At one pixel the model exists but stays hidden, however many frames pass.
    Run(30);
    EXPECT_FALSE(object_->model->GetNode()->ActiveSelf());
    viewer_.pixels = 16;
    Run(30);
    EXPECT_TRUE(object_->model->IsReady());
    EXPECT_TRUE(object_->model->GetNode()->ActiveSelf());
    EXPECT_FLOAT_EQ(object_->model->GetNode()->LocalScale().x, 0.001f);
    // One pixel less than what was enough above, and a single frame is enough to hide the sun
    // again.
    viewer_.pixels = 15;
    Run(1);
    EXPECT_FALSE(object_->model->GetNode()->ActiveSelf());
}

TEST_F(StarSceneObjectTest, IsUsedAgainForOtherStars) {
    Prepare(blue_, 1, -0.3f);
    Prepare(red_, 2, 1.5f);
    red_.spectralType = "M";  // A giant: its colour alone would make it a K star.
    object_->Init(&blue_);
    const StarBody* model = object_->model.Get();
    const Engine::Vector3 blue = GlobeColor();
    viewer_.pixels = 100;
    Run(30);
    // The second star takes over the model of the first, so the pointer stays the same while the
    // colour changes.
    object_->Init(&red_);
    EXPECT_EQ(object_->model.Get(), model);
    // Still 100 pixels large, but Init alone doesn't show the model: no visibility update has run
    // for the new star yet.
    EXPECT_FALSE(model->GetNode()->ActiveSelf());
    EXPECT_NE(GlobeColor(), blue);
    EXPECT_EQ(GlobeColor(), BaseStarBody::GetColorSettings(SpectralType::M).detailColor);
    // Three surfaces as for a single star: using the model again must not add a second set.
    EXPECT_EQ(model->surfacesList.size(), 3u);
    EXPECT_EQ(node_->Name(), red_.Title());

    object_->Init(nullptr);
    EXPECT_EQ(node_->Name(), "empty");
    EXPECT_FALSE(node_->ActiveSelf());
}
