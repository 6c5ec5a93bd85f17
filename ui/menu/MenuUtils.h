#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/JsonForward.h"
#include "ui/menu/IMenuItem.h"

/// Rows as the menu's description has them: objects whose member "type" says what they are.
namespace Corvane::Interface::Menu::MenuUtils {

/// Null: somebody else makes this row. The type is empty where there is none.
using Creator = std::function<std::shared_ptr<IMenuItem>(const std::string& type, const Json& row)>;

/// Asked first for each row. Empties itself when the layer ends.
Creator& CustomCreator();

/// The string table of all texts of the menu; empty stands for "main".
inline const std::string LocalizationTag;
/// The text of a key of that table.
std::string Text(const std::string& key);

/// None unless there is a string.
std::optional<std::string> GetString(const Json& row, const std::string& key);
/// Numbers count as true unless they are 0, and "true" may be a string. All else is false.
bool GetBool(const Json& row, const std::string& key);

/// Null: the row is left out. Throws an ArgumentError for a type that doesn't exist.
std::shared_ptr<IMenuItem> CreateItem(const Json& row);

}  // namespace Corvane::Interface::Menu::MenuUtils
