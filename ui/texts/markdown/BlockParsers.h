#pragma once

#include "ui/texts/markdown/Blocks.h"

namespace Corvane::Markdown {

/// One step from a raw text to blocks: what it returns takes the place of the given block.
class IBlockParser {
public:
    virtual ~IBlockParser() = default;
    virtual BlockList Parse(BlockPtr block) const = 0;
};

/// Tabs become blanks, line feeds the only line ends, and lines of blanks empty.
class NormalizeParser : public IBlockParser {
public:
    BlockList Parse(BlockPtr block) const override;
};

/// "## Title" in texts.
class HeaderParser : public IBlockParser {
public:
    BlockList Parse(BlockPtr block) const override;
};

/// "- word" and "3. word" in texts; each row is one line.
class ListParser : public IBlockParser {
public:
    BlockList Parse(BlockPtr block) const override;
};

/// Leaves one empty line between the paragraphs of a text, and no text without any.
class LeadingParser : public IBlockParser {
public:
    BlockList Parse(BlockPtr block) const override;
};

/// "[Saturn](kelvara2://…)"
class LinkParser : public IBlockParser {
public:
    BlockList Parse(BlockPtr block) const override;
};

/// "**very**" and "__very__"
class BoldParser : public IBlockParser {
public:
    BlockList Parse(BlockPtr block) const override;
};

}  // namespace Corvane::Markdown
