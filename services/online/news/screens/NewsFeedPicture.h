#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/core/Event.h"
#include "services/online/PictureProvider.h"
#include "services/online/news/NewsFeedItem.h"
#include "ui/toolkit/drawing/SpriteBase.h"

namespace Corvane::Interface::NewsFeed {

/// The picture of a piece of news, which fills the control: first a placeholder, then the small
/// picture, and the full one once `IsThumb` is off.
class NewsFeedPicture : public Control {
    ENGINE_CLASS(NewsFeedPicture)

public:
    using Provider = std::shared_ptr<Service::Gallery::PictureProvider>;
    using Item = Service::NewsFeed::NewsFeedItemPtr;

    /// Another texture is shown.
    Engine::Event<> imageUpdated;
    std::function<void(const std::string& imageId)> OnPictureClick;
    /// As long as it says no, small pictures aren't asked for.
    std::function<bool()> IsReadyToRequestImage;

    /// The item brings along where its picture is to be had.
    void Initialize(Provider provider, const std::string& imageId, Item mediaItem);
    const std::string& ImageId() const { return imageId_; }
    /// Another one begins small again. Empty: the placeholder.
    void SetImageId(const std::string& imageId);
    bool HasMedia() const;

    bool IsThumb() const { return isThumb_; }
    void SetIsThumb(bool isThumb);
    /// Of the texture, in pixels; zero while there is none.
    Engine::Vector2 ImageSize() const { return imageSize_; }

    void RequestThumbImage();
    /// Lets go of the picture and its id, but not of the placeholder, which all share.
    void DestroyTexture();

    void OnCreate() override;
    void OnEnableImplCorvane() override;
    void OnDisableImplCorvane() override;
    void OnClick(Engine::Vector2 pos) override;
    void OnLayout() override;

protected:
    virtual Engine::Ref<Engine::Material> ImageMaterial();
    virtual Engine::Ref<Engine::Material> DummyMaterial();
    /// For what goes with the texture that is shown now.
    virtual void ImagePostEffect(const Engine::Ref<Engine::Texture>& /*texture*/) {}
    virtual void DestroyPostEffect() {}

    /// Cuts off what stands over, and 1 - 1 / zoom of the rest.
    void Fit(float zoom);

    Engine::Ref<SpriteBase> imageSprite_;
    Provider pictureProvider_;

private:
    enum class Shown { Nothing, Dummy, Image };

    void ResetToDummy();
    void RequestTexture(bool isThumb);
    void Update(const std::string& mediaId, const Engine::Ref<Engine::Texture>& texture,
                bool isThumb);
    void Show(const Engine::Ref<Engine::Texture>& texture);

    std::string imageId_;
    Item mediaItem_;
    bool isThumb_ = true;
    Shown shown_ = Shown::Nothing;
    Engine::Vector2 imageSize_;
    Engine::Ref<Engine::Material> imageMaterial_;
    Engine::Subscription orientation_;
};

}  // namespace Corvane::Interface::NewsFeed
