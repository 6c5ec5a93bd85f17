#pragma once

#include <vector>

#include "app/screens/tutorial/TutorialSlideInfo.h"
#include "app/screens/widgets/SlideView.h"

namespace Corvane::Kelvara2 {

/// The slides of the tutorial; each one fades in, and a click leads on.
class TutorialSlideView : public Interface::SlideView {
    ENGINE_CLASS(TutorialSlideView)
public:
    std::vector<TutorialSlideInfo> slideData;

    int ItemCount() override { return int(slideData.size()); }
    void UpdateItem(int index) override;
    void OnClick(Engine::Vector2) override { Push(1); }
    void OnLayout() override;

protected:
    /// A mouse rests before its button is let go, so its flings are short drags.
    float TurningDrag() const override { return 0.1f; }

private:
    static constexpr float AppearTime = 0.6f;  // seconds
    float appearAnimation_ = 0;
};

}  // namespace Corvane::Kelvara2
