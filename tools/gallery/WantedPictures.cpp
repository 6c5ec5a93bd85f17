#include "tools/gallery/WantedPictures.h"

#include "sky/model/missions/MissionDataProvider.h"

namespace Corvane::GalleryTool {

namespace fs = std::filesystem;

namespace {

struct Known {
    int pictures;
    std::initializer_list<const char*> tags;
};

/// The worlds that people know best; all others have one.
const Known Worlds[] = {
    {6, {"Sun", "Earth", "Moon", "Mars", "Jupiter", "Saturn"}},
    {4, {"Mercury", "Venus", "Uranus", "Neptune", "Pluto"}},
    {2,
     {"Ganymede", "Titan", "Callisto", "Io", "Europa", "Triton", "Titania", "Rhea", "Oberon",
      "Iapetus", "Charon", "Umbriel", "Ariel", "Dione", "Tethys"}},
    {1, {"Ceres"}}};  // Its map has no name of its own: unseen dwarf planets share it.

/// Maps and shapes are files such as "Main/Mars00.bundle" and "Template/Eros_00.bundle", those of
/// all other bodies "Default…".
void AddWorlds(const fs::path& folder, const std::string& ending,
               std::map<std::string, int>& wanted) {
    for (const auto& file : fs::directory_iterator(folder)) {
        const std::string name = file.path().filename();
        // Nobody has seen the ninth planet.
        if (name.ends_with(ending) && !name.starts_with("Default") && !name.starts_with("Ninth"))
            wanted.emplace(name.substr(0, name.size() - ending.size()), 1);
    }
}

}  // namespace

std::map<std::string, int> WantedPictures(const fs::path& content) {
    std::map<std::string, int> wanted;
    for (const char* kind : {"Planets", "Moons", "Dwarfs", "Comets"})
        AddWorlds(content / "data" / kind / "Main", "00.bundle", wanted);
    for (const char* kind : {"Asteroids", "Comets"})
        AddWorlds(content / "data" / kind / "Template", "_00.bundle", wanted);
    for (const Known& known : Worlds)
        for (const char* tag : known.tags)
            wanted[tag] = known.pictures;
    for (const Sky::MissionData& craft : Sky::MissionDataProvider::Instance().AllMissions())
        if (craft.id != 0)  // Santa likes to stay unseen.
            wanted.emplace((craft.type == "Satellite" ? "sat" : "") + craft.Tag(), 1);
    return wanted;
}

}  // namespace Corvane::GalleryTool
