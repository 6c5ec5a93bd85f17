/*
 * Draws a near and a far body at very different scales and reads pixels to see which one is in
 * front. The first test repeats one arrangement from a thousandth to 1e12, with planes fitted to
 * the distance and with one projection for all distances. The second puts both extremes into a
 * single picture.
 */
#include <gtest/gtest.h>

#include "tests/support/PictureTest.h"

using namespace Engine;

using DepthTest = PictureTest;

namespace {

// Perspective without a far plane, as the sky uses it.
Matrix4x4 Infinite(float near, float aspect) {
    // A point at distance d gets the depth (d - 2 * near) / d, which is -1 at the near plane and
    // comes ever closer to 1 without a far plane to cut it off.
    Matrix4x4 matrix;
    matrix.m00 = 1 / aspect;
    matrix.m11 = 1;
    matrix.m22 = -1;
    matrix.m23 = -2 * near;
    matrix.m32 = -1;
    return matrix;
}

}  // namespace

TEST_F(DepthTest, NearHidesFarAtEveryScaleOfTheSky) {
    Camera& camera = AddCamera();
    const Ref<Mesh> ball = Mesh::Sphere(8);
    // The near one is drawn first: only depth can keep it in front.
    Node& near = *AddMesh("Near", ball, Solid({1, 0, 0, 1})).GetNode();
    Node& far = *AddMesh("Far", ball, Solid({0, 1, 0, 1})).GetNode();
    const auto place = [](Node& node, double distance, double radius) {
        node.SetLocalPosition({0, 0, static_cast<float>(distance)});
        node.SetLocalScale(Vector3::One * static_cast<float>(radius));
    };
    struct Case {
        double distance;
        bool infinite;
    };
    for (const auto [distance, infinite] : {Case{1e-3, false},
                                            {1, false},
                                            {1e6, false},
                                            {1e12, false},
                                            {1e-3, true},
                                            {1, true},
                                            {1e6, true},
                                            {1e12, true}}) {
        // Both bodies grow with the distance, so the picture stays the same at every scale. The
        // far one looks larger, 0.5 / 1.5 against 0.1, and shows as a rim round the near one.
        place(near, distance, distance * 0.1);
        place(far, distance * 1.5, distance * 0.5);
        camera.SetNear(static_cast<float>(infinite ? 1e-6 : distance * 1e-3));
        camera.SetFar(static_cast<float>(infinite ? 1e14 : distance * 10));
        camera.ResetProjection();
        if (infinite)
            camera.SetProjectionMatrix(Infinite(1e-6f, 16.0f / 9));
        const auto picture = Draw();
        // Row 107 is 17 pixels above the middle, just outside the near ball and well inside the
        // far one.
        const Color middle = picture->GetPixel(160, 90), rim = picture->GetPixel(160, 107);
        EXPECT_TRUE(middle.r > 0.5f && middle.g == 0) << distance << ", infinite " << infinite;
        EXPECT_TRUE(rim.g > 0.5f && rim.r == 0) << distance << ", infinite " << infinite;
    }
}

// A millionth in front of the camera, with a body as far as the stars behind it.
TEST_F(DepthTest, HoldsAMillionthAndABillionInOnePicture) {
    Camera& camera = AddCamera();
    camera.SetNear(1e-6f);
    camera.SetFar(1e14f);
    camera.SetProjectionMatrix(Infinite(1e-6f, 16.0f / 9));
    // This quad begins at x = 0, so it covers only the right half and leaves the far one visible
    // on the left.
    Node& near = *AddMesh("Near", Mesh::Quad({0, -1, 1, 2}), Solid({1, 0, 0, 1})).GetNode();
    near.SetLocalPosition({0, 0, 2e-6f});
    near.SetLocalScale({1e-5f, 1e-5f, 1});
    Node& far = *AddMesh("Far", Mesh::Quad({-1, -1, 2, 2}), Solid({0, 1, 0, 1})).GetNode();
    // The depth here is only 2e-19 short of 1, which a float cannot tell from 1. The quad must be
    // drawn all the same.
    far.SetLocalPosition({0, 0, 1e13f});
    far.SetLocalScale({1e14f, 1e14f, 1});
    const auto picture = Draw();
    EXPECT_TRUE(IsColor(picture->GetPixel(200, 90), {1, 0, 0, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(100, 90), {0, 1, 0, 1}));
}
