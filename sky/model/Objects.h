#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/model/SkyObjectType.h"

namespace Corvane::Sky {

class Constellation;
class DeepSpaceObject;
class Meteor;
class MissionDataProvider;
class MissionSolarObject;
class Santa;
class SkyObject;
class SolarObject;
class Star;

/// The registry of everything in the sky. It owns its objects until the layer ends: what leaves the
/// lists stays alive for those who still hold it. Main thread.
class Objects {
public:
    /// Empty at first.
    static Objects& Instance();
    Objects();
    virtual ~Objects();
    Objects(const Objects&) = delete;
    Objects& operator=(const Objects&) = delete;

    std::vector<Constellation*> constellations;
    std::vector<DeepSpaceObject*> deepSpaceObjects;
    std::vector<Meteor*> meteorShowers;
    std::vector<Star*> stars;  // those with a name
    /// Sun, planets and moons, then small bodies, then the ninth planet.
    std::vector<SolarObject*> solarObjects;
    std::vector<MissionSolarObject*> missionObjects;
    std::vector<int32_t> satellitesID;
    std::vector<SolarObject*> satellitesObj;
    Santa* santa = nullptr;

    /// What search, captions and selection offer of each kind. Of the solar system only selectable
    /// bodies are in it.
    std::map<SkyObjectType, std::vector<SkyObject*>> map;
    std::vector<SkyObject*>& planets() { return map[SkyObjectType::Planet]; }

    // Null until `FillSolarObjects`
    static SolarObject* sun();
    static SolarObject* earth();
    static SolarObject* moon();

    // Filling. The scene core calls these, in this order.

    /// The list under `Star` gets its alphabetical order a few frames later.
    void FillStars();
    void FillSolarObjects();
    bool FillNinth();
    void FillSatellitesEmpty();
    void FillMissionsFromProvider(MissionDataProvider& provider);

    // For tools that want more
    void Fill();
    void FillConstellations();
    void FillDeepSpaceObjects();
    void FillMeteors();
    void FillSatellites();
    /// False outside the days from 16 to 26 December.
    bool FillSanta();
    // Spacecraft as the database's tables know them, in place of those of the catalogue: of all
    // bodies or of one
    void FillAllMissionObjects();
    void FillMissionObjects(SolarObject& parent);

    // The first match, or null

    SolarObject* FindSolarObjectById(int32_t id) const;
    SolarObject* SolarObjectByTag(std::string_view tag) const;
    MissionSolarObject* FindMissionById(int32_t id) const;
    MissionSolarObject* MissionByName(std::string_view name) const;
    Star* StarById(int32_t id) const;
    /// Looks through `map`, so only for what can be selected.
    SkyObject* SkyObjectByTag(std::string_view tag) const;
    /// The same by tag, name or title.
    SkyObject* SkyObjectByAnyName(std::string_view name) const;

    // Small bodies that a server sent. An object of another kind is an error line, but taken.

    void AddEllipticalSolarObject(std::unique_ptr<SolarObject> object);
    void RemoveEllipticalSolarObject(SolarObject* object);
    /// Makes all small bodies anew.
    void UpdateSolarObjects(bool canBeShown);
    virtual void OnSolarObjectsUpdate();
    Engine::Event<Objects*> SolarObjectsUpdate;

    /// Keeps a satellite; the catalogue of satellites calls `UpdateSatellites` after its changes.
    SolarObject* AddSatellite(std::unique_ptr<SolarObject> satellite);
    void UpdateSatellites();
    /// Asks the server for newer satellites of the categories that the registry loads.
    static void RequestSatellites();

    // New elements of small bodies: see `EllipticalUpdates`

    static void RequestUpdates(std::function<void()> updateCompleted);
    static bool ParseObjects(const std::string& elements, const std::string& info);

    // The compact orrery: 0 is true scale, 1 the orrery

    float FakeSizeProgress() const { return fakeSizeProgress_; }
    void SetFakeSizeProgress(float progress);
    void ResetGlobalMultiplier(bool orreryOn);

    // Each frame, after the clock's update. Spacecraft and satellites are only placed
    // `withArtificialObjects` and while they can be seen.

    void UpdateRealPositions(double JD, bool withArtificialObjects);
    /// `zeroPoint` is the scene's floating origin.
    void UpdatePositions(const MathLib::Vector3D& zeroPoint, double JD, bool withArtificialObjects);

    /// Lists small bodies, satellites and spacecraft in Objects.txt beside the downloads.
    void PrintObjects() const;

private:
    void PrintObjectsOfType(SkyObjectType type, std::string& lines) const;
    void AddMission(std::unique_ptr<MissionSolarObject> mission);
    void AddMissions(SolarObject& parent);
    void ClearMissionObjects();
    template <class T>
    T* Keep(std::unique_ptr<T> object);
    template <class T>
    std::vector<T*> KeepAll(std::vector<std::unique_ptr<T>> objects);
    template <class Action>
    void ForAllBodies(Action action);
    template <class T>
    void SetKind(SkyObjectType type, const std::vector<T*>& objects);

    std::vector<std::unique_ptr<SkyObject>> owned_;
    SolarObject *sun_ = nullptr, *earth_ = nullptr, *moon_ = nullptr;
    float fakeSizeProgress_ = 0;
};

}  // namespace Corvane::Sky
