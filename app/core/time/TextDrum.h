#pragma once

#include <functional>
#include <limits>
#include <map>
#include <string>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/MeshFilter.h"
#include "engine/render/MeshRenderer.h"
#include "engine/text/Font.h"
#include "ui/toolkit/drawing/Colored.h"
#include "ui/toolkit/widgets/Glide.h"

namespace Corvane::Kelvara2 {

/// A wheel with a line of text for each whole number around it, to choose one of them. It turns
/// with the finger, comes to rest on a row, and then tells. Its owner places the camera that draws
/// it.
///
/// The wheel's place is an angle in degrees: row i lies in front at i × 360 / `ItemCount()`.
class TextDrum : public Interface::Colored {
    ENGINE_CLASS(TextDrum)

public:
    // Points; those that are 0 follow from others when the drum is first shown.
    Engine::Ref<Engine::Font> font;
    int fontSize = 0;
    std::string fontSizeTag;  // a style that sets the size
    float itemHeight = 0;
    Engine::Ref<Engine::Material> material;
    float drumRadius = 0;

    // The rows on which it may rest
    int MinIndex = std::numeric_limits<int>::min();
    int MaxIndex = std::numeric_limits<int>::max();

    std::function<std::string(int index)> GetString;
    /// It rests on another row than the one reported before.
    std::function<void(int index, int previous)> OnIndexChanged;

    int CurrentIndex() const;
    /// At once, and without a report.
    void SetCurrentIndex(int index);
    void ScrollToIndex(int index);
    /// Where it is.
    void Stop() { glide_.Stop(); }
    /// On the nearest row.
    void StopScrolling();
    /// All texts have changed.
    void Invalidate();
    /// How many rows go once around.
    int ItemCount() const;

    void OnCreate() override;
    void OnEnableImplCorvane() override { ResetMesh(); }
    void OnDisableImplCorvane() override { ResetMesh(); }
    void OnPause(bool paused) override;
    void OnFrame() override;
    void OnWillRender(Engine::Camera& camera) override { seeingCamera_ = &camera; }
    void OnLayout() override;
    void OnBegin(Engine::Vector2 pos) override;
    void OnEnd() override;
    void OnClick(Engine::Vector2 pos) override;
    void OnMove(Engine::Vector2 pos, Engine::Vector2 deltaPos) override;
    void OnSlide(Engine::Vector2 pos, Engine::Vector2 deltaPos, float deltaTime) override;
    void OnWheel(float notches) override;
    bool TakesWheel() const override { return true; }
    bool IsScrollable() const override { return true; }

private:
    float RowAngle() const { return 360.0f / static_cast<float>(ItemCount()); }
    float AngleOf(int index) const { return static_cast<float>(index) * RowAngle(); }
    float ClampPos(float angle) const;
    /// The row that the motion leads to.
    float TargetPos() const;
    /// The angle by which a finger's way turns the drum.
    float AngleOfWay(float pixels) const;
    /// How far from the front the tapped place lies on the drum, in degrees.
    float TappedAngle(Engine::Vector2 pos) const;
    void TurnTo(float angle);
    void Move();
    void ReportIndex();
    void Draw();
    void ProcessCell(int index, int slot);
    void ResetMesh();

    std::vector<Engine::Ref<Engine::Mesh>> poiMeshes_;  // one for each row around the drum
    std::vector<int> cellIndices_;                      // whose text each of them holds
    std::map<int, std::string> strings_;
    Engine::Ref<Engine::MeshFilter> meshFilter_;
    Engine::Ref<Engine::MeshRenderer> meshRenderer_;
    Engine::Ref<Engine::Camera> seeingCamera_;
    Engine::Subscription textureRebuilt_;
    std::vector<Engine::Mesh::Part> parts_;
    bool rowsChanged_ = true;
    int drawnIndex_ = 0;
    float drawnScale_ = 0;
    float scrollPosition_ = 0;
    float scrollSpeed_ = 0;          // degrees a second; after a release twice the way that is left
    Interface::Glide glide_{4, 10};  // The last ten degrees go by evenly.
    Interface::Notches notches_;
    bool zeroSpeedAtBegin_ = false;
    bool isHeld_ = false;  // by a finger
    int cachedIndex_ = 0;
};

}  // namespace Corvane::Kelvara2
