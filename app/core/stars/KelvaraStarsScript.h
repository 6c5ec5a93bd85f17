#pragma once

#include "app/core/stars/IStarField.h"
#include "sky/render/stars/StarsScript.h"

namespace Corvane::Kelvara2 {

class StarSceneObject;

/// The star field of the live scene. The selected star and the one before it are taken out of their
/// chunks, and stand there as bodies that one can fly to.
class KelvaraStarsScript : public Sky::StarsScript, public IStarField {
    ENGINE_CLASS(KelvaraStarsScript)
public:
    /// They change places at each selection.
    Engine::Ref<StarSceneObject> selectedStar, prevSelectedStar;
    Engine::Ref<Engine::Node> starMeshObjects;

    bool IsActive() override { return IsActiveAndEnabled(); }
    void UpdateSelectedStar(Sky::SkyObject* star) override;
    void UpdateStarsPositions(const MathLib::Vector3D& zeroPoint) override;

    /// None while the stars' numbers aren't known: nobody could tell which one was picked.
    int BufferCount() override { return HasIndex() ? int(stars.size()) : 0; }
    StarBuffer Buffer(int buffer) override;
    Engine::Vector3 GetStarPosition(int buffer, int index) override;
    float GetStarSize(int buffer, int index) const;
    float GetStarRadius(int buffer, int index) override;
    Sky::Star* GetStar(int buffer, int index) override {
        return StarsScript::GetStar(buffer, index);
    }
    float MinRadius() override { return StarsScript::MinRadius(); }

    void HideStar(Sky::Star& star);
    void UnhideStar(Sky::Star& star);

    void OnStart() override;
    void OnFrame() override;
    void SetAdditionalParams(Sky::StarMesh& who) override;

private:
    using Corners = std::vector<Engine::Vector2>;

    /// Outside their chunks they look as they did in them.
    void KeepSizesOfSelectedStars();
    Corners& ChangedCorners(int buffer);

    std::vector<Corners> uv2s;       // of the chunks as they came
    std::map<int, Corners> changed;  // by chunk, during one selection
};

}  // namespace Corvane::Kelvara2
