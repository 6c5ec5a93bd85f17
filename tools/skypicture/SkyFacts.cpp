/*
 * Prints what the star field of a finished scene holds and where its first visible stars stand in
 * the picture. PrintStars needs a scene that has stars; it sums up the chunks, then projects stars
 * of the first chunk with the scene's camera and names those inside the picture.
 */
#include "tools/skypicture/SkyFacts.h"

#include <fmt/format.h>

#include <numeric>

#include "engine/runtime/Screen.h"
#include "engine/scene/Node.h"
#include "sky/model/Star.h"
#include "sky/render/stars/StarsScript.h"
#include "tools/skypicture/StarNames.h"

using namespace Corvane::Sky;
using Engine::Vector3;

namespace {

constexpr int MostStars = 10;

std::string NameOf(Star& star) {
    const auto found = StarNames().find(star.tag());
    if (found != StarNames().end())
        return found->second;
    return star.name.empty() ? star.Title() : star.name + " " + star.constellation;
}

void PrintChunks(const StarsScript& field) {
    std::string alphas;
    int drawn = 0;
    for (const auto& chunk : field.stars) {
        // A bool adds 1 for a chunk that is active.
        drawn += chunk->IsActiveAndEnabled();
        alphas += fmt::format(" {:.4g}", chunk->Alpha());
    }
    fmt::print("stars: {}, chunks drawn {}, radius {:.3g}, alpha{}\n",
               std::accumulate(field.starCounts.begin(), field.starCounts.end(), 0), drawn,
               field.stars[0]->scale, alphas);
}

}  // namespace

void PrintStars(BodyPicture& picture) {
    const StarsScript& field = *picture.Stars();
    PrintChunks(field);
    // The catalogue begins with the brightest.
    const std::vector<Vector3>& places = field.starMeshes[0]->Vertices();
    const Vector3 zero(picture.Viewer().ZeroPoint());
    int printed = 0;
    // The limit counts printed stars, so those outside the picture don't use it up.
    for (int i = 0; i < field.starCounts[0] && printed < MostStars; ++i) {
        // A star has four vertices in the mesh, so star 3 begins at vertex 12.
        const Vector3 pixel = picture.Camera().WorldToScreenPoint(places[4 * i] - zero);
        // Turns the height around to count from the top.
        const float y = Engine::Screen::Height() - pixel.y;
        // A depth of 0 or less lies behind the camera, where the projected place means nothing.
        if (pixel.z <= 0 || pixel.x < 0 || pixel.x >= Engine::Screen::Width() || y < 0 ||
            y >= Engine::Screen::Height())
            continue;
        Star& star = *field.GetStar(0, i);
        const float radius = field.stars[0]->scale * field.starMeshes[0]->Uv2()[4 * i + 3].x;
        fmt::print("star: {} {} at {:.0f} {:.0f}, radius {:.3g}\n", NameOf(star), star.tag(),
                   pixel.x, y, radius);
        ++printed;
    }
}
