/*
 * Assembles one texture with mip levels out of separately drawn, numbered pictures.
 * GetMipMapedTexture collects them, checks that their sizes form a chain and copies each into its
 * level; a fault in the chain ends in a log line and a one-pixel texture, so callers get something
 * to draw with either way. The component lives on a node of its own that is kept across loads.
 */
#include "sky/render/bodies/TextureProvider.h"

#include <vector>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"

ENGINE_REGISTER(Corvane::Sky::TextureProvider, "Corvane.Sky.TextureProvider")

namespace Corvane::Sky {

using Engine::Ref;
using Engine::Texture2D;

namespace {

// The count so far is the next number to try, so the first gap ends the list: with 0, 1 and 3
// present, two pictures are returned.
std::vector<Ref<Texture2D>> LoadLevels(const std::string& pathPrefix) {
    std::vector<Ref<Texture2D>> pictures;
    while (auto next =
               Engine::Resources::Load<Texture2D>(pathPrefix + std::to_string(pictures.size())))
        pictures.push_back(next);
    return pictures;
}

/// An empty text when the pictures make a chain of levels.
std::string FaultOf(const std::vector<Ref<Texture2D>>& pictures) {
    if (pictures.empty())
        return "expected a picture with this name and the number 0";
    // Halves are rounded down but don't go below 1, so 2x1 fits below 4x1. Writing i + 1 on the
    // left avoids the wrap-around that size() - 1 would risk.
    for (size_t i = 0; i + 1 < pictures.size(); ++i) {
        const Texture2D &small = *pictures[i], &large = *pictures[i + 1];
        if (small.Width() != std::max(1, large.Width() / 2) ||
            small.Height() != std::max(1, large.Height() / 2))
            return "expected picture " + std::to_string(i) + " half as large as the next, got " +
                   std::to_string(small.Width()) + "x" + std::to_string(small.Height());
    }
    return {};
}

Ref<Texture2D> WhiteDot() {
    auto dot = Engine::Make<Texture2D>(1, 1, Engine::TextureFormat::RGBA32, false);
    dot->SetPixel(0, 0, Engine::Color::White);
    dot->Apply();
    return dot;
}

}  // namespace

void TextureProvider::Describe(Engine::ClassBuilder<TextureProvider>&) {}

TextureProvider* TextureProvider::Instance() {
    static auto& instance = Engine::Application::PerRun<Ref<TextureProvider>>();
    if (!instance) {
        Engine::Node* node = Engine::Node::Create("[Dispatcher]");
        node->KeepAcrossLoads();
        instance = node->Add<TextureProvider>();
    }
    return instance.Get();
}

Ref<Texture2D> TextureProvider::GetMipMapedTexture(const std::string& pathPrefix) {
    const std::vector<Ref<Texture2D>> pictures = LoadLevels(pathPrefix);
    if (const std::string fault = FaultOf(pictures); !fault.empty()) {
        Engine::Log::Error(pathPrefix + ": " + fault);
        return WhiteDot();
    }
    const Texture2D& largest = *pictures.back();
    auto texture = Engine::Make<Texture2D>(largest.Width(), largest.Height(),
                                           Engine::TextureFormat::RGBA32, true);
    // Level 0 is the largest, while the pictures begin with the smallest, so the order is turned
    // round: of three pictures, level 0 takes number 2 and level 2 takes number 0.
    for (size_t level = 0; level < pictures.size(); ++level)
        texture->SetPixels(pictures[pictures.size() - 1 - level]->GetPixels(), int(level));
    texture->SetFilter(Engine::FilterMode::Trilinear);
    texture->Apply(false);
    return texture;
}

Ref<Texture2D> TextureProvider::getDashTexture() {
    // The white dot is kept like a real result, so a failed load isn't tried again.
    if (!dashTexture)
        dashTexture = GetMipMapedTexture("Textures/Dash/dash_");
    return dashTexture;
}

}  // namespace Corvane::Sky
