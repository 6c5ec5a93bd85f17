#include <map>

#include "engine/core/Log.h"
#include "engine/render/Immediate.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture2D.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/screen/ActiveRenderTexture.h"

namespace Utils {

using Engine::MeshRenderer;
using Engine::RenderFormat;
using Engine::RenderTarget;

namespace {

std::map<RenderFormat, bool>& SupportedFormats() {
    static auto& formats = Engine::Application::PerRun<std::map<RenderFormat, bool>>();
    return formats;
}

template <class Materials>
void UpdateMaterials(Engine::Node* node, const std::function<void(Engine::Material&)>& action,
                     Materials materials) {
    if (!node || !action)
        return;
    for (MeshRenderer* renderer : node->GetAllInChildren<MeshRenderer>(true))
        for (const Engine::Ref<Engine::Material>& material : materials(*renderer))
            if (material)
                action(*material);
}

/// Clears a small picture with half grey and reads it back.
Engine::Color DrawGrey(RenderFormat format) {
    const Engine::Ref<RenderTarget> target = RenderTarget::Temporary(2, 2, 0, format);
    const Engine::Ref<Engine::Texture2D> pixels(
        new Engine::Texture2D(2, 2, Engine::TextureFormat::RGBA32, false));
    ActiveRenderTexture::Set(target.Get());
    Engine::Immediate::Clear(true, true, {0.5f, 0.5f, 0.5f, 0.5f});
    pixels->ReadPixels({0, 0, 2, 2}, 0, 0);
    ActiveRenderTexture::Reset();
    RenderTarget::Release(target);
    return pixels->GetPixel(0, 0);
}

}  // namespace

void UpdateMaterialRecursively(Engine::Node* currentTransform,
                               const std::function<void(Engine::Material&)>& materialAction) {
    UpdateMaterials(currentTransform, materialAction,
                    [](MeshRenderer& renderer) { return renderer.OwnMaterials(); });
}

void UpdateSharedMaterialRecursively(Engine::Node* currentTransform,
                                     const std::function<void(Engine::Material&)>& materialAction) {
    UpdateMaterials(currentTransform, materialAction,
                    [](MeshRenderer& renderer) { return renderer.SharedMaterials(); });
}

bool SupportsRenderTextureFormat(RenderFormat fmt) {
    if (!Engine::SupportsRenderFormat(fmt))
        return false;
    const auto known = SupportedFormats().find(fmt);
    if (known != SupportedFormats().end())
        return known->second;
    const Engine::Color pixel = DrawGrey(fmt);
    // The capital letters of a format's name are its channels.
    const std::pair<char, float> channels[] = {
        {'R', pixel.r}, {'G', pixel.g}, {'B', pixel.b}, {'A', pixel.a}};
    const bool works = std::ranges::all_of(channels, [&](const auto& channel) {
        const auto& [letter, value] = channel;
        return FormatName(fmt).find(letter) == std::string_view::npos || value >= 0.1f;
    });
    return SupportedFormats()[fmt] = works;
}

}  // namespace Utils
