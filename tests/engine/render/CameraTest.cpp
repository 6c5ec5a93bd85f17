#include "engine/render/Camera.h"

#include "tests/support/PictureTest.h"

using namespace Engine;

using CameraTest = PictureTest;

TEST_F(CameraTest, DrawsClockwiseFacesWhereTheyAre) {
    AddCamera(Color{0, 0, 1, 1});
    // One unit high at a distance where the field of view of 60° is 2 units high.
    AddMesh("Quad", Mesh::Quad({0, 0, 0.5f, 0.5f}), Paint({1, 0, 0, 1}))
        .GetNode()
        ->SetLocalPosition({0, 0, 1.7320508f});
    const auto picture = Draw();
    EXPECT_TRUE(IsColor(picture->GetPixel(161, 91), {1, 0, 0, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(204, 134), {1, 0, 0, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(206, 134), {0, 0, 1, 1}));
    EXPECT_TRUE(IsColor(picture->GetPixel(158, 91), {0, 0, 1, 1}));
}
