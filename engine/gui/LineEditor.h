#pragma once

#include <string>
#include <string_view>

namespace Engine {

/// One line of text that somebody edits: its cursor, and what is selected. Positions count code
/// points; they never lie inside a character that consists of several, and nothing removes a part
/// of one.
class LineEditor {
public:
    const std::u32string& Text() const { return text_; }
    /// The cursor goes to the end. Line breaks become blanks.
    void SetText(std::u32string_view text);

    int Cursor() const { return cursor_; }
    int SelectionStart() const { return std::min(cursor_, anchor_); }
    int SelectionEnd() const { return std::max(cursor_, anchor_); }
    bool HasSelection() const { return cursor_ != anchor_; }
    std::u32string_view Selection() const;

    /// `select`: the selection grows up to there instead of ending.
    void MoveTo(int position, bool select = false);
    void Left(bool select);
    void Right(bool select);
    void SelectAll();

    /// Takes the place of the selection.
    void Insert(std::u32string_view text);
    /// The selection, or else the character before or behind the cursor.
    void Backspace();
    void Delete();

private:
    void Remove(int start, int end);

    std::u32string text_;
    int cursor_ = 0;
    int anchor_ = 0;  // The other end of the selection.
};

}  // namespace Engine
