/*
 * Draws scenes of growing size off screen and prints a row for each: draws, processor time, card
 * time and allocations of a frame. Measure builds a Stage for a table or for a single row, fills
 * it through the static Add functions and calls Print, which warms up, steps the runtime and
 * averages. The Add functions put nodes into the current scene rather than into an object, so a
 * Stage with its runtime must be alive when they are called.
 */
#include <fmt/format.h>

#include <chrono>

#include "engine/render/Camera.h"
#include "engine/render/CardTimer.h"
#include "engine/render/Graphics.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ShaderProgram.h"
#include "engine/runtime/FrameTimes.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "tools/bench/Benchmark.h"

using namespace Engine;

namespace {

/// Every frame that is measured: objects in front of cameras, off screen.
class Stage {
public:
    Stage() : runtime_(MakeOptions()) {}

    static Options MakeOptions() {
        Options options;
        options.display = DisplayMode::Offscreen;
        options.size = {640, 360};
        options.frameTime = 0.02;
        return options;
    }

    // Within one call the first camera clears the colour; the later ones, with greater depth,
    // clear only depth and so add to its picture.
    static void AddCameras(int count) {
        for (int i = 0; i < count; ++i) {
            Camera& camera = *Node::Create("Camera")->Add<Camera>();
            camera.SetOrthographic(true);
            camera.SetOrthographicSize(180);
            camera.SetNear(-100);
            camera.SetDepth(static_cast<float>(i));
            camera.SetClear(i ? ClearMode::DepthOnly : ClearMode::Color);
        }
    }

    /// Small ones with colours of their own, as an interface has them.
    static void AddSprites(int count) {
        // The sprites of one call share this material, while each has a mesh and a node of its
        // own.
        const auto material = Make<Material>(Shader::Find("Engine/Sprite"));
        for (int i = 0; i < count; ++i) {
            const Ref<Mesh> mesh = Mesh::Quad({-3, -3, 6, 6});
            // The red value wraps at 256, so sprite 256 has the colour of sprite 0 again.
            mesh->SetColors(std::vector<Color32>(4, {static_cast<uint8_t>(i), 128, 200, 200}));
            Node& node = *Node::Create("Sprite");
            // Scatters the sprites over x from -300 to 299 and y from -170 to 169 without chance,
            // so each run draws the same picture. For i = 10, x is 370 % 600 - 300 = 70 and y is
            // 530 % 340 - 170 = 20.
            node.SetLocalPosition({static_cast<float>(i * 37 % 600 - 300),
                                   static_cast<float>(i * 53 % 340 - 170), 0});
            node.Add<MeshFilter>()->SetSharedMesh(mesh);
            node.Add<MeshRenderer>()->SetSharedMaterials({material});
        }
    }

    static void AddMesh(const Ref<Mesh>& mesh) {
        Node& node = *Node::Create("Mesh");
        node.SetLocalScale(Vector3::One * 150);
        node.Add<MeshFilter>()->SetSharedMesh(mesh);
        node.Add<MeshRenderer>()->SetSharedMaterials({Make<Material>(Shader::Find("Engine/Lit"))});
    }

    // Measures the scene as it stands and prints one row. The factor needs an earlier row of the
    // same Stage, so the first row of a Stage leaves it blank.
    void Print(const std::string& name) {
        // These frames do what happens only at first, such as preparing new nodes for drawing, and
        // stay out of the averages.
        for (int i = 0; i < 5; ++i)
            runtime_.Step();
        // Both results are dropped: taking them clears what the first frames left, so that the
        // sums below belong to the counted frames.
        FrameTimes::Take();
        timer_.Take();
        const size_t allocationsBefore = Benchmark::Allocations();
        const auto start = std::chrono::steady_clock::now();
        int frames = 0;
        // Goes on until 400 ms have passed and at least 8 frames are done. Frames of 2 ms give
        // about 200 of them; frames of 100 ms still give 8, in 800 ms.
        do {
            timer_.Begin();
            runtime_.Step();
            timer_.End();
            ++frames;
        } while (std::chrono::steady_clock::now() - start < std::chrono::milliseconds(400) ||
                 frames < 8);
        const double allocations =
            static_cast<double>(Benchmark::Allocations() - allocationsBefore) / frames;
        // Sums in seconds over all counted frames, hence the factor 1000 and the division: 0.4 s
        // in 200 frames are 2 ms a frame.
        const FrameTimes::Seconds times = FrameTimes::Take();
        const double processor =
            (times[FrameTimes::Culling] + times[FrameTimes::Drawing]) * 1000 / frames;
        fmt::print("{:<34} {:>7} {:>11.3f} {:>7} {:>9.3f} {:>12.1f}\n", name,
                   Graphics::FrameWork().draws, processor,
                   last_ > 0 ? fmt::format("{:.1f}", processor / last_) : "", timer_.Take() * 1000,
                   allocations);
        last_ = processor;
    }

private:
    // Declared before the timer, so the timer is made and destroyed while the runtime exists.
    Runtime runtime_;
    CardTimer timer_;
    double last_ = 0;  // Processor time of the row before
};

void Measure() {
    // The widths must match those of the row in Stage::Print, or the columns no longer line up.
    const auto head = [](const char* title) {
        fmt::print("\n{:<34} {:>7} {:>11} {:>7} {:>9} {:>12}\n", title, "draws", "processor",
                   "factor", "card", "allocations");
    };
    fmt::print("milliseconds a frame of 640x360; the factor compares with the row above\n");

    head("sprites on nodes of their own");
    {
        Stage stage;
        Stage::AddCameras(1);
        int there = 0;
        for (const int count : {100, 1000, 10000}) {
            // Only the difference is added, as the stage keeps its sprites: 100, then 900, then
            // 9000 make 100, 1000 and 10000. exchange returns the old count and stores the new
            // one.
            Stage::AddSprites(count - std::exchange(there, count));
            stage.Print(fmt::format("{} sprites", count));
        }
    }
    head("cameras that see 1000 sprites");
    {
        Stage stage;
        Stage::AddSprites(1000);
        int there = 0;
        for (const int count : {1, 4, 16}) {
            Stage::AddCameras(count - std::exchange(there, count));
            stage.Print(fmt::format("{} cameras", count));
        }
    }
    head("one mesh");
    // Each number is about 3.16 times the one before, the root of 10, so its square grows tenfold.
    // The row names the real count, from three indices a triangle. A new stage for each keeps the
    // meshes from adding up, and leaves the factor blank.
    for (const int segments : {25, 79, 250}) {
        Stage stage;
        Stage::AddCameras(1);
        const Ref<Mesh> mesh = Mesh::Sphere(segments);
        Stage::AddMesh(mesh);
        stage.Print(fmt::format("{} triangles", mesh->Triangles().size() / 3));
    }
    head("a sprite over the whole picture");
    for (const auto& [width, height] : {std::pair{640, 360}, {1280, 720}, {1920, 1080}}) {
        Stage stage;
        Stage::AddCameras(1);
        Screen::SetSize(width, height);
        Stage::AddSprites(1);
        // The lookup by name is clear because this new stage has one sprite. AddSprites put it at
        // (-300, -170), so it is moved to the middle; its 6 units become 1200 by 600, more than
        // the camera's view at these sizes.
        Node::FindGlobal("Sprite")->SetLocalPosition({});
        Node::FindGlobal("Sprite")->SetLocalScale({200, 100, 1});
        stage.Print(fmt::format("{}x{}", width, height));
    }

    // Not drawn; it keeps a runtime alive while shaders are found and compiled.
    const Stage stage;
    Shader& shader = *Shader::Find("Engine/Lit");
    const double microseconds = Benchmark::MicrosecondsPerCall(
        [&](int) { ShaderProgram::Compile(shader.Name(), shader.File(), {}, 0); });
    fmt::print("\ncompiling a shader variant: {:.1f} ms\n", microseconds / 1000);
}

const Benchmark::Group Draw("draw", "sprites, cameras, meshes and picture sizes", Measure);

}  // namespace
