/*
 * Lays a row out as one line of text with a comment of several lines beneath it. Show sets both up
 * and wraps the comment. When the list's width changes, call Wrap again before reading Height,
 * since the line breaks decide how high the comment is.
 */
#include "ui/menu/WrappedComment.h"

#include "ui/menu/TextRow.h"
#include "ui/toolkit/controls/ControlExtensions.h"

namespace Corvane::Interface::Menu::WrappedComment {

namespace {

constexpr float TextHeight = 24;  // Points

SpriteText& Comment(const ListItem& row) {
    return ControlExtensions::NeedChild<SpriteText>(row, "Comment");
}

}  // namespace

void Show(ListItem& row, const std::string& comment, const Engine::Node* list, float top) {
    row.SetComment(comment);
    SpriteText& text = *row.TextControl();
    text.Anchor[1] = anchor::MAX_SIDE;
    text.DesignSize.y = TextHeight;
    text.BorderMax.y = top;
    text.BorderMin.y = 0;
    SpriteText& below = Comment(row);
    below.Anchor[1] = anchor::MAX_SIDE;
    // With the default top of 8 the comment starts at 32, right below the text.
    below.BorderMax.y = top + TextHeight;
    below.multiline = true;
    below.HasVerticalLimit = false;
    below.colorTag = "cellDarkTextColor";
    Wrap(row, list);
}

void Wrap(ListItem& row, const Engine::Node* list) {
    SpriteText& comment = Comment(row);
    // It ends where the row's right control begins.
    comment.SetExpectedWidth(TextRow::ListWidth(list, comment) - comment.BorderMin.x -
                             comment.BorderMax.x);
}

float Height(const ListItem& row) {
    return Comment(row).DesignSize.y;
}

}  // namespace Corvane::Interface::Menu::WrappedComment
