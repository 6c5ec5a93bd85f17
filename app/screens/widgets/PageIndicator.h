#pragma once

#include <vector>

#include "ui/toolkit/controls/Control.h"

namespace Corvane::Interface {

/// A row of dots, one for each page; that of the current page looks different.
class PageIndicator : public Control {
    ENGINE_CLASS(PageIndicator)

public:
    /// Points from dot to dot.
    float space = 16;

    int PageCount() const { return pageCount_; }
    void SetPageCount(int count);
    int CurPage() const { return curPage_; }
    void SetCurPage(int page) { curPage_ = page; }

    void OnLayout() override;

private:
    std::vector<Engine::Ref<Engine::Node>> hiddenPageIndicators_;
    Engine::Ref<Engine::Node> visiblePageIndicator_;  // Of the current page
    int pageCount_ = 0;
    int curPage_ = 0;
};

}  // namespace Corvane::Interface
