/*
 * Runs the engine offscreen under fixed settings, reads back what it drew and compares that with a
 * PNG kept under tests/pictures. A test fills the scene through the helpers for cameras, meshes
 * and materials; drawing then steps the runtime and copies the screen into a texture. The
 * comparison passes while both the mean difference and the share of clearly different pixels stay
 * within the tolerance. Otherwise it writes the new picture, and a picture of the differences if
 * the sizes match, to build/pictures and names them in the failure.
 */
#include "tests/support/PictureTest.h"

#include <fmt/format.h>

#include <cmath>
#include <cstdlib>
#include <filesystem>

#include "engine/render/MeshFilter.h"
#include "engine/runtime/Files.h"

using namespace Engine;

namespace {

constexpr int FarOff = 24;

// Display mode and size are always overwritten; locale, time zone, frame time and quality are only
// filled in where the caller left them unset.
Options Prepare(int width, int height, Options options) {
    // The same pictures on every machine, whatever card it has and wherever it stands.
    setenv("LIBGL_ALWAYS_SOFTWARE", "1", true);
    if (options.locale.empty())
        options.locale = "en_US";
    if (options.timeZone.empty())
        options.timeZone = "UTC";
    options.display = DisplayMode::Offscreen;
    options.size = {width, height};
    options.frameTime = options.frameTime.value_or(0.02);
    options.quality = options.quality.value_or(5);
    return options;
}

// Black where both are equal, and four times as bright as the difference elsewhere.
struct Differences {
    // Both pictures must have the same size, since one index runs through both; ExpectSamePicture
    // checks that first. One pixel of 100 that is off by 30 in red alone gives a mean of 30 / 300
    // = 0.1 and a different share of 0.01.
    Differences(const Texture2D& now, const Texture2D& stored)
        : picture(Make<Texture2D>(now.Width(), now.Height(), TextureFormat::RGB24, false)) {
        const std::vector<Color32> a = now.GetPixels(), b = stored.GetPixels();
        std::vector<Color32> differences;
        for (size_t i = 0; i < a.size(); ++i) {
            const int off[] = {std::abs(a[i].r - b[i].r), std::abs(a[i].g - b[i].g),
                               std::abs(a[i].b - b[i].b)};
            mean += off[0] + off[1] + off[2];
            // The worst channel decides, and a difference of exactly 24 doesn't count yet.
            different += *std::ranges::max_element(off) > FarOff;
            const auto bright = [](int value) {
                // Differences from 64 up are all shown as 255.
                return static_cast<uint8_t>(std::min(255, value * 4));
            };
            differences.push_back({bright(off[0]), bright(off[1]), bright(off[2]), 255});
        }
        mean /= 3.0 * static_cast<double>(a.size());
        different /= static_cast<double>(a.size());
        picture->SetPixels(differences);
    }

    double mean = 0;
    double different = 0;
    Ref<Texture2D> picture;
};

std::string Write(const Texture2D& picture, const std::string& name) {
    const auto file = std::filesystem::absolute("build/pictures") / (name + ".png");
    Files::WriteAtomically(file, picture.EncodePng());
    return file.string();
}

}  // namespace

// Prepare runs before the Runtime is constructed, so the environment variable is already set when
// the engine starts.
PictureTest::PictureTest(int width, int height, Options options)
    : runtime_(std::make_unique<Runtime>(Prepare(width, height, std::move(options)))) {}

PictureTest::~PictureTest() = default;

void PictureTest::RunFrames(int count) {
    for (int i = 0; i < count; ++i)
        runtime_->Step();
}

Ref<Texture2D> PictureTest::Draw() {
    RunFrames();
    const float width = static_cast<float>(Screen::Width());
    const float height = static_cast<float>(Screen::Height());
    const auto picture =
        Make<Texture2D>(Screen::Width(), Screen::Height(), TextureFormat::RGB24, false);
    RenderTarget::SetActive(nullptr);
    picture->ReadPixels({0, 0, width, height}, 0, 0);
    return picture;
}

void PictureTest::ExpectPicture(const std::string& name, const PictureTolerance& tolerance) {
    ExpectSamePicture(*Draw(), name, tolerance);
}

void ExpectSamePicture(const Texture2D& picture, const std::string& name,
                       const PictureTolerance& tolerance) {
    const std::string file = "tests/pictures/" + name + ".png";
    // With this variable set, the drawn picture replaces the stored one and nothing is compared.
    if (std::getenv("KELVARA2_ACCEPT_PICTURES")) {
        Files::WriteAtomically(file, picture.EncodePng());
        return;
    }
    const auto bytes = Files::TryRead(file);
    // The size is a placeholder; loading replaces it with that of the file, which the size check
    // below relies on.
    const auto stored = Make<Texture2D>(1, 1, TextureFormat::RGB24, false);
    // A file that can't be decoded is reported like an absent one.
    if (!bytes || !stored->LoadImage(*bytes)) {
        ADD_FAILURE() << file << " is missing; drawn was " << Write(picture, name);
        return;
    }
    if (stored->Width() != picture.Width() || stored->Height() != picture.Height()) {
        ADD_FAILURE() << file << " has another size than " << Write(picture, name);
        return;
    }
    const Differences comparison(picture, *stored);
    if (comparison.mean <= tolerance.meanDifference &&
        comparison.different <= tolerance.differentPixels)
        return;
    ADD_FAILURE() << fmt::format(
        "{}: mean difference {:.2f} of 255, {:.2f} % of the pixels more than {} off\n  new: {}\n"
        "  differences: {}",
        file, comparison.mean, comparison.different * 100, FarOff, Write(picture, name),
        Write(*comparison.picture, name + "-differences"));
}

Camera& PictureTest::AddCamera(const Color& background) {
    Camera& camera = *Node::Create("Camera")->Add<Camera>();
    camera.SetBackground(background);
    return camera;
}

MeshRenderer& PictureTest::AddMesh(const std::string& name, Ref<Mesh> mesh, Ref<Material> material,
                                   Node* parent) {
    Node* node = Node::Create(name, parent);
    node->Add<MeshFilter>()->SetSharedMesh(std::move(mesh));
    MeshRenderer& renderer = *node->Add<MeshRenderer>();
    renderer.SetSharedMaterials({std::move(material)});
    return renderer;
}

Ref<Material> PictureTest::Solid(const Color& color) {
    const auto material = Make<Material>(Shader::Find("Engine/Lit"));
    material->SetMainColor(color);
    return material;
}

Ref<Material> PictureTest::Paint(const Color& color) {
    const auto material = Make<Material>(Shader::Find("Engine/Sprite"));
    material->SetMainColor(color);
    return material;
}

// Allows 2.5 steps of 255 in each channel, so 2 steps off passes and 3 fails. Alpha is not
// compared.
testing::AssertionResult IsColor(const Color& pixel, const Color& expected) {
    const Color off = pixel - expected;
    const float most = std::max({std::abs(off.r), std::abs(off.g), std::abs(off.b)});
    if (most <= 2.5f / 255)
        return testing::AssertionSuccess();
    return testing::AssertionFailure()
           << fmt::format("got ({:.3f} {:.3f} {:.3f}), expected ({:.3f} {:.3f} {:.3f})", pixel.r,
                          pixel.g, pixel.b, expected.r, expected.g, expected.b);
}
