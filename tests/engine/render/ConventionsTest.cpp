/*
 * Pins down the directions that the rest of the engine relies on: which way maps read, which way a
 * positive turn goes, where texture coordinates begin and how screen points relate to world
 * points. The tests set up a small scene, then look at single pixels, at a stored picture, or at
 * the camera's own conversions. Screen points and pixels both count from the lower left.
 */
#include <gtest/gtest.h>

#include "engine/assets/Resources.h"
#include "tests/support/PictureTest.h"

using namespace Engine;

using ConventionsTest = PictureTest;

// The lettered map reads normally on the globe, with north up: longitude 0 (between D and E) faces
// +x, and east lies to its right.
TEST_F(ConventionsTest, AMapReadsNormallyOnAGlobe) {
    AddCamera({0.1f, 0.1f, 0.2f, 1});
    const auto material = Make<Material>(Shader::Find("Engine/Lit"));
    material->SetMainTexture(Resources::Load<Texture2D>("Textures/Demo/TestMap"));
    ASSERT_TRUE(material->MainTexture());
    Node& globe = *AddMesh("Globe", Mesh::Sphere(12), material).GetNode();
    globe.SetLocalPosition({0, 0, 2.4f});
    // Brings +x towards the camera.
    globe.SetLocalRotation(Quaternion::AngleAxis(90, Vector3::Up));
    ExpectPicture("globe");
}

TEST_F(ConventionsTest, APositiveTurnAboutUpBringsForwardToTheRight) {
    Camera& camera = AddCamera(Color::Black);
    Node& arm = *Node::Create("Arm");
    arm.SetLocalPosition({0, 0, 5});
    AddMesh("Hand", Mesh::Sphere(4), Solid({1, 0, 0, 1}), &arm)
        .GetNode()
        ->SetLocalPosition({0, 0, 2});
    arm.SetLocalRotation(Quaternion::AngleAxis(90, Vector3::Up));
    // The arm stands at z = 5 with the hand 2 ahead of it, so the quarter turn brings the hand to
    // (2, 0, 5). Reading the pixel at this computed point checks that the drawing and the
    // conversion agree.
    const Vector3 hand = camera.WorldToScreenPoint({2, 0, 5});
    EXPECT_GT(hand.x, 200);
    EXPECT_GT(Draw()->GetPixel(static_cast<int>(hand.x), 90).r, 0.9f);
}

TEST_F(ConventionsTest, TextureCoordinatesBeginAtTheLowerLeft) {
    const auto corners = Make<Texture2D>(2, 2, TextureFormat::RGBA32, false);
    const Color32 red{255, 0, 0, 255}, green{0, 255, 0, 255}, blue{0, 0, 255, 255},
        white{255, 255, 255, 255};
    // Pixels are given row by row from the bottom, each from left to right: red and green below,
    // blue and white above.
    corners->SetPixels(std::array{red, green, blue, white});
    // Without this the four colours would blend into each other and the pixels read below would
    // not be pure.
    corners->SetFilter(FilterMode::Point);
    corners->Apply();
    AddCamera().SetOrthographic(true);
    const Ref<Material> material = Paint(Color::White);
    material->SetMainTexture(corners);
    AddMesh("Quad", Mesh::Quad({-5, -5, 10, 10}, 1), material);
    const auto picture = Draw();
    EXPECT_TRUE(IsColor(picture->GetPixel(100, 20), red.ToColor()));
    EXPECT_TRUE(IsColor(picture->GetPixel(220, 20), green.ToColor()));
    EXPECT_TRUE(IsColor(picture->GetPixel(100, 160), blue.ToColor()));
    EXPECT_TRUE(IsColor(picture->GetPixel(220, 160), white.ToColor()));
}

// Points there and back, also where the camera is neither at the origin nor square.
TEST_F(ConventionsTest, ScreenAndWorldPointsAreInverse) {
    Camera& camera = AddCamera();
    camera.GetNode()->SetLocalPosition({3, -2, 7});
    camera.GetNode()->SetLocalRotation(Quaternion::Euler(20, 130, 5));
    camera.SetViewport({0.25f, 0, 0.5f, 0.5f});
    for (const bool orthographic : {false, true}) {
        camera.SetOrthographic(orthographic);
        // The z of a screen point is the distance in front of the camera, here 4.
        const Vector3 world = camera.ScreenToWorldPoint({100, 30, 4});
        const Vector3 screen = camera.WorldToScreenPoint(world);
        EXPECT_NEAR(screen.x, 100, 0.01f);
        EXPECT_NEAR(screen.y, 30, 0.01f);
        EXPECT_NEAR(screen.z, 4, 0.001f);
        const Ray ray = camera.ScreenPointToRay({100, 30, 0});
        // This is the point of the ray nearest to the world point. The two coincide only if the
        // ray passes through it, wherever the ray begins.
        const Vector3 onRay = ray.PointAt(Vector3::Dot(world - ray.origin, ray.direction));
        EXPECT_NEAR(Vector3::Distance(onRay, world), 0, 1e-4f);
        // The same by the matrices that callers get.
        const Vector3 clip =
            camera.ProjectionMatrix().Project(camera.WorldToCamera().TransformPoint(world));
        const Rect pixels = camera.PixelRect();
        // Clip x runs from -1 to 1 across the viewport, not the whole picture. In a picture 320
        // wide the viewport starts at 80 and is 160 wide, so pixel 100 is clip x -0.75.
        EXPECT_NEAR(pixels.x + (clip.x + 1) / 2 * pixels.width, 100, 0.01f);
    }
}
