/*
 * Draws small scenes and checks single pixels of the finished picture against the colours that the
 * render rules lead to. A test usually adds cameras without perspective and quads that are larger
 * than the view, calls Draw, and reads a point such as (160, 90), the middle of a 320 by 180
 * picture. Components attached to cameras or meshes take part through the render hooks, so that
 * the order of clearing, drawing and hooks shows either in the colours or in a list of calls.
 * Where several cameras share the picture, their viewports split it and their depths order them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/render/Immediate.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/RenderTarget.h"
#include "tests/support/PictureTest.h"

using namespace Engine;
using testing::ElementsAre;

using PassTest = PictureTest;

namespace {

const Color Red{1, 0, 0, 1};
const Color Green{0, 1, 0, 1};
const Color Blue{0, 0, 1, 1};

// A quad that fills the view of an orthographic camera at its default size.
Ref<Mesh> Filling() {
    return Mesh::Quad({-20, -20, 40, 40}, 1);
}

// The depth range reaches 100 units to both sides of the camera, so a quad needs no exact place in
// front of it to be drawn.
Camera& AddFlatCamera(const Color& background = Color::Black) {
    Camera& camera = PassTest::AddCamera(background);
    camera.SetOrthographic(true);
    camera.SetNear(-100);
    camera.SetFar(100);
    return camera;
}

// Recolours the shared material just before each camera draws the mesh. There is one material for
// both cameras within one picture, so its values have to be taken anew per camera; read once for
// the whole picture, both halves would have the same colour.
struct ColorOfCamera : Component {
    void OnWillRender(Camera& camera) override {
        EXPECT_EQ(Camera::Current(), &camera);
        GetNode()->Get<MeshRenderer>()->SharedMaterial()->SetMainColor(camera.Depth() ? Red
                                                                                      : Green);
    }
};

}  // namespace

// The left camera keeps its depth and gives green, the right one has depth 1 and gives red. The
// pixels at x = 80 and x = 240 are the middles of the two halves.
TEST_F(PassTest, AMaterialMayHaveOtherValuesForEachCamera) {
    AddFlatCamera().SetViewport({0, 0, 0.5f, 1});
    Camera& right = AddFlatCamera();
    right.SetViewport({0.5f, 0, 0.5f, 1});
    right.SetDepth(1);
    AddMesh("Quad", Filling(), Solid(Blue)).GetNode()->Add<ColorOfCamera>();
    const auto picture = Draw();
    EXPECT_TRUE(IsColor(picture->GetPixel(80, 90), Green));
    EXPECT_TRUE(IsColor(picture->GetPixel(240, 90), Red));
}

TEST_F(PassTest, EqualDepthIsDrawnInTreeOrderAndQueuesComeFirst) {
    AddFlatCamera();
    Node& parent = *AddMesh("Parent", Filling(), Paint(Red)).GetNode();
    // Each call draws a new picture, so changes made to the scene in between take effect.
    const auto top = [this] { return Draw()->GetPixel(160, 90); };
    MeshRenderer& child = AddMesh("Child", Filling(), Paint(Green), &parent);
    EXPECT_TRUE(IsColor(top(), Green)) << "a child covers its parent";
    MeshRenderer& sibling = AddMesh("Sibling", Filling(), Paint(Blue), &parent);
    EXPECT_TRUE(IsColor(top(), Blue)) << "a later sibling covers an earlier one";
    // Taking the child out and putting it back makes it the last of its parent's children, behind
    // the sibling in tree order.
    child.GetNode()->SetParent(nullptr, true);
    child.GetNode()->SetParent(&parent, true);
    EXPECT_TRUE(IsColor(top(), Green)) << "moved behind its sibling";
    // Being nearer now outweighs the tree order, in which the sibling comes first and would be
    // covered.
    sibling.GetNode()->SetLocalPosition({0, 0, -0.5f});
    EXPECT_TRUE(IsColor(top(), Blue)) << "nearer";
    // The parent comes first in the tree and lies farther away than the sibling, so the queue has
    // to outrank both. 70000 doesn't fit into 16 bits, which a sort key must allow for.
    parent.Get<MeshRenderer>()->SharedMaterial()->SetRenderQueue(70000);
    EXPECT_TRUE(IsColor(top(), Red)) << "a higher queue";
}

namespace {

// Shared by all Hooks, in the order of the calls. The test empties it before it draws.
std::vector<std::string> calls;

// Writes down each hook under the name of its node. On a camera's node it notes culling and the
// time before and after drawing, on a mesh's node the moment before the mesh is drawn.
struct Hooks : Component {
    void OnPreCull(Camera&) override { Note("cull"); }
    void OnWillRender(Camera&) override { Note("will"); }
    void OnPreRender(Camera&) override {
        Note("before");
        // This is null on the inner camera's own hooks, which ends the nesting after one level.
        if (inner)
            inner->Render();
        // Holds after the nested Render too: the outer camera must be the current one again before
        // it goes on.
        EXPECT_EQ(Camera::Current(), GetNode()->Get<Camera>());
    }
    void OnPostRender(Camera&) override { Note("after"); }
    void Note(const std::string& hook) { calls.push_back(GetNode()->Name() + " " + hook); }

    // The camera to draw from within OnPreRender, or null for none.
    Ref<Camera> inner;
};

}  // namespace

TEST_F(PassTest, ACameraMayDrawInsideAnotherOnesHook) {
    calls.clear();
    Camera& outer = AddFlatCamera(Blue);
    outer.GetNode()->SetName("outer");
    Camera& inner = AddFlatCamera(Green);
    inner.GetNode()->SetName("inner");
    // Disabled, it takes no part in Draw by itself and runs just when the hook calls Render.
    inner.SetEnabled(false);
    inner.SetTarget(Make<RenderTarget>(8, 8, 24));
    outer.GetNode()->Add<Hooks>()->inner = &inner;
    inner.GetNode()->Add<Hooks>();
    Node& quad = *AddMesh("quad", Mesh::Quad({-1, -1, 2, 2}), Solid(Red)).GetNode();
    quad.Add<Hooks>();

    const auto picture = Draw();
    // The quad is announced once per camera, during that camera's own culling. The whole inner run
    // lies between the outer camera's "before" and "after".
    EXPECT_THAT(calls, ElementsAre("outer cull", "quad will", "outer before", "inner cull",
                                   "quad will", "inner before", "inner after", "outer after"));
    // Red in the middle and blue in the corner show that the outer camera went on drawing into the
    // picture, not into the 8 by 8 target of the inner one.
    EXPECT_TRUE(IsColor(picture->GetPixel(160, 90), Red));
    EXPECT_TRUE(IsColor(picture->GetPixel(10, 10), Blue));
}

// The hook runs after clearing and before the meshes. Blue therefore fills the whole picture,
// while the red quad is confined to the lower left quarter, 160 by 90 pixels.
TEST_F(PassTest, AViewportSetBeforeDrawingStays) {
    struct LowerLeft : Component {
        void OnPreRender(Camera&) override { Immediate::Viewport({0, 0, 160, 90}); }
    };
    AddFlatCamera(Blue).GetNode()->Add<LowerLeft>();
    AddMesh("Quad", Filling(), Solid(Red));
    const auto picture = Draw();
    EXPECT_TRUE(IsColor(picture->GetPixel(80, 45), Red));
    EXPECT_TRUE(IsColor(picture->GetPixel(240, 135), Blue)) << "cleared before";
}

namespace {

// Takes the camera's picture and lays it over what is already there. The source has the size of
// the camera's rectangle, half of 320 pixels, and the null destination is handed on to Blit as it
// is.
struct LayOver : Component {
    void OnRenderImage(RenderTarget* source, RenderTarget* destination) override {
        EXPECT_EQ(source->Width(), 160);
        EXPECT_EQ(destination, nullptr);
        RenderTarget::Blit(source, destination, *material);
    }
    Ref<Material> material = Make<Material>(Shader::Find("Engine/Texture"));
};

}  // namespace

// A picture drawn on transparent black and laid over another one looks as if drawn there directly.
TEST_F(PassTest, AnImageHookCoversOnlyTheCamerasRectangle) {
    // With an empty culling mask this camera draws no meshes and just supplies the background.
    AddFlatCamera({0.2f, 0.4f, 0.8f, 1}).SetCullingMask(0);
    Camera& part = AddFlatCamera(Color::Clear);
    part.SetViewport({0.5f, 0, 0.5f, 1});
    part.SetDepth(1);
    AddMesh("White", Mesh::Quad({-20, -20, 40, 20}), Paint({1, 1, 1, 0.5f}));
    // The first picture is the reference: without clearing colour, the quad blends straight onto
    // the background.
    part.SetClear(ClearMode::DepthOnly);
    const auto direct = Draw();
    // From here the camera draws on transparent black, and the hook has to bring the result
    // together with the background.
    part.SetClear(ClearMode::Color);
    part.GetNode()->Add<LayOver>();
    const auto laidOver = Draw();
    for (const auto& [x, y] : {std::pair{80, 40}, {240, 40}, {240, 140}, {161, 1}, {159, 1}})
        EXPECT_TRUE(IsColor(laidOver->GetPixel(x, y), direct->GetPixel(x, y))) << x << " " << y;
    // Half white over the background: 0.2 / 2 + 0.5 = 0.6, and likewise 0.7 and 0.9.
    EXPECT_TRUE(IsColor(laidOver->GetPixel(240, 40), {0.6f, 0.7f, 0.9f, 1}));
}

namespace {

// Reference and comparison are named after properties, so a material can change them without
// another shader. A passing pixel writes its reference into the stencil buffer. Without the depth
// test, two quads in the same place are told apart by the stencil alone.
constexpr const char* StencilShader = R"(/*{
    "properties": { "_Color": "color", "_Compare": "int 8", "_Reference": "int" },
    "passes": [ { "depthTest": "off",
        "stencil": { "reference": "_Reference", "compare": "_Compare", "pass": "replace" } } ] }*/
#include "Engine.glsl"
#ifdef VERTEX
void main() { gl_Position = ObjectToClip(inPosition); }
#else
void main() { outColor = _Color; }
#endif
)";

}  // namespace

TEST_F(PassTest, StencilComparisonsComeFromAProperty) {
    Shader::Add("Test/Stencil", StencilShader);
    AddFlatCamera();
    const auto add = [](int queue, int reference, const Color& color) {
        const auto material = Make<Material>(Shader::Find("Test/Stencil"));
        material->SetRenderQueue(queue);
        material->SetInt("_Reference", reference);
        material->SetMainColor(color);
        AddMesh("Quad", Filling(), material);
        return material;
    };
    // Drawn first and with the default comparison 8, which passes everywhere, this leaves a 2 in
    // the buffer. It does so in each picture, so what red wrote in the one before doesn't matter.
    add(1, 2, Blue);
    const Ref<Material> tested = add(2, 0, Red);
    // Whether reference 1, 2 and 3 pass against a 2 in the buffer.
    const bool expected[9][3] = {{true, true, true},   {false, false, false}, {true, false, false},
                                 {false, true, false}, {true, true, false},   {false, false, true},
                                 {true, false, true},  {false, true, true},   {true, true, true}};
    // The reference stands on the left of the comparison: with 2, "less", reference 1 passes
    // against the stored 2 and gives red, while 2 and 3 fail and leave blue.
    for (int comparison = 0; comparison < 9; ++comparison) {
        for (int reference = 1; reference <= 3; ++reference) {
            tested->SetInt("_Compare", comparison);
            tested->SetInt("_Reference", reference);
            EXPECT_TRUE(IsColor(Draw()->GetPixel(160, 90),
                                expected[comparison][reference - 1] ? Red : Blue))
                << "comparison " << comparison << ", reference " << reference;
        }
    }
}

namespace {

// The tint shows where a value came from. Each keyword overwrites a channel of its own, so that
// red and green tell which of the two is on.
constexpr const char* ValueShader = R"(/*{
    "properties": { "_Tint": "color 0 0 1 1" }, "keywords": ["OWN_ON", "ALL_ON"] }*/
#include "Engine.glsl"
#ifdef VERTEX
void main() { gl_Position = ObjectToClip(inPosition); }
#else
void main() {
    outColor = _Tint;
#ifdef OWN_ON
    outColor.r = 0.5;
#endif
#ifdef ALL_ON
    outColor.g = 0.5;
#endif
}
#endif
)";

}  // namespace

TEST_F(PassTest, AMaterialsValueGoesBeforeTheGlobalOneAndThatBeforeTheDefault) {
    const auto material = Make<Material>(Shader::Add("Test/Value", ValueShader));
    AddFlatCamera();
    AddMesh("Quad", Filling(), material);
    const auto drawn = [this] { return Draw()->GetPixel(160, 90); };
    // Nobody has set a tint yet, so the blue from the shader's header counts.
    EXPECT_TRUE(IsColor(drawn(), Blue));
    Shader::SetGlobalColor("_Tint", Green);
    EXPECT_TRUE(IsColor(drawn(), Green));
    material->SetColor("_Tint", Red);
    EXPECT_TRUE(IsColor(drawn(), Red));

    // Blue has neither red nor green, so a 0.5 in one of these can come from a keyword alone.
    material->SetColor("_Tint", Blue);
    material->EnableKeyword("OWN_ON");
    EXPECT_TRUE(IsColor(drawn(), {0.5f, 0, 1, 1}));
    // A global keyword must join the material's own one, not replace it.
    Shader::EnableGlobalKeyword("ALL_ON");
    EXPECT_TRUE(IsColor(drawn(), {0.5f, 0.5f, 1, 1}));
    material->DisableKeyword("OWN_ON");
    Shader::DisableGlobalKeyword("ALL_ON");
    EXPECT_TRUE(IsColor(drawn(), Blue));
}

TEST_F(PassTest, AShaderThatDoesNotCompileNamesItsLineAndTheRestIsDrawn) {
    // The faulty line is the sixth of this text, counted from the header comment. The included
    // file must not shift that number.
    const Ref<Material> broken = Make<Material>(Shader::Add("Test/Broken", R"(/*{ }*/
#include "Engine.glsl"
#ifdef VERTEX
void main() { gl_Position = ObjectToClip(inPosition); }
#else
void main() { outColor = nothing; }
#endif
)"));
    AddFlatCamera(Blue);
    AddMesh("Broken", Filling(), broken);
    // Smaller than the view, so the corner shows what the broken quad leaves there: the
    // background.
    AddMesh("Good", Mesh::Quad({-1, -1, 2, 2}, 1), Solid(Red));
    // Begins after the shader was added, so the error has to be reported while drawing.
    Log::Capture log;
    const auto picture = Draw();
    EXPECT_TRUE(IsColor(picture->GetPixel(160, 90), Red));
    EXPECT_TRUE(IsColor(picture->GetPixel(10, 10), Blue));
    Draw();
    EXPECT_TRUE(log.Contains(LogLevel::Error, "Test/Broken.glsl:6"));
    EXPECT_EQ(log.Texts(LogLevel::Error).size(), 1u) << "once, not in each frame";
}

// The quad has one submesh and four material slots. The empty slot is skipped and the others draw
// in order: red, then half green gives (0.5, 0.5, 0), then half blue gives (0.25, 0.25, 0.5).
// Another order would give other values.
TEST_F(PassTest, FurtherMaterialsDrawTheLastSubmeshOnceMore) {
    AddFlatCamera();
    MeshRenderer& renderer = AddMesh("Quad", Filling(), Solid(Red));
    renderer.SetSharedMaterials(
        {Solid(Red), nullptr, Paint({0, 1, 0, 0.5f}), Paint({0, 0, 1, 0.5f})});
    EXPECT_TRUE(IsColor(Draw()->GetPixel(160, 90), {0.25f, 0.25f, 0.5f, 1}));
}

namespace {

// Destroys its own node in the midst of the hook, and with it the renderer and this component.
// Whoever called the hook must not go on to use them.
struct Vanish : Component {
    void OnWillRender(Camera&) override { DestroyNow(GetNode()); }
};

}  // namespace

TEST_F(PassTest, AHookMayEndWhatIsAboutToBeDrawn) {
    AddFlatCamera(Blue);
    AddMesh("Quad", Filling(), Solid(Red)).GetNode()->Add<Vanish>();
    EXPECT_TRUE(IsColor(Draw()->GetPixel(160, 90), Blue));
}

// The first camera pairs a 32 by 32 colour target with the depth of the large one. The pixel (300,
// 170) lies outside the small size, so it is blue only if the second camera isn't held to that
// size.
TEST_F(PassTest, ATargetThatLentItsDepthIsStillDrawnWhole) {
    const auto small = Make<RenderTarget>(32, 32, 0), large = Make<RenderTarget>(320, 180, 24);
    AddFlatCamera().SetTargetBuffers(small, large);
    AddFlatCamera(Blue).SetTarget(large);
    Draw();
    // ReadPixels takes its pixels from the active target, which is reset afterwards because it is
    // shared state.
    RenderTarget::SetActive(large.Get());
    const auto picture = Make<Texture2D>(320, 180, TextureFormat::RGBA32, false);
    picture->ReadPixels({0, 0, 320, 180}, 0, 0);
    RenderTarget::SetActive(nullptr);
    EXPECT_TRUE(IsColor(picture->GetPixel(300, 170), Blue));
}

TEST_F(PassTest, ACameraWithoutAPlaceOnTheScreenDrawsNothing) {
    AddFlatCamera(Blue);
    // An empty rectangle, one to the right of the picture and one below it. If any were taken for
    // the full view, the middle would turn red, as these cameras draw after the blue one.
    for (const Rect& viewport : {Rect{0.5f, 0.5f, 0, 0}, {2, 0, 1, 1}, {0, -1, 1, 0.5f}}) {
        Camera& camera = AddFlatCamera(Red);
        camera.SetViewport(viewport);
        camera.SetDepth(1);
        EXPECT_TRUE(IsColor(Draw()->GetPixel(160, 90), Blue));
    }
}

TEST_F(PassTest, ShapesAreDrawnOverTheFinishedPicture) {
    struct Fade : Component {
        void OnPostRender(Camera&) override {
            // The pass must be set before the shape is begun. A failed assertion leaves just this
            // hook, before a matrix was pushed.
            ASSERT_TRUE(material->SetPass(0));
            Immediate::PushMatrix();
            // Now the corners from 0 to 1 span the camera's viewport, here the left half, so the
            // shape ends at x = 160.
            Immediate::LoadOrtho();
            Immediate::Begin(Immediate::Quads);
            for (const auto& [x, y] : {std::pair{0, 0}, {1, 0}, {1, 1}, {0, 1}})
                Immediate::Vertex(static_cast<float>(x), static_cast<float>(y), 0);
            Immediate::End();
            Immediate::PopMatrix();
        }
        Ref<Material> material = Make<Material>(Shader::Find("Engine/Color"));
    };
    Camera& camera = AddFlatCamera(Blue);
    camera.SetViewport({0, 0, 0.5f, 1});
    camera.GetNode()->Add<Fade>()->material->SetMainColor({1, 0, 0, 0.5f});
    const auto picture = Draw();
    EXPECT_TRUE(IsColor(picture->GetPixel(10, 90), {0.5f, 0, 0.5f, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(170, 90), Color::Black));
}

TEST_F(PassTest, CoarseLightIsAddedInItsPlaceAndOrder) {
    AddFlatCamera(Color{0, 0, 0.4f, 1}).SetViewport({0, 0, 0.5f, 1});
    // The alpha is 1, so ordinary blending would hide the blue background. The expected (0.6, 0,
    // 0.4) is the sum of both.
    const auto light = Paint(Color{0.6f, 0, 0, 1});
    light->SetRenderQueue(2000);
    // The right half of the view
    AddMesh("Light", Mesh::Quad({0, -20, 20, 40}, 1), light).Coarseness = 3;
    const auto later = Paint(Green);
    // One queue after the light: the green quad must cover it, with no red added on top.
    later->SetRenderQueue(2001);
    AddMesh("Later", Mesh::Quad({-20, 0, 40, 20}, 1), later);
    const auto picture = Draw();
    // The view is 160 pixels wide, so the light begins at x = 80. The four points are background,
    // light on background, the later quad over the light, and the part of the picture next to the
    // view.
    EXPECT_TRUE(IsColor(picture->GetPixel(40, 40), {0, 0, 0.4f, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(120, 40), {0.6f, 0, 0.4f, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(120, 140), Green));
    EXPECT_TRUE(IsColor(picture->GetPixel(200, 40), Color::Black)) << "outside the view";
}
