#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/core/sound/SpaceSound.h"
#include "engine/assets/Template.h"

namespace Corvane::Kelvara2 {

class SolarScript;

/// Gives the bodies the sounds that the packaged file SpaceSounds.json lists for them.
class SpaceSoundLoader : public Engine::Component {
    ENGINE_CLASS(SpaceSoundLoader)
public:
    struct Entry {
        std::string sound;  // below "Sounds/"
        float radius = 0;
        std::optional<float> lat, lon;  // both: a sound at that place of the surface
    };
    /// The objects' tags, and "Star" for a selected star, with their sounds.
    using Sounds = std::vector<std::pair<std::string, std::vector<Entry>>>;

    /// None of what is in the file when it can't be read. Faulty entries are logged and left out.
    static Sounds Read(const std::string& json);

    void OnCreate() override;
    void OnStart() override;
    void ReloadSounds();
    /// In place of those that the object has. Null is fine.
    void CreateSoundsForObject(Sky::SkySceneObject* object, const std::string& key);
    SpaceSound* CreateSpaceSound(const Entry& entry, Sky::SkySceneObject& object);

private:
    SpaceSound* CreateSpaceSoundBase(const Engine::Ref<Engine::Template>& original,
                                     Sky::SkySceneObject& object, const std::string& clipName);
    Engine::Routine LoadClip(std::string path, Engine::Ref<Engine::AudioSource> source);

    Sounds _allSounds;
    Engine::Ref<SelectionScript> _selectionScript;
    Engine::Ref<SolarScript> _solarScript;
    Engine::Ref<SkyViewerScript> _skyViewerScript;
    Engine::Ref<Engine::Template> _centerTemplate, _surfaceTemplate;
    Engine::Ref<Engine::Camera> _mainCamera;
};

}  // namespace Corvane::Kelvara2
