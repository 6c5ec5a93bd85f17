/*
 * Shows the page's picture and melts it into a blurred copy. A new texture first goes through
 * blur_, whose result is put on a second sprite; each layout then sets zoom and opacity from
 * modeProgress and lays the copy exactly over the sharp picture.
 */
#include "services/online/news/screens/NewsFeedDetailPicture.h"

#include "engine/scene/Node.h"

namespace Corvane::Interface::NewsFeed {

ENGINE_REGISTER(NewsFeedDetailPicture, "Corvane.Interface.NewsFeed.NewsFeedDetailPicture")
void NewsFeedDetailPicture::Describe(Engine::ClassBuilder<NewsFeedDetailPicture>& c) {
    c.Field("blurImageSprite", &NewsFeedDetailPicture::blurImageSprite_);
}

void NewsFeedDetailPicture::ImagePostEffect(const Engine::Ref<Engine::Texture>& texture) {
    const auto& copy = blur_.Update(texture);
    blurImageSprite_->GetNode()->SetActive(copy != nullptr);
    if (copy)
        blurImageSprite_->SetTexture(copy, true);
}

void NewsFeedDetailPicture::DestroyPostEffect() {
    blur_.Update(nullptr);
    blurImageSprite_->GetNode()->SetActive(false);
    blurImageSprite_->optionalTexture = nullptr;
    if (const auto material = blurImageSprite_->ActualMaterial())
        material->SetMainTexture(nullptr);
}

void NewsFeedDetailPicture::OnLayout() {
    // Goes past the base's layout, which would fit with its own fixed zoom.
    Control::OnLayout();
    // At modeProgress 0.5 the zoom is 1.05 and the sharp sprite half transparent.
    Fit(1.1f - 0.1f * modeProgress);
    imageSprite_->alpha = 1 - modeProgress;
    blurImageSprite_->Anchor = imageSprite_->Anchor;
    blurImageSprite_->DesignSize = imageSprite_->DesignSize;
    if (blurImageSprite_->uv_size == imageSprite_->uv_size)
        return;
    blurImageSprite_->uv_size = imageSprite_->uv_size;
    blurImageSprite_->uv_left = imageSprite_->uv_left;
    blurImageSprite_->uv_top = imageSprite_->uv_top;
    blurImageSprite_->UpdateMesh();
}

}  // namespace Corvane::Interface::NewsFeed
