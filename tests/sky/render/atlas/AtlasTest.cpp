/*
 * Turns small CSV tables into binary atlas files, loads them through the shared AtlasProvider and
 * checks its sections, items, searches and errors. Build writes and converts a table and Load
 * reads the result, so a test calls them in this order. The provider is a singleton: NamesIn sees
 * whatever was loaded or searched last. The last two tests feed malformed text to the converter
 * and damaged or absent files to the loader.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "sky/render/atlas/AtlasProvider.h"
#include "sky/render/atlas/LocationConverter.h"
#include "tests/support/TemporaryContent.h"

using namespace Corvane::Sky;
using testing::ElementsAre;

namespace {

// A row begins with a name, a size, a latitude and a longitude. The tests expect Linné at 2.4 and
// Gay-Lussac at 19.9 to be left out, and G. Bond at exactly 20, the number in the first line, to
// stay. Tycho A, Copernicus H and the dropped Montaigne are to be left out too.
constexpr const char* Table =
    "20\n"
    "\"Tycho\",85,-43.4,-11.1,\"Crater, craters\",AA,\"Approved\",\"\",\"\",\n"
    "\"Tycho A\",31,-39.9,-12,\"Crater, craters\",AA,\"Approved\",\"\",\"\",\n"
    "\"Mare Imbrium\",1146,32.8,-15.6,\"Mare, maria\",ME,\"Approved\",\"\",\"\",\n"
    "\"Copernicus\",96,9.7,-20.1,\"Crater, craters\",AA,\"Approved\",\"\",\"\",\n"
    "\"Copernicus H\",20,6.9,-18.3,\"Satellite Feature\",SF,\"Approved\",\"\",\"\",\n"
    "\"Montaigne\",55,-4.4,99.5,\"Crater, craters\",AA,\"Dropped\",\"\",\"\",\n"
    "\"Linné\",2.4,27.7,11.8,\"Crater, craters\",AA,\"Approved\",\"\",\"\",\n"
    "\"G. Bond\",20,32.4,36.2,\"Crater, craters\",AA,\"Approved\",\"\",\"\",\n"
    "\"Gay-Lussac\",19.9,13.9,-20.8,\"Crater, craters\",AA,\"Approved\",\"\",\"\",\n"
    "\"Catena Leuschner (GDL)\",364,4.7,-110.1,\"Catena\",CA,\"Approved\",\"\",\"\",\n";

class Atlas : public testing::Test {
protected:
    /// Puts the atlas of this table where packaged ones lie.
    void Build(const std::string& table) const {
        const auto base = content_.Path() / "data/Atlas/testworld";
        Engine::Files::WriteAtomically(base.string() + ".csv", table);
        LocationConverter::ConvertDataTextToBinary(base);
    }
    std::string FileOf(const char* ending) const {
        // += appends without a separator, so "_cat.txt" gives testworld_cat.txt beside the table.
        return content_.Path() / "data/Atlas/testworld" += ending;
    }
    static AtlasProvider& Load() {
        AtlasProvider::Instance().LoadAtlasForPlanet("Testworld", 0.2727f);
        return AtlasProvider::Instance();
    }
    static std::vector<std::string> NamesIn(int section) {
        const AtlasProvider& provider = AtlasProvider::Instance();
        std::vector<std::string> names;
        for (int i = 0; i < provider.GetItemsCount(section); ++i)
            names.push_back(provider.GetAtlasItem(section, i).Title);
        return names;
    }

    // Declared before runtime_, so the folder is there when the runtime starts and outlives it.
    TemporaryContent content_{{"data/.keep", ""}};
    Engine::Runtime runtime_{{}};
};

}  // namespace

TEST_F(Atlas, HoldsWhatCountsOfATable) {
    Build(Table);
    const AtlasProvider& provider = Load();
    std::vector<std::string> kinds;
    for (int i = 0; i < provider.GetSectionsCount(); ++i)
        kinds.push_back(provider.GetAtlasSection(i).Title);
    // The title is the word after the comma with a capital, "Maria" from "Mare, maria"; "Catena"
    // has no comma and stays as it is.
    EXPECT_THAT(kinds, ElementsAre("Catena", "Craters", "Maria"));
    EXPECT_THAT(NamesIn(0), ElementsAre("Catena Leuschner (GDL)"));
    EXPECT_THAT(NamesIn(1), ElementsAre("Copernicus", "G. Bond", "Tycho"));
    EXPECT_EQ(Engine::Files::Read(FileOf("_cat.txt")), "Catena\nCraters\nMaria\n");

    // Names are in alphabetical order, so Tycho has index 2, after Copernicus and G. Bond.
    const FeatureData& tycho = provider.GetFeatureData(1, 2);
    EXPECT_FLOAT_EQ(tycho.lat, -43.4f);
    // About 0.0489: the size is measured in radii of the Moon.
    EXPECT_NEAR(tycho.drawSize, 85 / 1737.4, 1e-4);
    // (cos φ cos λ, sin φ, cos φ sin λ) at 43.8° south and 11.1° west
    EXPECT_LT((tycho.loc - Engine::Vector3{0.7083f, -0.6921f, -0.1390f}).Length(), 1e-3f);
}

TEST_F(Atlas, FindsPlacesByTheBeginningsOfTheirWords) {
    Build(Table);
    AtlasProvider& provider = Load();
    // Case is ignored, and a bracket or full stop counts as part of a word. "ernicus" lies inside
    // a word and finds nothing.
    const std::pair<const char*, std::vector<std::string>> cases[] = {
        {"coper", {"Copernicus"}}, {"IMB", {"Mare Imbrium"}},
        {"ernicus", {}},           {"(gdl)", {"Catena Leuschner (GDL)"}},
        {"g.", {"G. Bond"}},       {"(", {"Catena Leuschner (GDL)"}},
        {"m", {"Mare Imbrium"}}};
    for (const auto& [text, names] : cases) {
        provider.UpdateSearchResults(text);
        // The results replace the sections with a single one, which is there even when nothing
        // matches.
        EXPECT_EQ(provider.GetSectionsCount(), 1);
        EXPECT_EQ(NamesIn(0), names) << text;
    }
    provider.UpdateSearchResults("");
    EXPECT_EQ(provider.GetSectionsCount(), 3);
}

TEST_F(Atlas, TellsWhereATableIsMalformed) {
    const std::pair<const char*, const char*> cases[] = {
        {"km\n", "testworld.csv:1: expected a number, got: km"},
        {"1\n\"Tycho\",large,-43,-11,\"\",AA,\"Approved\",\"\",\"\",\n",
         "testworld.csv:2: expected a number, got: large"},
        {"1\n\"Tycho,85,-43,-11\n", "testworld.csv:2: expected a quotation mark"},
        {"1\n\n", "testworld.csv:2: expected a number"}};
    for (const auto& [table, message] : cases) {
        try {
            Build(table);
            // Reached only when the converter did not throw.
            ADD_FAILURE() << "accepted: " << table;
        } catch (const Engine::FormatError& error) {
            EXPECT_THAT(error.what(), testing::HasSubstr(message));
        }
    }
}

TEST_F(Atlas, IsEmptyWhenAFileIsMissingOrBroken) {
    Build(Table);
    const std::string features = Engine::Files::Read(FileOf("_features.bin"));
    std::string wrongKind = features;
    // One changed byte leaves the length right, so only the value can give the file away.
    wrongKind[wrongKind.size() - 4] = 9;
    const std::string broken[] = {features.substr(0, features.size() - 3), "\xff\xff\xff\x7f",
                                  "<html>", "", wrongKind};
    for (const std::string& bytes : broken) {
        Engine::Files::WriteAtomically(FileOf("_features.bin"), bytes);
        // A new capture in each round holds the errors of that load alone.
        Engine::Log::Capture log;
        EXPECT_EQ(Load().GetSectionsCount(), 0);
        EXPECT_THAT(
            log.Texts(Engine::LogLevel::Error),
            ElementsAre(testing::StartsWith("ERROR: LoadAtlas FileNotLoaded with exception ")));
    }
    std::filesystem::remove(FileOf("_features.bin"));
    Engine::Log::Capture log;
    EXPECT_EQ(Load().GetSectionsCount(), 0);
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 1u);
}
