#pragma once

#include "engine/demo/DemoWidget.h"
#include "engine/math/Color.h"

namespace Engine {

/// A coloured rectangle on the page, drawn by the `MeshRenderer` of its node.
class DemoPlate : public DemoWidget {
    ENGINE_CLASS(DemoPlate)

public:
    Engine::Color Color = {0.2f, 0.3f, 0.45f, 1};

protected:
    void OnCreate() override;
    void Arrange() override;

private:
    Vector2 drawnSize_;
};

}  // namespace Engine
