/*
 * Flies a model round the observer on an ellipse with two unequal halves and keeps its pose for
 * others to read. Update does the work once a frame: it runs down a boost, advances the flight's
 * own clock, turns that clock into a point and a heading, and stores rotation, scale, direction
 * and position. Accelerate only starts the boost timer; TargetFov and GetDirection answer from the
 * last Update.
 */
#include "sky/model/Santa.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/runtime/Time.h"
#include "foundation/numbers/MathEx.h"
#include "sky/model/Constellation.h"
#include "sky/model/IViewer.h"
#include "sky/model/InfoState.h"

namespace Corvane::Sky {

using Engine::Quaternion;
using Engine::Vector3;
using MathLib::Vector3D;

namespace {

// A boost, in seconds and as a factor of the speed
constexpr float AccelerationTime = 0.5f, DecelerationTime = 5, BoostAmplitude = 10;
constexpr float BoostTime = AccelerationTime + DecelerationTime;
constexpr float Tiny = 1e-6f;

}  // namespace

Santa::Santa()
    : ellipseRotation_(Quaternion::AngleAxis(Engine::Random::Range(0.f, 360.f), Vector3::Up)) {
    name = "Santa";
}

float Santa::SurfaceRadius() const {
    return Constellation::MagicDistance * 0.025f;
}

double Santa::TargetFov(const Vector3D& from, double) {
    return 4 * MathLib::MathEx::Rad2Deg *
           std::atan2(InfoState::InfoScreenGap() * SurfaceRadius(),
                      Vector3D::Distance(position, from));
}

void Santa::Accelerate() {
    if (boostTime <= Tiny)
        boostTime = BoostTime;
}

void Santa::UpdateBoost() {
    const float t = boostTime;
    if (t < Tiny)
        return;
    // boostTime runs from 5.5 down to 0. In the first half second boost_ climbs from 0 to 10 as a
    // square: at 5.25, left is 0.5 and boost_ is 2.5.
    if (t > DecelerationTime) {
        const float left = (t - DecelerationTime) / AccelerationTime;
        boost_ = BoostAmplitude * (1 - left) * (1 - left);
    } else {
        const float gone = 1 - t / DecelerationTime;
        boost_ = BoostAmplitude * (1 - gone * gone);
    }
    boostTime -= Engine::Time::Delta();
}

void Santa::Update(const Vector3D& navigatorPosition, const MathLib::QuaternionD& navigatorRotation,
                   IViewer& viewer) {
    const float fade = InfoState::Current().infoFade;
    if (fade <= Tiny)
        return;
    UpdateBoost();
    // The flight stands still until the fade is complete, though the boost already runs down. At
    // the peak of 10 the clock goes 11 times as fast.
    if (fade >= 1)
        time_ += Engine::Time::Delta() * (boost_ + 1);

    const float theta = std::fmod(time_ * 0.04f, 2 * std::numbers::pi_v<float>);
    const float sine = std::sin(theta), cosine = std::cos(theta);
    // The halves meet where the sine is 0 and b has no effect on the point, so switching b makes
    // no jump.
    const float a = 5, b = sine < 0 ? 2.5f : 0.5f;  // The lower half reaches far below the horizon.
    const Vector3 p{a * cosine, b * sine, 0}, along{-a * sine, b * cosine, 0};

    const Quaternion frame = static_cast<Quaternion>(navigatorRotation) * ellipseRotation_;
    const Vector3 world = frame * (p + Vector3{0, 0, 0.2f});
    Quaternion turn = frame * Quaternion::LookRotation(along, p);
    if (boost_ > Tiny) {
        const float part = std::clamp((BoostTime - boostTime) / BoostTime, 0.f, 1.f);
        // Eases one full roll in and out; fmod turns the finished roll of 1 into 0 degrees.
        // Forward is the flight direction only as long as this comes before the model's own Euler
        // turn.
        const float roll = part * part * (3 - 2 * part);
        turn = turn * Quaternion::AngleAxis(360 * std::fmod(roll, 1.f), Vector3::Forward);
    }
    turn = turn * Quaternion::Euler(-90, 180, 0);  // The model flies along its own -y.

    rotation_ =
        fade >= 1 ? turn : Quaternion::Lerp(static_cast<Quaternion>(viewer.Rotation()), turn, fade);
    scale_ = Vector3::One * SurfaceRadius();
    direction_ = Vector3D(world).normalized();
    position = Vector3D(world) * Constellation::MagicDistance + navigatorPosition;
}

}  // namespace Corvane::Sky
