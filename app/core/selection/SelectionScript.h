#pragma once

#include <limits>
#include <optional>
#include <string>
#include <vector>

#include "app/core/selection/SelectTime.h"
#include "engine/core/Event.h"
#include "engine/core/Ref.h"
#include "engine/math/Vector2.h"
#include "engine/render/Camera.h"
#include "engine/scene/Component.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/model/SkyObjectType.h"

namespace Corvane::Sky {
class SkyObject;
}

namespace Corvane::Kelvara2 {

class ICaptions;
class IStarField;
class SkyViewerScript;

/// What is selected, what was selected before, and what lies under a finger.
///
/// Whoever selects something may rely on it that all subscribers of `UpdateSelection` have run when
/// the call returns: the clock has its limits, and the camera has planned its flight.
class SelectionScript : public Engine::Component {
    ENGINE_CLASS(SelectionScript)

public:
    using SkyObject = Sky::SkyObject;

    /// A hit, or something that was selected.
    struct SearchSelectionObject {
        SkyObject* Obj = nullptr;
        float Distance = 0;  // pixels from the finger to the disc
        float Depth = 0;     // squared distance from the camera
    };
    using Hit = std::optional<SearchSelectionObject>;

    Engine::Event<> UpdateSelection;

    Engine::Ref<Engine::Camera> hudCamera;
    Engine::Ref<SkyViewerScript> skyViewer;
    // Either may be missing.
    Engine::Ref<IStarField> starsScript;
    Engine::Ref<ICaptions> captionsScript;

    /// When it is set, the camera's flight applies it on its way.
    std::optional<SelectTime> targetSelectTime;

    SkyObject* SelectedObject() const { return selected_ ? selected_->Obj : nullptr; }
    /// Null clears the selection. What is selected already is announced once more.
    void SetSelectedObject(SkyObject* object);
    void SetSelectedObject(const Hit& object, bool addToHistory);
    /// Null until the selection changed for the first time.
    SkyObject* PreviousSelectedObject() const { return previousSelected_; }
    void SetPreviousSelectedObject(SkyObject* object) { previousSelected_ = object; }
    Sky::SkyObjectType SelectedObjectType() const;
    int SelectedId() const;
    bool UnselectWhenOffscreen() const { return false; }
    /// While the choice of a finger is applied.
    bool SelectedByClick() const { return selectedByClick_; }

    /// Jumps there behind a black picture when the clock must change.
    void SelectObjectFromSearch(SkyObject* object, const SelectTime& time);

    void SelectPrevious();
    void SelectCurrent();
    void CleanHistory() { history_.clear(); }
    void RemoveFromHistory(const SkyObject* object);
    SkyObject* PreviousInHistory() const {
        return history_.empty() ? nullptr : history_.back().Obj;
    }

    /// Selects what lies under a finger, in pixels from the lower left. False: nothing is there.
    bool Click(const Engine::Vector2& position);
    void OnClick(const Engine::Vector2& position) { Click(position); }
    /// Whether a click there selects something else than what is selected.
    bool LeadsSomewhere(const Engine::Vector2& position);

    // The parts of the hit test; `tap` counts from the middle of the screen.

    Hit CalcNearestSolarObject(const Engine::Vector2& tap);
    Hit CalcNearestMissionObject(const Engine::Vector2& tap);
    Hit CalcNearestSatelliteObject(const Engine::Vector2& tap);
    Hit CalcNearestStarObject(const Engine::Vector2& tap);
    Hit CalcNearestDeepSkyObject(const Engine::Vector2& tap);
    /// Below the horizon of the place where the camera stands.
    bool HiddenByFakeLand(const MathLib::Vector3D& position);

    /// Sounds that greet an object of this kind; may be empty.
    static std::string GetSoundCategory(SkyObject& object);

private:
    Hit CalcNearestCaption(const Engine::Vector2& tap);
    Hit FindHit(const Engine::Vector2& tap);
    /// A body that lay there when people decided to press.
    Hit CalcPassedSolarObject(const Engine::Vector2& tap);
    /// `margin` is in points; `way` leads in the scene from where the object was to where it is.
    void SetIfNear(Hit& nearest, SkyObject& object, const Engine::Vector2& tap, float margin,
                   const MathLib::Vector3D& way = {});

    Hit selected_;
    std::vector<SearchSelectionObject> history_;
    SkyObject* previousSelected_ = nullptr;
    bool selectedByClick_ = false;
};

}  // namespace Corvane::Kelvara2
