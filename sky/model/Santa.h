#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Vector2.h"
#include "engine/math/Vector3.h"
#include "foundation/numbers/QuaternionD.h"
#include "sky/model/IInfoObject.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Sky {

/// A sleigh that flies round the observer in the days before and after Christmas.
class Santa : public SkyObject, public IInfoObject {
public:
    Santa();

    /// Once a frame.
    void Update(const MathLib::Vector3D& navigatorPosition,
                const MathLib::QuaternionD& navigatorRotation, IViewer& viewer);
    /// A faster stretch with a roll; ignored during one.
    void Accelerate();

    // The pose of the last update
    const Engine::Quaternion& rotation() const { return rotation_; }
    const Engine::Vector3& scale() const { return scale_; }
    float boost() const { return boost_; }
    float boostTime = 0;  // seconds left of it
    float SurfaceRadius() const;

    using SkyObject::GetDirection;
    MathLib::Vector3D GetDirection(const MathLib::Vector3D&) override { return direction_; }
    double TargetFov(const MathLib::Vector3D& from, double JD) override;
    float GetMagnitude(SkyObject&, double, INavigator&) override { return 0; }
    SkyObjectType type() const override { return SkyObjectType::UFO; }
    std::string tag() override { return "Santa"; }

    std::string galleryTag() override { return tag(); }
    bool Allowed3D() override { return true; }
    std::vector<std::string> GetFactsIdentifiers() override { return {tag()}; }
    std::optional<std::string> GetFiguresKind() override { return "Santa"; }
    std::optional<std::string> GetInfographicsKind() override { return "Santa"; }
    std::optional<std::string> GetValueForKey(const std::string&, double, SkyObject&,
                                              INavigator&) override {
        return std::nullopt;
    }
    bool AtlasAvailability() override { return false; }
    std::optional<std::vector<std::string>> Missions() override { return std::nullopt; }

private:
    void UpdateBoost();

    Engine::Quaternion ellipseRotation_, rotation_;
    Engine::Vector3 scale_;
    MathLib::Vector3D direction_;
    float boost_ = 0;
    float time_ = 0;  // of the flight, seconds
};

}  // namespace Corvane::Sky
