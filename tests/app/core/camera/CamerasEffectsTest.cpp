/*
 * Renders small scenes at 320 by 180 and checks single pixels to pin down how
 * CamerasEffectsManager treats bright colours, blur and extra cameras. The fixture's constructor
 * builds the main camera and the plates; a test then calls AddManager, changes
 * States::isVisualEffects or the device quality, and draws again. The switch and the quality live
 * outside the fixture, and the manager is expected to follow changes to them while it runs.
 * Colours are compared after a whole frame, so these tests cover the result and not the single
 * passes.
 */
#include <gtest/gtest.h>

#include "app/core/camera/CamerasEffectsManager.h"
#include "app/core/state/States.h"
#include "app/demo/SceneEffects.h"
#include "engine/render/Immediate.h"
#include "engine/runtime/DeviceProfile.h"
#include "engine/scene/Node.h"
#include "tests/support/PictureTest.h"

namespace Corvane::Kelvara2 {

using Engine::Camera;
using Engine::Color;
using Engine::Mesh;
using Engine::RenderTarget;
using Engine::Shader;

constexpr Color Grey{0.2f, 0.2f, 0.2f, 1}, Sand{1, 0.8f, 0.5f, 1};

/// Three plates side by side on grey; the left one may be brighter than white.
class CamerasEffectsTest : public PictureTest {
public:
    CamerasEffectsTest() : PictureTest(320, 180, OfQuality(8)) {
        States::isVisualEffects = true;
        main = &AddCamera(Grey);
        left = Solid(Color::White);
        AddMesh("Left", Mesh::Quad({-4, -1, 2, 2}, 10), left);
        AddMesh("Middle", Mesh::Quad({-1, -1, 2, 2}, 10), Solid(Sand));
    }
    // The switch is static and outlives the fixture. A test that ends with it off would otherwise
    // hand that state to whatever runs next in the same process.
    ~CamerasEffectsTest() override { States::isVisualEffects = true; }

    static Engine::Options OfQuality(int quality) {
        Engine::Options options;
        options.quality = quality;
        return options;
    }
    // Tests call this themselves, because some first need a picture without the manager or a
    // component on the camera before the manager comes. The main camera must exist by then, as it
    // is passed on here.
    void AddManager() {
        manager = &AddSceneEffects({main});
        manager->simpleMat = Engine::Make<Engine::Material>(Shader::Find("Engine/Texture"));
    }
    // Draws a new picture on each call. Tests that compare several pixels of one picture keep the
    // result of Draw instead.
    Color At(int x, int y) { return Draw()->GetPixel(x, y); }

    // One unit is 15.6 pixels wide there.
    static constexpr int LeftX = 113, MiddleX = 160, Middle = 90, BesideLeft = 90;

    Camera* main = nullptr;
    // Kept so that a test can recolour the left plate after its mesh has been made.
    Engine::Ref<Engine::Material> left;
    CamerasEffectsManager* manager = nullptr;
};

TEST_F(CamerasEffectsTest, LeaveEverythingUpToWhiteAsItIs) {
    AddManager();
    // Both ways of drawing must give the same colours: an image with nothing brighter than white
    // may not change when the effects are switched.
    for (const bool effects : {true, false}) {
        States::isVisualEffects = effects;
        const auto picture = Draw();
        EXPECT_EQ(manager->IsVisualEffectsActiveHDR(), effects);
        // The left plate spans -4 to -2, so its centre lies at 160 - 3 * 15.6 = 113. Its edge is
        // near pixel 98, which leaves pixel 90 on the bare ground about half a unit outside.
        EXPECT_TRUE(IsColor(picture->GetPixel(LeftX, Middle), Color::White));
        EXPECT_TRUE(IsColor(picture->GetPixel(MiddleX, Middle), Sand));
        EXPECT_TRUE(IsColor(picture->GetPixel(BesideLeft, Middle), Grey));
    }
}

/// Covers the lower half of its camera's picture.
struct CurtainInTest : Engine::Component {
    Engine::Ref<Engine::Material> material = PictureTest::Paint({0, 1, 0, 1});

    void OnPostRender(Camera&) override {
        namespace Immediate = Engine::Immediate;
        // Leaving before PushMatrix keeps the push and the pop paired when the pass can't be set.
        if (!material->SetPass(0))
            return;
        Immediate::PushMatrix();
        Immediate::LoadOrtho();
        Immediate::Begin(Immediate::Quads);
        // The corners go round the outline in order; swapping two neighbours would cross the
        // sides. In the 0 to 1 space of LoadOrtho, a height of 0.5 ends at row 90 of 180.
        for (const auto& [x, y] : {std::pair{0.f, 0.f}, {1.f, 0.f}, {1.f, 0.5f}, {0.f, 0.5f}})
            Immediate::Vertex(x, y, 0);
        Immediate::End();
        Immediate::PopMatrix();
    }
};

TEST_F(CamerasEffectsTest, KeepWhatCamerasPaintOverTheirPicture) {
    main->GetNode()->Add<CurtainInTest>();
    AddManager();
    const auto picture = Draw();
    // Rows count from the bottom, so row 20 lies under the curtain and row 160 above it. The upper
    // pixel shows that the camera's own picture survives as well.
    EXPECT_TRUE(IsColor(picture->GetPixel(10, 20), Color{0, 1, 0, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(10, 160), Grey));
}

TEST_F(CamerasEffectsTest, BrightThingsGlow) {
    // Red is far above 1 and four times the green, so light that spills over must look reddish.
    left->SetMainColor({8, 2, 0.5f, 1});
    // Without the manager the same plate leaves its surroundings grey, which proves that the glow
    // found below comes from the manager.
    EXPECT_TRUE(IsColor(At(BesideLeft, Middle), Grey));
    AddManager();
    const auto picture = Draw();
    const Color beside = picture->GetPixel(BesideLeft, Middle);
    EXPECT_GT(beside.r, Grey.r + 0.05f);
    EXPECT_GT(beside.r, beside.g);
    const Color bright = picture->GetPixel(LeftX, Middle);
    // The plate's own blue is only 0.5, so a value above 0.9 can't come from clamping each channel
    // to 1; the excess of the other channels has to bleed into it.
    EXPECT_GT(bright.b, 0.9f) << "red turns to white where it is hot";
}

TEST_F(CamerasEffectsTest, KeepOnlyTheTargetsTheyNeed) {
    AddManager();
    // The panel lies at -10, on the other side of the camera from the plates at 10. Its material
    // uses the blurred shader without covering the pixels of the plates.
    AddMesh("Panel", Mesh::Quad({0, 0, 1, 1}, -10),
            Engine::Make<Engine::Material>(Shader::Find("Interface/Blurred")));
    // Gives the pool time to settle, so that the count taken next holds no targets left from the
    // start.
    RunFrames(20);
    const int before = RenderTarget::AliveCount();
    for (int i = 0; i < 10; ++i) {
        // Changing the way of drawing and the width together makes targets of the old kind and
        // size useless on each turn. Kept ones would pile up over the ten turns.
        States::isVisualEffects = i % 2 == 1;
        Engine::Screen::SetSize(300 + 10 * i, 180);
        RunFrames(3);
        const auto blurred = Shader::GetGlobalTexture("_BluredTargetTexture");
        ASSERT_TRUE(blurred);
        // Whole-number division: the second turn has a width of 310 and expects 77.
        EXPECT_EQ(blurred->Width(), (300 + 10 * i) / 4);
    }
    RunFrames(20);                                      // The pool forgets
    EXPECT_LE(RenderTarget::AliveCount(), before + 1);  // The target of the other way is kept.
}

TEST_F(CamerasEffectsTest, ACameraOverAPartOfTheScreenStaysThere) {
    AddManager();
    Camera& part = AddCamera(Color{0, 0.4f, 0, 1});
    // With no layer to draw, the camera contributes just its clear colour, so green marks exactly
    // the area it touched.
    part.SetCullingMask(0);
    part.SetViewport({0.5f, 0, 0.5f, 0.5f});
    // The camera is switched off and handed to the manager, and its green is still expected in the
    // picture.
    part.SetEnabled(false);
    manager->AddPreBlurCamera(part);
    for (const bool effects : {true, false}) {
        States::isVisualEffects = effects;
        const auto picture = Draw();
        // The viewport covers columns 160 to 319 and rows 0 to 89. The three pixels lie inside it,
        // above it and to its left, so a clear that ignored the viewport would turn the last two
        // green.
        EXPECT_TRUE(IsColor(picture->GetPixel(300, 20), {0, 0.4f, 0, 1}));
        EXPECT_TRUE(IsColor(picture->GetPixel(300, 120), Grey));
        EXPECT_TRUE(IsColor(picture->GetPixel(100, 20), Grey));
    }
}

TEST_F(CamerasEffectsTest, PanelsShowWhatIsBehindThemBlurred) {
    constexpr int PanelLayer = 5;
    constexpr Color Glass{0.1f, 0.4f, 0.6f, 1};
    // The main camera draws only layer 0 and the second one only the panel's layer. The panel
    // therefore stays out of the picture that it shows blurred.
    main->SetCullingMask(1);
    Camera& hud = AddCamera();
    hud.SetDepth(10);
    // Clearing the colour too would wipe out the main camera's picture under the panel.
    hud.SetClear(Engine::ClearMode::DepthOnly);
    hud.SetCullingMask(1u << PanelLayer);
    const auto material = Engine::Make<Engine::Material>(Shader::Find("Interface/Blurred"));
    material->SetMainColor(Glass);
    AddMesh("Panel", Mesh::Quad({-10, -1, 2, 2}, 9), material).GetNode()->SetLayer(PanelLayer);
    AddManager();
    // At depth 9 the panel ends near pixel 21, so pixel 12 lies on it with plain grey behind, and
    // blurring grey leaves it grey. Half of each colour gives 0.15, 0.3, 0.4.
    EXPECT_TRUE(IsColor(At(12, Middle), Grey * 0.5f + Glass * 0.5f));
    Engine::DeviceProfile::Current().quality = 3;
    // At low quality the panel's own colour takes over: green becomes 0.2 * 0.15 + 0.4 * 0.85 =
    // 0.37.
    EXPECT_TRUE(IsColor(At(12, Middle), Grey * 0.15f + Glass * 0.85f));
}

TEST_F(CamerasEffectsTest, SlowDevicesGetADarkGroundInPlaceOfABlurredOne) {
    AddManager();
    // The keywords are global shader state that the manager sets while frames run, so they are
    // read only after some frames.
    RunFrames();
    EXPECT_TRUE(Shader::IsGlobalKeywordEnabled("BLUR_ON"));
    EXPECT_FALSE(Shader::IsGlobalKeywordEnabled("DARKEN_ON"));
    Engine::DeviceProfile::Current().quality = 3;  // It has become too hot.
    RunFrames();
    EXPECT_TRUE(Shader::IsGlobalKeywordEnabled("DARKEN_ON"));
    // States::isVisualEffects is still true here; the low quality alone turns the HDR way off.
    EXPECT_FALSE(manager->IsVisualEffectsActiveHDR());
    EXPECT_TRUE(IsColor(At(LeftX, Middle), Color::White));
}

}  // namespace Corvane::Kelvara2
