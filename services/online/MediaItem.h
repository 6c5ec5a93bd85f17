#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/JsonForward.h"
#include "foundation/numbers/Vector2I.h"
#include "services/online/MediaLink.h"

namespace Corvane::Service::Gallery {

/// A picture of the gallery or of the news: what it shows, in which sizes it can be had, and whose
/// it is. An attachment is one size of it, named "1280x720". Any thread, but for `Name`,
/// `Description` and `FromNewsEdge`.
struct MediaItem {
    /// A document of the gallery. Throws a FormatError when it has no id or no attachments.
    static MediaItem FromDocument(const Json& document);
    /// One entry of the news. Throws a FormatError when it has no list of thumbnails.
    static MediaItem FromNewsEdge(const Json& edge);
    static MediaItem FromName(const std::string& name);

    std::string ID;
    std::string MediaID;
    // By language, "en" and "zh_CN"
    std::map<std::string, std::string> Names;
    std::map<std::string, std::string> Descriptions;
    std::map<std::string, bool> AutoLocalization;  // a machine translated it
    std::string Copyright;
    std::vector<MediaLink> Links;
    std::string ShareURL;
    std::vector<MathLib::Vector2I> Sizes;
    std::map<std::string, std::string> Types;  // content types of the attachments
    /// Where the attachments of a piece of news lie. Empty: with all others. None: it isn't news.
    std::optional<std::string> SourceURL;
    std::string Cursor;  // its place in the news

    /// In the language of the program, else in English; may be empty.
    std::string Name() const { return DefaultLocalization(Names); }
    std::string Description() const { return DefaultLocalization(Descriptions); }
    bool CanBeShared() const { return !ShareURL.empty(); }

    /// With its dot; empty when it isn't known.
    std::string Extension(const std::string& attachmentId) const;
    std::string ContentType(const std::string& attachmentId) const;

    static std::string AttachmentId(const MathLib::Vector2I& size);
    static std::string DefaultLocalization(const std::map<std::string, std::string>& texts);
    /// Elements that are no links are left out.
    static std::vector<MediaLink> ParseLinks(const Json& data);
    /// The words of the text `data[tag]`.
    static std::vector<std::string> ParseTags(const Json& data, const std::string& tag);

private:
    void AddAttachment(const std::string& id, const std::string& contentType);
};

}  // namespace Corvane::Service::Gallery
