/*
 * Edits and draws a single line of text. Presses, keys and typed text come from ScreenTextFields,
 * which also knows who has the keyboard; they change the editor, and new text goes on to a
 * reporter that calls the owner from a pool thread. Text still being composed is kept apart from
 * the editor's and joins it only for drawing. Positions count code points inside, but UTF-16 units
 * towards the owner.
 */
#include "engine/gui/ScreenTextField.h"

#include <condition_variable>

#include "engine/assets/Resources.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/core/ThreadPool.h"
#include "engine/gui/ScreenPainter.h"
#include "engine/gui/ScreenTextFields.h"
#include "engine/input/Clipboard.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/TimeState.h"
#include "engine/text/CodePoints.h"

namespace Engine {

namespace {

constexpr float SelectionAlpha = 0.3f;
constexpr double BlinkTime = 0.5;  // Seconds that the cursor shows, and then doesn't.

// Characters above 0xFFFF take two units: behind an "a" and an emoji, position 2 becomes unit 3.
int ToUtf16(std::u32string_view text, int position) {
    int units = 0;
    for (const char32_t c : text.substr(0, position))
        units += c > 0xFFFF ? 2 : 1;
    return units;
}

// Stops at the end of the text. A count that ends in the middle of a pair goes past the whole
// character: one unit into an emoji gives position 1.
int FromUtf16(std::u32string_view text, int units) {
    int position = 0;
    for (; position < static_cast<int>(text.size()) && units > 0; ++position)
        units -= text[position] > 0xFFFF ? 2 : 1;
    return position;
}

}  // namespace

/// Tells the field's owner about changes, one after the other, on another thread.
class ScreenTextField::Reporter : public std::enable_shared_from_this<Reporter> {
public:
    explicit Reporter(TextChanged changed) : changed_(std::move(changed)) {}

    // At most one `Run` is under way, so texts arrive in order. `Run` finds the queue empty and
    // clears `running_` under one lock, so a text added meanwhile can't be left lying. The task
    // shares ownership of the reporter, which may thus outlive its field.
    void Add(std::string text) {
        std::unique_lock lock(mutex_);
        texts_.push_back(std::move(text));
        if (!std::exchange(running_, true))
            ThreadPool::Run([self = shared_from_this()] { self->Run(); });
        // Runs with a fixed frame time are the same each time.
        if (TimeState::Current().IsFixed())
            idle_.wait(lock, [&] { return !running_; });
    }

    /// A call that has begun may still go on.
    void End() {
        const std::scoped_lock lock(mutex_);
        texts_.clear();
    }

private:
    void Run() {
        std::unique_lock lock(mutex_);
        while (!texts_.empty()) {
            const std::string text = std::move(texts_.front());
            texts_.pop_front();
            // The owner may take his time: `Add` and `End` need the lock meanwhile.
            lock.unlock();
            // An exception that got out would leave `running_` set, and no later text would be
            // reported.
            try {
                changed_(text);
            } catch (...) {
                Log::CurrentException("ScreenTextField");
            }
            lock.lock();
        }
        running_ = false;
        idle_.notify_all();
    }

    const TextChanged changed_;
    std::mutex mutex_;
    std::condition_variable idle_;
    std::deque<std::string> texts_;
    bool running_ = false;
};

ScreenTextField::ScreenTextField(TextChanged changed) {
    if (changed)
        reporter_ = std::make_shared<Reporter>(std::move(changed));
    ScreenTextFields::Current().Add(*this);
}

// Off the list first, so that neither events nor drawing reach a field that is going away. Texts
// not yet reported are dropped.
ScreenTextField::~ScreenTextField() {
    ScreenTextFields::Current().Remove(*this);
    if (reporter_)
        reporter_->End();
}

void ScreenTextField::SetMargins(int left, int top, int right, int bottom) {
    margins_ = {left, top, right, bottom};
}

void ScreenTextField::SetVisibility(bool visible) {
    visible_ = visible;
    if (!visible && HasKeyboard())
        ScreenTextFields::Current().GiveKeyboard(nullptr);
}

bool ScreenTextField::HasKeyboard() {
    return ScreenTextFields::Current().WithKeyboard() == this;
}

void ScreenTextField::TakeKeyboard() {
    editor_.SelectAll();
    ScreenTextFields::Current().GiveKeyboard(this);
}

std::string ScreenTextField::GetText() {
    return Text::FromCodePoints(editor_.Text());
}

// The owner is told of this change too, though it may be his own.
void ScreenTextField::SetText(const std::string& text) {
    editor_.SetText(Text::ToCodePoints(text));
    Report();
}

void ScreenTextField::SetText(const std::string& text, int cursor) {
    editor_.SetText(Text::ToCodePoints(text));
    // Converted only after the new text is in, because the units are counted along it.
    editor_.MoveTo(FromUtf16(editor_.Text(), cursor));
    Report();
}

int ScreenTextField::GetSelectionStart() {
    return ToUtf16(editor_.Text(), editor_.SelectionStart());
}

int ScreenTextField::GetSelectionEnd() {
    return ToUtf16(editor_.Text(), editor_.SelectionEnd());
}

void ScreenTextField::Report() {
    if (reporter_)
        reporter_->Add(GetText());
}

// Margins count inwards from each edge while y runs upwards: on a screen 600 high, a top margin of
// 100 puts the upper edge at 500.
Rect ScreenTextField::Area() const {
    return Rect::MinMax(static_cast<float>(margins_.left), static_cast<float>(margins_.bottom),
                        static_cast<float>(Screen::Width() - margins_.right),
                        static_cast<float>(Screen::Height() - margins_.top));
}

TextStyle ScreenTextField::Style() const {
    TextStyle style;
    style.Font = Resources::Load<Font>("Fonts/Sans");
    // A size in pixels wins over one in points. 20 points at 1.5 pixels each give 30.
    style.FontSize =
        pixels_ ? pixels_ : static_cast<int>(std::lround(points_ * Screen::PixelsPerPoint()));
    style.FontSize = std::max(1, style.FontSize);
    return style;
}

// With "abcd", the cursor behind "b" and "x" being composed, this gives "abxcd"; the editor's own
// text stays as it is.
std::u32string ScreenTextField::ShownText() const {
    std::u32string text = editor_.Text();
    return text.insert(editor_.Cursor(), composition_);
}

// Compares the places of the cursor before, between and behind the characters, so a press on the
// right half of one lands behind it. With places at 0, 10 and 20, a press at 14 gives 1 and one at
// 16 gives 2. At equal distance the earlier one wins.
int ScreenTextField::PositionAt(float x) const {
    const TextLayout layout(editor_.Text(), Style());
    const float inText = x - Area().x + scroll_;
    int nearest = 0;
    for (int i = 1; i <= layout.Length(); ++i) {
        if (std::abs(layout.Cursor(i).x - inText) < std::abs(layout.Cursor(nearest).x - inText))
            nearest = i;
    }
    return nearest;
}

void ScreenTextField::Press(Vector2 position, bool select) {
    editor_.MoveTo(PositionAt(position.x), select);
}

void ScreenTextField::Drag(Vector2 position) {
    editor_.MoveTo(PositionAt(position.x), true);
}

void ScreenTextField::PressKey(Key key, InputEvents::Modifiers modifiers) {
    // With control held, the keys below don't edit or move.
    if (modifiers.control)
        return Shortcut(key);
    switch (key) {
        case Key::Left:
            return editor_.Left(modifiers.shift);
        case Key::Right:
            return editor_.Right(modifiers.shift);
        case Key::Home:
            return editor_.MoveTo(0, modifiers.shift);
        case Key::End:
            return editor_.MoveTo(static_cast<int>(editor_.Text().size()), modifiers.shift);
        case Key::Backspace:
            editor_.Backspace();
            // Reported even when there was nothing to delete.
            return Report();
        case Key::Delete:
            editor_.Delete();
            return Report();
        case Key::Return:
        case Key::KeypadEnter:
            return ScreenTextFields::Current().GiveKeyboard(nullptr);
        default:
            return;
    }
}

void ScreenTextField::Shortcut(Key key) {
    const bool copies = key == Key::C || key == Key::X;
    if (copies && editor_.HasSelection())
        Clipboard::Set(Text::FromCodePoints(editor_.Selection()));
    if (key == Key::A)
        editor_.SelectAll();
    if (key == Key::V)
        Type(Clipboard::Get());
    // X has already copied above, so the selection may go now. Without a selection neither
    // clipboard nor text changes.
    if (key == Key::X && editor_.HasSelection()) {
        editor_.Delete();
        Report();
    }
}

// Finished text takes the place of what was being composed. An empty one only ends the
// composition, without a report.
void ScreenTextField::Type(const std::string& text) {
    composition_.clear();
    if (text.empty())
        return;
    editor_.Insert(Text::ToCodePoints(text));
    Report();
}

void ScreenTextField::Compose(const std::string& text) {
    composition_ = Text::ToCodePoints(text);
}

// The first clamp brings the cursor into view, the second leaves no gap behind a text that got
// shorter. With room for 100, a text of 250 and the cursor at 180, a scroll of 0 becomes 80. If
// the text then shrinks to 120 with the cursor at its end, it becomes 20.
void ScreenTextField::ScrollToCursor(float cursor, float width, float room) {
    scroll_ = std::clamp(scroll_, cursor - room, cursor);
    scroll_ = std::clamp(scroll_, 0.0f, std::max(0.0f, width - room));
}

void ScreenTextField::Draw() {
    const Rect area = Area();
    const TextStyle style = Style();
    const std::u32string text = ShownText();
    const TextLayout layout(text, style);
    const int composed = static_cast<int>(composition_.size());
    // The cursor stands behind the composed text, which the editor doesn't know of.
    const int cursor = editor_.Cursor() + composed;
    const float thickness = std::max(1.0f, std::round(static_cast<float>(style.FontSize) / 16));
    // Keeps a strip free in which the cursor shows behind the last character.
    const float room = std::max(0.0f, area.width - thickness);
    ScrollToCursor(layout.Cursor(cursor).x, layout.Size().x, room);

    const float bottom = std::round(area.Center().y - layout.LineHeight() / 2);
    // Takes places in the text, moves them by the scroll and cuts them to the field. A range that
    // lies wholly outside ends up with right before left, and `Fill` draws nothing.
    const auto fill = [&](float from, float to, float height, float alpha) {
        const float left = std::max(area.xMin(), std::round(area.x + from - scroll_));
        const float right = std::min(area.xMax(), std::round(area.x + to - scroll_));
        ScreenPainter::Fill(Rect::MinMax(left, bottom, right, bottom + height),
                            color_.WithAlpha(color_.a * alpha));
    };
    // Composed text gets a line under it, and the selection isn't shown meanwhile.
    if (composed)
        fill(layout.Cursor(editor_.Cursor()).x, layout.Cursor(cursor).x, thickness, 1);
    else if (editor_.HasSelection())
        fill(layout.Cursor(editor_.SelectionStart()).x, layout.Cursor(editor_.SelectionEnd()).x,
             layout.LineHeight(), SelectionAlpha);
    ScreenPainter::DrawText(layout, style, {area.x - scroll_, bottom + layout.LineHeight()}, color_,
                            area);
    // At 7.3 seconds the remainder is 0.3 and the cursor shows, at 7.7 it doesn't. The clock is
    // the same for all fields and doesn't start anew with a key.
    const bool blinkedOut = std::fmod(TimeState::Current().Real(), 2 * BlinkTime) > BlinkTime;
    if (HasKeyboard() && !blinkedOut)
        fill(layout.Cursor(cursor).x, layout.Cursor(cursor).x + thickness, layout.LineHeight(), 1);
}

}  // namespace Engine
