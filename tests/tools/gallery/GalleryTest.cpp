// The packaged gallery, and the program that makes it.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/runtime/Runtime.h"
#include "services/online/MediaItem.h"
#include "tools/gallery/Build.h"
#include "tools/gallery/Documents.h"
#include "ui/menu_search_text/Localization.h"

using namespace Corvane::GalleryTool;
using Corvane::Service::Gallery::MediaItem;

TEST(Gallery, IsWhole) {
    const Engine::Runtime runtime;
    EXPECT_THAT(FindMistakes("content"), testing::IsEmpty());
}

TEST(Gallery, ItsDocumentsAreWhatTheClientReads) {
    const Engine::Runtime runtime;
    PictureRow picture{"medium_2_mars1", {"Mars", "sat7"}, {}, {}, ""};
    picture.words.assign(13, {"Mars", "Red."});
    picture.words[1] = {"Der Mars", "Rot."};
    const auto documents = MakeDocuments({picture});
    Corvane::Localization::SetActiveLanguage("de");
    const MediaItem item =
        MediaItem::FromDocument(Engine::ParseJson(documents.at("medium_2_mars1")));
    EXPECT_EQ(item.Name(), "Der Mars");
    EXPECT_EQ(item.Description(), "Rot.");
    EXPECT_EQ(item.Sizes.size(), 2u);
    EXPECT_EQ(item.Extension("320x180"), ".webp");
    EXPECT_TRUE(documents.contains("objects%2Fsat7"));
}
