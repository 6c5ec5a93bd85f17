#include "engine/gui/LineEditor.h"

#include "engine/text/CodePoints.h"

namespace Engine {

namespace {

std::u32string OneLine(std::u32string_view text) {
    std::u32string line(text);
    std::replace_if(
        line.begin(), line.end(), [](char32_t c) { return c < 0x20 || c == 0x7F; }, U' ');
    return line;
}

}  // namespace

void LineEditor::SetText(std::u32string_view text) {
    text_ = OneLine(text);
    MoveTo(static_cast<int>(text_.size()));
}

std::u32string_view LineEditor::Selection() const {
    return std::u32string_view(text_).substr(SelectionStart(), SelectionEnd() - SelectionStart());
}

void LineEditor::MoveTo(int position, bool select) {
    cursor_ = Text::GraphemeStart(text_, position);
    if (!select)
        anchor_ = cursor_;
}

void LineEditor::Left(bool select) {
    const bool leavesSelection = HasSelection() && !select;
    MoveTo(leavesSelection ? SelectionStart() : cursor_ - 1, select);
}

void LineEditor::Right(bool select) {
    const bool leavesSelection = HasSelection() && !select;
    MoveTo(leavesSelection ? SelectionEnd() : Text::GraphemeEnd(text_, cursor_), select);
}

void LineEditor::SelectAll() {
    MoveTo(0);
    MoveTo(static_cast<int>(text_.size()), true);
}

void LineEditor::Insert(std::u32string_view text) {
    const int start = SelectionStart();
    Remove(start, SelectionEnd());
    const std::u32string line = OneLine(text);
    text_.insert(start, line);
    // An accent that was put in joins the letter before it.
    const int end = start + static_cast<int>(line.size());
    MoveTo(end == 0 ? 0 : Text::GraphemeEnd(text_, end - 1));
}

void LineEditor::Backspace() {
    if (!HasSelection())
        MoveTo(cursor_ - 1, true);
    Remove(SelectionStart(), SelectionEnd());
}

void LineEditor::Delete() {
    if (!HasSelection())
        MoveTo(Text::GraphemeEnd(text_, cursor_), true);
    Remove(SelectionStart(), SelectionEnd());
}

void LineEditor::Remove(int start, int end) {
    text_.erase(start, end - start);
    MoveTo(start);
}

}  // namespace Engine
