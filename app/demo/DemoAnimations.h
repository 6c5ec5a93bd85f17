#pragma once

#include "app/screens/widgets/AnimatedCheckBox.h"
#include "app/screens/widgets/DynamicButton.h"

namespace Corvane::Interface {

/// Taps wipe the check box from one face to the other and give the button its next caption.
class DemoAnimations : public Engine::Component {
    ENGINE_CLASS(DemoAnimations)

public:
    void OnCreate() override;

private:
    Engine::Ref<AnimatedCheckBox> checkBox_;
    Engine::Ref<DynamicButton> button_;
    int caption_ = 0;
};

}  // namespace Corvane::Interface
