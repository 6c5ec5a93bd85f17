#pragma once

namespace Corvane::Kelvara2 {

/// The way between true sizes and the compact orrery. The main screen owns it.
class OrreryView {
public:
    /// At the start: shows what people left, without animation.
    void Restore();
    /// Either way people forget the objects that they came from.
    void Set(bool on, bool immediately);
    /// Once a frame.
    void Update();

private:
    /// Changes all sizes and keeps the camera in front of the followed body.
    void Show(float progress);

    bool isBeginning_ = false;  // a change that has not moved anything yet
};

}  // namespace Corvane::Kelvara2
