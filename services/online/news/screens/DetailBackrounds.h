#pragma once

#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/drawing/Sprite9.h"

namespace Corvane::Interface::NewsFeed {

/// The ground behind the text of an item's page. Below the picture it is full; over the picture it
/// comes with the text.
class DetailBackrounds : public Control {
    ENGINE_CLASS(DetailBackrounds)

public:
    /// Where the text begins, in points from the upper edge.
    void SetFakeItemSpace(float space);
    /// How far the text has been scrolled over the picture, 0…1.
    void SetOffset(float offset);

private:
    Engine::Ref<Sprite> top_;   // Over the picture
    Engine::Ref<Sprite9> mid_;  // Its soft lower edge
    Engine::Ref<Sprite> bot_;
    float topmidsize_ = 0;
};

}  // namespace Corvane::Interface::NewsFeed
