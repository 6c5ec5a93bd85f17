#include "engine/text/RichText.h"

namespace Engine {

namespace {

constexpr int LargestSize = 1000;

enum class TagKind { Bold, Italic, Size, Color, Material, Quad };

struct Tag {
    TagKind kind;
    int length;
    bool closes = false;
    int size = 0;
    Color32 color;
};

std::optional<uint32_t> ParseNumber(std::u32string_view digits, int base) {
    const std::string plain(digits.begin(), digits.end());
    uint32_t value = 0;
    const auto [end, error] =
        std::from_chars(plain.data(), plain.data() + plain.size(), value, base);
    if (error != std::errc() || end != plain.data() + plain.size())
        return std::nullopt;
    return value;
}

std::optional<Color32> ParseColor(std::u32string_view digits) {
    const auto value = ParseNumber(digits, 16);
    if (!value || (digits.size() != 6 && digits.size() != 8))
        return std::nullopt;
    const uint32_t rgba = digits.size() == 8 ? *value : *value << 8 | 0xFF;
    return Color32{static_cast<uint8_t>(rgba >> 24), static_cast<uint8_t>(rgba >> 16),
                   static_cast<uint8_t>(rgba >> 8), static_cast<uint8_t>(rgba)};
}

/// Finds the ends of tags. A text full of unfinished ones is still read once only.
class TagEnds {
public:
    explicit TagEnds(std::u32string_view text) : text_(text) {}

    /// Behind the next `end` after position i, counted from there; 0 when there is none.
    int After(size_t i, std::u32string_view end) {
        size_t& known = end.size() == 1 ? bracket_ : slash_;
        if (known != std::u32string_view::npos && known <= i)
            known = text_.find(end, i);
        return known == std::u32string_view::npos ? 0 : static_cast<int>(known + end.size() - i);
    }

private:
    std::u32string_view text_;
    size_t bracket_ = 0;  // ">"
    size_t slash_ = 0;    // "/>"
};

/// The tag that begins at position i.
std::optional<Tag> ReadTag(std::u32string_view whole, size_t i, TagEnds& ends) {
    const std::u32string_view text = whole.substr(i);
    static constexpr std::tuple<std::u32string_view, TagKind, bool> Fixed[] = {
        {U"<b>", TagKind::Bold, false},           {U"<i>", TagKind::Italic, false},
        {U"</b>", TagKind::Bold, true},           {U"</i>", TagKind::Italic, true},
        {U"</size>", TagKind::Size, true},        {U"</color>", TagKind::Color, true},
        {U"</material>", TagKind::Material, true}};
    for (const auto& [name, kind, closes] : Fixed) {
        if (text.starts_with(name))
            return Tag{kind, static_cast<int>(name.size()), closes, 0, {}};
    }

    static constexpr std::u32string_view Quad = U"<quad", Material = U"<material", Size = U"<size=",
                                         Color = U"<color=#";
    const auto endingWith = [&](std::u32string_view end) { return ends.After(i, end); };
    const auto valueAfter = [&](std::u32string_view name, int length) {
        return text.substr(name.size(), length - 1 - name.size());
    };
    if (text.starts_with(Quad)) {
        if (const int length = endingWith(U"/>"))
            return Tag{TagKind::Quad, length, false, 0, {}};
    } else if (text.starts_with(Material)) {
        if (const int length = endingWith(U">"))
            return Tag{TagKind::Material, length, false, 0, {}};
    } else if (text.starts_with(Size)) {
        const int length = endingWith(U">");
        const auto size = length ? ParseNumber(valueAfter(Size, length), 10) : std::nullopt;
        if (size && *size > 0)
            return Tag{TagKind::Size,
                       length,
                       false,
                       static_cast<int>(std::min<uint32_t>(*size, LargestSize)),
                       {}};
    } else if (text.starts_with(Color)) {
        const int length = endingWith(U">");
        if (const auto color = length ? ParseColor(valueAfter(Color, length)) : std::nullopt)
            return Tag{TagKind::Color, length, false, 0, *color};
    }
    return std::nullopt;
}

/// The tags that are open at some place of the text. Of each kind the latest counts.
class OpenTags {
public:
    explicit OpenTags(float scale) : scale_(scale) {}

    /// False for a closer without opener.
    bool Fits(const Tag& tag) const { return !tag.closes || IsOpen(tag.kind); }

    void Take(const Tag& tag) {
        if (tag.closes)
            open_[static_cast<size_t>(tag.kind)].pop_back();
        else
            open_[static_cast<size_t>(tag.kind)].push_back(tag);
    }

    void Apply(StyledRun& run) const {
        const bool bold = IsOpen(TagKind::Bold) || run.style == FontStyle::Bold ||
                          run.style == FontStyle::BoldAndItalic;
        const bool italic = IsOpen(TagKind::Italic) || run.style == FontStyle::Italic ||
                            run.style == FontStyle::BoldAndItalic;
        run.style = bold ? (italic ? FontStyle::BoldAndItalic : FontStyle::Bold)
                         : (italic ? FontStyle::Italic : FontStyle::Normal);
        if (IsOpen(TagKind::Size))
            run.size =
                static_cast<int>(std::clamp(static_cast<float>(Latest(TagKind::Size).size) * scale_,
                                            1.0f, static_cast<float>(LargestSize)));
        if (IsOpen(TagKind::Color))
            run.color = Latest(TagKind::Color).color;
    }

private:
    bool IsOpen(TagKind kind) const { return !open_[static_cast<size_t>(kind)].empty(); }
    const Tag& Latest(TagKind kind) const { return open_[static_cast<size_t>(kind)].back(); }

    float scale_;
    std::array<std::vector<Tag>, 6> open_;  // By TagKind
};

}  // namespace

std::vector<StyledRun> ParseRichText(std::u32string_view text, int size, FontStyle style,
                                     float tagScale) {
    std::vector<StyledRun> runs;
    OpenTags open(tagScale);
    TagEnds ends(text);
    const auto add = [&](size_t start, size_t end, bool isTag) {
        if (start == end)
            return;
        StyledRun run{
            static_cast<int>(start), static_cast<int>(end - start), isTag, size, style, {}};
        open.Apply(run);
        runs.push_back(run);
    };

    size_t plain = 0;  // Where the text after the last tag begins.
    for (size_t i = text.find(U'<'); i != std::u32string_view::npos; i = text.find(U'<', i)) {
        const auto tag = ReadTag(text, i, ends);
        if (!tag || !open.Fits(*tag)) {
            ++i;
            continue;
        }
        add(plain, i, false);
        open.Take(*tag);
        add(i, i + tag->length, true);
        i += tag->length;
        plain = i;
    }
    add(plain, text.size(), false);
    return runs;
}

}  // namespace Engine
