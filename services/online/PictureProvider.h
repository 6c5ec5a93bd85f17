#pragma once

#include <functional>
#include <memory>
#include <string>

#include "services/online/GalleryProvider.h"
#include "ui/toolkit/alerts/IPictureProvider.h"

namespace Corvane::Service::Gallery {

/// Pictures of the gallery as textures. Subclasses choose which size of a picture is shown, and
/// what is shown before it comes. Made with `std::make_shared`: answers that come after the end of
/// a provider are dropped. Main thread.
class PictureProvider : public Interface::IPictureProvider,
                        public std::enable_shared_from_this<PictureProvider> {
public:
    using MediaIds = GalleryProvider::MediaIds;
    using Media = GalleryProvider::Media;

    explicit PictureProvider(GalleryProvider& galleryProvider)
        : galleryProvider_(galleryProvider) {}

    // --- IPictureProvider ---
    Engine::Ref<Engine::Material> DummyMaterial(bool isThumb) override;
    Engine::Ref<Engine::Material> ImageMaterial() override;
    bool HasMedia(const std::string& mediaId) override;
    void GetTextureByMediaId(const std::string& mediaId, bool isThumb,
                             TextureUpdate textureUpdate) override;

    /// A piece of news brings its own item.
    void GetTextureByMediaId(const std::string& mediaId, bool isThumb, TextureUpdate textureUpdate,
                             const Media& mediaItem);
    void mediaData(const std::string& mediaId, std::function<void(const Media&)> callback);
    /// Null while it isn't known.
    Media mediaData(const std::string& mediaId) const;

    /// The pictures of an object; none when the gallery doesn't know it.
    virtual void MediaListByObjectTag(const std::string& tag,
                                      std::function<void(const MediaIds&)> completion);
    /// What is known already.
    virtual MediaIds MediaListByObjectTag(const std::string& tag) const;

    // To share a picture that is shown; empty for one without sizes
    std::string imageContentType(const std::string& imageId, bool isThumb) const;
    std::string imagePath(const std::string& imageId, bool isThumb) const;

    /// The name of the size to show, such as "320x180". The item has at least one.
    virtual std::string imageAttachment(const MediaItem& mediaItem, bool isThumb) const = 0;
    /// The built-in texture that is shown meanwhile.
    virtual std::string dummyResourcePath(bool isThumb) const;

protected:
    /// The placeholder for so many pixels.
    static std::string DummyForWidth(float width);
    /// The size that comes nearest; of two the later one.
    static MathLib::Vector2I NearestWidth(const MediaItem& mediaItem, int width);

private:
    void LoadImage(const Media& item, bool isThumb, const TextureUpdate& textureUpdate,
                   bool isSecondTry);

    GalleryProvider& galleryProvider_;
    Engine::Ref<Engine::Material> dummyMaterial_;
    Engine::Ref<Engine::Material> dummyMaterialThumb_;
};

}  // namespace Corvane::Service::Gallery
