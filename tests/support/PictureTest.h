#pragma once

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color32.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"

/// What counts as equal: drivers round differently.
struct PictureTolerance {
    double meanDifference = 2;       // Of 255, over the whole picture
    double differentPixels = 0.005;  // Share of those that are more than 24 off
};

/// Compares with tests/pictures/NAME.png, as `PictureTest::ExpectPicture` does.
void ExpectSamePicture(const Engine::Texture2D& picture, const std::string& name,
                       const PictureTolerance& tolerance = {});

/// Base of tests that look at what is drawn: a layer of its own for each test, off screen, with a
/// fixed frame time and a held quality level. Set a scene up, run frames, and look at single pixels
/// or at the whole picture:
///
///     using EclipseTest = PictureTest;
///     TEST_F(EclipseTest, …) { … ExpectPicture("eclipse"); }
///
/// Stored pictures lie in tests/pictures/. A missing one is a failure; KELVARA2_ACCEPT_PICTURES=1
/// stores what is drawn now. Look at each before you commit it.
class PictureTest : public testing::Test {
public:
    explicit PictureTest(int width = 320, int height = 180, Engine::Options options = {});
    ~PictureTest() override;

    void RunFrames(int count = 1);

    /// Runs a frame and gives its pixels, rows from the bottom.
    Engine::Ref<Engine::Texture2D> Draw();
    /// Runs a frame and compares it with tests/pictures/NAME.png. On failure the new picture and
    /// one of the differences are written to build/pictures/.
    void ExpectPicture(const std::string& name, const PictureTolerance& tolerance = {});

    // Things that many scenes need.

    /// At the origin, looking along z.
    static Engine::Camera& AddCamera(const Engine::Color& background = Engine::Color::Black);
    static Engine::MeshRenderer& AddMesh(const std::string& name, Engine::Ref<Engine::Mesh> mesh,
                                         Engine::Ref<Engine::Material> material,
                                         Engine::Node* parent = nullptr);
    /// Hides what lies behind it. A quad that faces the camera shows the very colour.
    static Engine::Ref<Engine::Material> Solid(const Engine::Color& color);
    /// Laid over what was drawn before, by its alpha.
    static Engine::Ref<Engine::Material> Paint(const Engine::Color& color);

private:
    std::unique_ptr<Engine::Runtime> runtime_;
};

/// Within 2 of 255 in each channel; the message shows both.
testing::AssertionResult IsColor(const Engine::Color& pixel, const Engine::Color& expected);
