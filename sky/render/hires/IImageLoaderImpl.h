#pragma once

#include <functional>
#include <string>

#include "engine/core/Ref.h"
#include "engine/render/Texture2D.h"

namespace Corvane::Sky::HiRes {

/// Width and height are 0 when there is no picture; then no second report follows. Any thread.
using OnImageDataLoadedCallback =
    std::function<void(int loaderIndex, int width, int height, int format)>;
using OnImageTextureLoadedCallback = std::function<void(int loaderIndex)>;

/// Reads pictures for `ImageLoader` in two steps: each load reports once that it is decoded and,
/// after the texture for it has been handed over, that it is on the card.
class IImageLoaderImpl {
public:
    virtual ~IImageLoaderImpl() = default;

    virtual void LoadImageData(int index, const std::string& textureName) = 0;
    virtual void LoadTexture(int index, const Engine::Ref<Engine::Texture2D>& texture) = 0;
    virtual void FreeTexture(const Engine::Ref<Engine::Texture2D>& texture) = 0;
    virtual void RegisterOnDataLoadedCallback(int index, OnImageDataLoadedCallback callback) = 0;
    virtual void RegisterOnTextureLoadedCallback(int index,
                                                 OnImageTextureLoadedCallback callback) = 0;
    virtual void Destroy(int index) = 0;
};

namespace Null {

/// Never reports anything.
class ImageLoaderImpl : public IImageLoaderImpl {
public:
    void LoadImageData(int, const std::string&) override {}
    void LoadTexture(int, const Engine::Ref<Engine::Texture2D>&) override {}
    void FreeTexture(const Engine::Ref<Engine::Texture2D>&) override {}
    void RegisterOnDataLoadedCallback(int, OnImageDataLoadedCallback) override {}
    void RegisterOnTextureLoadedCallback(int, OnImageTextureLoadedCallback) override {}
    void Destroy(int) override {}
};

}  // namespace Null

}  // namespace Corvane::Sky::HiRes
