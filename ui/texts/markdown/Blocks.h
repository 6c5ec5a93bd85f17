#pragma once

#include <memory>
#include <string>
#include <vector>

namespace Corvane::Markdown {

/// A paragraph, a headline or a row of a list. Its text has the tags <a> and <b> of `SpriteText`.
class IBlock {
public:
    virtual ~IBlock() = default;
    virtual const std::string& Text() const = 0;
    virtual void ReplaceText(std::string text) = 0;
};

using BlockPtr = std::unique_ptr<IBlock>;
using BlockList = std::vector<BlockPtr>;

class BaseBlock : public IBlock {
public:
    explicit BaseBlock(std::string text) : text_(std::move(text)) {}
    const std::string& Text() const override { return text_; }
    void ReplaceText(std::string text) override { text_ = std::move(text); }

private:
    std::string text_;
};

class TextBlock : public BaseBlock {
public:
    using BaseBlock::BaseBlock;
};

class HeaderBlock : public BaseBlock {
public:
    HeaderBlock(std::string text, int level) : BaseBlock(std::move(text)), level_(level) {}
    /// 1 to 6; 1 is the largest.
    int Level() const { return level_; }

private:
    int level_;
};

class OrderedListBlock : public BaseBlock {
public:
    OrderedListBlock(std::string text, int index) : BaseBlock(std::move(text)), index_(index) {}
    /// As it was written.
    int Index() const { return index_; }

private:
    int index_;
};

class UnorderedListBlock : public BaseBlock {
public:
    using BaseBlock::BaseBlock;
};

}  // namespace Corvane::Markdown
