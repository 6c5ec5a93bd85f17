/*
 * Runs the same scripted program twice, once drawing each frame and once just those that somebody
 * sees, and compares the pictures it saves. The scene is made to depend on the past: a hook
 * renders the texture that the next frame shows. Leaving out drawing is therefore right only if
 * the hooks still run.
 */
#include "engine/render/SeenFrames.h"

#include "engine/render/Graphics.h"
#include "engine/render/RenderTarget.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Time.h"
#include "tests/support/PictureTest.h"
#include "tests/support/TemporaryFolder.h"

using namespace Engine;

namespace {

/// Leaves a picture behind that the next frame shows: grey by the frame's number.
struct LeavesPicture : Component {
    void OnPostRender(Camera&) override {
        // Frame 8, for example, leaves a grey of 0.25, so a picture made from the wrong frame
        // differs.
        const float grey = float(Time::FrameCount()) / 32;
        inner->SetBackground({grey, grey, grey, 1});
        inner->Render();
        ++calls;
    }
    Ref<Camera> inner;
    int calls = 0;
};

struct Outcome {
    std::string picture;
    int drawnFrames = 0;
    bool hooksRan = false;
};

Outcome RunScript(bool everyFrame) {
    const TemporaryFolder folder;
    Application::SetFolders({.data = folder / "data", .config = folder / "config"});
    Files::WriteAtomically(folder / "test.script", "wait 8\nshot picture.png\nwait 4\nquit");
    Options options;
    options.display = DisplayMode::Offscreen;
    options.size = {32, 32};
    options.frameTime = 0.02;
    options.script = (folder / "test.script").string();
    options.everyFrame = everyFrame;
    Runtime runtime(options);

    const auto left = Make<RenderTarget>(8, 8, 24);
    Camera& inner = PictureTest::AddCamera();
    inner.SetEnabled(false);
    inner.SetTarget(left);
    // This camera just clears its target. It adds no draws, so a frame in which nothing but the
    // hook worked isn't counted as drawn.
    inner.SetCullingMask(0);
    const auto hook = PictureTest::AddCamera().GetNode()->Add<LeavesPicture>();
    hook->inner = &inner;
    const auto material = Make<Material>(Shader::Find("Engine/Texture"));
    material->SetMainTexture(left);
    PictureTest::AddMesh("Quad", Mesh::Quad({-9, -9, 18, 18}, 1), material);

    Outcome outcome;
    int frames = 0;
    for (; runtime.Running(); ++frames) {
        runtime.Step();
        // Adds 1 for a step that drew anything.
        outcome.drawnFrames += Graphics::FrameWork().draws > 0;
    }
    // One step may go by without the hook.
    outcome.hooksRan = hook->calls >= frames - 1;
    outcome.picture = Files::Read(folder / "data/picture.png");
    return outcome;
}

}  // namespace

TEST(SeenFrames, AScriptsPicturesAreTheSameWhenNothingElseIsDrawn) {
    const Outcome all = RunScript(true), seen = RunScript(false);
    EXPECT_TRUE(seen.picture == all.picture);
    EXPECT_GT(all.drawnFrames, 10);
    EXPECT_EQ(seen.drawnFrames, 1);
    EXPECT_TRUE(seen.hooksRan);
}
