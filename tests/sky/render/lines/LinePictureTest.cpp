// What people see of a line.

#include <cmath>
#include <numbers>

#include "engine/scene/Node.h"
#include "sky/render/lines/LineMesh.h"
#include "tests/support/PictureTest.h"

namespace Corvane::Sky {

using Engine::Color;
using MathLib::Vector3D;

// The points are 20 degrees apart, and the object stands at 13.5, halfway between From and the
// next.
constexpr int Points = 18, From = 13;

/// A circle of 100 pixels' radius out of 18 points, from the right over the top. The object stands
/// between two of them.
class LinePictureTest : public PictureTest {
public:
    LinePictureTest() : PictureTest(320, 240) {
        // Half of 90 degrees covers 120 pixels, half the height, so at a depth of 120 one unit is
        // one pixel. The pixel sums below rest on this.
        AddCamera().SetFieldOfView(90);
        Engine::Node* node = Engine::Node::CreateDetached("Line");
        line = node->Add<LineMesh>();
        line->material = Engine::Make<Engine::Material>(Engine::Shader::Find("Sky/Line"));
        line->lineWidth = 2;
        line->dotWidth = 4;
        line->dotColor = {1, 0, 0, 1};
        Engine::Node::Attach({node}, *Engine::Node::Create("Top")->GetScene());
        // The ring stays open: nothing leads from point 17 back to point 0.
        for (int i = 0; i < Points; ++i)
            points.AddLast(On(i));
        line->GenerateMesh(points, From, 0, Points - 1, On(From + 0.5), Vector3D::zero);
    }
    static Vector3D On(double point) {
        const double angle = 2 * std::numbers::pi * point / Points;
        return {100 * std::cos(angle), 100 * std::sin(angle), 120};
    }
    /// Light along the radius there, in pixels' worth.
    static Color Across(const Engine::Texture2D& picture, double point) {
        Color sum{0, 0, 0, 0};
        for (double radius = 94; radius < 106; radius += 0.25) {
            const Vector3D place = On(point) * (radius / 100);
            const Color pixel =
                picture.GetPixel(int(std::floor(160 + place.x)), int(std::floor(120 + place.y)));
            sum = sum + pixel * 0.25f;
        }
        return sum;
    }

    LineMesh* line = nullptr;
    LineMesh::Points points;
};

TEST_F(LinePictureTest, IsSolidBehindTheObjectAndDottedAhead) {
    const auto picture = Draw();
    float far = 0, near = 0;
    for (double point = 3; point < From; point += 0.025) {
        const Color light = Across(*picture, point);
        EXPECT_GT(light.g, 0.6f) << "a gap at " << point;
        EXPECT_LT(light.g, 2.8f) << "a knot at " << point;
        (point < 6 ? far : near) += light.g;
    }
    // The sums hold samples in proportion to the stretch they cover, 3 and 7 points long, so they
    // are divided by these lengths before they are compared.
    EXPECT_LT(far / 3, 0.85f * near / (From - 6)) << "it fades away from the object";
    int dots = 0;
    bool wasLit = false;
    // Starts half a point ahead of the object, clear of the end of the solid line. The dots are
    // pure red, so green light here would be solid line.
    for (double point = From + 1; point < Points - 1; point += 0.025) {
        const Color light = Across(*picture, point);
        EXPECT_LT(light.g, 0.1f) << "only red dots at " << point;
        const bool isLit = light.r > 0.8f;
        // Counts changes from dark to lit, so a dot that spans several samples counts once.
        dots += isLit && !wasLit;
        wasLit = isLit;
    }
    EXPECT_GE(dots, 5);
    EXPECT_LE(dots, 14);
}

// The middle of a straight piece would lie one and a half pixels inside the circle.
TEST_F(LinePictureTest, IsBentLikeItsWay) {
    const auto picture = Draw();
    for (double point = 5; point < From; point += 0.25) {
        double moment = 0, light = 0;
        for (double radius = 94; radius < 106; radius += 0.25) {
            const Vector3D place = On(point) * (radius / 100);
            const double g =
                picture->GetPixel(int(std::floor(160 + place.x)), int(std::floor(120 + place.y))).g;
            moment += g * radius;
            light += g;
        }
        // The mean radius, weighted by light. Halfway along a straight piece it would be 100 *
        // cos(10 degrees) = 98.5, outside the limit. Without light the quotient is not a number,
        // and the check fails as well.
        EXPECT_NEAR(moment / light, 100, 0.6) << point;
    }
}

// Where two pieces meet, a wide line has neither notches outside nor bright wedges inside.
TEST_F(LinePictureTest, IsWholeAlsoWhenItIsWide) {
    // Reaches from radius 93 to 107, so the 12 pixels that Across samples lie inside the line, and
    // dividing by 12 gives its mean brightness. The new width needs no new mesh.
    line->lineWidth = 14;
    const auto picture = Draw();
    for (double point = 7; point < From; point += 0.02) {
        const float middle = Across(*picture, point).g / 12;
        for (const double radius : {95.0, 105.0}) {
            const Vector3D place = On(point) * (radius / 100);
            const float light =
                picture->GetPixel(int(std::floor(160 + place.x)), int(std::floor(120 + place.y))).g;
            // A notch would be too dark at 105, a wedge too bright at 95.
            EXPECT_NEAR(light, middle, 0.15f) << point << " " << radius;
        }
    }
}

// A line from behind the camera far into the picture
TEST_F(LinePictureTest, IsCutBeforeTheCamera) {
    LineMesh::Points way;
    way.AddLast({-50, -50, -100});
    way.AddLast({50, 50, 200});
    way.AddLast({51, 51, 203});
    // The object stands on point 1, and points 0 to 1 are shown, so the third point is not drawn.
    line->GenerateMesh(way, 1, 0, 1, {50, 50, 200}, Vector3D::zero);
    const auto picture = Draw();
    // The end at (50, 50, 200) appears 50 / 200 * 120 = 30 pixels from the middle both ways, so 25
    // is still on the line.
    EXPECT_GT(picture->GetPixel(160 + 25, 120 + 25).g, 0.5f);
    // Projected without a cut, the point behind the camera would land here: -50 / -100 * 120 = 60.
    EXPECT_LT(picture->GetPixel(160 + 60, 120 + 60).g, 0.1f) << "beyond its end";
    EXPECT_LT(picture->GetPixel(160 + 25, 120 - 25).g, 0.1f);
}

}  // namespace Corvane::Sky
