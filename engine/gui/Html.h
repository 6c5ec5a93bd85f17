#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/gui/StyleSheet.h"

/// Pages as strangers write them, made such that litehtml can take them.
namespace Engine::Html {

/// A text as it stands in a page.
std::string Escape(std::string_view text);

/// Leaves out what a page never shows here, and simplifies the style sheets that stand in it. None:
/// it is more than can be laid out.
std::optional<std::string> Clean(std::string_view html, StyleVariables& variables);

}  // namespace Engine::Html
