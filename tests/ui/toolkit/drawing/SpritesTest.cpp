/*
 * Builds sprites over small generated textures and compares their meshes, texture coordinates and
 * chosen picture files with numbers worked out by hand. A test first writes the pictures it needs,
 * then starts a runtime with a given number of pixels a point, sets up a control and calls Layout,
 * which builds the mesh. Sizes and borders are given in points, while the vertices are in pixels
 * from the middle of the control.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/assets/Resources.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "tests/support/ContentFolder.h"
#include "ui/toolkit/drawing/CroppedSprite.h"
#include "ui/toolkit/drawing/MaskedSprite.h"
#include "ui/toolkit/drawing/Sprite.h"

namespace Corvane::Interface {
namespace {

using Engine::Node;
using Engine::Ref;
using Engine::Vector2;

// The pixels are left unset, because the tests look at sizes and coordinates and not at colours in
// the picture.
Ref<Engine::Texture2D> MakeTexture(int width, int height) {
    return Engine::Make<Engine::Texture2D>(width, height, Engine::TextureFormat::RGBA32, false);
}

class SpritesTest : public testing::Test {
protected:
    SpritesTest() {
        content_.Write("resources/Plain.material.json", R"({"shader": "Engine/Sprite"})");
        content_.Write("resources/Masked.material.json", R"({"shader": "Interface/Masked"})");
    }

    /// So many pixels a point.
    void Start(float scale = 1) {
        // Screen sizes and densities that lead to the wanted scale. The keys are exact as floats,
        // so looking them up works, and at throws for a scale that isn't listed.
        const std::map<float, std::pair<std::pair<int, int>, float>> screens = {
            {1, {{1280, 720}, 96}},
            {1.5f, {{1920, 1080}, 96}},
            {2, {{2560, 1440}, 96}},
            {3, {{3840, 2160}, 163}}};
        Engine::Options options;
        options.size = screens.at(scale).first;
        options.dpi = screens.at(scale).second;
        runtime_ = std::make_unique<Engine::Runtime>(options);
    }

    template <class T>
    static T* Add(const std::string& material = "Plain", Node* parent = nullptr,
                  const std::string& name = "Sprite") {
        T* sprite = Node::Create(name, parent)->Add<T>();
        sprite->SetMaterial(Engine::Resources::Load<Engine::Material>(material));
        return sprite;
    }

    // The reference stays good across layouts: the tests take it once and read new values from it
    // after the next Layout.
    static const Engine::Mesh& MeshOf(const Control& sprite) {
        return *sprite.GetNode()->Get<Engine::MeshFilter>()->SharedMesh();
    }

    ContentFolder content_{"resources"};
    // Declared after the content folder and so destroyed before it.
    std::unique_ptr<Engine::Runtime> runtime_;
};

TEST_F(SpritesTest, TakeTheVariantThatFitsTheScreen) {
    struct Case {
        std::vector<std::string> variants;
        float pixelScale;
        float taken;  // 0: none
    };
    // An exact match wins. Otherwise the next larger variant is taken while it is less than twice
    // the wanted scale, as 2 for 1.5 or 4 for 3, and a smaller one if there is none.
    const Case cases[] = {{{"1", "1.5", "2", "3", "4"}, 1.5f, 1.5f},
                          {{"1", "2"}, 1.5f, 2},
                          {{"1", "2", "4"}, 3, 4},
                          {{"1"}, 2, 1},
                          {{"1", "4"}, 2, 1},  // Twice as large is too large.
                          {{}, 2, 0}};
    const std::string picture = MakeTexture(2, 2)->EncodePng();
    for (size_t i = 0; i < std::size(cases); ++i) {
        // Every case has a picture name of its own, so its variants don't mix with those of
        // another.
        for (const std::string& variant : cases[i].variants)
            content_.Write("resources/Pictures/icon" + std::to_string(i) + "@" + variant + ".png",
                           picture);
    }
    Start();
    for (size_t i = 0; i < std::size(cases); ++i) {
        float scale = 0;
        const Ref<Engine::Texture> texture = SpriteBase::AppropriateResource<Engine::Texture>(
            "icon" + std::to_string(i), "Pictures", cases[i].pixelScale, scale);
        // The scale counts only if a texture was found.
        EXPECT_EQ(texture ? scale : 0, cases[i].taken) << i;
    }
}

TEST_F(SpritesTest, TakeAnotherVariantWhenTheWindowGrows) {
    for (const int scale : {1, 2})
        content_.Write("resources/Pictures/icon@" + std::to_string(scale) + ".png",
                       MakeTexture(8 * scale, 8 * scale)->EncodePng());
    Start();
    auto* first = Add<Sprite>();
    first->SetTexture("Pictures", "icon");
    first->Layout(nullptr);
    // Copied after the first layout, so the copy starts out with a variant already chosen and must
    // be able to change it as well.
    const auto* copy = Engine::Instantiate(first->GetNode());
    for (const int scale : {1, 2, 1}) {
        Engine::Screen::SetSize(1280 * scale, 720 * scale);
        // The pixel scale is reset after the resize and before the layouts that choose a variant
        // by it.
        Utils::ResetPixelScale();
        for (auto* sprite : {first, copy->Get<Sprite>()}) {
            sprite->Layout(nullptr);
            // The width tells the variants apart: 8 pixels for "@1" and 16 for "@2".
            EXPECT_EQ(sprite->ActualMaterial()->MainTexture()->Width(), 8 * scale);
        }
    }
}

TEST_F(SpritesTest, ShowTheirPartOfThePictureAfterTheNextLayout) {
    content_.Write("resources/Pictures/icon@2.png", MakeTexture(64, 32)->EncodePng());
    Start(2);
    auto* sprite = Add<Sprite>();
    sprite->DesignSize = {10, 10};
    sprite->uv_left = 8;  // In pixels of the variant "@1"
    sprite->uv_width = 16;
    sprite->uv_height = 16;
    sprite->color = {1, 1, 1, 0.5f};
    // False here, and the picture is in the mesh only after the Layout below.
    EXPECT_FALSE(sprite->SetTexture("Pictures", "icon"));
    sprite->Layout(nullptr);
    const Engine::Mesh& mesh = MeshOf(*sprite);
    ASSERT_EQ(mesh.VertexCount(), 4);
    // 10 points are 20 pixels at this scale, so the upper right corner lies 10 from the middle.
    EXPECT_EQ(mesh.Vertices()[3], (Engine::Vector3{10, 10, 0}));
    // The file of 64 × 32 pixels counts as 32 × 16 in units of "@1". The part runs from 8 / 32 =
    // 0.25 to 24 / 32 = 0.75 across and over the full height.
    EXPECT_EQ(mesh.Uv()[0], (Vector2{0.25f, 0}));
    EXPECT_EQ(mesh.Uv()[3], (Vector2{0.75f, 1}));
    sprite->alpha = 0.5f;
    sprite->Layout(nullptr);
    // The alpha of the colour and that of the control are multiplied: 0.5 × 0.5.
    EXPECT_EQ(mesh.Colors()[0].a, 0.25f);
    // What nobody sees isn't drawn.
    const auto* renderer = sprite->GetNode()->Get<Engine::MeshRenderer>();
    // Zero comes first, so the second round also shows that the renderer is switched on again.
    for (const float alpha : {0.0f, 1.0f}) {
        sprite->alpha = alpha;
        sprite->Layout(nullptr);
        EXPECT_EQ(renderer->Enabled(), alpha > 0);
    }
}

TEST_F(SpritesTest, FramesKeepTheirBorders) {
    Start(2);
    auto* sprite = Add<Sprite9>();
    sprite->DesignSize = {100, 50};
    sprite->uv_width = sprite->uv_height = 32;
    sprite->uv_size = {32, 32};
    sprite->BorderLeft = sprite->BorderRight = 8;
    sprite->BorderTop = sprite->BorderBottom = 4;
    sprite->SetTexture(MakeTexture(32, 32));
    sprite->Layout(nullptr);
    const Engine::Mesh& mesh = MeshOf(*sprite);
    ASSERT_EQ(mesh.VertexCount(), 16);
    // The mesh is a grid of 4 × 4 points, row by row from the lower left, so 5 is the inner corner
    // of the lower left border. Its border of 8 × 4 points is 16 × 8 pixels.
    EXPECT_EQ(mesh.Vertices()[5], (Engine::Vector3{-100 + 16, -50 + 8, 0}));
    // In the picture the same border is 8 / 32 and 4 / 32. Index 10 is the inner corner opposite.
    EXPECT_EQ(mesh.Uv()[5], (Vector2{0.25f, 0.125f}));
    EXPECT_EQ(mesh.Uv()[10], (Vector2{0.75f, 0.875f}));
}

TEST_F(SpritesTest, MaskAndPictureAreStretchedByTheirOwnBorders) {
    Start();
    auto* sprite = Add<MaskedSprite>("Masked");
    sprite->DesignSize = {100, 100};
    sprite->uv_width = sprite->uv_height = 60;
    sprite->mask_uv_width = sprite->mask_uv_height = 60;
    sprite->uv_size = sprite->mask_uv_size = {60, 60};
    sprite->BorderLeft = sprite->BorderRight = sprite->BorderTop = sprite->BorderBottom = 10;
    sprite->MaskBorderLeft = sprite->MaskBorderRight = 20;
    sprite->MaskBorderTop = sprite->MaskBorderBottom = 20;
    sprite->SetTexture(MakeTexture(60, 60));
    sprite->Layout(nullptr);
    const Engine::Mesh& mesh = MeshOf(*sprite);
    // Borders of the picture and of the mask both cut the mesh, at 0, 10, 20, 80, 90 and 100
    // points, which gives 6 × 6 vertices.
    ASSERT_EQ(mesh.VertexCount(), 36);
    const int inner = 6 * 2 + 2;  // 20 points from the left and from the bottom
    EXPECT_EQ(mesh.Vertices()[inner], (Engine::Vector3{-30, -30, 0}));
    // At 20 points the mask is at the end of its border, at 20 of 60. The picture is already 10
    // points into its middle, where 80 points show 40 pixels, so it is at 10 + 10 × 40 / 80 = 15.
    EXPECT_EQ(mesh.Uv()[inner], (Vector2{15 / 60.0f, 15 / 60.0f}));
    EXPECT_EQ(mesh.Uv2()[inner], (Vector2{20 / 60.0f, 20 / 60.0f}));

    // The middle of the picture now has no width, and a division by it would give coordinates that
    // aren't finite.
    sprite->DesignSize = {20, 20};  // As wide as the picture's borders
    sprite->Layout(nullptr);
    for (const Vector2 uv : mesh.Uv())
        EXPECT_TRUE(std::isfinite(uv.x) && std::isfinite(uv.y));

    // A material without a mask needs the borders of the picture alone, so the grid is 4 × 4
    // again.
    sprite->SetMaterial(Engine::Resources::Load<Engine::Material>("Plain"));
    sprite->Layout(nullptr);
    EXPECT_EQ(mesh.VertexCount(), 16);
}

TEST_F(SpritesTest, PicturesAreCutToTheControl) {
    struct Case {
        CropMode mode;
        Vector2 picture;
        Vector2 share;  // Of the picture that is shown
        Vector2 shown;  // Points
    };
    // Controls of 100 × 100 points, 2 pixels each
    const Case cases[] = {
        {CropMode::CropAll, {400, 300}, {0.5f, 200 / 300.0f}, {100, 100}},
        {CropMode::CropAll, {100, 300}, {1, 100 / 300.0f}, {100, 100}},
        {CropMode::CropX, {400, 200}, {0.5f, 1}, {100, 100}},
        {CropMode::CropX, {100, 200}, {1, 1}, {50, 100}},
        {CropMode::CropY, {400, 200}, {1, 1}, {100, 50}},
        {CropMode::CropY, {100, 200}, {1, 0.5f}, {100, 100}},
        {CropMode::HorizontalBanner, {400, 200}, {0.5f, 1}, {100, 100}},
    };
    Start(2);
    for (const Case& c : cases) {
        Node* node = Node::Create("Cropped");
        // The node sleeps until the child sprite exists, so CroppedSprite wakes up with the sprite
        // it is to drive.
        node->SetActive(false);
        auto* cropped = node->Add<CroppedSprite>();
        auto* sprite = Add<Sprite>("Plain", node);
        node->SetActive(true);
        cropped->DesignSize = {100, 100};
        cropped->CropMode = c.mode;
        cropped->SetTexture(MakeTexture(int(c.picture.x), int(c.picture.y)));
        cropped->Layout(nullptr);
        const std::string where = std::to_string(int(c.mode)) + " " + std::to_string(c.picture.x);
        // CroppedSprite sets these as shares of the picture from 0 to 1, not in pixels as the
        // tests above do.
        EXPECT_EQ((Vector2{sprite->uv_width, sprite->uv_height}), c.share) << where;
        // What is cut off is split evenly between both sides: a share of 0.5 starts at 0.25.
        EXPECT_NEAR(sprite->uv_left, (1 - c.share.x) / 2, 1e-5) << where;
        EXPECT_NEAR(sprite->uv_top, (1 - c.share.y) / 2, 1e-5) << where;
        EXPECT_EQ(cropped->ImageSize(), c.shown) << where;
    }
}

}  // namespace
}  // namespace Corvane::Interface
