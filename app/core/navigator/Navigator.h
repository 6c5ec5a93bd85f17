#pragma once

#include <memory>

#include "app/core/navigator/Observer.h"
#include "sky/model/INavigator.h"

namespace Corvane::Kelvara2 {

/// Where an observer stands and what is up and north for him, at any date. Answers are remembered
/// for one date.
class Navigator : public Sky::INavigator {
public:
    /// At the default place on the Earth.
    Navigator();
    /// With the same observer.
    explicit Navigator(const Navigator& other);
    Navigator(const Navigator& other, double otherJD);

    /// The date for calls without one.
    double jd = 2456426.5;

    const std::shared_ptr<Observer>& GetObserver() const { return observer_; }
    void SetObserver(std::shared_ptr<Observer> observer);

    MathLib::Vector3D Position(double JD) override;
    MathLib::Vector3D Center(double JD) override;
    MathLib::Vector3D Forward(double JD) override;
    MathLib::Vector3D Up(double JD) override;
    MathLib::QuaternionD LookRotation(double JD) override;
    MathLib::QuaternionD PlanetLocalRotation(double JD) override;
    /// The direction from the body's centre.
    MathLib::Vector3D NorthPolePosition(double JD);

    MathLib::Vector3D Position() { return Position(jd); }
    MathLib::Vector3D Center() { return Center(jd); }
    MathLib::Vector3D Forward() { return Forward(jd); }
    MathLib::Vector3D Up() { return Up(jd); }
    MathLib::QuaternionD LookRotation() { return LookRotation(jd); }
    MathLib::Vector3D NorthPolePosition() { return NorthPolePosition(jd); }

private:
    struct Answer {
        double jd = 0;
        MathLib::Vector3D value;
    };
    template <class Compute>
    const MathLib::Vector3D& Remember(Answer& answer, double JD, Compute compute);
    void LocationChanged();

    std::shared_ptr<Observer> observer_;
    Engine::Subscription locationChanged_;
    Answer center_, up_, forward_, northPole_, position_;
};

}  // namespace Corvane::Kelvara2
