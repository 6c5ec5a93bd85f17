/*
 * Exercises the screen helpers against a real renderer: render targets, camera matrices and
 * coordinates, object rectangles, quads, viewport data, blur and material changes. The fixture
 * supplies cameras, meshes and the drawn picture, and a test sets up its scene, draws or runs
 * frames, then reads pixels or material values back. Pixel counts rest on the fixture's picture of
 * 320 by 180, whose middle is (160, 90). Several tests use an orthographic size of 90, half the
 * height, so that one unit is one pixel.
 */
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/render/Immediate.h"
#include "engine/render/Shader.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "foundation/screen/ActiveRenderTexture.h"
#include "foundation/screen/BlurManager.h"
#include "foundation/screen/BluredInterfaceDynamicObject.h"
#include "foundation/screen/CameraExtensions.h"
#include "foundation/screen/CameraViewPortFix.h"
#include "foundation/screen/GLExt.h"
#include "foundation/screen/PluginFormatConverter.h"
#include "foundation/screen/SceneObjectExtensions.h"
#include "tests/support/PictureTest.h"

using namespace Engine;

namespace {

/// 320×180 pixels.
using RenderHelpersTest = PictureTest;

constexpr Color Red{1, 0, 0, 1};
constexpr Color Blue{0, 0, 1, 1};

}  // namespace

TEST_F(RenderHelpersTest, TargetsGoBackInTheirOrder) {
    const auto first = RenderTarget::Temporary(4, 4), second = RenderTarget::Temporary(4, 4);
    RenderTarget* const before = RenderTarget::Active();
    // With nothing set, Reset has no target to return to and must leave the active one alone.
    ActiveRenderTexture::Reset();
    EXPECT_EQ(RenderTarget::Active(), before);
    // Each Set remembers the target it replaces, so two of them need two Resets, the latest undone
    // first.
    ActiveRenderTexture::Set(first.Get());
    ActiveRenderTexture::Set(second.Get());
    EXPECT_EQ(RenderTarget::Active(), second.Get());
    ActiveRenderTexture::Reset();
    EXPECT_EQ(RenderTarget::Active(), first.Get());
    ActiveRenderTexture::Reset();
    EXPECT_EQ(RenderTarget::Active(), before);
}

TEST_F(RenderHelpersTest, MatrixPutsANodeOnTheCamerasPicture) {
    Camera& camera = AddCamera();
    // Far out, where single precision knows only every 64th unit.
    camera.GetNode()->SetPosition({1e9f, 0, 0});
    camera.GetNode()->SetRotation(Quaternion::Euler(0, 90, 0));
    Node* node = Node::Create("Near", camera.GetNode());
    node->SetLocalPosition({0.5f, 0, 5});
    // Half a unit is lost in a world position of 1e9, so the matrix has to be built from the
    // node's place relative to the camera.
    const Vector3 clip = GLExt::MVP(camera, *node).Project({0, 0.25f, 0});
    // The projection looks along negative z, so 5 units in front become -5.
    const Vector3 expected = camera.ProjectionMatrix().Project({0.5f, 0.25f, -5});
    EXPECT_NEAR(clip.x, expected.x, 1e-5f);
    EXPECT_NEAR(clip.y, expected.y, 1e-5f);
}

TEST_F(RenderHelpersTest, CountsPixelsFromTheMiddle) {
    Camera& camera = AddCamera();
    namespace E = CameraExtensions;
    // The middle is subtracted: (160, 100) - (160, 90) = (0, 10).
    EXPECT_EQ(E::ScreenToScreenCenteredPoint(camera, Vector2{160, 100}), (Vector2{0, 10}));
    // Here the input runs from -1 to 1 across the screen, so {1, -1} is the lower right corner,
    // and z passes through.
    EXPECT_EQ(E::ScreenCenteredViewPortToScreenPoint(camera, {1, -1, 3}), (Vector3{320, 0, 3}));
    // This input runs from 0 to 1 instead, so 0.5 is the middle and 0 lies 90 pixels below it.
    EXPECT_EQ(E::ViewportToScreenCenteredPoint(camera, {0.5f, 0, 1}), (Vector3{0, -90, 1}));
    const Vector3 world{0.3f, -0.2f, 4};
    const Vector3 centered = E::WorldToScreenCenteredPoint(camera, world);
    EXPECT_EQ(E::ScreenCenteredToWorldPoint(camera, centered), world);
    // Height over depth, over the tangent of half the view angle, times half the height: -0.05 /
    // 0.577 * 90 is about -7.8 pixels.
    EXPECT_NEAR(centered.y, -0.2f / 4 / std::tan(30 * Math::DegToRad) * 90, 1e-3f);
}

TEST_F(RenderHelpersTest, FindsTheRectangleOfAnObject) {
    Camera& camera = AddCamera();
    camera.SetOrthographic(true);
    // One unit now covers one pixel, so the quad's left edge is 160 - 10 = 150 and its bottom 90 -
    // 20 = 70.
    camera.SetOrthographicSize(90);
    MeshRenderer& box = AddMesh("Box", GLExt::CreateQuadMesh({-10, -20, 50, 30}), Paint(Red));
    box.GetNode()->SetPosition({0, 0, 5});
    const auto rect = [&](float border) {
        return SceneObjectExtensions::GetObjectScreenRect(*box.GetNode(), camera, border);
    };
    const Rect plain = rect(0), grown = rect(100);
    EXPECT_NEAR(plain.x, 150, 0.01f);
    EXPECT_NEAR(plain.y, 70, 0.01f);
    EXPECT_NEAR(plain.width, 50, 0.01f);
    EXPECT_NEAR(plain.height, 30, 0.01f);
    // The border widens the rectangle on each side, which is then cut to the screen: the left edge
    // is 150 - 100 = 50, the bottom 70 - 100 = -30 becomes 0, and the top 100 + 100 = 200 becomes
    // 180.
    EXPECT_NEAR(grown.x, 50, 0.01f);
    EXPECT_EQ(grown.y, 0);
    EXPECT_EQ(grown.yMax(), 180);
}

TEST_F(RenderHelpersTest, DrawsQuadsWithPartsOfAPicture) {
    struct Painter : Component {
        Ref<Material> material;
        void OnPostRender(Camera&) override {
            // Without a usable pass there is nothing to draw with, so the matrix is not touched
            // either.
            if (!material->SetPass(0))
                return;
            // The pixel matrix replaces the current one, so it has to stand between push and pop
            // or later drawing would inherit it.
            Immediate::PushMatrix();
            Immediate::LoadPixelMatrix(0, 320, 0, 180);
            // The first rectangle picks the part of the picture, here its right half, the blue
            // pixel; the second says where it goes, x from 100 to 120 and y from 50 to 60.
            GLExt::DrawQuad({0.5f, 0, 0.5f, 1}, {100, 50, 20, 10});
            Immediate::PopMatrix();
        }
    };
    const Ref<Texture2D> picture(new Texture2D(2, 1, TextureFormat::RGBA32, false));
    // Smoothed sampling would mix red into the blue near the border between the two pixels.
    picture->SetFilter(FilterMode::Point);
    picture->SetPixel(0, 0, Red);
    picture->SetPixel(1, 0, Blue);
    picture->Apply();
    Painter* painter = AddCamera().GetNode()->Add<Painter>();
    painter->material = new Material(Shader::Find("Engine/Copy"));
    painter->material->SetMainTexture(picture);
    const auto drawn = Draw();
    // Two opposite corners are probed just inside the quad, then one point just left of it and one
    // just above.
    EXPECT_TRUE(IsColor(drawn->GetPixel(101, 51), Blue));
    EXPECT_TRUE(IsColor(drawn->GetPixel(119, 59), Blue));
    EXPECT_TRUE(IsColor(drawn->GetPixel(99, 51), Color::Black));
    EXPECT_TRUE(IsColor(drawn->GetPixel(110, 61), Color::Black));
}

TEST_F(RenderHelpersTest, TellsMaterialsWhatTheCameraCovers) {
    Camera& camera = AddCamera();
    const Ref<Material> material(new Material(Shader::Add("Test/Covered", R"(
/*{ "properties": { "_ViewPort": "vector 0 0 0 0" }, "passes": [ {} ] }*/
#include "Engine.glsl"
#ifdef VERTEX
void main() { gl_Position = ObjectToClip(inPosition); }
#else
void main() { outColor = _ViewPort; }
#endif)")));
    MeshRenderer& quad = AddMesh("Quad", GLExt::CreateIdentityQuadMesh(), material);
    quad.GetNode()->SetPosition({0, 0, 5});
    quad.GetNode()->Add<BluredInterfaceDynamicObject>();
    // The viewport is cut to the screen. Starting at -0.2 with width 1 it ends at 0.8, so 0 and
    // 0.8 remain; 0.8 + 0.4 passes 1, which leaves a height of 0.2.
    const std::pair<Rect, Vector4> cases[] = {{{-0.2f, 0.1f, 1, 0.5f}, {0, 0.1f, 0.8f, 0.5f}},
                                              {{0.5f, 0.8f, 0.5f, 0.4f}, {0.5f, 0.8f, 0.5f, 0.2f}}};
    for (const auto& [viewport, expected] : cases) {
        camera.SetViewport(viewport);
        quad.NeverCull = true;
        RunFrames();
        // The value is read from the renderer's own material, not from the one handed to AddMesh.
        EXPECT_EQ(quad.OwnMaterial()->GetVector("_ViewPort"), expected);
    }
}

TEST_F(RenderHelpersTest, BlursOnlyItsRectangles) {
    Camera& camera = AddCamera();
    camera.SetOrthographic(true);
    camera.SetOrthographicSize(90);
    // The right half is red.
    AddMesh("Half", GLExt::CreateQuadMesh({0, -90, 160, 180}), Paint(Red))
        .GetNode()
        ->SetPosition({0, 0, 5});
    auto* blur = camera.GetNode()->Add<BlurManager>();
    blur->blurShader = Shader::Find("Corvane/Blur");
    blur->screenShader = Shader::Find("Corvane/BlurScreen");
    for (const BlurType type :
         {BlurType::StandardGauss, BlurType::SgxGauss, BlurType::SimpleBlur}) {
        blur->blurType = type;
        // The rectangle spans x from 100 to 220 and y from 20 to 80, so the black and red edge at
        // x = 160 runs through it.
        blur->SetBluredRects({{100, 20, 120, 60}});
        const auto blurred = Draw();
        // Three pixels left of the edge some red has to spill in, and just right of it some has to
        // be lost.
        EXPECT_GT(blurred->GetPixel(157, 50).r, 0.1f) << static_cast<int>(type);
        EXPECT_LT(blurred->GetPixel(162, 50).r, 0.9f) << static_cast<int>(type);
        // At y = 100, above the rectangle, the same edge must stay sharp.
        EXPECT_TRUE(IsColor(blurred->GetPixel(157, 100), Color::Black));
        EXPECT_TRUE(IsColor(blurred->GetPixel(162, 100), Red));
        // This point is inside the rectangle but 55 pixels from the edge, too far for black to
        // reach.
        EXPECT_TRUE(IsColor(blurred->GetPixel(215, 50), Red));
        // An empty list ends the blurring, which also leaves an unblurred picture before the next
        // type.
        blur->SetBluredRects({});
        EXPECT_TRUE(IsColor(Draw()->GetPixel(157, 50), Color::Black));
    }
}

TEST_F(RenderHelpersTest, KeepsMaterialsOfOthersUnchanged) {
    const Ref<Material> shared = Paint(Red);
    // Both renderers hold this one material, so a change made for a single node must not reach it.
    shared->SetShared(true);
    MeshRenderer& one = AddMesh("One", GLExt::CreateIdentityQuadMesh(), shared);
    MeshRenderer& other = AddMesh("Other", GLExt::CreateIdentityQuadMesh(), shared, one.GetNode());
    // The walk has to reach inactive nodes as well.
    other.GetNode()->SetActive(false);
    const auto paint = [](const Color& color) {
        return [color](Material& material) { material.SetMainColor(color); };
    };
    // Other gets a material of its own here, while One keeps the shared red one.
    Utils::UpdateMaterialRecursively(other.GetNode(), paint(Blue));
    EXPECT_EQ(one.SharedMaterial()->MainColor(), Red);
    EXPECT_EQ(other.SharedMaterial()->MainColor(), Blue);
    // This variant changes the material in place, so each of its holders sees the new colour.
    Utils::UpdateSharedMaterialRecursively(one.GetNode(), paint(Color::White));
    EXPECT_EQ(shared->MainColor(), Color::White);
    // A missing node or a missing action must simply do nothing.
    Utils::UpdateMaterialRecursively(nullptr, paint(Blue));
    Utils::UpdateMaterialRecursively(one.GetNode(), nullptr);
}

TEST_F(RenderHelpersTest, TriesFormatsOut) {
    for (const RenderFormat format : {RenderFormat::ARGB32, RenderFormat::R8, RenderFormat::RGB565})
        EXPECT_TRUE(Utils::SupportsRenderTextureFormat(format)) << FormatName(format);
}

TEST(PluginFormatConverter, KnowsTheNumbersOfTheLoader) {
    // The mapping cannot be reversed: 1, 27 and 28 all give Alpha8, and both 0 and 45 give RGBA32.
    const std::pair<int, TextureFormat> cases[] = {{0, TextureFormat::RGBA32},
                                                   {1, TextureFormat::Alpha8},
                                                   {9, TextureFormat::DXT5},
                                                   {24, TextureFormat::ETC_RGB4},
                                                   {25, TextureFormat::ETC2_RGBA8},
                                                   {27, TextureFormat::Alpha8},
                                                   {28, TextureFormat::Alpha8},
                                                   {29, TextureFormat::EAC_RG_SIGNED},
                                                   {44, TextureFormat::ASTC_RGBA_12x12},
                                                   {45, TextureFormat::RGBA32}};
    for (const auto& [number, format] : cases)
        EXPECT_EQ(PluginFormatConverter::engineFormat(number), format) << number;
}
