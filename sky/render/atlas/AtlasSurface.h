#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/render/Mesh.h"
#include "engine/text/Font.h"
#include "foundation/motion/AnimatedEntity.h"
#include "sky/render/atlas/NameChoice.h"
#include "sky/render/bodies/BaseBody.h"
#include "sky/render/bodies/BaseSurface.h"

namespace Corvane::Sky {

/// The names of craters, seas and mountains, written on the globe of a body. `AtlasProvider` must
/// have that body's atlas when the layer is made. All names in view are one mesh.
class AtlasSurface : public BaseSurface {
    ENGINE_CLASS(AtlasSurface)
public:
    // Of the template
    Engine::Ref<Engine::Font> font;
    int fontSize = 48;        // pixels an em in the glyph texture
    float animationTime = 1;  // seconds

    void Init(BaseBody* body) override;
    void Show() override;
    void Hide() override;
    using BaseSurface::UpdateTransformation;
    void UpdateTransformation() override;
    bool IsReady() const override { return true; }

    /// Call it when a font's glyphs have moved.
    void MarkUVForRebuild(const Engine::Font* rebuiltFont);

    /// Those that are shown, also while they fade; for measurements and tests.
    std::vector<std::string> ShownNames() const;
    /// Whether nothing fades.
    bool IsSettled() const { return isSettled_; }

    void OnEnable() override;
    void OnDisable() override;
    void OnFrame() override;

private:
    struct Label {
        Engine::Ref<Engine::Mesh> mesh;  // made when it is first shown
        float alpha = 0;
        Engine::Matrix4x4 placement;
        bool isChosen = false;
    };

    void LieAboveGlobe();
    bool ViewOfCamera(NameChoice::View& view) const;
    void ChooseLabels(const NameChoice::View& view);
    void FadeLabels(const NameChoice::View& view);
    void MakeLabel(int feature);
    void UpdateUVS();
    void CombineLabels();

    std::unique_ptr<NameChoice> choice_;
    std::vector<Label> labels_;  // one for each feature
    std::vector<int> shown_;     // whose alpha isn't 0, or soon won't be
    std::vector<Engine::Mesh::Part> combineMeshes;
    Engine::Ref<Engine::Mesh> combined_;
    bool shouldUpdateUV = false;
    bool isSettled_ = false;
    MathLib::AnimatedFloat showAlpha;
    float alpha = 0;
    Engine::Subscription rebuilt_, sorted_;
};

}  // namespace Corvane::Sky
