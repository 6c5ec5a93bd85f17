/*
 * Fills a control with a picture that comes in steps: placeholder, small texture, full texture.
 * SetImageId resets to the placeholder and asks the provider; the answers arrive in Update, which
 * drops those for another id and hands the rest to Show. Show sets the texture, lets a derived
 * class add its effect, lays out and tells the listeners. shown_ keeps apart a texture that
 * DestroyTexture may let go and the shared placeholder.
 */
#include "services/online/news/screens/NewsFeedPicture.h"

#include <algorithm>

#include "engine/scene/Node.h"
#include "foundation/device/Orientation.h"

namespace Corvane::Interface::NewsFeed {

using Engine::Material;
using Engine::Ref;
using Engine::Texture;
using Engine::Vector2;

ENGINE_REGISTER(NewsFeedPicture, "Corvane.Interface.NewsFeed.NewsFeedPicture")
void NewsFeedPicture::Describe(Engine::ClassBuilder<NewsFeedPicture>& c) {
    c.Field("imageSprite", &NewsFeedPicture::imageSprite_);
}

void NewsFeedPicture::OnCreate() {
    Control::OnCreate();
    // Initialize may have come first; then what it put up stays.
    if (shown_ == Shown::Nothing)
        ResetToDummy();
}

void NewsFeedPicture::OnEnableImplCorvane() {
    Control::OnEnableImplCorvane();
    // Asks in the size now wanted, and past IsReadyToRequestImage.
    orientation_ =
        Orientation::Instance()->OrientationChanged.Add([this] { RequestTexture(isThumb_); });
}

void NewsFeedPicture::OnDisableImplCorvane() {
    Control::OnDisableImplCorvane();
    orientation_.Reset();
}

void NewsFeedPicture::OnClick(Vector2 /*pos*/) {
    if (OnPictureClick)
        OnPictureClick(imageId_);
}

// --- What is shown ---

void NewsFeedPicture::Initialize(Provider provider, const std::string& imageId, Item mediaItem) {
    pictureProvider_ = std::move(provider);
    mediaItem_ = std::move(mediaItem);
    SetImageId(imageId);
}

void NewsFeedPicture::SetImageId(const std::string& imageId) {
    if (imageId_ == imageId && shown_ != Shown::Nothing)
        return;
    // The reset comes before the new id is kept, since DestroyTexture clears imageId_.
    ResetToDummy();
    imageId_ = imageId;
    isThumb_ = true;
    RequestThumbImage();
}

bool NewsFeedPicture::HasMedia() const {
    return !imageId_.empty() && pictureProvider_ && pictureProvider_->HasMedia(imageId_);
}

void NewsFeedPicture::SetIsThumb(bool isThumb) {
    if (isThumb_ == isThumb)
        return;
    isThumb_ = isThumb;
    // Going back to small asks for nothing; the texture on show stays.
    if (!isThumb_)
        RequestTexture(false);
}

void NewsFeedPicture::RequestThumbImage() {
    if (!IsReadyToRequestImage || IsReadyToRequestImage())
        RequestTexture(true);
}

void NewsFeedPicture::RequestTexture(bool isThumb) {
    if (imageId_.empty() || !pictureProvider_)
        return;
    pictureProvider_->GetTextureByMediaId(
        imageId_, isThumb,
        [self = Ref(this), isThumb](const std::string& id, const Ref<Texture>& texture) {
            if (self)
                self->Update(id, texture, isThumb);
        },
        mediaItem_);
}

void NewsFeedPicture::Update(const std::string& mediaId, const Ref<Texture>& texture,
                             bool isThumb) {
    if (!texture || !imageSprite_ || mediaId != imageId_)
        return;
    texture->SetWrap(Engine::WrapMode::Clamp);
    if (shown_ != Shown::Image)
        imageSprite_->SetMaterialSync(ImageMaterial());
    shown_ = Shown::Image;
    Show(texture);
    // A small picture that comes late covers the full one, so that is asked for again. Its answer
    // carries isThumb false, which ends the chain.
    if (isThumb && !isThumb_)
        RequestTexture(false);
}

void NewsFeedPicture::ResetToDummy() {
    // Before Initialize there is no provider, so OnCreate leaves the sprite as it is.
    if (!imageSprite_ || !pictureProvider_)
        return;
    DestroyTexture();
    imageSprite_->SetMaterialSync(DummyMaterial());
    shown_ = Shown::Dummy;
    if (const auto texture = pictureProvider_->DummyMaterial(isThumb_)->MainTexture())
        Show(texture);
}

void NewsFeedPicture::Show(const Ref<Texture>& texture) {
    imageSprite_->SetTexture(texture, true);
    ImagePostEffect(texture);
    imageSize_ = {float(texture->Width()), float(texture->Height())};
    // Layout needs imageSize_, and listeners read ImageSize, so both come after it is set.
    Layout(parent());
    imageUpdated.Raise();
}

void NewsFeedPicture::DestroyTexture() {
    if (!imageSprite_ || shown_ != Shown::Image)
        return;
    imageSprite_->ActualMaterial()->SetMainTexture(nullptr);
    imageSprite_->optionalTexture = nullptr;
    // Without the id, answers still under way are dropped by Update.
    imageId_.clear();
    shown_ = Shown::Nothing;
    DestroyPostEffect();
}

Ref<Material> NewsFeedPicture::ImageMaterial() {
    if (!imageMaterial_)
        imageMaterial_ = pictureProvider_->ImageMaterial();
    return imageMaterial_;
}

Ref<Material> NewsFeedPicture::DummyMaterial() {
    return pictureProvider_->DummyMaterial(isThumb_);
}

// --- Fitting ---

void NewsFeedPicture::OnLayout() {
    constexpr float FullZoom = 1.1f;
    Control::OnLayout();
    Fit(isThumb_ ? 1 : FullZoom);
}

void NewsFeedPicture::Fit(float zoom) {
    if (!imageSprite_ || imageSize_.x == 0 || imageSize_.y == 0 || size.x <= 0 || size.y <= 0)
        return;
    const Vector2 ratio{imageSize_.x / size.x, imageSize_.y / size.y};
    // An image of 200 by 100 in a control of 50 by 50 has the ratio 4 to 2, so at zoom 1 the
    // extent is 2 by 1: twice the control's width, with half a control width cut off at either
    // side.
    const Vector2 extent = ratio / std::min(ratio.x, ratio.y) * zoom;
    imageSprite_->Anchor = {anchor::CENTER, anchor::CENTER};
    imageSprite_->DesignSize = Size(true);
    if (imageSprite_->uv_size == extent)
        return;
    imageSprite_->uv_size = extent;
    imageSprite_->uv_left = (extent.x - 1) / 2;
    imageSprite_->uv_top = (extent.y - 1) / 2;
    imageSprite_->UpdateMesh();
}

}  // namespace Corvane::Interface::NewsFeed
