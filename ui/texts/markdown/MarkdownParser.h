#pragma once

#include <string>

#include "ui/texts/markdown/Blocks.h"

/// Turns the texts of news into blocks: headlines, lists of one-line rows, paragraphs, links and
/// bold words. That is all it knows of Markdown.
namespace Corvane::Markdown::MarkdownParser {

/// A text without words has no blocks.
BlockList Parse(const std::string& text);

}  // namespace Corvane::Markdown::MarkdownParser
