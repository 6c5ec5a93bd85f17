#include "services/online/PictureProvider.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/runtime/Screen.h"
#include "foundation/Utils.h"
#include "resources/textures/TextureLoader.h"

namespace Corvane::Service::Gallery {

using Engine::Material;
using Engine::Ref;
using Engine::Texture;

Ref<Material> PictureProvider::DummyMaterial(bool isThumb) {
    Ref<Material>& material = isThumb ? dummyMaterialThumb_ : dummyMaterial_;
    if (!material) {
        material = Engine::Make<Material>(
            *Engine::Resources::Load<Material>("Materials/SimpleColoredAlpha"));
        material->SetMainTexture(Engine::Resources::Load<Texture>(dummyResourcePath(isThumb)));
    }
    return material;
}

Ref<Material> PictureProvider::ImageMaterial() {
    return Engine::Make<Material>(*Engine::Resources::Load<Material>("Materials/SimpleColored"));
}

std::string PictureProvider::dummyResourcePath(bool isThumb) const {
    const int longerSide = std::max(Engine::Screen::Width(), Engine::Screen::Height());
    return DummyForWidth(isThumb ? Utils::PixelScale() * 200 : static_cast<float>(longerSide));
}

std::string PictureProvider::DummyForWidth(float width) {
    const int size = width < 158 ? 142 : width < 320 ? 210 : width < 768 ? 480 : 1024;
    return fmt::format("Textures/Gallery/dummy_{}", size);
}

MathLib::Vector2I PictureProvider::NearestWidth(const MediaItem& mediaItem, int width) {
    MathLib::Vector2I nearest = mediaItem.Sizes.at(0);
    for (const MathLib::Vector2I& size : mediaItem.Sizes)
        if (std::abs(size.x - width) <= std::abs(nearest.x - width))
            nearest = size;
    return nearest;
}

// --- One picture ---

bool PictureProvider::HasMedia(const std::string& mediaId) {
    const Media item = mediaData(mediaId);
    return item && !item->Sizes.empty();
}

void PictureProvider::mediaData(const std::string& mediaId,
                                std::function<void(const Media&)> callback) {
    galleryProvider_.RequestMediaData(mediaId, nullptr, std::move(callback));
}

PictureProvider::Media PictureProvider::mediaData(const std::string& mediaId) const {
    return galleryProvider_.getMedia(mediaId);
}

void PictureProvider::GetTextureByMediaId(const std::string& mediaId, bool isThumb,
                                          TextureUpdate textureUpdate) {
    GetTextureByMediaId(mediaId, isThumb, std::move(textureUpdate), nullptr);
}

void PictureProvider::GetTextureByMediaId(const std::string& mediaId, bool isThumb,
                                          TextureUpdate textureUpdate, const Media& mediaItem) {
    galleryProvider_.RequestMediaData(mediaId, mediaItem,
                                      [=, weak = weak_from_this()](const Media& item) {
                                          const auto self = weak.lock();
                                          if (self && item && !item->Sizes.empty())
                                              self->LoadImage(item, isThumb, textureUpdate, false);
                                      });
}

void PictureProvider::LoadImage(const Media& item, bool isThumb, const TextureUpdate& textureUpdate,
                                bool isSecondTry) {
    const std::string attachment = imageAttachment(*item, isThumb);
    const auto show = [=, weak = weak_from_this()](const Ref<Engine::Texture2D>& texture) {
        const auto self = weak.lock();
        if (!self)
            return;
        if (texture) {
            textureUpdate(item->MediaID, texture);
        } else if (!isSecondTry) {
            Engine::Log::Warning("Gallery: no picture in " + self->imagePath(item->ID, isThumb));
            self->galleryProvider_.ForgetAttachment(item->MediaID, attachment);
            self->LoadImage(item, isThumb, textureUpdate, true);
        }
    };
    const auto read = [=](const std::string& path) {
        TextureLoader::LoadTextureDirect(Utils::AddFileScheme(path), show);
    };
    if (item->SourceURL.value_or("").empty())
        galleryProvider_.RequestMediaAttachment(item->MediaID, attachment, read);
    else
        galleryProvider_.RequestMediaAttachment(*item, attachment, read);
}

std::string PictureProvider::imageContentType(const std::string& imageId, bool isThumb) const {
    const Media item = mediaData(imageId);
    return item && !item->Sizes.empty() ? item->ContentType(imageAttachment(*item, isThumb)) : "";
}

std::string PictureProvider::imagePath(const std::string& imageId, bool isThumb) const {
    const Media item = mediaData(imageId);
    if (!item || item->Sizes.empty())
        return "";
    return galleryProvider_.ImagePath(imageId, imageAttachment(*item, isThumb)).value_or("");
}

// --- The pictures of an object ---

void PictureProvider::MediaListByObjectTag(const std::string& tag,
                                           std::function<void(const MediaIds&)> completion) {
    galleryProvider_.RequestGalleryTags(
        [=, &gallery = galleryProvider_](const GalleryProvider::Tags& tags) {
            if (const auto folder = tags.find(tag); folder != tags.end())
                gallery.RequestGalleryFolderMedia(folder->second, completion);
            else
                completion({});
        });
}

PictureProvider::MediaIds PictureProvider::MediaListByObjectTag(const std::string& tag) const {
    const auto folder = galleryProvider_.getFolderId(tag);
    return folder ? galleryProvider_.getFolderMedia(*folder) : MediaIds();
}

}  // namespace Corvane::Service::Gallery
