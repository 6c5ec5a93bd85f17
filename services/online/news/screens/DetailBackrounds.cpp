/*
 * Stacks three sprites from the upper edge down and fits them to where the text begins. SetOffset
 * uses the space that SetFakeItemSpace has stored, so that one runs first.
 */
#include "services/online/news/screens/DetailBackrounds.h"

#include <algorithm>

#include "engine/scene/Node.h"

namespace Corvane::Interface::NewsFeed {

ENGINE_REGISTER(DetailBackrounds, "Corvane.Interface.NewsFeed.DetailBackrounds")
void DetailBackrounds::Describe(Engine::ClassBuilder<DetailBackrounds>& c) {
    c.Field("top", &DetailBackrounds::top_)
        .Field("mid", &DetailBackrounds::mid_)
        .Field("bot", &DetailBackrounds::bot_);
}

void DetailBackrounds::SetFakeItemSpace(float space) {
    topmidsize_ = space;
    top_->DesignSize.y = WholePixel(space - mid_->DesignSize.y);
    mid_->BorderMax.y = top_->DesignSize.y;
    const float height = Size(true).y;
    // With a height of 800, a middle of 40 and a space of -100, the top is -140 and the rest would
    // be 900, so it is held at 800.
    bot_->DesignSize.y =
        std::min(WholePixel(height - top_->DesignSize.y - mid_->DesignSize.y), height);
}

void DetailBackrounds::SetOffset(float offset) {
    const bool isFull = offset >= 1;
    // The middle is hidden at 1, so the top takes over its share of the space.
    if (isFull)
        top_->DesignSize.y = topmidsize_;
    top_->alpha = offset;
    top_->GetNode()->SetActive(top_->DesignSize.y >= 0);
    mid_->GetNode()->SetActive(!isFull);
    if (const auto material = mid_->ActualMaterial())
        material->SetFloat("_Full", offset);
}

}  // namespace Corvane::Interface::NewsFeed
