/*
 * Turns the name of a layer into its template and keeps the list of layers for each surface mode.
 * The constructor builds a path for each known name, and GetSurfaceTemplate loads from that path
 * on the first request and answers later ones out of its map. A new layer needs an entry in the
 * table of names, and one in FileOf too if its file doesn't follow the usual pattern.
 */
#include "sky/render/bodies/SurfaceLoader.h"

#include <memory>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Corvane::Sky {

namespace {

constexpr const char* Names[] = {"Atlas",
                                 "AsteroidTemplate",
                                 "DefaultAsteroidTemplate",
                                 "BumpCloud",
                                 "Bump",
                                 "Comet",
                                 "Coma",
                                 "CometTemplate",
                                 "CometPointTail",
                                 "DefaultDwarfTemplate",
                                 "FakeLand",
                                 "Interior",
                                 "Mission",
                                 "Moon",
                                 "Panorama",
                                 "Point",
                                 "SunPoint",
                                 "SatellitePoint",
                                 "Ring",
                                 "Shadow",
                                 "Small",
                                 "Solid",
                                 "Sun",
                                 "HD",
                                 "Missions",
                                 "Saturn",
                                 "Uranus",
                                 "Flow",
                                 "Earth",
                                 "EarthLow",
                                 "EarthAtmosphere",
                                 "MarsAtmosphere",
                                 "TitanAtmosphere",
                                 "NewSolid",
                                 "Sun2",
                                 "Corona",
                                 "Prominences",
                                 "Aurora",
                                 "BumpCloudsFlow",
                                 "Venus",
                                 "Mars",
                                 "Halo"};

// Appends "Surface" to the name, so "Ring" becomes "RingSurface". The two names handled first have
// files that break this pattern.
std::string FileOf(const std::string& name) {
    if (name == "BumpCloud")
        return "BumpCloudsSurface";
    if (name == "Sun2")
        return "SunSurface2";
    return name + "Surface";
}

}  // namespace

SurfaceLoader& SurfaceLoader::Instance() {
    // The static holds just a reference to the slot, so the slot is tested on each call and filled
    // whenever it is found empty.
    static auto& loader = Engine::Application::PerRun<std::unique_ptr<SurfaceLoader>>();
    if (!loader)
        loader = std::make_unique<SurfaceLoader>();
    return *loader;
}

// "Main" has no entry in the table of names, so it has to be replaced by real surface names before
// templates are requested.
SurfaceLoader::SurfaceLoader()
    : surfaceModes{{"BaseMode", {"Main"}},
                   {"AtlasMode", {"Main", "Atlas", "HD"}},
                   {"InteriorMode", {"Main", "Interior"}},
                   {"MissionsMode", {"Main", "Missions"}}} {
    for (const std::string name : Names)
        resourcePaths[name] = "Templates/Solar/Surface/" + FileOf(name);
}

Engine::Ref<Engine::Template> SurfaceLoader::GetSurfaceTemplate(const std::string& name) {
    // The entry is made before loading and stays even when nothing is found. A failed name is
    // therefore not loaded a second time, though each request for it writes the log line again.
    const auto [entry, isNew] = templates.try_emplace(name);
    if (isNew) {
        const auto path = resourcePaths.find(name);
        // An unknown name skips the load and leaves the entry null.
        if (path != resourcePaths.end())
            entry->second = Engine::Resources::Load<Engine::Template>(path->second);
    }
    if (!entry->second)
        Engine::Log::Info("NULL is " + name);
    return entry->second;
}

}  // namespace Corvane::Sky
