#pragma once

#include <vector>

#include "ui/toolkit/controls/Control.h"

/// Places its children side by side. A portion below 1 is a share of its width, any other a width
/// in points; the last child gets what is left. Without portions all are equally wide.
class PortionsControl : public Corvane::Interface::Control {
    ENGINE_CLASS(PortionsControl)

public:
    const std::vector<float>& Portions() const { return portions_; }
    /// Ignored while there are more or fewer children.
    void SetPortions(std::vector<float> portions);

    void OnLayout() override;
    void OnChildrenChanged() override;

private:
    void PlaceChildren();

    std::vector<float> portions_;
    bool isPortionsAutoset_ = false;  // Made by the control itself
};
