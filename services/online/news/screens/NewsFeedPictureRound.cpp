/*
 * Draws placeholder and picture alike with the same loaded material instead of the provider's, so
 * a change from one to the other swaps only the texture.
 */
#include "services/online/news/screens/NewsFeedPictureRound.h"

#include "engine/assets/Resources.h"

namespace Corvane::Interface::NewsFeed {

ENGINE_REGISTER(NewsFeedPictureRound, "Corvane.Interface.NewsFeed.NewsFeedPictureRound")
void NewsFeedPictureRound::Describe(Engine::ClassBuilder<NewsFeedPictureRound>&) {}

Engine::Ref<Engine::Material> NewsFeedPictureRound::ImageMaterial() {
    return Engine::Resources::Load<Engine::Material>("Materials/Interface/InterfaceOptional@1");
}

}  // namespace Corvane::Interface::NewsFeed
