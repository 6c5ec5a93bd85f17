#pragma once

#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/scene/Component.h"
#include "sky/model/database/ObjectsDB.h"

namespace Corvane::Sky {
class BaseSolarObject;
class IInfoObject;
class IViewer;
class MissionSolarObject;
class SatelliteSolarObject;
class SolarObject;
class SolarSceneObject;
}  // namespace Corvane::Sky

namespace Engine {
class Template;
}

namespace Corvane::Kelvara2 {

struct LinkedMission;
class SelectTime;

/// Gives every body, spacecraft and shown satellite its node in the scene, shows the nodes of what
/// is visible, and knows who belongs to whom.
class SolarScript : public Engine::Component {
    ENGINE_CLASS(SolarScript)
public:
    /// The category of satellites that the scene shows.
    static const std::string& MainCategoryName();

    void OnCreate() override;
    void OnFrame() override;
    /// Makes the nodes. The scene core calls it before its first frame.
    void Init();

    /// Null when there is none.
    Sky::SolarSceneObject* GetSolarSceneObject(const Sky::SolarObject* object) const;
    Sky::SolarSceneObject* FindObjectByTag(std::string_view tag) const;
    Sky::BaseSolarObject* GetBaseSolarObject(std::string_view name) const;
    /// -1 is the clock's date. The parent of a satellite is always the Earth.
    Sky::SolarObject* GetParentSolarObject(Sky::SolarObject* object, double jd) const;
    Sky::SolarObject* GetSolarObjectFromBase(const Sky::BaseSolarObject* base) const;
    /// The bodies that go round this one, in the order of the catalogue.
    const std::vector<Sky::SolarObject*>& GetMoons(const Sky::SolarObject* object) const;
    /// The Sun, then the planets outwards, the hypothetical ninth last; null for a missing one.
    std::vector<Sky::SolarObject*> SunAndPlanets() const;
    std::vector<Sky::SolarObject*> Planets() const;
    /// What has flown to the body.
    std::vector<LinkedMission> GetMissions(Sky::SolarObject& object) const;
    /// The dates for which a satellite's elements hold.
    static SelectTime TimeInOrbit(const Sky::MissionSolarObject& satellite);

    // Satellites with a node

    const std::vector<Sky::MissionSolarObject*>& MissionsForEarth() const {
        return missionsForEarth_;
    }
    int GetSatelliteIndex(int noradID) const;
    bool SatelliteExists(const Sky::SatelliteSolarObject& satellite) const;

    /// A server's newer elements of small bodies. A removed one that somebody looks at stays until
    /// he looks away.
    void RefreshEllipticals(const Sky::ObjectsDB::EllipticalRows& inserted,
                            const Sky::ObjectsDB::EllipticalRows& updated,
                            const Sky::ObjectsDB::EllipticalRows& removed);

private:
    void PrepareSceneObjects();
    void FillMoons();
    void InsertElliptical(const Sky::EllipticalObject& row);
    void RemoveForgotten();
    Sky::SolarSceneObject* CreateSolarSceneObject(Sky::SolarObject& object);
    Engine::Node* GroupOf(const Sky::SolarObject& object);
    void UpdateEllipticals();
    void UpdateHideInOrrery();
    void InfoModeChanged(const std::string& infoMode, Sky::IInfoObject* infoObject);
    void FillSatelliteObjects();
    void AddSatellite(Sky::SatelliteSolarObject& satellite);
    void RefreshCaterogy(const std::string& name);

    Engine::Ref<Engine::Template> template_;
    Engine::Ref<Engine::Node> planets_, moons_, missions_, satellites_, asteroids_, dwarfs_,
        comets_;

    std::vector<Engine::Ref<Sky::SolarSceneObject>> sceneObjects_;  // in the order of creation
    Sky::IViewer* skyViewer_ = nullptr;
    std::vector<Sky::SolarObject*> removed_;  // that somebody still looks at
    std::unordered_map<const Sky::SolarObject*, std::vector<Sky::SolarObject*>> moonsForObject_;
    std::vector<Sky::MissionSolarObject*> missionsForEarth_;
    mutable std::unordered_map<const Sky::BaseSolarObject*, Sky::SolarObject*> baseSolarToSolar_;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
