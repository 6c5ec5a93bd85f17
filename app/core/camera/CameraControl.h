#pragma once

#include <functional>
#include <optional>

#include "engine/math/Vector2.h"
#include "foundation/numbers/QuaternionD.h"
#include "foundation/numbers/Vector3D.h"
#include "ui/toolkit/controls/Control.h"

namespace Corvane::Kelvara2 {

/// The invisible control below all panels that turns fingers into wishes about the camera. Each
/// frame it offers a turn around the followed object, a turn of the view and a factor for the
/// distance; the camera manager obeys them.
///
/// People grab the followed body and turn it: what is under the finger stays there.
class CameraControl : public Interface::Control {
    ENGINE_CLASS(CameraControl)

public:
    using QuaternionD = MathLib::QuaternionD;
    using Vector3D = MathLib::Vector3D;

    /// Makes the control on a node of its own, below the main screen's. Null without a main screen.
    static CameraControl* Init();

    /// Asked at each touch: true when it was used up, so that it becomes no click.
    std::function<bool()> CameraOnBegin;
    std::function<void(const Engine::Vector2& position)> CameraOnClick;
    /// From the followed object, in Earth radii.
    std::function<double()> CameraDistanceFunc;

    // The wishes of this frame
    const QuaternionD& MainRotation() const { return main_.change; }
    const QuaternionD& ExtRotation() const { return ext_.change; }
    double CurrentDistanceCoef = 1;
    /// Notches that have come since the last frame; inwards positive.
    double NewNotches() const { return newNotches_; }
    /// A finger is down, or the wheel still moves the camera.
    bool Busy() const { return touched || isWheelFrame_; }
    bool touched = false;

    /// Forgets a touch whose end will not be told.
    void Release();

    void OnCreate() override;
    void OnFrame() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnEnd() override;
    void OnClick(Engine::Vector2 pos) override;
    bool AnswersClick(Engine::Vector2 pos) const override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnMoveRight(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnMove2(const Interface::Fingers& pos, const Interface::Fingers& deltaPos) override;
    void OnWheel(float notches) override;
    bool TakesWheel() const override { return true; }

private:
    /// A turn that eases out: what is still to come, and the share of this frame.
    struct EasedRotation {
        QuaternionD pending, change;
        void Step(const QuaternionD& input, double share);
    };
    /// The last move of a finger that no frame has used yet.
    struct Drag {
        bool moved = false;
        Vector3D position, delta;
    };

    double CameraDistance() const { return CameraDistanceFunc ? CameraDistanceFunc() : 0; }
    double Tan() const;
    double TrackballScale() const;
    /// Where the ray through a screen position meets the followed body, or how it passes by.
    bool HitTestOnSphere(const Vector3D& position, Vector3D& point, double scale) const;
    bool ScreenMoveToSphere(const Vector3D& position, const Vector3D& delta, Vector3D& current,
                            Vector3D& previous) const;
    QuaternionD CalculateMainRotation();
    QuaternionD CalculateExtRotation();
    void UpdateColliderRadius();
    /// Halves the distance for each whole one.
    void Zoom(double halvings);
    void StepWheel(double longFrame);

    double totalDistanceCoef_ = 1;  // since the last frame
    EasedRotation main_, ext_;
    Drag mainDrag_, extDrag_;
    double mouseCoef_ = 1;       // shrinks the screen onto the body when the finger is beside it
    double colliderRadius_ = 1;  // of the body that is grabbed
    bool rotateAvailable_ = false;
    std::optional<Vector3D> finger1_, finger2_;  // where the two began
    std::optional<bool> zoomByMove_;             // empty: not decided yet
    bool zoomOrMoveDefined_ = false;
    bool onWheel_ = false, isWheelFrame_ = false;
    double turned_ = 0, newNotches_ = 0;  // notches: until the next frame, and of this one
    double notchesToGo_ = 0;              // that haven't moved the camera yet
    bool canClick_ = true;
};

}  // namespace Corvane::Kelvara2
