/*
 * Checks how gallery documents and news entries are turned into MediaItem values. Both start as
 * parsed JSON: FromDocument reads the gallery's format, FromNewsEdge that of the news. Unusable
 * parts such as odd links or sizes are left out, while a missing basis of the whole item throws
 * FormatError. Names depend on the active language, so the tests set it before they read them.
 */
#include "services/online/MediaItem.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/runtime/Runtime.h"
#include "ui/texts/Localization.h"

using Corvane::MathLib::Vector2I;
using Corvane::Service::Gallery::MediaItem;
using testing::ElementsAre;

namespace {

MediaItem Read(const char* document) {
    return MediaItem::FromDocument(Engine::ParseJson(document));
}

}  // namespace

TEST(MediaItem, ReadsWhatTheDocumentSays) {
    const Engine::Runtime runtime;
    const MediaItem item = Read(R"({"_id": "mars",
        "data": {"name": "Mars", "localization": [
                {"language": "de", "name": "Der Mars", "auto": true}, {"language": "fr"}, 5],
            "links": [{"rel": "Canonical AUTHOR", "href": "https://example.org/mars"},
                {"rel": "related"}, {"href": "https://example.org"}, "link"]},
        "_attachments": {"1280x720": {"content_type": "image/webp"}, "320x180": {},
            "1x2x3": {}, "largexsmall": {"content_type": "text/html"}, "0x10": {}, "-5x5": {}}})");
    Corvane::Localization::SetActiveLanguage("de");
    EXPECT_EQ(item.Name(), "Der Mars");
    Corvane::Localization::SetActiveLanguage("fr");
    // The French entry has no name, so the document's general name is used.
    EXPECT_EQ(item.Name(), "Mars");
    EXPECT_EQ(item.Description(), "");
    EXPECT_TRUE(item.AutoLocalization.at("de"));
    // One link of four is left: the others lack an href, lack a rel, or are no object. The rel is
    // split at the space and compared without regard to case.
    ASSERT_EQ(item.Links.size(), 1u);
    EXPECT_TRUE(item.Links[0].IsCanonical() && item.Links[0].IsAuthor());
    EXPECT_FALSE(item.Links[0].IsRelated());
    EXPECT_EQ(item.ShareURL, "https://example.org/mars");
    // A size needs exactly two positive numbers, which rules out 1x2x3, largexsmall, 0x10 and
    // -5x5.
    EXPECT_THAT(item.Sizes, ElementsAre(Vector2I(1280, 720), Vector2I(320, 180)));
    EXPECT_EQ(item.Extension("1280x720"), ".webp");
    // An attachment without a content_type counts as JPEG, but a stated type that is no picture
    // gives no extension.
    EXPECT_EQ(item.Extension("320x180"), ".jpeg");
    EXPECT_EQ(item.Extension("largexsmall"), "");
    EXPECT_FALSE(item.Types.contains("1x2x3"));
}

TEST(MediaItem, NeedsAnIdAndAttachments) {
    // In turn: no object, no _id, no _attachments, and an _id that is a number.
    for (const char* document : {"[]", R"({"_attachments": {}})", R"({"_id": "mars"})",
                                 R"({"_id": 5, "_attachments": {}})"})
        EXPECT_THROW(Read(document), Engine::FormatError) << document;
}

TEST(MediaItem, ReadsNews) {
    const Engine::Runtime runtime;
    // Must come before the reading: the title carries no language of its own and is filed under
    // the active one.
    Corvane::Localization::SetActiveLanguage("de");
    const MediaItem item = MediaItem::FromNewsEdge(Engine::ParseJson(R"({"cursor": "c1", "node": {
        "id": "news_2_0007", "shareUrl": "https://example.org/7", "copyright": {"author": "Ann"},
        "content": {"title": "Neues", "auto": true, "mediaItem": {"sourceUrl": "",
            "copyright": {"author": "Bob", "url": "https://example.org/bob"},
            "thumbnails": ["320x180/", "wide"], "thumbnailContentType": "image/webp"}}}})"));
    EXPECT_EQ(item.Name(), "Neues");
    EXPECT_TRUE(item.AutoLocalization.at("de"));
    EXPECT_EQ(item.Types.at("320x180"), "image/webp");
    // The slash after 320x180 is cut off, and "wide" is no size.
    EXPECT_THAT(item.Sizes, ElementsAre(Vector2I(320, 180)));
    EXPECT_EQ(item.SourceURL, "") << "a text, though an empty one";
    ASSERT_EQ(item.Links.size(), 2u);
    // The picture's author comes first, with an address. The author of the text has none, so the
    // second link exists but doesn't count as an author's link.
    EXPECT_THAT(item.Links[0].Relations, ElementsAre("author", "image"));
    EXPECT_FALSE(item.Links[1].IsAuthor()) << "without an address";
    EXPECT_THROW(MediaItem::FromNewsEdge(Engine::ParseJson("{}")), Engine::FormatError);
}
