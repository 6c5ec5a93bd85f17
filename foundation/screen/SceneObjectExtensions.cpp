/*
 * Offers free functions on nodes: a layer for a whole subtree, a path as a name, and the pixel
 * rectangle that a rendered node covers. The rectangle comes from the projected corners of the
 * renderer's bounding box, so it can be larger than the visible shape.
 */
#include "foundation/screen/SceneObjectExtensions.h"

#include "engine/math/Math.h"
#include "engine/render/MeshRenderer.h"
#include "foundation/Utils.h"

namespace SceneObjectExtensions {

void SetLayerRecursively(Engine::Node* node, int layer) {
    Utils::SetLayerRecursively(node, layer);
}

std::string FullName(const Engine::Node& node) {
    // Leaves out the path's first character. The path must not be empty, as substr(1) would throw
    // then.
    return node.Path().substr(1);
}

Engine::Rect GetObjectScreenRect(const Engine::Node& node, const Engine::Camera& cam,
                                 float border) {
    const auto width = static_cast<float>(cam.PixelWidth());
    const auto height = static_cast<float>(cam.PixelHeight());
    const auto* renderer = node.Get<Engine::MeshRenderer>();
    if (!renderer)
        return {};
    const Engine::Bounds box = renderer->Bounds();
    // Starts inside out, so that corners on the picture pull each side to themselves.
    float left = width, right = 0, bottom = height, top = 0;
    for (int corner = 0; corner < 8; ++corner) {
        // Bits 0, 1 and 2 choose the side on x, y and z: corner 5 is (1, -1, 1).
        const Engine::Vector3 side{corner & 1 ? 1.0f : -1.0f, corner & 2 ? 1.0f : -1.0f,
                                   corner & 4 ? 1.0f : -1.0f};
        const Engine::Vector3 pixel =
            cam.WorldToScreenPoint(box.center + Engine::Vector3::Scale(box.extents, side));
        left = std::min(left, pixel.x);
        right = std::max(right, pixel.x);
        bottom = std::min(bottom, pixel.y);
        top = std::max(top, pixel.y);
    }
    using Engine::Math::Clamp;
    // The border is added before the cut, so a left side at 3 with a border of 5 ends at 0.
    return Engine::Rect::MinMax(
        Clamp(left - border, 0.0f, width), Clamp(bottom - border, 0.0f, height),
        Clamp(right + border, 0.0f, width), Clamp(top + border, 0.0f, height));
}

}  // namespace SceneObjectExtensions
