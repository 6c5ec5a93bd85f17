#include "ui/texts/markdown/BlockParsers.h"

#include <algorithm>
#include <charconv>
#include <optional>

#include "ui/texts/markdown/Pattern.h"

namespace Corvane::Markdown {

namespace {

constexpr int TabWidth = 4;
constexpr int NestDepth = 6;  // Brackets in brackets in a link

BlockList Just(BlockPtr block) {
    BlockList list;
    list.push_back(std::move(block));
    return list;
}

bool IsText(const IBlock& block) {
    return dynamic_cast<const TextBlock*>(&block);
}

void AddText(std::string text, BlockList& list) {
    if (!text.empty())
        list.push_back(std::make_unique<TextBlock>(std::move(text)));
}

/// A line that grows by characters and knows its width.
class Line {
public:
    void Add(char c) {
        text_ += c;
        const bool continues = (static_cast<unsigned char>(c) & 0xC0) == 0x80;
        width_ += !continues;
        isBlank_ = isBlank_ && c == ' ';
    }
    void AddTab() {
        do
            Add(' ');
        while (width_ % TabWidth != 0);
    }
    /// Without the text when it is all blanks.
    void MoveTo(std::string& result) {
        if (!isBlank_)
            result += text_;
        *this = {};
    }

private:
    std::string text_;
    int width_ = 0;
    bool isBlank_ = true;
};

std::string Normalized(const std::string& text) {
    constexpr char Substitute = 26;  // Some editors end their files with it.
    std::string result;
    Line line;
    for (size_t i = 0; i < text.size(); ++i) {
        const char c = text[i];
        const bool isLast = i + 1 == text.size();
        if (c == '\r' && (isLast || text[i + 1] == '\n'))
            continue;
        if (c == '\n' || c == '\r') {
            line.MoveTo(result);
            result += '\n';
        } else if (c == '\t') {
            line.AddTab();
        } else if (c != Substitute) {
            line.Add(c);
        }
    }
    line.MoveTo(result);
    return result + "\n\n\n";
}

std::optional<int> NumberOf(std::string_view digits) {
    int number = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), number);
    if (error != std::errc() || end != digits.data() + digits.size())
        return std::nullopt;
    return number;
}

/// "word" of the marker "-", or null when the number of "99999999999." is too large.
BlockPtr MakeRow(std::string text, std::string_view marker) {
    if (marker.find_first_of("*+-") != std::string_view::npos)
        return std::make_unique<UnorderedListBlock>(std::move(text));
    marker.remove_suffix(1);
    const auto index = NumberOf(marker);
    return index ? std::make_unique<OrderedListBlock>(std::move(text), *index) : nullptr;
}

std::string Repeated(std::string_view text, int times) {
    std::string result;
    for (int i = 0; i < times; ++i)
        result += text;
    return result;
}

/// [text](address "title"); groups: 2 text, 3 address, 6 title.
Pattern MakeLinkPattern() {
    const std::string inBrackets =
        Repeated(R"((?>[^\[\]]+|\[)", NestDepth) + Repeated(R"(\])*)", NestDepth);
    const std::string inParentheses =
        Repeated(R"((?>[^()\s]+|\()", NestDepth) + Repeated(R"(\))*)", NestDepth);
    return Pattern(R"((\[()" + inBrackets + R"()\]\([ ]*()" + inParentheses +
                   R"()[ ]*((['"])(.*?)\5[ ]*)?\)))");
}

std::string EncodeTitle(std::string_view title) {
    std::string result;
    for (const char c : title) {
        switch (c) {
            case '<':
                result += "&lt;";
                break;
            case '>':
                result += "&gt;";
                break;
            case '"':
                result += "&quot;";
                break;
            case '\'':
                result += "&#39;";
                break;
            default:
                result += c;
        }
    }
    return result;
}

std::string MakeAnchor(const Pattern::Match& link) {
    std::string address(link.groups[3]);
    if (address.size() > 1 && address.front() == '<' && address.back() == '>')
        address = address.substr(1, address.size() - 2);
    std::string anchor = "<a href=\"" + address + "\"";
    if (!link.groups[6].empty())
        anchor += " title=\"" + EncodeTitle(link.groups[6]) + "\"";
    return anchor + ">" + (link.groups[2].empty() ? address : std::string(link.groups[2])) + "</a>";
}

/// One kind of mark or both, with the text up to the next one where there is one; groups: 1 mark,
/// 3 text.
Pattern MakeBoldPattern(const std::string& marks) {
    return Pattern("(" + marks + R"()(?=\S)((.+?[*_]*)(?<=\S)\1)?)", Pattern::SingleLine);
}

std::string WithBold(const std::string& text) {
    static const Pattern both = MakeBoldPattern(R"(\*\*|__)"), stars = MakeBoldPattern(R"(\*\*)"),
                         lines = MakeBoldPattern("__");
    const Pattern* marks = &both;
    std::string result;
    size_t done = 0;
    while (const auto match = marks ? marks->Find(text, done) : std::nullopt) {
        result.append(text, done, match->begin - done);
        done = match->end;
        if (!match->groups[3].empty()) {
            result += "<b>" + std::string(match->groups[3]) + "</b>";
            continue;
        }
        // Later ones of its kind have no end either: looking for it each time can take minutes.
        result += match->groups[1];
        marks = marks != &both ? nullptr : match->groups[1] == "__" ? &stars : &lines;
    }
    return result.append(text, done);
}

}  // namespace

BlockList NormalizeParser::Parse(BlockPtr block) const {
    block->ReplaceText(Normalized(block->Text()));
    return Just(std::move(block));
}

BlockList HeaderParser::Parse(BlockPtr block) const {
    static const Pattern header(R"(^(#{1,6})[ ]+(.+?)[ ]*#*\n+)", Pattern::MultiLine);
    if (!IsText(*block))
        return Just(std::move(block));
    BlockList list;
    const std::string& text = block->Text();
    size_t done = 0;
    while (const auto match = header.Find(text, done)) {
        AddText(text.substr(done, match->begin - done), list);
        list.push_back(std::make_unique<HeaderBlock>(std::string(match->groups[2]),
                                                     int(match->groups[1].size())));
        done = match->end;
    }
    AddText(text.substr(done), list);
    return list;
}

BlockList ListParser::Parse(BlockPtr block) const {
    // Groups: 1 the line, 2 what stands before its text, 3 the marker.
    static const Pattern row(R"((?:(?<=\n)|\G\n?)(([ ]{0,3}([*+-]|\d+[.])[ ]+)(?s:.+?)$))",
                             Pattern::MultiLine);
    if (!IsText(*block))
        return Just(std::move(block));
    BlockList list;
    const std::string& text = block->Text();
    size_t told = 0, done = 0;  // What lies between them is no row.
    while (const auto match = row.Find(text, done)) {
        done = match->end;
        BlockPtr item = MakeRow(std::string(match->groups[1].substr(match->groups[2].size())),
                                match->groups[3]);
        if (!item)
            continue;
        AddText(text.substr(told, match->begin - told), list);
        list.push_back(std::move(item));
        told = done;
    }
    AddText(text.substr(told), list);
    return list;
}

BlockList LeadingParser::Parse(BlockPtr block) const {
    if (!IsText(*block))
        return Just(std::move(block));
    const std::string& text = block->Text();
    std::string result;
    for (size_t begin = text.find_first_not_of('\n'); begin < text.size();) {
        const size_t end = std::min(text.find("\n\n", begin), text.size());
        std::string paragraph = text.substr(begin, end - begin);
        paragraph.erase(0, paragraph.find_first_not_of(' '));
        if (end == text.size() && paragraph.ends_with('\n'))
            paragraph.pop_back();
        result += (result.empty() ? "" : "\n\n") + paragraph;
        begin = text.find_first_not_of('\n', end);
    }
    if (result.empty())
        return {};
    block->ReplaceText(std::move(result));
    return Just(std::move(block));
}

BlockList LinkParser::Parse(BlockPtr block) const {
    static const Pattern link = MakeLinkPattern();
    if (block->Text().find('[') != std::string::npos)
        block->ReplaceText(link.Replace(block->Text(), MakeAnchor));
    return Just(std::move(block));
}

BlockList BoldParser::Parse(BlockPtr block) const {
    block->ReplaceText(WithBold(block->Text()));
    return Just(std::move(block));
}

}  // namespace Corvane::Markdown
