#include "app/core/navigator/Navigator.h"

#include "sky/model/Objects.h"

namespace Corvane::Kelvara2 {

using MathLib::QuaternionD;
using MathLib::Vector3D;

Navigator::Navigator() {
    SetObserver(std::make_shared<Observer>(*Sky::Objects::earth(), Location()));
}

Navigator::Navigator(const Navigator& other) : Navigator(other, other.jd) {}

Navigator::Navigator(const Navigator& other, double otherJD) : jd(otherJD) {
    SetObserver(other.observer_);
}

void Navigator::SetObserver(std::shared_ptr<Observer> observer) {
    observer_ = std::move(observer);
    locationChanged_ = observer_->LocationChanged.Add([this] { LocationChanged(); });
    LocationChanged();
}

void Navigator::LocationChanged() {
    center_ = up_ = forward_ = northPole_ = position_ = {};
}

template <class Compute>
const Vector3D& Navigator::Remember(Answer& answer, double JD, Compute compute) {
    if (answer.jd != JD)
        answer = {JD, compute()};
    return answer.value;
}

Vector3D Navigator::Center(double JD) {
    return Remember(center_, JD, [&] { return observer_->GetCenterVsopPosition(JD); });
}

Vector3D Navigator::Up(double JD) {
    return Remember(up_, JD,
                    [&] { return PlanetLocalRotation(JD) * observer_->GetLocalDirection(); });
}

Vector3D Navigator::NorthPolePosition(double JD) {
    return Remember(northPole_, JD, [&] { return PlanetLocalRotation(JD) * Vector3D::up; });
}

Vector3D Navigator::Forward(double JD) {
    return Remember(forward_, JD, [&] {
        const Vector3D up = Up(JD);
        const Vector3D north = NorthPolePosition(JD);
        return (north - up * Vector3D::Dot(north, up)).normalized();
    });
}

Vector3D Navigator::Position(double JD) {
    return Remember(position_, JD, [&] { return Up(JD) * observer_->GetDistanceFromCenter(); });
}

QuaternionD Navigator::LookRotation(double JD) {
    return QuaternionD::LookRotation(Forward(JD), Up(JD));
}

QuaternionD Navigator::PlanetLocalRotation(double JD) {
    return observer_->GetBaseObjectLocalRotation(JD);
}

}  // namespace Corvane::Kelvara2
