#pragma once

#include "app/screens/widgets/PageIndicator.h"
#include "app/screens/widgets/SlideView.h"

namespace Corvane::Interface {

/// Slides about planets, with a dot for each.
class DemoSlides : public SlideView {
    ENGINE_CLASS(DemoSlides)

public:
    int ItemCount() override;
    void UpdateItem(int index) override;

    void OnCreate() override;

private:
    Engine::Ref<PageIndicator> indicator_;
};

}  // namespace Corvane::Interface
