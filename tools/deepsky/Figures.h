#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/render/Mesh.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/model/Constellation.h"

namespace Corvane::DeepSky {

constexpr const char* Catalogue = "content/data/catalogs/objects.sqlite";

/// A constellation with the lines of its figure, as the packaged catalogue has them.
struct Figure {
    /// Directions of the two stars.
    using Line = std::pair<MathLib::Vector3D, MathLib::Vector3D>;

    std::unique_ptr<Sky::Constellation> constellation;
    std::vector<Line> lines;

    std::string Code() const { return constellation->name; }
    /// Below content/data/.
    std::string File() const;
};
std::vector<Figure> ReadFigures();

/// A soft ribbon for each line, in the frame of the node that shows them. `Sky/Figure.glsl` says
/// what the vertices hold.
Engine::Ref<Engine::Mesh> MakeMesh(const Figure& figure);

/// Degrees between the middle of each ribbon and that of its stars; as long as the shorter list.
std::vector<double> MeasureErrors(const Figure& figure, const Engine::Mesh& mesh);
/// How many ribbons there are.
size_t CountRibbons(const Engine::Mesh& mesh);

}  // namespace Corvane::DeepSky
