#pragma once

#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "app/core/scene/ICaptions.h"
#include "app/screens/captions/Caption.h"
#include "app/screens/captions/NameCovers.h"
#include "engine/assets/Template.h"
#include "engine/render/Camera.h"
#include "foundation/numbers/Vector3D.h"
#include "sky/model/SkyObjectType.h"

namespace Corvane::Kelvara2 {

class SkyViewerScript;

/// Writes the names of bodies, spacecraft, constellations, the brightest stars and deep-sky
/// objects. Each frame it asks which objects deserve a name, ranks them, hides names of what lies
/// behind a nearer body or below the horizon and such that would cover a more important one, and
/// fades all of them softly.
class CaptionsScript : public Interface::Control, public ICaptions {
    ENGINE_CLASS(CaptionsScript)

public:
    Engine::Ref<Engine::Camera> captionCamera;  // draws the names
    Engine::Ref<Engine::Camera> mainCamera;     // draws the sky
    /// How many names of higher rank a name may cover, times five.
    int intersectionLimit = 0;
    /// Points from the edges of the screen's safe area where a name has faded: its middle would
    /// have no room beside the edge, or lies below the title or the clock.
    Engine::Vector2 Border{24, 30};
    /// The height of a name, in points, when it is placed beside a disc.
    float captionSizeYForPositioning = 12;
    bool logObjects = false;

    const std::vector<Label>& Labels() override { return labels_; }
    void KeepClear(Engine::Vector2 middle, Engine::Vector2 size) override;

    /// From 1 to 0 between twice `border` from the edge and `border`.
    static float CalculateAlphaFromScreenPosition(float screenSize, float coordinate,
                                                  float borderInPixels);

    void OnStart() override;
    void OnFrame() override;
    /// The names don't belong to the layout of the screen.
    void Layout(Interface::Control*) override {}

private:
    using SkyObject = Sky::SkyObject;
    using Vector3D = MathLib::Vector3D;

    /// An object that has a name or shall get one.
    struct Candidate {
        SkyObject* object;
        int want;                            // 0: shown; above the limit: hidden; or Unwanted
        std::optional<Vector3D> fromCamera;  // when somebody computed it in this frame
        Engine::Ref<Caption> caption;
        bool gaveWay = false;    // hidden in the last frame
        bool isCovered = false;  // by a body, the ground or other text
        // Of spacecraft: from the followed object, in the frame before
        std::optional<Vector3D> place{};
        bool isRacing = true;  // too fast for a name
    };
    static constexpr int Unwanted = -1;

    // The steps of a frame, in their order
    void RefreshInScreenList();
    void RecalculateCaptions();
    void HideCoveredCaptions();
    void CalculateIntersections();
    void PutCaptions();

    void AddBodies();
    /// As many as may have a name; the list begins with the brightest.
    void AddBrightest(const std::vector<SkyObject*>& objects);
    void AddFarSky();
    /// Whether the sky still shows it.
    bool IsOffered(const SkyObject& object) const;
    void AddMissions();
    void ReleaseFaded();
    Candidate* Find(const SkyObject& object);
    Candidate& Want(SkyObject& object);
    bool IsShown(const Candidate& candidate) const;
    /// Whether a spacecraft crosses the screen so fast that nobody could read or hit its name.
    bool IsRacing(Candidate& candidate) const;
    bool Overlap(const Caption& a, const Caption& b) const;
    /// Moves the name of the constellation that people look at into the view, and above or below
    /// what covers its place. False: there is no room.
    bool StepAside(Caption& caption);
    bool IsKeptClear(Engine::Vector2 middle, Engine::Vector2 size) const;
    /// From the camera, when it lies in the cone around the screen
    std::optional<Vector3D> WayIfInView(const SkyObject& object) const;
    void WantIfInView(SkyObject& object);
    bool IsLegible(SkyObject& object, const Vector3D& way) const;

    Engine::Vector3 CalculateCaptionCenter(const Candidate& candidate) const;
    Engine::Vector3 CenterOf(SkyObject& object, const Vector3D& way) const;
    float AlphaAt(const Engine::Vector3& center) const;
    /// How far below an object its name stands, in pixels.
    float OffsetOf(SkyObject& object) const;
    Vector3D SlowWorldToScreenPoint(const Vector3D& world) const;
    bool IsCloser(const Caption& c1, const Caption& c2) const;
    Caption* GetOrCreateCaption(SkyObject& object);

    std::vector<Candidate> candidates_;  // in the order in which they came
    std::vector<int> places_;            // in `candidates_`, by the objects' numbers; -1: none
    std::vector<Label> labels_;
    std::vector<Caption*> sorted_, scratch_;  // the most important first
    NameCovers covers_;
    std::vector<std::pair<Engine::Vector2, Engine::Vector2>> keptClear_;  // middles and sizes
    Engine::Ref<Engine::Template> captionText_;
    std::deque<Engine::Ref<Caption>> captionsPool_;
    std::vector<SkyObject*> starObjects_;  // the brightest first
    Engine::Ref<SkyViewerScript> skyViewer_;
    std::map<Sky::SkyObjectType, int> shownByKind_;
    int linesAside_ = 0;   // by which the constellation's name has moved up
    float nearerFor_ = 0;  // seconds, for which there has been room nearer to its place
    // Of this frame
    const SkyObject* lit_ = nullptr;  // the constellation that people look at
    Vector3D forward_;
    double viewCos_ = 0;
    Engine::Vector2 room_, roomCorner_;  // of the safe area, in pixels
};

}  // namespace Corvane::Kelvara2
