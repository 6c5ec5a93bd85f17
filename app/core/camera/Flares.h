#pragma once

#include <array>
#include <map>
#include <memory>
#include <span>
#include <vector>

#include "engine/math/Color.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Sprite.h"
#include "engine/scene/Component.h"
#include "foundation/motion/AnimatedEntity.h"
#include "sky/render/bodies/BaseBody.h"

namespace Corvane::Kelvara2 {

/// A picture that the lens throws onto the screen.
struct FlareItem {
    ENGINE_CLASS(FlareItem)
public:
    Engine::Ref<Engine::Sprite> sprite;  // All of a lens share a texture.
    float position = 0;                  // from the body, 0, through the screen's middle, 1
    float size = 1;
    Engine::Color color;
};

/// The reflections of a bright body in the lens, as its body's node. They are gone, after a short
/// fade, where the body stands beside the picture or behind something.
class Flares : public Engine::Component {
    ENGINE_CLASS(Flares)
public:
    /// Size and strength at a distance from the camera, and at that of the row before.
    struct VisibilityInfo {
        float distance = 0;  // Earth radii
        float size = 0;
        float opacity = 0;
        float prevDistance = 0;
        float prevSize = 0;
        float prevOpacity = 0;

        float GetSize(float d) const;
        float GetOpacity(float d) const;
    };

    std::vector<FlareItem> items;
    Engine::Ref<Sky::BaseBody> baseBody;
    /// For a panorama: without a fade, and only what surrounds the body, since all directions have
    /// no middle that the others could lie opposite to.
    bool immediateFlares = false;

    /// To be called when the items changed.
    void RegenerateMeshes();
    /// In the sizes that people see now.
    const VisibilityInfo& GetVisibilityInfoByDistance(float distance) const;

    void OnStart() override;
    void OnFrame() override;
    void OnWillRender(Engine::Camera& camera) override;

private:
    using WillRenderInfo = Sky::BaseBody::WillRenderInfo;

    /// One for each camera that draws the body.
    struct RenderInfo {
        WillRenderInfo info;
        float lastAngle = 0;
        MathLib::AnimatedFloat visibilityAnim;
    };

    void OnMainSurfaceWillRender(const WillRenderInfo& info);
    bool IsSeen(const Engine::Camera& camera, const Engine::Vector3& viewportPoint) const;
    static void InitArray(std::span<VisibilityInfo> rows);

    Engine::Ref<Engine::Material> material_;
    Engine::Ref<Engine::MeshFilter> meshFilter_;
    Engine::Ref<Engine::MeshRenderer> meshRenderer_;
    std::map<int32_t, RenderInfo> cameras_;  // by their ids
    std::array<VisibilityInfo, 5> visibility_;
    std::array<VisibilityInfo, 4> visibilityOrrery_;
    Engine::Subscription willRender_;
};

}  // namespace Corvane::Kelvara2
