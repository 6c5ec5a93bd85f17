/*
 * Builds picture descriptions from two kinds of JSON, gallery documents and news entries, and
 * answers questions about their texts and attachments. Both readers throw when an essential part
 * is missing and leave other gaps empty. They pass the names of the attachments through
 * AddAttachment, which fills the sizes and content types that later lookups use.
 */
#include "services/online/MediaItem.h"

#include <fmt/format.h>

#include <charconv>
#include <sstream>

#include "engine/core/Errors.h"
#include "foundation/texts/JsonMembers.h"
#include "ui/texts/Localization.h"

namespace Corvane::Service::Gallery {

using MathLib::Vector2I;

namespace {

/// "1280x720"; none for other names.
std::optional<Vector2I> ParseSize(const std::string& id) {
    // The first number must stop at an "x" and the second at the very end, so "1280x720" passes,
    // while "1280x720p", "x720" and "0x720" don't. A number too large for its field fails as well.
    // The check for the end comes before the character is read.
    Vector2I size;
    const char* end = id.data() + id.size();
    const auto width = std::from_chars(id.data(), end, size.x);
    if (width.ec != std::errc() || width.ptr == end || *width.ptr != 'x')
        return std::nullopt;
    const auto height = std::from_chars(width.ptr + 1, end, size.y);
    const bool isWhole = height.ec == std::errc() && height.ptr == end;
    return isWhole && size.x > 0 && size.y > 0 ? std::optional(size) : std::nullopt;
}

/// `data[tag]` is in English; `data.localization` has one object for each other language.
template <class T>
std::map<std::string, T> ParseLocalized(const Json& data, const char* tag) {
    std::map<std::string, T> values;
    const auto take = [&](const std::string& language, const Json& object) {
        const Json* value = MemberOf(object, tag);
        if (value && (std::is_same_v<T, bool> ? value->is_boolean() : value->is_string()))
            values[language] = value->get<T>();
    };
    // English goes in first, so an "en" entry in the localization list would replace it. Values of
    // another type are passed over.
    take("en", data);
    for (const Json& object : ListOf(data, "localization"))
        if (const std::string language = TextOrEmpty(object, "language"); !language.empty())
            take(language, object);
    return values;
}

// Lets a chain of lookups run on through a missing step. The result refers into `object` or to the
// shared null, so `object` must outlive it.
const Json& MemberOrNull(const Json& object, const char* name) {
    static const Json null;
    const Json* member = MemberOf(object, name);
    return member ? *member : null;
}

}  // namespace

MediaItem MediaItem::FromDocument(const Json& document) {
    MediaItem item;
    item.ID = item.MediaID = TextOrEmpty(document, "_id");
    if (item.ID.empty())
        throw Engine::FormatError("Document id is null");
    const Json* attachments = MemberOf(document, "_attachments");
    if (!attachments || !attachments->is_object())
        throw Engine::FormatError(item.ID + ": expected an object _attachments");

    const Json& data = MemberOrNull(document, "data");
    item.Names = ParseLocalized<std::string>(data, "name");
    item.Descriptions = ParseLocalized<std::string>(data, "description");
    item.AutoLocalization = ParseLocalized<bool>(data, "auto");
    item.Copyright = TextOrEmpty(data, "copyright");
    item.Links = ParseLinks(data);
    // With several canonical links the last one counts.
    for (const MediaLink& link : item.Links)
        if (link.IsCanonical())
            item.ShareURL = link.Url;
    for (const auto& [id, attachment] : attachments->items())
        item.AddAttachment(id, TextOrEmpty(attachment, "content_type"));
    return item;
}

MediaItem MediaItem::FromNewsEdge(const Json& edge) {
    const Json& node = MemberOrNull(edge, "node");
    const Json& content = MemberOrNull(node, "content");
    const Json& picture = MemberOrNull(content, "mediaItem");
    const Json* thumbnails = MemberOf(picture, "thumbnails");
    if (!thumbnails || !thumbnails->is_array())
        throw Engine::FormatError("expected a list of thumbnails");

    MediaItem item;
    item.ID = item.MediaID = TextOrEmpty(node, "id");
    // The entry's texts are filed under the language active now, which is where Name() and
    // Description() look first.
    const std::string language = Localization::activeLanguage();
    if (const auto title = TextOf(content, "title"))
        item.Names[language] = *title;
    if (const auto text = TextOf(content, "text"))
        item.Descriptions[language] = *text;
    if (const Json* isAuto = MemberOf(content, "auto"); isAuto && isAuto->is_boolean())
        item.AutoLocalization[language] = isAuto->get<bool>();

    // Both links are added even when author and address are empty: the image's first, then the
    // text's.
    const auto addAuthor = [&](const Json& copyright, const char* ofWhat) {
        item.Links.push_back(MediaLink(TextOrEmpty(copyright, "author"),
                                       TextOrEmpty(copyright, "url"), {"author", ofWhat}));
    };
    addAuthor(MemberOrNull(picture, "copyright"), "image");
    addAuthor(MemberOrNull(node, "copyright"), "text");

    for (const Json& thumbnail : *thumbnails) {
        // As JSON text, a string "/1280x720" still has its quotes; without them and the slash the
        // id "1280x720" is left. Invalid UTF-8 is replaced, as dump would otherwise throw.
        std::string id = thumbnail.dump(-1, ' ', false, Json::error_handler_t::replace);
        std::erase_if(id, [](char c) { return c == '/' || c == '"'; });
        item.AddAttachment(id, TextOrEmpty(picture, "thumbnailContentType"));
    }
    item.ShareURL = TextOrEmpty(node, "shareUrl");
    item.SourceURL = TextOf(picture, "sourceUrl");
    item.Cursor = TextOrEmpty(edge, "cursor");
    return item;
}

MediaItem MediaItem::FromName(const std::string& name) {
    MediaItem item;
    item.Names["en"] = name;
    return item;
}

// A name needs exactly one "x" to count at all. One such as "max" is no size: it gets a content
// type but no entry in `Sizes`.
void MediaItem::AddAttachment(const std::string& id, const std::string& contentType) {
    if (std::ranges::count(id, 'x') != 1)
        return;
    if (const auto size = ParseSize(id))
        Sizes.push_back(*size);
    Types[id] = contentType;
}

// "image/png" gives ".png". An unknown attachment counts as "image/jpeg" and gives ".jpeg"; only a
// type that is neither video nor image gives an empty text.
std::string MediaItem::Extension(const std::string& attachmentId) const {
    const std::string type = ContentType(attachmentId);
    for (const std::string kind : {"video/", "image/"})
        if (type.starts_with(kind))
            return "." + type.substr(kind.size());
    return "";
}

std::string MediaItem::ContentType(const std::string& attachmentId) const {
    const auto type = Types.find(attachmentId);
    return type == Types.end() || type->second.empty() ? "image/jpeg" : type->second;
}

// The counterpart of ParseSize: 1280 and 720 give "1280x720", the form in which attachments are
// looked up.
std::string MediaItem::AttachmentId(const Vector2I& size) {
    return fmt::format("{}x{}", size.x, size.y);
}

// Presence decides, not content: an empty text in the active language is returned without a look
// at the English one.
std::string MediaItem::DefaultLocalization(const std::map<std::string, std::string>& texts) {
    for (const std::string& language : {Localization::activeLanguage(), std::string("en")})
        if (const auto text = texts.find(language); text != texts.end())
            return text->second;
    return "";
}

std::vector<MediaLink> MediaItem::ParseLinks(const Json& data) {
    std::vector<MediaLink> links;
    // "rel" must be a text, while for "href" it is enough to be there.
    for (const Json& link : ListOf(data, "links"))
        if (TextOf(link, "rel") && MemberOf(link, "href"))
            links.emplace_back(link);
    return links;
}

// Splits at any white space, so repeated blanks make no empty words. Order and duplicates stay; a
// missing text gives an empty list.
std::vector<std::string> MediaItem::ParseTags(const Json& data, const std::string& tag) {
    std::vector<std::string> words;
    std::istringstream text(TextOrEmpty(data, tag));
    for (std::string word; text >> word;)
        words.push_back(word);
    return words;
}

}  // namespace Corvane::Service::Gallery
