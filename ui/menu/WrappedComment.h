#pragma once

#include <string>

#include "ui/toolkit/widgets/ListItem.h"

/// A comment of several lines below the text of a list's row.
namespace Corvane::Interface::Menu::WrappedComment {

/// `list` is the node of the list that the row lies in, `top` the points above the row's text.
void Show(ListItem& row, const std::string& comment, const Engine::Node* list, float top = 8);
/// To the list's present width.
void Wrap(ListItem& row, const Engine::Node* list);
/// Of the wrapped text, in points.
float Height(const ListItem& row);

}  // namespace Corvane::Interface::Menu::WrappedComment
