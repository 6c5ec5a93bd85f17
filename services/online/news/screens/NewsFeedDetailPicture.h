#pragma once

#include "services/online/news/screens/NewsFeedPicture.h"
#include "ui/toolkit/alerts/PictureBlur.h"

namespace Corvane::Interface::NewsFeed {

/// The picture of an item's page. It melts into a blurred copy while the text is scrolled over it.
class NewsFeedDetailPicture : public NewsFeedPicture {
    ENGINE_CLASS(NewsFeedDetailPicture)

public:
    float modeProgress = 0;  // 1: only the copy is left

    void OnLayout() override;

protected:
    void ImagePostEffect(const Engine::Ref<Engine::Texture>& texture) override;
    void DestroyPostEffect() override;

private:
    Engine::Ref<SpriteBase> blurImageSprite_;
    PictureBlur blur_;
};

}  // namespace Corvane::Interface::NewsFeed
