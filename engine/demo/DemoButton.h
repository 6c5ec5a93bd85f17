#pragma once

#include "engine/core/Event.h"
#include "engine/demo/DemoPlate.h"

namespace Engine {

/// A plate to tap. Its caption is the text mesh of the child "Caption".
class DemoButton : public DemoPlate {
    ENGINE_CLASS(DemoButton)

public:
    Event<> Clicked;
    /// For switches: drawn in another colour while it is on.
    bool On = false;

protected:
    void OnFrame() override;
    void Arrange() override;
};

}  // namespace Engine
