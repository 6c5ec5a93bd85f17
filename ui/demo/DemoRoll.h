#pragma once

#include "ui/toolkit/widgets/CurveRoll.h"

namespace Corvane::Interface {

/// Planets on an arc; those in the middle are larger.
class DemoRoll : public CurveRoll {
    ENGINE_CLASS(DemoRoll)

public:
    Control* CreateItem(int index) override;
    void OnItemClick(int index) override;
    Engine::Vector2 CurveOffset(float progress) const override;
    Engine::Vector2 CurveSize(float progress) const override;
};

}  // namespace Corvane::Interface
