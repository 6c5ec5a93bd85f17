/*
 * Reads the list of sounds and hangs a node with a SpaceSound below the surface of each listed
 * body that has one. OnCreate offers the work to others through SceneLinks, and OnStart reads the
 * file and equips the bodies found by their tags. CreateSoundsForObject first removes the sounds
 * that a body has, so it can be called repeatedly. Clips load in the background and reach their
 * source later.
 */
#include "app/core/sound/SpaceSoundLoader.h"

#include "app/core/scene/SceneLinks.h"
#include "app/core/scene/SolarScript.h"
#include "app/core/selection/SelectionScript.h"
#include "app/core/stars/StarSceneObject.h"
#include "app/core/viewer/SkyViewerScript.h"
#include "engine/assets/Resources.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/scene/Node.h"
#include "foundation/Utils.h"
#include "sky/render/bodies/SolarSceneObject.h"

ENGINE_REGISTER(Corvane::Kelvara2::SpaceSoundLoader, "Corvane.Kelvara2.SpaceSoundLoader")

namespace Corvane::Kelvara2 {

using Engine::Node;

namespace {

SpaceSoundLoader::Entry ReadEntry(const Json& json) {
    // A missing sound or radius throws here, and Read then logs the entry and skips it.
    SpaceSoundLoader::Entry entry{json.at("sound"), json.at("radius"), {}, {}};
    // One coordinate without the other is ignored, and the sound goes to the centre.
    if (json.contains("lat") && json.contains("lon")) {
        entry.lat = json["lat"].get<float>();
        entry.lon = json["lon"].get<float>();
    }
    return entry;
}

/// That of the surface: a body that is only a point is silent.
Node* SoundParent(Sky::SkySceneObject& object) {
    if (const auto* star = dynamic_cast<StarSceneObject*>(&object))
        return star->model ? star->model->GetNode() : nullptr;
    const auto* body = dynamic_cast<Sky::SolarSceneObject*>(&object);
    return body && body->surfaceBody ? body->surfaceBody->GetNode() : nullptr;
}

}  // namespace

void SpaceSoundLoader::Describe(Engine::ClassBuilder<SpaceSoundLoader>& c) {
    using L = SpaceSoundLoader;
    c.Field("_selectionScript", &L::_selectionScript)
        .Field("_solarScript", &L::_solarScript)
        .Field("_skyViewerScript", &L::_skyViewerScript)
        .Field("_centerTemplate", &L::_centerTemplate)
        .Field("_surfaceTemplate", &L::_surfaceTemplate)
        .Field("_mainCamera", &L::_mainCamera);
}

SpaceSoundLoader::Sounds SpaceSoundLoader::Read(const std::string& text) {
    Sounds sounds;
    try {
        const Json file = Engine::ParseJson(text);
        for (const auto& [tag, entries] : file.items()) {
            auto& list = sounds.emplace_back(tag, std::vector<Entry>()).second;
            for (const Json& entry : entries) {
                // The inner try costs a faulty file one entry, the outer one costs it everything:
                // text that can't be parsed gives an empty list.
                try {
                    list.push_back(ReadEntry(entry));
                } catch (const std::exception& error) {
                    Engine::Log::Error("SpaceSounds.json: " + tag + ": " + entry.dump() + ": " +
                                       error.what());
                }
            }
        }
    } catch (const std::exception& error) {
        Engine::Log::Error(std::string("SpaceSounds.json: ") + error.what());
        return {};
    }
    return sounds;
}

void SpaceSoundLoader::OnCreate() {
    // The function may outlive the loader, so it holds a Ref and tests it at each call.
    SceneLinks::Current().MakeSpaceSounds =
        [loader = Engine::Ref(this)](Sky::SkySceneObject& object, const std::string& key) {
            if (loader)
                loader->CreateSoundsForObject(&object, key);
        };
}

void SpaceSoundLoader::OnStart() {
    const auto file = Engine::Application::PackagedDataPath() / "SpaceSounds.json";
    // Without the file the list stays empty and no body gets a sound.
    if (const auto text = Utils::LoadTextFromStreamingAssets(file))
        _allSounds = Read(*text);
    ReloadSounds();
}

void SpaceSoundLoader::ReloadSounds() {
    // A tag without an object in the scene is harmless, since null is turned away in
    // CreateSoundsForObject.
    for (const auto& [tag, entries] : _allSounds)
        CreateSoundsForObject(_solarScript->FindObjectByTag(tag), tag);
}

void SpaceSoundLoader::CreateSoundsForObject(Sky::SkySceneObject* object, const std::string& key) {
    Node* parent = object ? SoundParent(*object) : nullptr;
    if (!parent)
        return;
    // Runs backwards because removing a child shifts those behind it, which have been looked at by
    // then. Children without an audio source stay.
    for (int i = parent->ChildCount() - 1; i >= 0; --i) {
        if (parent->Child(i)->Get<Engine::AudioSource>())
            Engine::DestroyNow(parent->Child(i));
    }
    for (const auto& [tag, entries] : _allSounds) {
        if (tag != key)
            continue;
        for (const Entry& entry : entries)
            CreateSpaceSound(entry, *object);
    }
}

SpaceSound* SpaceSoundLoader::CreateSpaceSound(const Entry& entry, Sky::SkySceneObject& object) {
    // Asks whether the values are there, not whether they differ from 0: a sound at latitude 0,
    // longitude 0 is on the surface.
    const bool isOnSurface = entry.lat && entry.lon;
    SpaceSound* sound =
        CreateSpaceSoundBase(isOnSurface ? _surfaceTemplate : _centerTemplate, object, entry.sound);
    sound->SetRadiusScale(entry.radius);
    if (isOnSurface) {
        sound->Lat = *entry.lat;
        sound->Lon = *entry.lon;
    }
    return sound;
}

SpaceSound* SpaceSoundLoader::CreateSpaceSoundBase(const Engine::Ref<Engine::Template>& original,
                                                   Sky::SkySceneObject& object,
                                                   const std::string& clipName) {
    // The object must have a surface here. CreateSoundsForObject has checked that, but a direct
    // caller of CreateSpaceSound has to do it himself.
    Node* node = Engine::Instantiate(original, SoundParent(object));
    node->SetName("SpaceSound (" + clipName + ")");
    auto* sound = node->Get<SpaceSound>();
    sound->SkySceneObject = &object;
    sound->SelectionScript = _selectionScript;
    sound->SkyViewerScript = _skyViewerScript;
    sound->MainCamera = _mainCamera;
    // The sound is returned before its clip is there. SpaceSound tries again in each frame in
    // which it should play but doesn't.
    StartRoutine(LoadClip("Sounds/" + clipName, sound->Source()));
    return sound;
}

// Both parameters are taken by value, because the routine goes on after its caller has returned.
// The source may be destroyed while the clip loads, for instance when the sounds are created anew,
// hence the test before SetClip.
Engine::Routine SpaceSoundLoader::LoadClip(std::string path,
                                           Engine::Ref<Engine::AudioSource> source) {
    const auto clip = co_await Engine::Resources::LoadAsync<Engine::AudioClip>(path);
    if (!clip)
        Engine::Log::Error("SpaceSoundLoader: there is no sound " + path);
    else if (source)
        source->SetClip(clip);
}

}  // namespace Corvane::Kelvara2
