/*
 * Reads a text once from left to right, drops the link tags and marks the characters of the style
 * tags that stay. `Run` goes from one "<" to the next, and `ReadTag` finds out what begins there
 * and how much to pass over. Opened tags wait on a stack, where only the innermost one can be
 * closed. Running counts of tag characters turn places in the source into places in the result, so
 * a tag may be added to them only after its own place was taken.
 */
#include "ui/toolkit/drawing/TagProcessing.h"

#include "engine/text/CodePoints.h"

namespace Corvane::Interface {

namespace {

enum class tagType { B, I, SIZE, COLOR, MATERIAL, QUAD, A };

/// Places in the text without link tags.
struct tagRange {
    tagType type;
    int start;
    int length;
};

constexpr std::pair<std::u32string_view, tagType> WholeOpeners[] = {{U"<b>", tagType::B},
                                                                    {U"<i>", tagType::I}};
constexpr std::pair<std::u32string_view, tagType> OpenersWithValue[] = {
    {U"<size", tagType::SIZE}, {U"<color", tagType::COLOR}, {U"<material", tagType::MATERIAL}};
constexpr std::pair<std::u32string_view, tagType> Closers[] = {{U"</b>", tagType::B},
                                                               {U"</i>", tagType::I},
                                                               {U"</size>", tagType::SIZE},
                                                               {U"</color>", tagType::COLOR},
                                                               {U"</material>", tagType::MATERIAL}};
constexpr std::u32string_view LinkCloser = U"</a>";

// Good for one text: `Run` moves the result out, and `str_` is only a view, so the caller's text
// must outlive the parser.
class Parser {
public:
    explicit Parser(std::u32string_view str) : str_(str) {}

    TagProcessingResult Run() {
        size_t p = 0;
        while ((p = str_.find(U'<', p)) != std::u32string_view::npos)
            p += ReadTag(static_cast<int>(p));
        CopyUpTo(static_cast<int>(str_.size()));
        // The ranges are places in the finished text, so the map gets its size only after the last
        // stretch was copied.
        result_.IsTagMapWithoutNonEngineTags.resize(result_.StringWithoutNonEngineTags.size());
        for (const tagRange& range : ranges_) {
            const auto first = result_.IsTagMapWithoutNonEngineTags.begin() + range.start;
            std::fill(first, first + range.length, true);
        }
        // Links without a target go only now, because `CloseLink` still writes to the entry of its
        // link.
        std::erase_if(result_.Hrefs, [](const HrefInfo& href) { return href.Href.empty(); });
        return std::move(result_);
    }

private:
    bool StartsWith(int p, std::u32string_view tag) const {
        return str_.substr(p, tag.size()) == tag;
    }

    /// How much of the text is dealt with.
    int ReadTag(int p) {
        if (StartsWith(p, U"<quad")) {
            if (const int length = LengthTo(U"/>", p, quadEnd_)) {
                // It has no closer, so it is marked at once and doesn't go on the stack.
                ranges_.push_back({tagType::QUAD, p - linkTags_, length});
                styleTags_ += length;
                return length;
            }
        }
        for (const auto& [tag, type] : WholeOpeners) {
            if (StartsWith(p, tag))
                return Open(type, p, static_cast<int>(tag.size()));
        }
        for (const auto& [tag, type] : OpenersWithValue) {
            if (!StartsWith(p, tag))
                continue;
            if (const int length = LengthTo(U">", p, tagEnd_))
                return Open(type, p, length);
        }
        if (StartsWith(p, U"<a ")) {
            if (const int length = LengthTo(U">", p, tagEnd_))
                return OpenLink(p, length);
        }
        for (const auto& [tag, type] : Closers) {
            if (StartsWith(p, tag))
                return Close(type, p, static_cast<int>(tag.size()));
        }
        if (StartsWith(p, LinkCloser) && !open_.empty() && open_.back().type == tagType::A)
            return CloseLink(p);
        // Only the "<" is passed, so the tag in "<<b>" is still found at place 1. A "</a>" also
        // ends here when the innermost open tag isn't a link, and stays in the text.
        return 1;
    }

    /// 0 when the end doesn't come. `known` is where it was found last, so that a text full of
    /// unfinished tags is still read once only.
    int LengthTo(std::u32string_view end, int p, size_t& known) const {
        // An end beyond `p` is still the nearest one, since `p` only grows, and once none was
        // found there is no further search. For p = 8 and a ">" at 19 the length is 19 + 1 - 8 =
        // 12.
        if (known != std::u32string_view::npos && known <= static_cast<size_t>(p))
            known = str_.find(end, p);
        return known == std::u32string_view::npos ? 0 : static_cast<int>(known + end.size()) - p;
    }

    // The range is only put aside here; it reaches the map when its closer comes, so a tag that
    // stays open isn't marked.
    int Open(tagType type, int p, int length) {
        open_.push_back({type, p - linkTags_, length});
        styleTags_ += length;
        return length;
    }

    /// One that closes another type ends nothing.
    int Close(tagType type, int p, int length) {
        // In "<b><i>x</b></i>" the "</b>" meets the open "<i>": it is passed over and stays
        // unmarked, and "</i>" then closes its own.
        if (open_.empty() || open_.back().type != type)
            return length;
        ranges_.push_back(open_.back());
        ranges_.push_back({type, p - linkTags_, length});
        open_.pop_back();
        styleTags_ += length;
        return length;
    }

    int OpenLink(int p, int length) {
        HrefInfo href;
        // In `<b>x</b><a href="u">go</a>` the link opens at p = 8 after 7 characters of style
        // tags, so `Start` is 1 and `First` is 8.
        href.Start = p - linkTags_ - styleTags_;
        href.StartTag = p;
        href.Href = Target(str_.substr(p, length));
        href.First = href.End = p - linkTags_;
        result_.Hrefs.push_back(std::move(href));
        open_.push_back({tagType::A, p - linkTags_, length});
        // Has to come before `Skip`, which moves `copied_` past the tag; the words before it would
        // be lost.
        CopyUpTo(p);
        return Skip(length);
    }

    int CloseLink(int p) {
        open_.pop_back();
        HrefInfo& href = result_.Hrefs.back();
        // In the same example "</a>" stands at 22, after 12 characters of link tags and 7 of style
        // tags: `Length` is 22 - 12 - 7 - 1 = 2 and `End` is 10.
        href.Length = p - linkTags_ - styleTags_ - href.Start;
        href.End = p - linkTags_;
        CopyUpTo(p);
        return Skip(LinkCloser.size());
    }

    static std::string Target(std::u32string_view tag) {
        constexpr std::u32string_view Begin = U"href=\"";
        const size_t begin = tag.find(Begin);
        if (begin == std::u32string_view::npos)
            return {};
        const std::u32string_view target = tag.substr(begin + Begin.size());
        const size_t end = target.find(U'"');
        // The tag ends at its first ">", so a target that contains one has lost its closing quote
        // and counts as none.
        return end == std::u32string_view::npos
                   ? std::string()
                   : Engine::Text::FromCodePoints(target.substr(0, end));
    }

    void CopyUpTo(int p) {
        result_.StringWithoutNonEngineTags += str_.substr(copied_, p - copied_);
        copied_ = p;
    }
    int Skip(int length) {
        copied_ += length;
        linkTags_ += length;
        return length;
    }

    std::u32string_view str_;
    int copied_ = 0;
    int linkTags_ = 0;  // Characters of them so far
    int styleTags_ = 0;
    // Starting at 0 makes the first call of `LengthTo` search.
    size_t quadEnd_ = 0;
    size_t tagEnd_ = 0;
    std::vector<tagRange> open_;
    std::vector<tagRange> ranges_;
    TagProcessingResult result_;
};

}  // namespace

TagProcessingResult TagProcessing::Process(std::u32string_view str) {
    return Parser(str).Run();
}

TagProcessingResult TagProcessing::Process(std::string_view str) {
    return Process(Engine::Text::ToCodePoints(str));
}

}  // namespace Corvane::Interface
