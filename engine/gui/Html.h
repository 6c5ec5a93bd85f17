#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/gui/StyleSheet.h"

/// Pages as strangers write them, made such that litehtml can take them.
namespace Engine::Html {

/// A text as it stands in a page.
std::string Escape(std::string_view text);

/// Leaves out what a page never shows here. None: it is more than can be laid out.
std::optional<std::string> Clean(std::string_view html);

/// Simplifies the style sheets that stand in the page itself.
std::string SimplifyStyles(std::string html, StyleVariables& variables);

}  // namespace Engine::Html
