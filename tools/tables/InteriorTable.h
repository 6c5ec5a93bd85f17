#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "engine/math/Color.h"

namespace Corvane::Catalog {

/// One layer of a body's inside.
struct InteriorLayer {
    std::string name;            // "inner core"
    float radius = 0;            // the outer one, as a share of the body's
    Engine::Color inner, outer;  // at its two borders
    std::string texture;
    float glow = 0;  // its own light, 0 to 1

    /// Of its name among the texts: "INTERIOR_INNER_CORE".
    std::string Key() const;
};

/// What a body looks like inside: interiors.tsv.
struct Interior {
    int body = 0;  // its id in planets.tsv
    std::string tag;
    std::vector<InteriorLayer> layers;  // from the middle outwards

    /// Outer radii as they are drawn: thin layers are thick enough to be seen.
    std::vector<float> DrawnRadii() const;
    /// Where a label's line ends: on the ball in the middle, and inside the other layers.
    float LabelRadius(size_t layer) const;
};

/// All of them, in the table's order. `catalog` is the folder with the tables. Throws with file and
/// line when something is wrong.
std::vector<Interior> ReadInteriors(const std::filesystem::path& catalog);

}  // namespace Corvane::Catalog
