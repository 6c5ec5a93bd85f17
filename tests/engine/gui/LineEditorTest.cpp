/*
 * Drives the line editor with short strings of key letters and compares its text, cursor and
 * selection, written out as one string, with the expected one.
 */
#include "engine/gui/LineEditor.h"

#include <gtest/gtest.h>

#include "engine/text/CodePoints.h"

namespace Engine {
namespace {

/// The text with "|" at the cursor and "[", "]" around the selection.
std::string Show(const LineEditor& editor) {
    std::u32string text = editor.Text();
    if (!editor.HasSelection())
        return Text::FromCodePoints(text.insert(editor.Cursor(), U"|"));
    // The end goes in first, since a bracket at the start would shift the end by one. The cursor
    // itself isn't shown while there is a selection.
    text.insert(editor.SelectionEnd(), U"]");
    text.insert(editor.SelectionStart(), U"[");
    return Text::FromCodePoints(text);
}

TEST(LineEditor, Edits) {
    struct Case {
        const char* text;
        const char* keys;  // < > left, right; { } with Shift; h: home; b, d: delete; a: all
        const char* result;
    };
    // An arrow without Shift drops the selection and goes to its edge: "h}}>" selects "Ma" and
    // ends at "Ma|rs", not "Mar|s". Joined emoji, flags and a letter with its accent move and
    // vanish as one, though they are several code points. A line break becomes a space.
    const Case cases[] = {
        {"Mars", "", "Mars|"},        {"Mars", "<<b", "M|rs"},     {"Mars", "hd>", "a|rs"},
        {"Mars", "<{{b", "M|s"},      {"Mars", "h}}d", "|rs"},     {"Mars", "h}}>", "Ma|rs"},
        {"Mars", "{{<", "Ma|rs"},     {"Mars", "a+", "+|"},        {"Mars", "hb", "|Mars"},
        {"Mars", "d", "Mars|"},       {"x👩‍🚀", "b", "x|"}, {"xe\u0301", "<", "x|e\u0301"},
        {"👩‍🚀y", "hd", "|y"}, {"🇭🇺🇯🇵", "{", "🇭🇺[🇯🇵]"},     {"a\nb", "", "a b|"},
    };
    for (const Case& c : cases) {
        LineEditor editor;
        // Leaves the cursor at the end, as the rows without keys show, so "<<b" deletes the "a" of
        // "Mars".
        editor.SetText(Text::ToCodePoints(c.text));
        for (const char key : std::string_view(c.keys)) {
            switch (key) {
                case '<':
                    editor.Left(false);
                    break;
                case '>':
                    editor.Right(false);
                    break;
                case '{':
                    editor.Left(true);
                    break;
                case '}':
                    editor.Right(true);
                    break;
                case 'h':
                    editor.MoveTo(0);
                    break;
                case 'b':
                    editor.Backspace();
                    break;
                case 'd':
                    editor.Delete();
                    break;
                case 'a':
                    editor.SelectAll();
                    break;
                default:
                    // Other letters are typed as they are; "+" after "a" thus replaces the whole
                    // selected text.
                    editor.Insert(std::u32string(1, key));
            }
        }
        EXPECT_EQ(Show(editor), c.result) << c.text << " " << c.keys;
    }
}

}  // namespace
}  // namespace Engine
