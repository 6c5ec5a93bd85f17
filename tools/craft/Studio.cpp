/*
 * Photographs finished bundles one at a time. The constructor sets up a camera, a target of twice
 * the size and a caption that hangs in front of the camera; Take loads a model, moves the camera
 * around it, lights it, renders and removes it again. The pixels are then read back and averaged
 * to the wanted size. Camera, target and caption serve all pictures, so each call has to leave the
 * scene without its model.
 */
#include "tools/craft/Studio.h"

#include <fmt/format.h>

#include <cmath>
#include <filesystem>
#include <numbers>

#include "engine/assets/AssetBundle.h"
#include "engine/assets/Resources.h"
#include "engine/assets/Template.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"

namespace Corvane::Craft {

using namespace Engine;

namespace {

constexpr int Samples = 2;
constexpr float FieldOfView = 20;
// At half the field of view, 10 degrees, the ball would touch the border from 1 / sin(10°) = 5.76;
// the rest is a narrow margin.
constexpr float Distance = 5.95f;  // A ball of radius 1 just fills the picture.

/// Of the ball around the model: asteroids are longer than their mean radius.
float ReachOf(const Node& model) {
    const auto* filter = model.GetInChildren<MeshFilter>(true);
    // Only the first mesh counts, measured from its own origin. The small start keeps the camera
    // off the middle if there is no mesh.
    float reach = 0.001f;
    if (filter && filter->SharedMesh())
        for (const Vector3& point : filter->SharedMesh()->Vertices())
            reach = std::max(reach, point.Length());
    return reach;
}

Node* Show(const std::string& bundle) {
    const auto file = std::filesystem::absolute("content/data") / (bundle + ".bundle");
    const auto assets = Make<AssetBundle>(file);
    const std::string name = file.stem();
    return Instantiate(assets->LoadAsset<Template>(name));
}

void LightUp(Node& model, const Vector3& light) {
    Utils::UpdateMaterialRecursively(&model, [&](Material& material) {
        material.SetVector("_LightDir", {light.x, light.y, light.z, 0});
        material.SetVector("_ShadowIntensity", {0.3f, 0.7f, 0, 0});
        // Grounds come last in the sky, but here before their names.
        material.SetRenderQueue(2500);
    });
}

Ref<Texture2D> Read(RenderTarget& target) {
    auto picture = Make<Texture2D>(target.Width(), target.Height(), TextureFormat::RGBA32, false);
    // ReadPixels takes its pixels from the active target, so it has to be set before and released
    // after.
    RenderTarget::SetActive(&target);
    picture->ReadPixels({0, 0, float(target.Width()), float(target.Height())}, 0, 0);
    RenderTarget::SetActive(nullptr);
    return picture;
}

/// The mean of each square of samples; what is transparent doesn't colour the rest.
Ref<Texture2D> Smoothed(const Texture2D& large) {
    const int side = large.Width() / Samples;
    const std::vector<Color32> from = large.GetPixels();
    std::vector<Color32> pixels;
    for (int i = 0; i < side * side; ++i) {
        // Colours are weighted by alpha: one opaque sample with red 200 among three clear ones
        // gives red 200 and alpha 63, not a darkened edge. If all four are clear, a weight of 1
        // avoids a division by zero.
        int r = 0, g = 0, b = 0, a = 0;
        for (int s = 0; s < Samples * Samples; ++s) {
            const int x = i % side * Samples + s % Samples, y = i / side * Samples + s / Samples;
            const Color32& pixel = from[size_t(y) * large.Width() + x];
            r += pixel.r * pixel.a;
            g += pixel.g * pixel.a;
            b += pixel.b * pixel.a;
            a += pixel.a;
        }
        const int weight = std::max(a, 1);
        pixels.push_back({uint8_t(r / weight), uint8_t(g / weight), uint8_t(b / weight),
                          uint8_t(a / (Samples * Samples))});
    }
    auto picture = Make<Texture2D>(side, side, TextureFormat::RGBA32, false);
    picture->SetPixels(pixels);
    return picture;
}

}  // namespace

Studio::Studio(int side, bool isTransparent) {
    target_ = Make<RenderTarget>(side * Samples, side * Samples, 24, RenderFormat::ARGB32);
    camera_ = Node::Create("Camera")->Add<Camera>();
    // It draws only when Take asks for it.
    camera_->SetEnabled(false);
    camera_->SetTarget(target_);
    camera_->SetFieldOfView(FieldOfView);
    camera_->SetNear(0.01f);
    camera_->SetFar(40);
    camera_->SetBackground(isTransparent ? Color{0, 0, 0, 0} : Color{0.07f, 0.08f, 0.11f, 1});

    Node* text = Node::Create("Caption", camera_->GetNode());
    caption_ = text->Add<TextMesh>();
    caption_->SetFont(Resources::Load<Font>("Fonts/Sans"));
    caption_->SetFontSize(side * Samples / 14);
    caption_->SetAnchor(Alignment::MiddleCenter);
    // The caption hangs just behind the near plane. Half the picture's height there is `half`, so
    // the scale of half / side makes one unit of text as large as one pixel of the doubled target.
    const float near = 0.02f,
                half = near * std::tan(FieldOfView / 2 * std::numbers::pi_v<float> / 180);
    text->SetLocalPosition({0, -half * 0.9f, near});
    text->SetLocalScale(Vector3::One * (half / float(side)));
}

Ref<Texture2D> Studio::Take(const std::string& bundle, float aside, float above,
                            const std::string& caption) {
    Node* model = nullptr;
    try {
        model = Show(bundle);
    } catch (const std::exception& error) {
        // A model that fails to load doesn't end the run: its picture shows the caption alone.
        fmt::print(stderr, "{}: {}\n", bundle, error.what());
    }
    caption_->SetText(caption);
    // With `aside` 0 the camera stands on the +z side and looks towards -z.
    const Quaternion look = Quaternion::Euler(above, 180 + aside, 0);
    camera_->GetNode()->SetRotation(look);
    // Far-reaching models are cut at the border rather than shown ever smaller.
    const float reach = model ? std::min(2.5f, ReachOf(*model)) : 1;
    camera_->GetNode()->SetPosition(look * Vector3{0, 0, -Distance * reach});
    // The direction is turned with the camera, so every view is lit from the same side of the
    // picture.
    if (model)
        LightUp(*model, look * Vector3{-0.55f, 0.6f, -0.58f});
    camera_->Render();
    // At once, or the model would still stand in the next picture.
    if (model)
        DestroyNow(model);
    return Smoothed(*Read(*target_));
}

}  // namespace Corvane::Craft
