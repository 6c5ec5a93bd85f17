/*
 * Compares pictures of globes before and after a change that should not be seen. A test first
 * calls LookAt, which builds the scene in scene_, and then ShowTiles, which leaves the ground to
 * the tiles; Take gives the pictures. MeanAt and Off turn two pictures into a difference, square
 * by square. The test for seams writes grey tiles of its own instead and searches a single picture
 * for lines.
 */
#include <algorithm>
#include <cmath>
#include <filesystem>

#include "engine/render/ImageCodec.h"
#include "engine/runtime/Files.h"
#include "sky/model/Objects.h"
#include "sky/render/hires/HDSurface.h"
#include "sky/render/hires/TileFiles.h"
#include "sky/studio/BodyPicture.h"
#include "tests/sky/model/SkyInTest.h"
#include "tests/support/PictureTest.h"

namespace Corvane::Sky {
namespace {

using Engine::Color;
using Engine::Texture2D;

// Side is a multiple of Square, so the squares cover the picture without a rest, 50 to a side.
constexpr int Side = 800, Square = 16;                // pixels
constexpr double Winter = 2451545, Summer = 2451717;  // in the Earth's north

class GroundPictureTest : public PictureTest {
protected:
    GroundPictureTest() : PictureTest(Side, Side, SkyInTest::InUtc(1 / 60.0)) {
        Objects::Instance().FillSolarObjects();
    }

    // The distance counts in surface radii of the body. The date is where the search for the next
    // noon at the place begins, so the ground there lies in daylight.
    void LookAt(const char* tag, Standpoint::LonLat place, double distance, double jd = Winter) {
        SolarObject& body = SkyInTest::Body(tag);
        const double noon = Standpoint::NextNoon(body, jd, place.longitude);
        scene_ = std::make_unique<BodyPicture>(body, noon);
        scene_->Viewer().fieldOfView = 30;
        scene_->LookFrom(Standpoint::Above(body, noon, place),
                         distance * scene_->Viewer().SurfaceRadius(body));
        ASSERT_TRUE(scene_->Prepare()) << scene_->WhatIsMissing();
    }
    /// Without names. False when no tiles are drawn.
    bool ShowTiles() {
        if (!scene_->ShowGround())
            return false;
        BaseBody& body = *scene_->BodyNode().surfaceBody;
        body.DisableSurface("Atlas", true);
        RunFrames(60);  // They fade out.
        // The cast is to a reference, so a surface of another type throws std::bad_cast instead of
        // giving false.
        return dynamic_cast<HDSurface&>(*body.GetSurface("HD")).ShowsTiles();
    }

    /// Of a square, so large that it is the same for sharp and soft pictures.
    static Color MeanAt(const Texture2D& picture, int x, int y) {
        // Alpha starts at 0 too, and 256 pixels weighted by 1/256 add up to the mean.
        Color mean{0, 0, 0, 0};
        for (int i = 0; i < Square * Square; ++i)
            mean =
                mean + picture.GetPixel(x + i % Square, y + i / Square) * (1.0f / Square / Square);
        return mean;
    }
    // The channel that differs most counts, so a shift in blue alone is not thinned out by red and
    // green. Alpha is left out.
    static float Off(const Color& a, const Color& b) {
        return std::max({std::abs(a.r - b.r), std::abs(a.g - b.g), std::abs(a.b - b.b)});
    }

    // ShowTiles and the tests use it without a check, so LookAt has to come first.
    std::unique_ptr<BodyPicture> scene_;
};

TEST_F(GroundPictureTest, NothingJumpsWhenTilesTakeOver) {
    const struct {
        const char* tag;
        Standpoint::LonLat place;
        double distance, jd;
    } cases[] = {
        {"Moon", {-20, 25}, 4.4, Winter},   {"Mars", {-20, 25}, 4.4, Winter},
        {"Earth", {-20, 25}, 2.2, Winter},  {"Earth", {100, 67}, 2.2, Summer},
        {"Earth", {-170, 66}, 2.2, Summer},  // the map's edge
        {"Earth", {0, -80}, 2.2, Winter},    // ice that swims
    };
    for (const auto& [tag, place, distance, jd] : cases) {
        SCOPED_TRACE(fmt::format("{} {} {}", tag, place.longitude, place.latitude));
        LookAt(tag, place, distance, jd);
        const auto before = scene_->Take();
        ASSERT_TRUE(ShowTiles());
        const auto after = scene_->Take();
        float mean = 0;
        for (int y = 0; y < Side; y += Square)
            for (int x = 0; x < Side; x += Square)
                mean += Off(MeanAt(*before, x, y), MeanAt(*after, x, y));
        // There are 800 * 800 / 256 = 2500 squares. The limit is on their mean, so a single square
        // may differ by more.
        EXPECT_LT(mean / (Side * Side / (Square * Square)), 0.01f);
        // Otherwise the old scene would live on while LookAt builds the next one, because
        // make_unique runs before the assignment.
        scene_.reset();
    }
}

/// Something behind the globe, such as a satellite, that counts in the draw order.
struct Passer : TransparentSorter::ISortHelperObject {
    explicit Passer(Engine::Node* place) : place(place) {}
    void OnTransparentSort(const TransparentSorter::TransparentOrderInfo&) override {}
    bool isActiveAndEnabled() const override { return true; }
    Engine::Node* transform() const override { return place; }
    Engine::Node* place;
};

TEST_F(GroundPictureTest, AirStaysOnTheGroundWhenSatellitesPass) {
    LookAt("Earth", {-20, 25}, 2.2);
    ASSERT_TRUE(ShowTiles());
    TransparentSorter& sorter = *SkySceneObject::getSorter()();
    Passer satellite(Engine::Node::Create("Satellite", scene_->BodyNode().GetNode()));
    // A bare node with nothing to draw, so a difference between the two pictures comes from the
    // order of the rest.
    satellite.place->SetPosition(sorter.GetNode()->Position() + Engine::Vector3::One * 1e6f);
    sorter.AddObject(&satellite, "");
    const auto behind = scene_->Take();
    // The sorter was given the address of a local object, which has to be taken out before the
    // test ends.
    sorter.RemoveObject(&satellite);
    const auto inFront = scene_->Take();
    for (int y = 0; y < Side; y += 5 * Square)
        for (int x = 0; x < Side; x += 5 * Square)
            EXPECT_LT(Off(MeanAt(*behind, x, y), MeanAt(*inFront, x, y)), 0.01f) << x << " " << y;
}

TEST_F(GroundPictureTest, HasNoSeams) {
    // The same grey for colour and bumps, so differences between neighbouring pixels do not come
    // from the maps.
    Engine::ImageCodec::Image grey{256,
                                   256,
                                   Engine::TextureFormat::RGB24,
                                   std::vector<std::byte>(256 * 256 * 3, std::byte(128)),
                                   {}};
    const std::string file = Engine::ImageCodec::EncodeJpg(grey, 90);
    const std::string folder = HiRes::TileFiles::FolderOf("Moon");
    // Level n has 4^n tiles, and i holds both of their numbers: at level 2, i = 6 gives 6 >> 2 = 1
    // and 6 & 3 = 2, hence 2_1_2.jpeg.
    for (const char* face : {"xp", "zp", "yp", "zm", "xm", "ym"})
        for (const char* kind : {"_MainTex", "_BumpTex"})
            for (int level = 0; level < 4; ++level)
                for (int i = 0; i < 1 << 2 * level; ++i)
                    Engine::Files::WriteAtomically(
                        fmt::format("{}/{}/{}/{}_{}_{}.jpeg", folder, face, kind, level, i >> level,
                                    i & ((1 << level) - 1)),
                        file);
    // Over a corner of the cube, where three faces meet.
    LookAt("Moon", {45, 35}, 1.9);
    ASSERT_TRUE(ShowTiles());
    const auto picture = scene_->Take();
    // The files lie in the folder of the real Moon, where later tests would find them.
    std::filesystem::remove_all(folder);
    float worst = 0;
    // The margin keeps x - 2 and x + 2 inside the picture. On an even slope of light a pixel
    // equals the mean of these two and gives 0, while a thin line across the row stands out: 0.5
    // between two pixels of 0.6 gives 0.1.
    for (int y = 50; y < Side - 50; ++y)
        for (int x = 50; x < Side - 50; ++x)
            worst = std::max(
                worst, Off(picture->GetPixel(x, y),
                           (picture->GetPixel(x - 2, y) + picture->GetPixel(x + 2, y)) * 0.5f));
    EXPECT_LT(worst, 0.015f);
}

}  // namespace
}  // namespace Corvane::Sky
