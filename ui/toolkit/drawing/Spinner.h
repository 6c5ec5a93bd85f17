#pragma once

#include <array>
#include <cstdint>
#include <limits>

#include "engine/core/Event.h"
#include "ui/toolkit/drawing/SpriteBase.h"

namespace Corvane::Interface {

enum class PhysicsType : int32_t {
    INFINITE_INNERTION,  ///< keeps its speed until it reaches a limit
    SLOWDOWN,
    NO_INNERTION
};

/// A drum that is turned by dragging it up and down. Its texture holds the strip, to the left of it
/// copies that are blurred as by speed, and a rectangle that stays fixed (the second texture
/// coordinates). Positions are points of travel.
class Spinner : public SpriteBase {
    ENGINE_CLASS(Spinner)

public:
    /// Position and change.
    Engine::Event<Spinner*, double, double> OnChanged;

    int uv_blur_levels = 0;
    /// The strip repeats itself after so many texture units.
    float repeat_height = 80;
    float back_uv_left = 0;
    float back_uv_top = 0;
    float back_uv_width = 48;
    float back_uv_height = 640;
    /// Left and bottom, right and top: how far the drum keeps away from the control's edges.
    Engine::Vector2 insetMin;
    Engine::Vector2 insetMax;

    double sliderPos = 0;
    double sliderSpeed = 0;  // Points a second
    double maximalPos = std::numeric_limits<double>::infinity();
    double minimalPos = -std::numeric_limits<double>::infinity();
    PhysicsType physicsType = PhysicsType::SLOWDOWN;
    /// The drum comes to rest at multiples of it; 0: anywhere.
    double discretization = 0;

    void Stop();
    /// As it was before the stop.
    void Continue();
    /// Where it will come to rest.
    double InertionTarget() const;

    /// Texture coordinates of a rectangle in pixels: lower left, lower right, upper left, upper
    /// right.
    static void FillUV(std::array<Engine::Vector2, 4>& uvs, float left, float top, float width,
                       float height, float textureWidth, float textureHeight);
    void SetUV();

    void UpdateMesh() override;
    void OnFrame() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    bool IsScrollable() const override { return true; }

private:
    double Clamped(double position) const;
    float BlurOffset() const;
    void Run(double time);
    void SlowDown(double time);
    void Settle(double time);

    Engine::Vector2 textureSize_;
    double releaseTime_ = 0;
    double prevSliderSpeed_ = 0;
    double prevSliderPos_ = 0;
};

}  // namespace Corvane::Interface
