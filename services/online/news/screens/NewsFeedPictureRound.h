#pragma once

#include "services/online/news/screens/NewsFeedPicture.h"

namespace Corvane::Interface::NewsFeed {

/// A picture with round corners. Its sprite has a mask.
class NewsFeedPictureRound : public NewsFeedPicture {
    ENGINE_CLASS(NewsFeedPictureRound)

protected:
    Engine::Ref<Engine::Material> ImageMaterial() override;
    Engine::Ref<Engine::Material> DummyMaterial() override { return ImageMaterial(); }
};

}  // namespace Corvane::Interface::NewsFeed
