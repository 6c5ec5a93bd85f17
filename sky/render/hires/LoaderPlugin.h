#pragma once

#include <memory>

#include "sky/render/hires/IImageLoaderImpl.h"

namespace Corvane::Sky::HiRes::LoaderPlugin {

/// Decodes on other threads; the main one only sends the pixels to the card.
class ImageLoaderImpl : public IImageLoaderImpl {
public:
    explicit ImageLoaderImpl(int index);
    ~ImageLoaderImpl() override;

    void LoadImageData(int index, const std::string& textureName) override;
    void LoadTexture(int index, const Engine::Ref<Engine::Texture2D>& texture) override;
    void FreeTexture(const Engine::Ref<Engine::Texture2D>&) override {}
    void RegisterOnDataLoadedCallback(int index, OnImageDataLoadedCallback callback) override;
    void RegisterOnTextureLoadedCallback(int index, OnImageTextureLoadedCallback callback) override;
    void Destroy(int index) override;

private:
    struct Shared;
    std::shared_ptr<Shared> shared_;  // with the threads that still decode
};

}  // namespace Corvane::Sky::HiRes::LoaderPlugin
