/*
 * Reads the description of a body and paints its globe from it. The layers run in the order of the
 * list, each with a seed hashed from the one before, then on request those of "close", and last
 * the relief is shaded into the colours, which needs the finished heights.
 */
#include "tools/planetmaps/Painting.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "tools/maps/Noise.h"
#include "tools/maps/Picture.h"
#include "tools/planetmaps/Layer.h"

namespace Corvane::Maps {

using Engine::Vector3;

namespace {

/// A little of the relief's light, as if the Sun stood high in the northwest. Without it craters
/// would vanish from a full disc.
void ShadeRelief(Globe& globe, float strength) {
    const Picture normals = NormalsOf(HeightsOf(globe), 3);
    const Vector3 light{-0.62f, 0.45f, 1};
    ForEachRow(globe.height, [&](int y) {
        for (int x = 0; x < globe.width; ++x) {
            const Vector3 normal = normals.At(x, y) * 2 - Vector3::One;
            // A normal of (0, 0, 1) gives exactly 1 and leaves the colour as it is.
            const float lit = std::clamp(Vector3::Dot(normal, light), 0.3f, 1.5f);
            globe.At(x, y).colour *= 1 + strength * (lit - 1);
        }
    });
}

}  // namespace

Json DescriptionOf(const std::string& body) {
    std::ifstream stream("tools/planetmaps/bodies/" + body + ".json");
    if (!stream)
        throw Engine::ArgumentError(fmt::format("no such body: {}\n", body));
    // The last argument lets the file contain comments.
    return Json::parse(stream, nullptr, true, true);
}

Globe PaintGlobe(const Json& description, int width, bool isForTiles) {
    Globe globe(width ? width : description.at("width").get<int>(), description.at("radius"));
    uint32_t seed = Hash(static_cast<uint32_t>(description.value("seed", 1)));
    // The seeds form a chain, so a layer put in between changes the chance of those after it;
    // "close" continues it and leaves the layers here as they are.
    for (const Json& layer : description.at("layers"))
        Layer::Make(layer, seed = Hash(seed, 1))->Paint(globe);
    if (isForTiles && description.contains("close"))
        for (const Json& layer : description.at("close"))
            Layer::Make(layer, seed = Hash(seed, 1))->Paint(globe);
    ShadeRelief(globe, Number(description, "shade", 0.3));
    return globe;
}

}  // namespace Corvane::Maps
