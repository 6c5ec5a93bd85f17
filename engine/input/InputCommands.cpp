#include "engine/gui/ScreenTextFields.h"
#include "engine/input/InputState.h"
#include "engine/render/Camera.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Script.h"
#include "engine/scene/Node.h"

/// Script commands for fingers, wheel and keys. They report the same events as the devices.
namespace Engine {

using namespace InputEvents;

namespace {

using Steps = std::vector<std::function<void()>>;

// Before fingers are lifted. After a tenth of a second no fling follows, also at 60 frames a
// second.
constexpr int DragRestFrames = 6;
constexpr int PinchRestFrames = 3;
constexpr int WheelFrames = 25;  // In which what it turns comes to rest, or nearly

const auto Nothing = [] {};

void Report(Any event) {
    InputState::Current().Add(std::move(event));
}

/// One step before each frame. The command is done when the frame after the last step is over.
ScriptAction InTurn(Steps steps) {
    return [steps = std::move(steps), next = size_t{0}]() mutable {
        if (next == steps.size())
            return true;
        steps[next++]();
        return false;
    };
}

Vector2 PlaceOf(const ScriptValues& values) {
    return {static_cast<float>(values.Number("X")), static_cast<float>(values.Number("Y"))};
}

/// Where the topmost camera that shows the node's layer has it.
Vector2 PlaceOnScreen(const std::string& path) {
    const Node* node = Node::FindGlobal(path);
    if (!node)
        throw std::runtime_error(fmt::format("there is no active node \"{}\"", path));
    const Camera* topmost = nullptr;
    Vector2 place;
    for (const Camera* camera : Node::FindAll<Camera>()) {
        if (!(camera->CullingMask() >> node->Layer() & 1) ||
            (topmost && topmost->Depth() > camera->Depth()))
            continue;
        const Vector3 point = camera->WorldToScreenPoint(node->Position());
        if (point.z < camera->Near() || !camera->PixelRect().Contains({point.x, point.y}))
            continue;
        topmost = camera;
        place = {point.x, point.y};
    }
    if (!topmost)
        throw std::runtime_error(fmt::format("no camera shows node \"{}\"", path));
    return place;
}

ScriptAction Tap(Vector2 place) {
    return InTurn({[=] {
                       Report(ButtonPressed{0, place, {}});
                   },
                   [=] {
                       Report(ButtonReleased{0, place});
                   },
                   Nothing});
}

ScriptAction Drag(Vector2 from, Vector2 to, const ScriptValues& values) {
    const int frames = std::max(1, values.Whole("FRAMES"));
    const bool fling = values.Has("fling");
    Steps steps = {[=] { Report(ButtonPressed{0, from, {}}); }};
    for (int i = 1; i <= frames; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(frames);
        steps.push_back([=] { Report(PointerMoved{Vector2::Lerp(from, to, share)}); });
    }
    if (fling)
        steps.pop_back();  // The release is the last movement.
    else
        steps.insert(steps.end(), DragRestFrames, Nothing);
    steps.push_back([=] { Report(ButtonReleased{0, to}); });
    steps.push_back(Nothing);
    return InTurn(std::move(steps));
}

ScriptAction Pinch(const ScriptValues& values) {
    const Vector2 center = PlaceOf(values);
    const auto from = static_cast<float>(values.Number("FROM"));
    const auto to = static_cast<float>(values.Number("TO"));
    const int frames = std::max(1, values.Whole("FRAMES"));
    const auto both = [center](auto event, float distance) {
        for (const int finger : {0, 1}) {
            event.finger = finger;
            event.position = center + Vector2{(static_cast<float>(finger) - 0.5f) * distance, 0};
            Report(event);
        }
    };
    Steps steps = {[=] { both(FingerPressed{}, from); }};
    for (int i = 1; i <= frames; ++i) {
        const float share = static_cast<float>(i) / static_cast<float>(frames);
        steps.push_back([=] { both(FingerMoved{}, from + (to - from) * share); });
    }
    steps.insert(steps.end(), PinchRestFrames, Nothing);
    steps.push_back([=] { both(FingerReleased{}, to); });
    steps.push_back(Nothing);
    return InTurn(std::move(steps));
}

ScriptAction Wheel(const ScriptValues& values) {
    Report(WheelTurned{PlaceOf(values), static_cast<float>(values.Number("STEPS"))});
    return InTurn(Steps(WheelFrames, Nothing));
}

ScriptAction PressKey(const std::string& name) {
    const auto key = KeyNamed(name);
    if (!key)
        throw std::runtime_error(fmt::format("there is no key \"{}\"", name));
    return InTurn({[=] { Report(KeyPressed{*key, {}}); }, [=] { Report(KeyReleased{*key}); }});
}

ScriptAction Type(const std::string& text) {
    if (!ScreenTextFields::Current().WithKeyboard())
        throw std::runtime_error("no text field has the keyboard: tap one first");
    return InTurn({[=] { Report(TextTyped{text}); }});
}

const ScriptCommand Commands[] = {
    {"tap X Y", [](const ScriptValues& v) { return Tap(PlaceOf(v)); }},
    {"tap node PATH", [](const ScriptValues& v) { return Tap(PlaceOnScreen(v.Text("PATH"))); }},
    {"drag X Y X2 Y2 FRAMES [fling]",
     [](const ScriptValues& v) {
         const Vector2 to = {static_cast<float>(v.Number("X2")),
                             static_cast<float>(v.Number("Y2"))};
         return Drag(PlaceOf(v), to, v);
     }},
    {"drag node PATH DX DY FRAMES [fling]",
     [](const ScriptValues& v) {
         const Vector2 from = PlaceOnScreen(v.Text("PATH"));
         const Vector2 points = {static_cast<float>(v.Number("DX")),
                                 static_cast<float>(v.Number("DY"))};
         return Drag(from, from + points * Screen::PixelsPerPoint(), v);
     }},
    {"pinch X Y FROM TO FRAMES", Pinch},
    {"wheel X Y STEPS", Wheel},
    {"key NAME", [](const ScriptValues& v) { return PressKey(v.Text("NAME")); }},
    {"text TEXT", [](const ScriptValues& v) { return Type(v.Text("TEXT")); }},
};

}  // namespace

}  // namespace Engine
