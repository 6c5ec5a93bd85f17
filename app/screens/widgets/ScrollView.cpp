#include "app/screens/widgets/ScrollView.h"

#include <fmt/format.h>

#include "engine/scene/Node.h"

namespace Corvane::Interface {

ENGINE_REGISTER(ScrollView, "Corvane.Interface.ScrollView")

void ScrollView::Describe(Engine::ClassBuilder<ScrollView>& c) {
    c.Field("_contentSize", &ScrollView::contentSize_);
}

Control* ScrollView::CreateItem(int section, int index) {
    if (!theOnlyItem_) {
        Engine::Node* node =
            Engine::Node::Create(fmt::format("Item {} {}", section, index), GetNode());
        node->SetLayer(GetNode()->Layer());
        theOnlyItem_ = node->Add<Control>();
    }
    return theOnlyItem_.Get();
}

float ScrollView::Size() const {
    if (!theOnlyItem_)
        return 0;
    const Engine::Vector2 points = Size(true);
    return Dimension == 0 ? points.x : points.y;
}

float ScrollView::Displacement() const {
    if (!theOnlyItem_)
        return 0;
    return Dimension == 0   ? theOnlyItem_->BorderMin.x
           : Dimension == 1 ? theOnlyItem_->BorderMax.y
                            : 0;
}

int ScrollView::ItemLayer() const {
    return theOnlyItem_ ? theOnlyItem_->GetNode()->Layer() : 0;
}

}  // namespace Corvane::Interface
