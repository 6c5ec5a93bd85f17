#pragma once

#include "app/core/stars/IStarField.h"
#include "sky/render/stars/StarsScript.h"

namespace Corvane::Kelvara2 {

/// The star field of the live scene.
class KelvaraStarsScript : public Sky::StarsScript, public IStarField {
    ENGINE_CLASS(KelvaraStarsScript)
public:
    Engine::Ref<Engine::Node> starMeshObjects;

    bool IsActive() override { return IsActiveAndEnabled(); }
    void UpdateSelectedStar(Sky::SkyObject*) override {}
    void UpdateStarsPositions(const MathLib::Vector3D&) override {}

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

    void OnStart() override;
    void OnFrame() override;
    void SetAdditionalParams(Sky::StarMesh& who) override;

private:
    using Corners = std::vector<Engine::Vector2>;

    std::vector<Corners> uv2s;  // of the chunks as they came
};

}  // namespace Corvane::Kelvara2
