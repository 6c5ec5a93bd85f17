#include "ui/texts/markdown/MarkdownParser.h"

#include <algorithm>
#include <iterator>

#include "ui/texts/markdown/BlockParsers.h"

namespace Corvane::Markdown::MarkdownParser {

namespace {

BlockList ParseBlocks(BlockList blocks) {
    static const NormalizeParser normalize;
    static const HeaderParser header;
    static const ListParser list;
    static const LeadingParser leading;
    static const LinkParser link;
    static const BoldParser bold;
    static const IBlockParser* const BlockParsers[] = {&normalize, &header, &list,
                                                       &leading,   &link,   &bold};
    for (const IBlockParser* parser : BlockParsers) {
        BlockList results;
        for (BlockPtr& block : blocks)
            std::ranges::move(parser->Parse(std::move(block)), std::back_inserter(results));
        blocks = std::move(results);
    }
    return blocks;
}

}  // namespace

BlockList Parse(const std::string& text) {
    if (text.empty())
        return {};
    BlockList blocks;
    blocks.push_back(std::make_unique<TextBlock>(text));
    return ParseBlocks(std::move(blocks));
}

}  // namespace Corvane::Markdown::MarkdownParser
