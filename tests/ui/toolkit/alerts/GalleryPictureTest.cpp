/*
 * Checks which texture a gallery picture shows while answers arrive late, and how the texture is
 * fitted into the picture. The provider stores each request with its callback, so a test can
 * answer them in any order, or after the picture is gone. A size of 10 × 10 means that the
 * placeholder is on show, since no answer uses that size. The fitting tests read the sprite and
 * its mesh after a layout.
 */
#include "ui/toolkit/alerts/GalleryPicture.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Runtime.h"
#include "engine/scene/Node.h"

namespace Corvane::Interface {
namespace {

using Engine::Ref;
using Engine::Vector2;
using testing::ElementsAre;

Ref<Engine::Texture> MakeTexture(int width, int height) {
    return Engine::Make<Engine::Texture2D>(width, height, Engine::TextureFormat::RGBA32, false);
}

/// Keeps the questions until the test answers them.
class SlowProvider : public IPictureProvider {
public:
    Ref<Engine::Material> DummyMaterial(bool) override {
        // One placeholder is made at first use and then shared, so a picture must not destroy it
        // when a real image takes its place.
        if (!dummy_) {
            dummy_ = ImageMaterial();
            dummy_->SetMainTexture(MakeTexture(10, 10));
        }
        return dummy_;
    }
    Ref<Engine::Material> ImageMaterial() override {
        // Every call makes a copy, so a texture set on it doesn't end up in the loaded resource.
        return Engine::Make<Engine::Material>(
            *Engine::Resources::Load<Engine::Material>("Materials/SimpleColored"));
    }
    bool HasMedia(const std::string&) override { return true; }
    void GetTextureByMediaId(const std::string& id, bool isThumb, TextureUpdate update) override {
        // Both lists grow together: updates[i] is the callback for the request asked[i].
        asked.push_back(id + (isThumb ? " small" : " full"));
        updates.push_back(std::move(update));
    }

    std::vector<std::string> asked;
    std::vector<TextureUpdate> updates;

private:
    Ref<Engine::Material> dummy_;
};

class GalleryPictureTest : public testing::Test {
protected:
    GalleryPictureTest() : runtime_(MakeOptions()) {
        picture_ = Engine::Instantiate(Engine::Resources::Load<Engine::Template>(
                                           "Templates/Interface/Info/GalleryPicture"))
                       ->Get<GalleryPicture>();
        picture_->DesignSize = {100, 100};
        // This already sends the first request, "mars small", which is why updates[0] belongs to
        // it.
        picture_->Initialize(provider_, "mars", false);
    }

    /// Two pixels a point.
    static Engine::Options MakeOptions() {
        Engine::Options options;
        options.size = {2560, 1440};
        options.dpi = 96;
        return options;
    }

    Engine::Runtime runtime_;
    std::shared_ptr<SlowProvider> provider_ = std::make_shared<SlowProvider>();
    GalleryPicture* picture_;
};

TEST_F(GalleryPictureTest, ShowsWhatArrivesForItsPresentId) {
    EXPECT_EQ(picture_->ImageSize(), (Vector2{10, 10}));
    picture_->SetImageId("venus");
    picture_->SetIsThumb(false);
    // A new id and a change of the thumb setting each send a request of their own.
    EXPECT_THAT(provider_->asked, ElementsAre("mars small", "venus small", "venus full"));
    provider_->updates[0]("mars", MakeTexture(20, 20));  // Too late
    EXPECT_EQ(picture_->ImageSize(), (Vector2{10, 10}));
    Ref<Engine::Texture> small = MakeTexture(30, 30);
    provider_->updates[1]("venus", small);
    EXPECT_EQ(picture_->ImageSize(), (Vector2{30, 30}));
    EXPECT_EQ(provider_->asked.back(), "venus full");  // Once more, or the small one would stay.
    // This answers the earlier of the two requests for the full picture, which still counts
    // because the id is the same.
    provider_->updates[2]("venus", MakeTexture(300, 300));
    EXPECT_EQ(picture_->ImageSize(), (Vector2{300, 300}));

    // What is replaced is free, and the placeholder stays.
    Engine::ObjectLink* link = small->Link();
    // The holder keeps the link alive without the texture, so the test can look at it after the
    // last Ref is gone.
    link->AddHolder();
    small = nullptr;
    // The test's own Ref was the last one, so the picture has let go of the small texture.
    EXPECT_EQ(link->object.load(), nullptr);
    link->RemoveHolder();
    picture_->SetImageId("earth");
    EXPECT_EQ(picture_->ImageSize(), (Vector2{10, 10}));
    EXPECT_TRUE(provider_->DummyMaterial(true)->MainTexture());

    Engine::DestroyNow(picture_->GetNode());
    // An answer after the picture is destroyed must do nothing. picture_ points to nothing valid
    // from here on.
    provider_->updates.back()("earth", MakeTexture(20, 20));
}

TEST_F(GalleryPictureTest, ASmallPlaceholderFillsThePictureOnce) {
    picture_->SetImageMode(ScaleMode::ASPECT_FIT);
    picture_->Layout(nullptr);
    // 100 points are 200 pixels, and the square placeholder fits them exactly.
    EXPECT_EQ(picture_->imageSprite->size, (Vector2{200, 200}));
    EXPECT_EQ(picture_->imageSprite->uv_size, (Vector2{1, 1}));
}

TEST_F(GalleryPictureTest, FitsByItsMode) {
    struct Case {
        ScaleMode mode;
        float progress;
        Vector2 shown;   // Pixels on the screen
        Vector2 extent;  // Of what is shown, by the picture's
    };
    // 100 × 50 in 200 × 200
    using enum ScaleMode;
    // ASPECT_FILL enlarges 100 × 50 four times to 400 × 200, so half the width is visible.
    // ASPECT_FIT enlarges it twice to 200 × 100 and shows all of it. The pixel-perfect mode keeps
    // one texture pixel to a screen pixel, so 200 × 200 spans the texture 2 times across and 4
    // times up. The modes ending in TO_FIT reach the fitted size at progress 1.
    const Case cases[] = {{SCALE_FILL, 0, {100, 50}, {1, 1}},
                          {ASPECT_FILL, 0, {200, 200}, {0.5f, 1}},
                          {ASPECT_FIT, 0, {200, 100}, {1, 1}},
                          {ASPECT_FILL_TO_FIT, 0, {200, 200}, {0.5f, 1}},
                          {ASPECT_FILL_TO_FIT, 1, {200, 100}, {1, 1}},
                          {ASPECT_FILL_TO_FIT_CALINFO, 0, {200, 200}, {0.5f / 1.1f, 1 / 1.1f}},
                          {ASPECT_FILLPIXELPERF, 0, {200, 200}, {2, 4}},
                          {ASPECT_FILLPIXELPERF_TO_FIT, 1, {200, 100}, {1, 1}}};
    provider_->updates[0]("mars", MakeTexture(100, 50));
    for (const Case& c : cases) {
        // Progress and mode are both set before the layout that turns them into sizes.
        picture_->modeProgress = c.progress;
        picture_->SetImageMode(c.mode);
        picture_->Layout(nullptr);
        const SpriteBase& sprite = *picture_->imageSprite;
        const std::string where(Engine::EnumName(c.mode));
        EXPECT_EQ(sprite.size, c.shown) << where;
        const Engine::Mesh& mesh = *sprite.GetNode()->Get<Engine::MeshFilter>()->SharedMesh();
        // Vertices 0 and 3 are opposite corners, so their difference is the visible part of the
        // texture.
        const Vector2 lower = mesh.Uv()[0], upper = mesh.Uv()[3];
        EXPECT_EQ(upper - lower, c.extent) << where;
        // Whatever is cut off is cut equally on both sides.
        EXPECT_EQ((upper + lower) / 2, (Vector2{0.5f, 0.5f})) << where;
    }
}

}  // namespace
}  // namespace Corvane::Interface
