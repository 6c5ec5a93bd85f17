/*
 * Checks which names an atlas shows from a given distance, and that they stand apart and on their
 * places. Eye supplies a plain projection in pixels, NameChoice picks the names for it, and LineOf
 * traces where a text runs. NameChoice remembers between calls what it showed, so the order of the
 * views matters within a test. The last test renders the Moon with and without its Atlas surface
 * and locates a name by the pixels that differ.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/text/CodePoints.h"
#include "foundation/numbers/MathEx.h"
#include "sky/render/atlas/AtlasProvider.h"
#include "sky/render/atlas/NameChoice.h"
#include "sky/render/atlas/POIMeshBuilder.h"
#include "sky/render/bodies/BaseSurface.h"
#include "sky/studio/BodyPicture.h"
#include "tests/sky/model/SkyInTest.h"

using namespace Corvane::Sky;
using Engine::Vector2;
using Engine::Vector3;
using testing::Contains;
using testing::Not;

namespace {

constexpr float LetterWidth = 0.55f;  // ems

/// Over a place, looking at the Moon's centre, with north up and half a field of view of 15°.
struct Eye {
    // With 540 pixels from the centre to the upper edge and a half angle of 15°, the focal length
    // is about 2015 pixels. From distance 9 the ground below is at depth 8, so 0.1 of a radius
    // covers about 25 pixels.
    Eye(double longitude, double latitude, float distance) {
        const Vector3 up(Corvane::MathLib::MathEx::LonLatDegToDecart(longitude, latitude));
        const Vector3 east(Corvane::MathLib::MathEx::LonLatDegToDecart(longitude + 90, 0));
        // Latitude plus 90 may pass the pole, as 100 does for 10, and still gives the vector at
        // right angles to up that points north.
        const Vector3 north(Corvane::MathLib::MathEx::LonLatDegToDecart(longitude, latitude + 90));
        view.eye = up * distance;
        view.screen = {1920, 1080};
        view.focalLength = 540 / std::tan(15 * Engine::Math::DegToRad);
        view.project = [=, this](const Vector3& place) -> std::optional<Vector2> {
            const Vector3 way = place - view.eye;
            const float depth = -Vector3::Dot(way, up);
            // What lies beside or behind the eye has no place on the screen.
            if (depth <= 0)
                return std::nullopt;
            return Vector2{Vector3::Dot(way, east), Vector3::Dot(way, north)} *
                   (view.focalLength / depth);
        };
    }
    // The function in view holds this, so in a copy it would go on reading the eye it came from.
    Eye(const Eye&) = delete;

    NameChoice::View view;
};

class Names : public testing::Test {
protected:
    Names() {
        AtlasProvider::Instance().LoadAtlasFor(SkyInTest::Body("Moon"));
        const PlanetAtlas& atlas = *AtlasProvider::Instance().CurrentAtlas();
        // Stands in for a font: "Copernicus" has ten letters and measures 5.5 ems. Code points are
        // counted, not bytes of UTF-8.
        choice_.emplace(atlas.Features(), atlas.Categories(), [](const FeatureData& feature) {
            return LetterWidth * float(Engine::Text::ToCodePoints(feature.name).size());
        });
    }

    std::vector<std::string> Choose(const Eye& eye) {
        std::vector<std::string> names;
        for (const NameChoice::Name& name : choice_->Choose(eye.view))
            names.push_back(choice_->Features()[size_t(name.feature)].name);
        return names;
    }
    /// Where the line of text runs, pixel by pixel.
    std::vector<Vector2> LineOf(const NameChoice::Name& name, const Eye& eye) const {
        const FeatureData made = NameChoice::MadeAt(choice_->Features()[size_t(name.feature)]);
        std::vector<Vector2> line;
        // 101 points along one parallel, from half the span west of the middle to half of it east.
        for (int i = -50; i <= 50; ++i) {
            const double longitude = made.lon * Corvane::MathLib::MathEx::Deg2Rad +
                                     POIMeshBuilder::HalfSpanOf(made) * i / 50.0;
            const double latitude = made.lat * Corvane::MathLib::MathEx::Deg2Rad;
            const Vector3 place(Corvane::MathLib::MathEx::LonLatRadToDecart(longitude, latitude));
            // Each point must lie in front of the eye, as project has no value to give otherwise.
            line.push_back(*eye.view.project(
                name.placement.TransformPoint(place * (1 + POIMeshBuilder::HeightOf(made)))));
        }
        return line;
    }

    SkyInTest sky_;
    std::optional<NameChoice> choice_;
};

// Compares all pairs, 10201 for two lines of 101 points. If either line is empty, the result is
// 1e9.
float Apart(const std::vector<Vector2>& a, const std::vector<Vector2>& b) {
    float least = 1e9f;
    for (const Vector2& p : a)
        for (const Vector2& q : b)
            least = std::min(least, (p - q).Length());
    return least;
}

}  // namespace

TEST_F(Names, BecomeMoreAndSmallerFromNear) {
    const Eye far(-20, 10, 9), middle(-20, 10, 3.6f), near(-20, 10, 1.55f);
    // Chosen from far to near, because a name once shown may stay for a while when the eye moves
    // away again.
    const auto fromFar = Choose(far), fromMiddle = Choose(middle), fromNear = Choose(near);
    EXPECT_THAT(fromFar, Contains("Mare Imbrium"));
    EXPECT_THAT(fromFar, Not(Contains("Copernicus")));
    EXPECT_THAT(fromMiddle, Contains("Copernicus"));
    EXPECT_THAT(fromMiddle, Not(Contains("Eratosthenes")));
    EXPECT_THAT(fromNear, testing::IsSupersetOf({"Copernicus", "Eratosthenes", "Stadius"}));
    EXPECT_THAT(fromNear, Not(Contains("Tycho"))) << "it is out of view";
}

TEST_F(Names, NeverLieOverOneAnother) {
    const float distances[] = {9, 2.5f, 1.55f};
    // At -89 the parallels are small circles, so the lines of text bend strongly.
    for (const double latitude : {10.0, -43.0, -89.0})
        for (const float distance : distances) {
            const Eye eye(-20, latitude, distance);
            std::vector<std::vector<Vector2>> lines;
            for (const NameChoice::Name& name : choice_->Choose(eye.view)) {
                lines.push_back(LineOf(name, eye));
                for (size_t i = 0; i + 1 < lines.size(); ++i)
                    EXPECT_GT(Apart(lines[i], lines.back()), 11)
                        << choice_->Features()[size_t(name.feature)].name << " from " << distance;
            }
            // With too few names the distances above would prove little.
            EXPECT_GT(lines.size(), 5u);
        }
}

TEST_F(Names, StayAtTheirLimitInsteadOfFlickering) {
    float appears = 5;
    // Comes closer by 0.01 until the name shows; 1.5 ends the search if it does not.
    while (appears > 1.5f &&
           !testing::Matches(Contains("Copernicus"))(Choose(Eye(-20, 10, appears))))
        appears -= 0.01f;
    EXPECT_THAT(Choose(Eye(-20, 10, appears + 0.03f)), Contains("Copernicus"));
    EXPECT_THAT(Choose(Eye(-20, 10, appears + 1)), Not(Contains("Copernicus")));
    // The distance at which the name was still shown before. It has been gone in between, so now
    // it must come within its limit again.
    EXPECT_THAT(Choose(Eye(-20, 10, appears + 0.03f)), Not(Contains("Copernicus")));
}

// What people see: the pixels that differ when the names go.
TEST(NamesOnTheGround, StandOnTheirPlaces) {
    Engine::Options options = SkyInTest::InUtc(1 / 60.0);
    options.display = Engine::DisplayMode::Offscreen;
    options.size = {1280, 720};
    options.quality = 2;
    const Engine::Runtime runtime(options);
    Objects::Instance().FillSolarObjects();
    SolarObject& moon = SkyInTest::Body("Moon");
    BodyPicture picture(moon, 2461126.5);
    // Tycho lies aside, where a name that floats too high would be seen beside it.
    picture.LookFrom(Standpoint::Above(moon, picture.JD(), {-25, -38}),
                     1.7 * picture.Viewer().SurfaceRadius(moon));
    ASSERT_TRUE(picture.Prepare());
    ASSERT_TRUE(picture.ShowGround());
    const auto with = picture.Take();
    BaseBody& body = *picture.BodyNode().surfaceBody;
    // Only the names are switched off, so that the two pictures differ by them alone.
    body.GetSurface("Atlas")->GetNode()->SetActive(false);
    const auto without = picture.Take();

    const Vector2 tycho = *picture.PixelOf({-11.1, -43.4});
    Vector2 sum;
    float count = 0;
    for (int x = int(tycho.x) - 40; x < int(tycho.x) + 40; ++x)
        for (int y = int(tycho.y) - 14; y < int(tycho.y) + 14; ++y) {
            // y counts from below and the rows of the picture from above: y 0 is row 719.
            const int row = with->Height() - 1 - y;
            if (std::abs(with->GetPixel(x, row).g - without->GetPixel(x, row).g) < 0.2f)
                continue;
            sum = sum + Vector2{float(x), float(y)};
            ++count;
        }
    // Enough pixels for a name, and no division by zero below.
    ASSERT_GT(count, 50);
    EXPECT_LT((sum / count - tycho).Length(), 4);
}
