#pragma once

#include <functional>
#include <string>
#include <vector>

#include "app/screens/info/InfoPanelParts.h"
#include "app/screens/interior/InteriorLine.h"
#include "engine/core/Event.h"
#include "foundation/motion/AnimatedEntity.h"
#include "ui/toolkit/drawing/Sprite.h"
#include "ui/toolkit/drawing/SpriteText.h"
#include "ui/toolkit/widgets/Button.h"

namespace Corvane::Sky {
class BaseBody;
class InteriorSurface;
}  // namespace Corvane::Sky

namespace Corvane::Kelvara2 {

/// Names the layers of an opened planet: a marker on each layer, a line, and the name at the side
/// of the screen. All follow the planet, and fade while the opening looks away, the planet doesn't
/// fit on the screen or something covers them. They exist while the information panel is in the
/// mode "MenuInterior".
class InteriorView : public Interface::Control, public IInteriorView {
    ENGINE_CLASS(InteriorView)

public:
    struct Layer {
        /// Where the layer is cut, in the model's frame.
        std::vector<Engine::Vector3> points;
        Engine::Vector2 point;  // the marker's place; pixels from the middle of the screen
        Engine::Ref<Interface::Sprite> sprite;
        Engine::Ref<InteriorLine> line;
        Engine::Ref<Interface::SpriteText> text;
        Engine::Ref<Interface::Button> button;
        float textWidth = 0;  // points
        MathLib::AnimatedFloat visibilityAnimation;

        void SetVisibility(bool show);
        void UpdateVisibility(const Engine::Color& lineColor);
    };

    /// Parent of the names; without it that is the view.
    Engine::Ref<Control> safeZoneControl;
    std::function<void(const std::string& menuName)> OwnerButtonClick;
    std::vector<Layer> layers;  // the ball in the middle first
    Engine::Ref<Sky::InteriorSurface> interiorSurface;
    Engine::Event<> InterfaceCreated;
    float maxTextWidth = 0;  // points

    void SetProvider(InfoProvider& provider) override;
    void SetOwnerButtonClick(std::function<void(const std::string& menuName)> click) override {
        OwnerButtonClick = std::move(click);
    }
    void SetCovered(bool isCovered) override { isCovered_ = isCovered; }

    void CreateInterface();
    void DestroyInterface();

    /// From the north pole down one cut face and up the other, both `angle` degrees from −z: twice
    /// `count` steps.
    static std::vector<Engine::Vector3> GeneratePoints(float r, float angle, int count);

    void OnLateFrame() override;
    void OnDestroy() override;

private:
    void SurfaceChanged(Sky::BaseBody& body, const std::string& surfaceName);
    Layer MakeLayer(const std::string& title, std::vector<Engine::Vector3> points);
    Engine::Vector2 PlaceOfNames(float width) const;
    /// Lays the name out and answers the left end of its button, in pixels from the screen's
    /// middle.
    Engine::Vector2 PlaceText(Layer& layer, float width);
    void UpdateCenterPoint(Layer& layer, const Engine::Vector2& end);
    /// False when the line from `end` towards `far` misses the layer.
    bool UpdatePoint(Layer& layer, const Engine::Vector2& end, const Engine::Vector2& far);
    void PlaceMarker(Layer& layer, const Engine::Vector2& end);
    /// The planet fits on the screen and shows its opening.
    bool IsInView() const;
    Control& TextParent() { return safeZoneControl ? *safeZoneControl : *this; }

    InfoProvider* infoProvider_ = nullptr;
    bool isCovered_ = false;
    Engine::Color lineColor_ = Engine::Color::White;
    std::vector<Engine::Subscription> subscriptions_;
};

}  // namespace Corvane::Kelvara2
