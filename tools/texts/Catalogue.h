#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <vector>

#include "tools/texts/LongTexts.h"

namespace Corvane::Texts {

/// Tags of everything that people can select, as the program fills its catalogue. Needs a runtime.
struct Catalogue {
    explicit Catalogue(const std::filesystem::path& content);

    struct Craft {
        std::string tag;
        std::string launchYear;
    };

    std::vector<std::string> planets;  // with Sun and Moon
    std::vector<std::string> moons;    // and all that is farther out
    std::vector<std::string> smallBodies;
    std::vector<std::string> dwarfPlanets;  // once more
    std::vector<std::string> constellations;
    std::vector<std::string> meteorShowers;
    std::vector<Craft> spacecraft;
    std::vector<Craft> satellites;
    std::map<std::string, int> layers;  // of the worlds that open, by tag

    std::vector<std::string> All() const;
    Needs Texts() const;
};

/// A text about a spacecraft that names years names that of the launch.
std::vector<std::string> CheckLaunches(const std::vector<Group>& groups,
                                       const std::vector<Catalogue::Craft>& spacecraft);

/// A world that opens has all of it: layers, their names in the table "info", two halves in the
/// folder `meshes` and a text in the group "interiors". Nothing is said while that is in work.
std::vector<std::string> CheckInteriors(const std::vector<Group>& groups,
                                        const std::map<std::string, int>& layers,
                                        const std::vector<Entry>& info,
                                        const std::filesystem::path& meshes);

}  // namespace Corvane::Texts
