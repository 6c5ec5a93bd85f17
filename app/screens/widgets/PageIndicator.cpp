#include "app/screens/widgets/PageIndicator.h"

#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "ui/toolkit/controls/UIUtils.h"

namespace Corvane::Interface {

using Engine::Node;

ENGINE_REGISTER(PageIndicator, "Corvane.Interface.PageIndicator")

void PageIndicator::Describe(Engine::ClassBuilder<PageIndicator>& c) {
    c.Field("space", &PageIndicator::space);
}

namespace {

Node* MakeDot(const char* path, Node* parent) {
    Node* dot = Engine::Instantiate(Utils::LoadTemplate(path), parent);
    if (dot)
        Utils::SetLayerRecursively(dot, parent->Layer());
    return dot;
}

}  // namespace

void PageIndicator::SetPageCount(int count) {
    if (pageCount_ == count)
        return;
    pageCount_ = count;
    for (const Engine::Ref<Node>& dot : hiddenPageIndicators_)
        Engine::DestroyNow(dot.Get());
    hiddenPageIndicators_.clear();
    if (count > 0 && !visiblePageIndicator_)
        visiblePageIndicator_ = MakeDot("Templates/Interface/Tutorial/PageDotActive", GetNode());
    for (int i = 1; i < count; ++i)
        hiddenPageIndicators_.push_back(
            MakeDot("Templates/Interface/Tutorial/PageDotInactive", GetNode()));
    UIUtils::ApplyStyles(GetNode());
}

void PageIndicator::OnLayout() {
    Control::OnLayout();
    for (int page = 0; page < pageCount_; ++page) {
        const size_t hidden = size_t(page < curPage_ ? page : page - 1);
        const Node* dot = page == curPage_ ? visiblePageIndicator_.Get()
                          : hidden < hiddenPageIndicators_.size()
                              ? hiddenPageIndicators_[hidden].Get()
                              : nullptr;
        if (Control* control = GetComponent(dot))
            control->BorderMin.x = 2 * space * (float(page) - float(pageCount_ - 1) / 2);
    }
}

}  // namespace Corvane::Interface
