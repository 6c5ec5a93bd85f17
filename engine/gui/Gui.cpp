#include "engine/gui/Gui.h"

#include "engine/assets/Resources.h"
#include "engine/gui/ScreenPainter.h"
#include "engine/gui/ScreenTextField.h"
#include "engine/input/Input.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"

namespace Engine::Gui {

namespace {

constexpr int FontSize = 14;
constexpr Color BoxColor = {0, 0, 0, 0.5f};
constexpr Color ButtonColor = {0.25f, 0.25f, 0.25f, 0.8f};
constexpr Color PressedColor = {0.5f, 0.5f, 0.5f, 0.8f};

/// The text fields of a frame, in the order of their calls.
struct Field {
    std::unique_ptr<ScreenTextField> field;
    std::string given;  // What the caller was told last.
};
struct State {
    std::vector<Field> fields;
    size_t used = 0;
    Vector2 pressedAt;
};

State& Current() {
    static auto& state = Application::PerRun<State>();
    return state;
}

void EndFrame() {
    State& state = Current();
    state.fields.resize(std::min(state.fields.size(), state.used));
    state.used = 0;
}

void BeginFrame() {
    if (Input::TouchCount() > 0 && Input::GetTouch(0).Phase == TouchPhase::Began)
        Current().pressedAt = Input::GetTouch(0).Position;
}

const bool joined =
    Runtime::AtStep(FrameStep::Gui, EndFrame) && Runtime::AtStep(FrameStep::Cameras, BeginFrame);

/// From the upper left corner to the lower left one, or back.
Rect Turned(const Rect& rect) {
    return {rect.x, static_cast<float>(Screen::Height()) - rect.yMax(), rect.width, rect.height};
}

void Draw(const Rect& area, const std::string& text, const Color& background) {
    ScreenPainter::Fill(area, background);
    TextStyle style;
    style.Font = Resources::Load<Font>("Fonts/Sans");
    style.FontSize = FontSize;
    const TextLayout layout(text, style);
    const Vector2 size = layout.Size();
    ScreenPainter::DrawText(layout, style,
                            {area.Center().x - size.x / 2, area.Center().y + size.y / 2},
                            Color::White, area);
}

}  // namespace

void Box(const Rect& rect, const std::string& text) {
    Draw(Turned(rect), text, BoxColor);
}

bool Button(const Rect& rect, const std::string& text) {
    const Rect area = Turned(rect);
    const bool held = Input::TouchCount() == 1 && area.Contains(Current().pressedAt) &&
                      area.Contains(Input::GetTouch(0).Position);
    Draw(area, text, held ? PressedColor : ButtonColor);
    return held && Input::GetTouch(0).Phase == TouchPhase::Ended;
}

std::string TextField(const Rect& rect, const std::string& text, const GuiTextStyle& style) {
    State& state = Current();
    if (state.used == state.fields.size())
        state.fields.push_back({std::make_unique<ScreenTextField>(nullptr), ""});
    Field& entry = state.fields[state.used++];
    ScreenTextField& field = *entry.field;
    if (text != entry.given)
        field.SetText(text);

    const Rect area = Turned(rect);
    field.SetMargins(
        static_cast<int>(area.xMin()), Screen::Height() - static_cast<int>(area.yMax()),
        Screen::Width() - static_cast<int>(area.xMax()), static_cast<int>(area.yMin()));
    field.SetTextPixels(style.FontSize);
    field.SetColor(style.Color.r, style.Color.g, style.Color.b, style.Color.a);
    return entry.given = field.GetText();
}

}  // namespace Engine::Gui
