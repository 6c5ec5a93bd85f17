/*
 * Carries a picture load from the worker threads to the main one. `Load` starts the decoding; its
 * report is queued on the dispatcher, where `OnImageDataLoaded` makes a texture of that size and
 * hands it over; the second report leads to `Finish`, which calls the handler. Reports carry a
 * loader's number and not its pointer, so one that comes after `Destroy` finds nobody and is
 * dropped.
 */
#include "sky/render/hires/ImageLoader.h"

#include <fmt/format.h>

#include <unordered_map>
#include <utility>

#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/screen/PluginFormatConverter.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/render/hires/LoaderPlugin.h"

namespace Corvane::Sky::HiRes {

using Engine::Ref;
using Engine::Texture2D;
using Engine::TextureFormat;

namespace {

struct Loaders {
    int next = 0;  // numbers are never used again
    std::unordered_map<int, ImageLoader*> alive;
};

Loaders& TheLoaders() {
    static auto& loaders = Engine::Application::PerRun<Loaders>();
    return loaders;
}

/// Null once it is destroyed.
ImageLoader* Find(int index) {
    const auto found = TheLoaders().alive.find(index);
    return found == TheLoaders().alive.end() ? nullptr : found->second;
}

}  // namespace

ImageLoader::ImageLoader() : selfIndex(TheLoaders().next++) {
    _impl = std::make_unique<LoaderPlugin::ImageLoaderImpl>(selfIndex);
    TheLoaders().alive[selfIndex] = this;
    _impl->RegisterOnDataLoadedCallback(selfIndex, OnImageDataLoadedAsyncCallback);
    _impl->RegisterOnTextureLoadedCallback(selfIndex, OnImageTextureLoadedAsyncCallback);
}

ImageLoader::~ImageLoader() {
    Destroy();
}

void ImageLoader::Load(const std::string& name, OnLoadingFinished handler) {
    if (_currentHandler)
        Engine::Log::Info("Image loader error");
    _currentHandler = std::move(handler);
    _currentLoadName = name;
    if (_impl)
        _impl->LoadImageData(selfIndex, name);
}

void ImageLoader::OnImageDataLoadedAsyncCallback(int loaderIndex, int width, int height,
                                                 int format) {
    // The loader is looked up when the job runs, not when it is queued, as it may be destroyed in
    // between.
    Dispatcher::Add([=] {
        if (ImageLoader* loader = Find(loaderIndex))
            loader->OnImageDataLoaded(width, height, format);
    });
}

void ImageLoader::OnImageTextureLoadedAsyncCallback(int loaderIndex) {
    Dispatcher::Add([=] {
        if (ImageLoader* loader = Find(loaderIndex))
            loader->Finish();
    });
}

void ImageLoader::OnImageDataLoaded(int width, int height, int format) {
    _texture = nullptr;
    // A missing or broken picture ends here, and the handler gets no texture.
    if (width <= 0 || height <= 0)
        return Finish();
    const bool isGrey = PluginFormatConverter::engineFormat(format) == TextureFormat::Alpha8;
    _texture = Engine::Make<Texture2D>(
        width, height, isGrey ? TextureFormat::Alpha8 : TextureFormat::RGB24, false);
    // `_impl` can't be null here: `Destroy` takes the loader off the list that `Find` reads before
    // it resets it.
    _impl->LoadTexture(selfIndex, _texture);
}

void ImageLoader::Finish() {
    // Handler and texture are moved out before the call, so the handler can start the next `Load`
    // or destroy this loader.
    const OnLoadingFinished handler = std::exchange(_currentHandler, {});
    _currentLoadName.clear();
    const Ref<Texture2D> texture = std::exchange(_texture, nullptr);
    if (handler)
        handler(texture);
}

void ImageLoader::FreeTextureMemory(const Ref<Texture2D>& texture) {
    if (_impl)
        _impl->FreeTexture(texture);
    Engine::Destroy(texture.Get());
}

void ImageLoader::Destroy() {
    if (!_impl)
        return;
    Engine::Log::Info(fmt::format("ImageLoader Destroy {}", selfIndex));
    // Callbacks go first, then the list entry: a picture still being decoded has nobody to report
    // to, and a report already queued finds no loader.
    _impl->Destroy(selfIndex);
    TheLoaders().alive.erase(selfIndex);
    _currentHandler = {};
    _impl.reset();
}

}  // namespace Corvane::Sky::HiRes
