#include <gtest/gtest.h>

#include "engine/assets/Scenes.h"
#include "tests/support/PictureTest.h"

struct DrawingDemoTest : PictureTest {
    DrawingDemoTest() : PictureTest(640, 360) {}
};

// Cameras, meshes, materials, animation and all the rest out of one scene file.
TEST_F(DrawingDemoTest, ASceneFileBecomesAPicture) {
    Engine::Scenes::Load("DrawingDemo");
    RunFrames(60);
    ExpectPicture("drawing-demo");
}
