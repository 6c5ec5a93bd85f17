/*
 * Decodes tile pictures on the thread pool and keeps the pixels until a texture is there for them.
 * A job puts its picture into `Shared` and reports the size; the receiver makes a texture and
 * calls `LoadTexture`, which moves the pixels into it. The loader and its jobs own `Shared`
 * together, so a job may outlive the loader. There is room for one picture, so each has to be
 * fetched before the next is decoded.
 */
#include "sky/render/hires/LoaderPlugin.h"

#include <fmt/format.h>

#include <algorithm>
#include <mutex>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/render/ImageCodec.h"
#include "engine/runtime/AsyncOperation.h"
#include "foundation/screen/PluginFormatConverter.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/render/hires/TileFiles.h"

namespace Corvane::Sky::HiRes::LoaderPlugin {

using Engine::ImageCodec::Image;
using PluginFormatConverter::PluginTextureFormat;

namespace {

constexpr int LargestSide = 2048;  // pixels

// Throws for whatever isn't an RGB24 picture of at most 2048 pixels a side; `Load` turns that into
// a log line and no picture.
Image Decode(const std::string& file) {
    // The size is read first, so that a picture of 4096 × 2048 is refused without being decoded.
    const auto size = Engine::ImageCodec::ReadSize(file);
    if (!size)
        throw Engine::FormatError("no picture");
    if (std::max(size->width, size->height) > LargestSide)
        throw Engine::FormatError(fmt::format("expected at most {} pixels a side, got {} × {}",
                                              LargestSide, size->width, size->height));
    Image image = Engine::ImageCodec::Decode(file);
    if (image.format != Engine::TextureFormat::RGB24)
        throw Engine::FormatError("expected a picture without transparency");
    return image;
}

/// None for a tile that doesn't exist, which is no error, and for a broken one.
std::optional<Image> Load(const std::string& path) {
    try {
        const auto file = TileFiles::Read(path);
        return file ? std::optional(Decode(*file)) : std::nullopt;
    } catch (const std::exception& error) {
        Engine::Log::Error(fmt::format("{}: {}", path, error.what()));
        return std::nullopt;
    }
}

}  // namespace

struct ImageLoaderImpl::Shared {
    std::mutex lock;
    Image image;  // decoded, waiting for its texture
    OnImageDataLoadedCallback dataLoaded;
    OnImageTextureLoadedCallback textureLoaded;
};

ImageLoaderImpl::ImageLoaderImpl(int) : shared_(std::make_shared<Shared>()) {
    if (Dispatcher* dispatcher = Dispatcher::Instance())
        dispatcher->Ensure();
}

ImageLoaderImpl::~ImageLoaderImpl() = default;

void ImageLoaderImpl::LoadImageData(int index, const std::string& textureName) {
    std::string path = textureName;
    std::ranges::replace(path, '\\', '/');
    // Runs with a fixed frame time wait for it, as for all local files.
    const Engine::AsyncSource<bool> work;
    Engine::ThreadPool::Run([shared = shared_, index, path = std::move(path), work] {
        std::optional<Image> image = Load(path);
        const int width = image ? image->width : 0, height = image ? image->height : 0;
        // Held through the report, so that none can start once `Destroy` has had the lock. The
        // callback must not call back into this loader directly, as the lock isn't recursive.
        const std::scoped_lock lock(shared->lock);
        if (image)
            shared->image = std::move(*image);
        if (shared->dataLoaded)
            shared->dataLoaded(index, width, height, int(PluginTextureFormat::RGB24));
        // The picture has been moved out by now, but the optional still counts as filled, so this
        // is true whenever there was one.
        work.Finish(image.has_value());
    });
}

void ImageLoaderImpl::LoadTexture(int index, const Engine::Ref<Engine::Texture2D>& texture) {
    const std::scoped_lock lock(shared_->lock);
    // Leaves an empty picture behind, so `Shared` doesn't hold on to the pixels.
    texture->TakeImage(std::exchange(shared_->image, {}));
    texture->WhenReady([shared = shared_, index] {
        if (shared->textureLoaded)
            shared->textureLoaded(index);
    });
}

void ImageLoaderImpl::RegisterOnDataLoadedCallback(int, OnImageDataLoadedCallback callback) {
    const std::scoped_lock lock(shared_->lock);
    shared_->dataLoaded = std::move(callback);
}

void ImageLoaderImpl::RegisterOnTextureLoadedCallback(int, OnImageTextureLoadedCallback callback) {
    const std::scoped_lock lock(shared_->lock);
    shared_->textureLoaded = std::move(callback);
}

// Waits for a data report under way. Jobs that still decode run to their end, but find no
// callback.
void ImageLoaderImpl::Destroy(int) {
    const std::scoped_lock lock(shared_->lock);
    shared_->dataLoaded = {};
    shared_->textureLoaded = {};
}

}  // namespace Corvane::Sky::HiRes::LoaderPlugin
