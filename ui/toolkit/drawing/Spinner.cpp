/*
 * Moves a drum by dragging and by its own momentum, and draws it by shifting texture coordinates
 * on a fixed rectangle. While the drum is the control being scrolled, OnSlide sets position and
 * speed; otherwise OnFrame lets Run carry them on as physicsType demands. A slowing drum brakes
 * down to MinSpeed and then creeps to the step that InertionTarget names, or simply stops when
 * there are no steps. SetUV writes nothing until UpdateMesh has found a texture size, but the
 * movement goes on regardless.
 */
#include "ui/toolkit/drawing/Spinner.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "engine/scene/Node.h"
#include "foundation/numbers/MathEx.h"
#include "ui/toolkit/controls/MouseManager.h"

namespace Corvane::Interface {

using Engine::Vector2;

ENGINE_REGISTER(Spinner, "Corvane.Interface.Spinner")

void Spinner::Describe(Engine::ClassBuilder<Spinner>& c) {
    c.Field("uv_blur_levels", &Spinner::uv_blur_levels)
        .Field("repeat_height", &Spinner::repeat_height)
        .Field("back_uv_left", &Spinner::back_uv_left)
        .Field("back_uv_top", &Spinner::back_uv_top)
        .Field("back_uv_width", &Spinner::back_uv_width)
        .Field("back_uv_height", &Spinner::back_uv_height)
        .Field("insetMin", &Spinner::insetMin)
        .Field("insetMax", &Spinner::insetMax)
        .Field("physicsType", &Spinner::physicsType)
        .Field("discretization", &Spinner::discretization);
}

namespace {

constexpr double sliderSlowdown = 600;  // Points per second squared
constexpr double MaxSpeed = 1000;       // Points a second
constexpr double MinSpeed = 100;        // Slower drums settle.
constexpr double ZeroSpeed = 1.0 / 256;
constexpr double RestTime = 0.1;   // A finger that holds still so long stops the drum. Seconds
constexpr double SnapShare = 0.1;  // Of a step: nearer than that, the direction doesn't count.

double Sign(double x) {
    return x > 0 ? 1 : x < 0 ? -1 : 0;
}

}  // namespace

// --- Fingers ---

void Spinner::OnBegin(Vector2 /*pos*/) {
    Stop();
}

void Spinner::Stop() {
    prevSliderSpeed_ = sliderSpeed;
    prevSliderPos_ = sliderPos;
    // InertionTarget reads the speed, so it must be 0 first; otherwise the run-out would be added.
    // With steps of 40, a drum at 75 then goes back to 40, while 77 is near enough to 80 to go
    // there.
    sliderSpeed = 0;
    sliderPos = InertionTarget();
    SetUV();
    OnChanged.Raise(this, sliderPos, 0);
}

void Spinner::Continue() {
    sliderSpeed = prevSliderSpeed_;
    sliderPos = prevSliderPos_;
    SetUV();
    OnChanged.Raise(this, sliderPos, 0);
}

void Spinner::OnMove(Vector2 pos, Vector2 deltaPos) {
    OnSlide(pos, deltaPos, Engine::Time::Delta());
}

void Spinner::OnSlide(Vector2 /*pos*/, Vector2 deltaPos, float deltaTime) {
    const double previous = sliderPos;
    sliderPos = Clamped(sliderPos + deltaPos.y / PixelScale());
    // Taken after the clamp, so pulling against a limit counts as no movement.
    const double change = sliderPos - previous;
    const double now = Engine::Time::Now();
    // 8 points in 0.016 seconds make a speed of 500. A call without movement or time keeps the
    // last speed, unless more than RestTime has passed since the previous call.
    if (deltaTime != 0 && change != 0)
        sliderSpeed = std::clamp(change / deltaTime, -MaxSpeed, MaxSpeed);
    else if (now - releaseTime_ > RestTime)
        sliderSpeed = 0;
    releaseTime_ = now;
    SetUV();
    OnChanged.Raise(this, sliderPos, change);
}

double Spinner::Clamped(double position) const {
    return std::min(std::max(position, minimalPos), maximalPos);
}

// --- Movement ---

double Spinner::InertionTarget() const {
    double target = sliderPos;
    // The braking distance is the squared speed over twice the slowdown, with the speed's sign:
    // 300 points a second run on for 90000 / 1200 = 75 points.
    if (std::abs(sliderSpeed) > ZeroSpeed && physicsType == PhysicsType::SLOWDOWN)
        target = Clamped(target + sliderSpeed * std::abs(sliderSpeed) / (2 * sliderSlowdown));
    if (discretization == 0)
        return target;
    const double steps = target / discretization;
    // Rounding down also holds for negative positions: -10 with steps of 40 lies between -40 and
    // 0.
    const double below = std::floor(steps);
    if (steps - below < SnapShare)
        return below * discretization;
    // In between, the direction decides: with steps of 40, position 100 goes to 120 when the drum
    // moves up, and to 80 when it moves down or stands.
    if (below + 1 - steps < SnapShare || sliderSpeed > 0)
        return (below + 1) * discretization;
    return below * discretization;
}

void Spinner::OnFrame() {
    const double begin = sliderPos;
    const double beginSpeed = sliderSpeed;
    if (MouseManager::ScrolledControl() != this) {
        Run(Engine::Time::Delta());
        // The blur depends on the speed, so a change of speed alone needs new coordinates too.
        if (sliderPos != begin || sliderSpeed != beginSpeed)
            SetUV();
        if (sliderPos != begin)
            OnChanged.Raise(this, sliderPos, sliderPos - begin);
    }
    prevSliderPos_ = sliderPos;
}

void Spinner::Run(double time) {
    if (physicsType == PhysicsType::NO_INNERTION) {
        sliderSpeed = 0;
    } else if (physicsType == PhysicsType::INFINITE_INNERTION) {
        const double next = sliderPos + sliderSpeed * time;
        sliderPos = Clamped(next);
        // The clamp changed the position, so a limit was hit; without this the drum would keep
        // pressing against it.
        if (sliderPos != next)
            sliderSpeed = 0;
    } else if (std::abs(sliderSpeed) > MinSpeed) {
        SlowDown(time);
    } else if (discretization > 0) {
        Settle(time);
    } else {
        sliderSpeed = 0;
    }
}

void Spinner::SlowDown(double time) {
    const double previous = sliderSpeed;
    // Never goes below zero, so braking can't turn the drum round.
    sliderSpeed = Sign(previous) * std::max(0.0, std::abs(previous) - sliderSlowdown * time);
    // The mean of both speeds gives the way under even braking: from 700, a frame of 0.1 seconds
    // ends at 640 and covers 67 points.
    sliderPos = Clamped(sliderPos + (previous + sliderSpeed) / 2 * time);
}

void Spinner::Settle(double time) {
    const double target = InertionTarget();
    const float way = float(target - sliderPos);
    if (way != 0) {
        const double begin = sliderPos;
        // A tenth of the way, but no faster than MinSpeed and at least half a point, so that the
        // end is reached. In a frame of 0.016 seconds a way of 20 gives 1.6, one of 8 gives 0.8
        // and one of 3 gives 0.5.
        const double step = std::max(0.5, std::min(MinSpeed * time, std::abs(way) / 10.0));
        // Just small enough that InertionTarget adds no braking distance, yet its sign keeps the
        // choice of step the same in the next frame.
        sliderSpeed = Sign(way) * ZeroSpeed;
        sliderPos = Clamped(sliderPos + Sign(way) * step);
        // Positive as long as the target still lies ahead. When it is reached or passed, the drum
        // is put exactly on it.
        if ((target - begin) * (target - sliderPos) > 0)
            return;
    }
    sliderPos = target;
    sliderSpeed = 0;
}

// --- Drawing ---

void Spinner::UpdateMesh() {
    auto* renderer = GetMeshRenderer();
    const Engine::Ref<Engine::Material> shared = renderer ? renderer->SharedMaterial() : nullptr;
    if (!shared || !shared->MainTexture()) {
        Engine::Log::Info("spinner:" + GetNode()->Name() + " no _MainTex_ texture");
        return;
    }
    // Kept for SetUV, which runs on every move without asking for the material again.
    textureSize_ = ScaledUVSize();
    if (textureSize_.x == 0 || textureSize_.y == 0) {
        Engine::Log::Info("spinner:" + GetNode()->Name() + " zero size texture");
        return;
    }
    const Vector2 lower = insetMin * PixelScale() - size / 2;
    const Vector2 upper = size / 2 - insetMax * PixelScale();
    CheckMesh();
    const Engine::Ref<Engine::Mesh> mesh = GetMeshFilter()->OwnMesh();
    // Lower left, lower right, upper left, upper right: FillUV gives its coordinates in the same
    // order.
    mesh->SetVertices({{lower.x, lower.y, 0},
                       {upper.x, lower.y, 0},
                       {lower.x, upper.y, 0},
                       {upper.x, upper.y, 0}});
    mesh->SetTriangles({0, 1, 2, 3, 2, 1});
    SetUV();
    mesh->RecalculateBounds();
}

void Spinner::FillUV(std::array<Vector2, 4>& uvs, float left, float top, float width, float height,
                     float textureWidth, float textureHeight) {
    const float right = (left + width) / textureWidth;
    const float lower = 1 - (top + height) / textureHeight;
    const float upper = 1 - top / textureHeight;
    left /= textureWidth;
    uvs = {Vector2{left, lower}, {right, lower}, {left, upper}, {right, upper}};
}

float Spinner::BlurOffset() const {
    if (uv_blur_levels <= 0)
        return 0;
    // Counts the copies to the left of the sharp strip, 1 and 2 for rising positions, 3 and 4 for
    // falling ones. If there are fewer copies the last one is used: with two of them, a speed of
    // -150 asks for 3 and gets 2.
    const int level = sliderSpeed < -400   ? 4
                      : sliderSpeed < -100 ? 3
                      : sliderSpeed < 100  ? 0
                      : sliderSpeed < 400  ? 1
                                           : 2;
    return -float(std::min(level, uv_blur_levels)) * uv_width;
}

void Spinner::SetUV() {
    if (textureSize_.x == 0 || textureSize_.y == 0)
        return;
    CheckMesh();
    // Rounded to whole pixels, so the strip isn't drawn between two of them: at a scale of 2,
    // position 10.3 becomes 21 / 2 = 10.5.
    const double wholePixels = std::floor(sliderPos * PixelScale() + 0.5) / PixelScale();
    const float scroll = float(MathLib::MathEx::Remainder(wholePixels, repeat_height));
    std::array<Vector2, 4> strip, back;
    FillUV(strip, (BlurOffset() + uv_left) * uvScale, (uv_top + scroll) * uvScale,
           uv_width * uvScale, uv_height * uvScale, textureSize_.x, textureSize_.y);
    // Takes neither scroll nor blur, which is why this layer stands still while the strip moves.
    FillUV(back, back_uv_left * uvScale, back_uv_top * uvScale, back_uv_width * uvScale,
           back_uv_height * uvScale, textureSize_.x, textureSize_.y);
    const Engine::Ref<Engine::Mesh> mesh = GetMeshFilter()->OwnMesh();
    mesh->SetUv({strip.begin(), strip.end()});
    mesh->SetUv2({back.begin(), back.end()});
}

}  // namespace Corvane::Interface
