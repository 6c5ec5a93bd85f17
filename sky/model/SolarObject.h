#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "foundation/numbers/CacheEx.h"
#include "sky/model/BaseSolarObject.h"
#include "sky/model/IInfoObject.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Sky {

/// Which mesh a body has.
enum class ModelType { None = -1, Default = 0, Custom = 1 };

/// A body of the solar system, a spacecraft or a satellite: what people see of a `BaseSolarObject`.
class SolarObject : public SkyObject, public IInfoObject {
public:
    static constexpr double MaxCometTailDistance = 23481.065876628472;

    SolarObject(int32_t id, SkyObjectType type, const std::string& name,
                std::shared_ptr<BaseSolarObject> baseObject, bool isMoon);

    std::string idString, typeString;
    std::string objString;  // "2-3" for the Earth: the key in files
    const std::shared_ptr<BaseSolarObject> baseObject;
    bool IsSelectable = true;
    bool HasMissions = false;
    ModelType ObjectModelType = ModelType::Default;
    bool canBeShown = true;
    double Albedo = 0;
    bool IsMoon;
    float modelRadius = 1;  // share of the radius that the camera keeps away from

    // The compact orrery: each body has a radius and an orbit of its own there. Progress 0 is true
    // scale, 1 the orrery.

    float FakeGlobalScale() const { return fakeGlobalScale_; }
    float FakeOrbitScale() const { return fakeOrbitScale_; }
    float FakeSizeProgress() const { return fakeSizeProgress_; }
    void SetFakeSizeProgress(float progress);
    void SetHideInOrrery(bool hide);
    void UpdateGlobalMultiplier(float progress);
    /// Prepares the next animation: only moons around the selected planet keep their orbits.
    void ResetGlobalMultiplier(bool orreryOn);
    float currentRadiusScale = 1, currentOrbitScale = 1;
    /// Of the planet whose system is shown; the scene core sets it, and the layer's end makes it 1.
    static float& MainFakeGlobalScale();

    // Drawing

    /// Whether it is drawn as a point and not as a surface.
    bool IsPoint();
    /// Replaces the rule of `IsPoint`, when set.
    std::function<bool()> IsPointCustom;
    /// Clip distances that hold the body and, when asked, its surroundings.
    void GetLocalNearFar(double JD, IViewer& viewer, double& near, double& farmnear,
                         bool withNeighbors);
    float ExternalAlpha();
    /// Replaces the fade of the information view, when set; the layer's end empties it.
    static std::function<float(SolarObject&)>& ExternalAlphaFunction();
    double SurfaceRadiusAtMaximalZoom() const;
    /// Whether `object` is a spacecraft that stands on this body now.
    bool HasLandingMission(SkyObject* object);

    /// Of half the disc, in radians, for the observer now.
    virtual double AngularSize() { return SpheroidAngularSize(); }
    double SpheroidAngularSize();
    virtual bool IsStationaryMission() const { return false; }
    /// Smaller bodies are points. In pixels of the window as it is now.
    virtual float MinAllowablePixelSize() const;
    virtual std::optional<std::string> TypeIdentifier() { return std::nullopt; }

    MathLib::Vector3D GetPosition(double JD, const MathLib::Vector3D& zeroPoint) override;
    MathLib::Vector3D GetRealPosition(double JD, const MathLib::Vector3D& zeroPoint) override;
    using SkyObject::GetDirection;
    /// Computed once a frame and viewer.
    MathLib::Vector3D GetDirection(IViewer& viewer) override;
    SkyObjectType type() const override { return type_; }
    double TargetFov(const MathLib::Vector3D& from, double JD) override;
    float GetMagnitude(SkyObject& sun, double JD, INavigator& navigator) override;
    double RiseSetCorrection() override;
    std::string tag() override;
    std::string Title() override;
    std::vector<std::string> Search() override;

    std::string galleryTag() override { return tag(); }
    bool Allowed3D() override { return true; }
    std::vector<std::string> GetFactsIdentifiers() override;
    std::optional<std::string> GetFiguresKind() override { return std::nullopt; }
    std::optional<std::string> GetInfographicsKind() override { return tag(); }
    std::optional<std::string> GetValueForKey(const std::string& key, double JD, SkyObject& sun,
                                              INavigator& navigator) override;
    bool AtlasAvailability() override { return false; }
    std::optional<std::vector<std::string>> Missions() override;

protected:
    float fakeRadiusScale_ = 1, fakeOrbitScale_ = 1, fakeGlobalScale_ = 1;
    float leastSize_ = 4;  // the same in points
    SkyObjectType type_;
    std::optional<std::string> tag_;

private:
    float TargetGlobalScale(double JD);

    float sourceFakeGlobalScale_ = 1, targetFakeGlobalScale_ = 1;
    float fakeSizeProgress_ = 0;
    MathLib::CacheEx<IViewer*, int, MathLib::Vector3D> directionCached_;
};

}  // namespace Corvane::Sky
