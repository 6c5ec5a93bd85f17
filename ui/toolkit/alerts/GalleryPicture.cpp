/*
 * Loads the texture for a media id in steps and fits it into the control. A new id puts up the
 * provider's placeholder and asks for the small picture; once that is accepted and isThumb_ is
 * false, the full one is requested. Both answers pass through Show, which picks the material, sets
 * the texture and records its size. A changed size leads to a layout, where OnLayout chooses the
 * mode and Fit turns it into sprite size and texture coordinates. The choice of material, the
 * release of textures and the fitting all depend on shown_, the kind now on display.
 */
#include "ui/toolkit/alerts/GalleryPicture.h"

#include <algorithm>

#include "engine/scene/Node.h"

namespace Corvane::Interface {

using Engine::Material;
using Engine::Ref;
using Engine::Texture;
using Engine::Vector2;

ENGINE_REGISTER(GalleryPicture, "Corvane.Interface.GalleryPicture")

void GalleryPicture::Describe(Engine::ClassBuilder<GalleryPicture>& c) {
    c.Field("imageSprite", &GalleryPicture::imageSprite)
        .Field("maskMaterial", &GalleryPicture::maskMaterial_)
        .Field("IsThumbMasked", &GalleryPicture::isThumbMasked_)
        .Field("imageMode", &GalleryPicture::imageMode_);
}

namespace {

// Zero stands for no texture; OnLayout then leaves the sprite alone.
Vector2 SizeOf(const Ref<Texture>& texture) {
    return texture ? Vector2{float(texture->Width()), float(texture->Height())} : Vector2{};
}

Vector2 Divide(Vector2 a, Vector2 b) {
    return {a.x / b.x, a.y / b.y};
}

Vector2 Mix(Vector2 from, Vector2 to, float share) {
    return from + (to - from) * share;
}

/// What is laid out for the placeholder, which is stretched only when it would be repeated
/// otherwise.
ScaleMode ModeOfDummy(ScaleMode mode, bool isTooSmall) {
    using enum ScaleMode;
    // For a plain mode, a 200 by 400 placeholder in a 300 by 300 control is too narrow and is
    // scaled to cover; one of 600 by 400 keeps one pixel for one.
    switch (mode) {
        case ASPECT_FILL_TO_FIT:
        case ASPECT_FILLPIXELPERF_TO_FIT:
            return isTooSmall ? ASPECT_FILL_TO_FIT : ASPECT_FILLPIXELPERF_TO_FIT;
        case ASPECT_FILL_TO_FIT_CALINFO:
        case ASPECT_FILLPIXELPERF_TO_FIT_CALINFO:
            return isTooSmall ? ASPECT_FILL_TO_FIT_CALINFO : ASPECT_FILLPIXELPERF_TO_FIT_CALINFO;
        default:
            return isTooSmall ? ASPECT_FILL : ASPECT_FILLPIXELPERF;
    }
}

}  // namespace

// --- What is shown ---

void GalleryPicture::OnCreate() {
    Control::OnCreate();
    ResetToDummy();
    if (!imageId_.empty())
        Request(true);
}

void GalleryPicture::Initialize(std::shared_ptr<IPictureProvider> provider,
                                const std::string& imageId, bool isThumbMasked) {
    // Provider and mask flag go in first: SetImageId may request at once through the provider, and
    // the flag is read when the answer is shown.
    pictureProvider_ = std::move(provider);
    isThumbMasked_ = isThumbMasked;
    SetImageId(imageId);
}

void GalleryPicture::SetImageId(const std::string& imageId) {
    if (imageId_ == imageId)
        return;
    SetImageSize({});
    imageId_ = imageId;
    ResetToDummy();
    if (!imageId_.empty())
        Request(true);
}

void GalleryPicture::SetIsThumb(bool isThumb) {
    if (isThumb_ == isThumb)
        return;
    isThumb_ = isThumb;
    // Only the step to the full picture loads something; going back to the small one keeps what is
    // shown.
    if (!isThumb_ && !imageId_.empty())
        Request(false);
}

bool GalleryPicture::HasMedia() const {
    return !imageId_.empty() && pictureProvider_ && pictureProvider_->HasMedia(imageId_);
}

void GalleryPicture::Request(bool isThumb) {
    if (!pictureProvider_)
        return;
    // The flag is captured as it was asked, since isThumb_ may differ by the time of the answer.
    // An id that has changed meanwhile is caught in Show.
    pictureProvider_->GetTextureByMediaId(imageId_, isThumb,
                                          [self = Ref<GalleryPicture>(this), isThumb](
                                              const std::string& id, const Ref<Texture>& texture) {
                                              if (!self)
                                                  return;
                                              if (isThumb)
                                                  self->ThumbUpdate(id, texture);
                                              else
                                                  self->ImageUpdate(id, texture);
                                          });
}

void GalleryPicture::ResetToDummy() {
    if (!imageSprite || !pictureProvider_)
        return;
    // Must come before the material is exchanged: DestroyTexture empties the sprite's current
    // material, and after the exchange that would be the shared placeholder.
    DestroyTexture();
    const Ref<Material> dummy = pictureProvider_->DummyMaterial(isThumb_);
    if (!dummy)
        return;
    imageSprite->SetMaterialSync(dummy);
    imageSprite->SetTexture(dummy->MainTexture(), true);
    shown_ = Shown::Dummy;
    SetImageSize(SizeOf(dummy->MainTexture()));
    imageUpdated.Raise();
}

void GalleryPicture::DestroyTexture() {
    if (!imageSprite || (shown_ != Shown::Thumb && shown_ != Shown::Image))
        return;
    if (const Ref<Material> material = imageSprite->ActualMaterial())
        material->SetMainTexture(nullptr);
    imageSprite->optionalTexture = nullptr;
    shown_ = Shown::Nothing;
}

void GalleryPicture::ThumbUpdate(const std::string& mediaId, const Ref<Texture>& texture) {
    // A small picture that Show rejects, being null or for an earlier id, leads to no request for
    // the full one.
    if (Show(mediaId, texture, Shown::Thumb) && !isThumb_)
        Request(false);
}

void GalleryPicture::ImageUpdate(const std::string& mediaId, const Ref<Texture>& texture) {
    Show(mediaId, texture, Shown::Image);
}

bool GalleryPicture::Show(const std::string& mediaId, const Ref<Texture>& texture, Shown kind) {
    if (!texture || !imageSprite || mediaId != imageId_)
        return false;
    // Where a picture is smaller than the control, its border pixels continue instead of a repeat.
    // The placeholder's texture gets no such setting here, hence ModeOfDummy.
    texture->SetWrap(Engine::WrapMode::Clamp);
    UseMaterial(kind);
    imageSprite->SetTexture(texture, true);
    SetImageSize(SizeOf(texture));
    imageUpdated.Raise();
    return true;
}

void GalleryPicture::UseMaterial(Shown kind) {
    const auto isMasked = [&](Shown shown) { return shown == Shown::Thumb && isThumbMasked_; };
    // Worked out before shown_ changes, because it compares old and new. From a masked small
    // picture to the full one the material changes; without a mask both use ImageMaterial and the
    // exchange is left out.
    const bool same =
        (shown_ == Shown::Thumb || shown_ == Shown::Image) && isMasked(shown_) == isMasked(kind);
    shown_ = kind;
    if (const Ref<Material> wanted = isMasked(kind) ? maskMaterial_ : ImageMaterial();
        wanted && !same)
        imageSprite->SetMaterialSync(wanted);
}

Ref<Material> GalleryPicture::ImageMaterial() {
    // The provider makes a new material for each call, so it is asked once and the result kept.
    // DestroyTexture can then empty it without touching other controls.
    if (!imageMaterial_ && pictureProvider_)
        imageMaterial_ = pictureProvider_->ImageMaterial();
    return imageMaterial_;
}

void GalleryPicture::OnClick(Vector2 /*pos*/) {
    if (OnPictureClick)
        OnPictureClick(imageId_);
}

// --- Fitting ---

void GalleryPicture::SetImageMode(ScaleMode mode) {
    if (imageMode_ == mode)
        return;
    imageMode_ = mode;
    Layout(parent());
}

void GalleryPicture::SetImageSize(Vector2 newSize) {
    if (imageSize_ == newSize)
        return;
    imageSize_ = newSize;
    Layout(parent());
}

void GalleryPicture::OnLayout() {
    Control::OnLayout();
    // A side of zero would make Fit divide by zero.
    if (!imageSprite || !imageSprite->ActualMaterial() || imageSize_.x == 0 || imageSize_.y == 0)
        return;
    const bool isTooSmall = imageSize_.x < size.x || imageSize_.y < size.y;
    Fit(shown_ == Shown::Dummy ? ModeOfDummy(imageMode_, isTooSmall) : imageMode_);
}

void GalleryPicture::Fit(ScaleMode mode) {
    // A plain field: a new value shows only with the next layout.
    const float p = modeProgress;
    const Vector2 r = Divide(imageSize_, size);  // Pixels of the picture for one of the screen
    const float largest = std::max(r.x, r.y);
    // A 400 by 200 picture in a 100 by 100 control gives r = (4, 2) and fill = (2, 1): when it
    // just covers the control, it is twice as wide as the part shown.
    const Vector2 fill = r / std::min(r.x, r.y);
    const Vector2 one = {1, 1};
    // From its own shape to the one that fits
    const Vector2 shrinking = Divide(imageSize_, Mix(r, {largest, largest}, p));

    Vector2 extent;  // Of the control, with the part that is shown as 1
    Vector2 offset;
    Vector2 pixels;
    switch (mode) {
        case ScaleMode::SCALE_FILL:
            extent = one;
            pixels = imageSize_;
            break;
        case ScaleMode::ASPECT_FILL:
            extent = fill;
            // Centres the part shown: (2 - 1) / 2 = 0.5 of its width lies hidden on each side.
            offset = (fill - one) / 2;
            pixels = size;
            break;
        case ScaleMode::ASPECT_FIT:
            extent = one;
            pixels = imageSize_ / largest;
            break;
        case ScaleMode::ASPECT_FILL_TO_FIT:
        case ScaleMode::ASPECT_FILL_TO_FIT_CALINFO: {
            // 1.1 at progress 0, 1.05 halfway and 1 at the end, where both modes meet.
            const float zoom = mode == ScaleMode::ASPECT_FILL_TO_FIT ? 1 : 1.1f - 0.1f * p;
            extent = Mix(fill * zoom, one, p);
            offset = (fill * zoom - one) / 2 * (1 - p);
            pixels = shrinking;
            break;
        }
        case ScaleMode::ASPECT_FILLPIXELPERF:
            extent = r;
            offset = (r - one) / 2;
            pixels = size;
            break;
        case ScaleMode::ASPECT_FILLPIXELPERF_TO_FIT:
            extent = Mix(r, one, p);
            offset = (r - one) / 2 * (1 - p);
            pixels = shrinking;
            break;
        default:
            return;
    }
    imageSprite->Anchor = {anchor::CENTER, anchor::CENTER};
    imageSprite->DesignSize = pixels / PixelScale();
    if (imageSprite->uv_size == extent && imageSprite->uv_left == offset.x &&
        imageSprite->uv_top == offset.y)
        return;
    imageSprite->uv_size = extent;
    imageSprite->uv_left = offset.x;
    imageSprite->uv_top = offset.y;
    imageSprite->UpdateMesh();
}

}  // namespace Corvane::Interface
