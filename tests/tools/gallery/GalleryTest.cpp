// The packaged gallery, and the program that makes it.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "services/online/MediaItem.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/TemporaryFolder.h"
#include "tools/gallery/Build.h"
#include "tools/gallery/Documents.h"
#include "tools/maps/Picture.h"
#include "ui/texts/Localization.h"

using namespace Corvane::GalleryTool;
using Corvane::Service::Gallery::MediaItem;

TEST(Gallery, IsWhole) {
    const Engine::Runtime runtime;
    EXPECT_THAT(FindMistakes("content"), testing::IsEmpty());
}

TEST(Gallery, FaultsAreFound) {
    // The faults are put into this folder, while read() below takes its files from the packaged
    // content. All changes come before the runtime starts and the search runs over its data path.
    const ContentFolder content({});
    const std::string folder = "data/Online/Gallery/";
    const auto read = [&](const std::string& path) {
        return Engine::Files::Read("content/" + path);
    };
    const TemporaryFolder temporary;
    const std::string black = temporary / "black.webp";
    // A new picture that nothing was painted into serves as the black one. It is saved first so
    // that its encoded bytes can take the place of a real picture.
    Corvane::Maps::Picture(320, 180).Save(black, 80);
    content.Remove(folder + "medium_2_mars1_320x180.webp");
    content.Write(folder + "medium_2_mars2_320x180.webp", Engine::Files::Read(black));
    // Two names now have the same picture, and the complaint names venus4 as the one that looks
    // like venus1.
    content.Write(folder + "medium_2_venus1_320x180.webp",
                  read(folder + "medium_2_venus4_320x180.webp"));
    std::string table = read("catalog/gallery.tsv");
    const size_t eros = table.find("medium_2_world_Eros");
    ASSERT_NE(eros, table.npos);
    // Cuts from the name up to and including the end of its line, so that no empty row stays
    // behind. The search must have succeeded before, as npos can't be a place to erase from.
    content.Write("catalog/gallery.tsv", table.erase(eros, table.find('\n', eros) + 1 - eros));

    const Engine::Runtime runtime;
    const auto mistakes = FindMistakes(Engine::Application::DataPath());
    // Only these four complaints are asked for; the changes may cause others besides.
    for (const char* expected :
         {"medium_2_mars1 lacks a size", "medium_2_mars2 is nearly black",
          "medium_2_venus4 looks like medium_2_venus1", "Eros has 0 of 1 pictures"})
        EXPECT_THAT(mistakes, testing::Contains(testing::HasSubstr(expected)));
}

TEST(Gallery, ItsDocumentsAreWhatTheClientReads) {
    const Engine::Runtime runtime;
    PictureRow picture{
        "medium_2_mars1", {"Mars", "sat7"}, {}, {"skypicture", "Mars", "--before", "Earth"}, ""};
    // All 13 entries get the English words, then entry 1 gets the German ones. With "de" active
    // the item must show entry 1, so a shift in the order of languages would bring back "Mars".
    picture.words.assign(13, {"Mars", "Red."});
    picture.words[1] = {"Der Mars", "Rot."};
    const auto documents = MakeDocuments({picture});
    Corvane::Localization::SetActiveLanguage("de");
    const MediaItem item =
        MediaItem::FromDocument(Engine::ParseJson(documents.at("medium_2_mars1")));
    EXPECT_EQ(item.Name(), "Der Mars");
    EXPECT_EQ(item.Description(), "Rot.");
    EXPECT_EQ(item.Copyright, "Kelvara 2; NASA, V. Asturiano") << "the Earth's map";
    EXPECT_EQ(item.Sizes.size(), 2u);
    EXPECT_EQ(item.Extension("320x180"), ".webp");
    // The second object of the picture has a document of its own, under a key whose slash is
    // written as %2F.
    EXPECT_TRUE(documents.contains("objects%2Fsat7"));
}
