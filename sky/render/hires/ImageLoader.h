#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Ref.h"
#include "engine/render/Texture2D.h"

namespace Corvane::Sky::HiRes {

class IImageLoaderImpl;

/// Loads one picture at a time into a texture. Main thread.
class ImageLoader {
public:
    /// None for a picture that is missing or broken.
    using OnLoadingFinished = std::function<void(const Engine::Ref<Engine::Texture2D>&)>;

    ImageLoader();
    ~ImageLoader();
    ImageLoader(const ImageLoader&) = delete;

    void Load(const std::string& name, OnLoadingFinished handler);
    void FreeTextureMemory(const Engine::Ref<Engine::Texture2D>& texture);
    /// No handler is called any more. Textures can still be freed.
    void Destroy();

    // Any thread
    static void OnImageDataLoadedAsyncCallback(int loaderIndex, int width, int height, int format);
    static void OnImageTextureLoadedAsyncCallback(int loaderIndex);

private:
    void OnImageDataLoaded(int width, int height, int format);
    void Finish();

    OnLoadingFinished _currentHandler;
    std::string _currentLoadName;
    Engine::Ref<Engine::Texture2D> _texture;
    int selfIndex = -1;
    std::unique_ptr<IImageLoaderImpl> _impl;  // null after `Destroy`
};

}  // namespace Corvane::Sky::HiRes
