/*
 * Lists the models that the catalogue calls for and makes them by name. The name carries
 * everything: ModelNames puts a prefix before the type or class, MakeModel cuts at the underscore,
 * and ToMesh picks the size by the prefix.
 */
#include "tools/deepsky/Models.h"

#include <set>

#include "sky/model/database/Rows.h"
#include "sky/model/database/SQLite.h"
#include "tools/deepsky/Figures.h"

namespace Corvane::DeepSky {

namespace {

constexpr const char *Galaxy = "Galaxy_", *Globular = "Globular_";

}  // namespace

std::vector<std::string> ModelNames() {
    const auto database = SQLite::SQLiteFactory::Instance().OpenReadOnly(Catalogue);
    // Many objects share a type; the set keeps one name for each, in sorted order.
    std::set<std::string> names;
    for (const Sky::DSOGalaxyInfo& galaxy : database->Table<Sky::DSOGalaxyInfo>().ToList())
        names.insert(Galaxy + galaxy.type);
    for (const Sky::DSOGlobularInfo& cluster : database->Table<Sky::DSOGlobularInfo>().ToList())
        names.insert(Globular + std::to_string(cluster.concentrationIndex));
    return {names.begin(), names.end()};
}

CloudModel MakeModel(const std::string& name) {
    const std::string kind = name.substr(name.find('_') + 1);
    // Whatever lacks the galaxy prefix is taken for a globular, and std::stoi throws if no number
    // follows.
    return name.starts_with(Galaxy) ? MakeGalaxy(kind) : MakeGlobular(std::stoi(kind));
}

Engine::Ref<Engine::Mesh> ToMesh(const std::string& name, const CloudModel& model) {
    return model.ToMesh(name.starts_with(Galaxy) ? 0.5f : 0.25f);
}

}  // namespace Corvane::DeepSky
