/*
 * Drives the infographics provider through two entries: the asynchronous request for pictures and
 * the list of items with names and values. The picture tests share a fixture with its own
 * temporary folders and a local HTTP server; a test fills the package, lets the server answer,
 * hang or stop, then asks and compares picture widths to see which copy was used. The item tests
 * use the solar objects instead, first with texts and lists written in the test, then with the
 * shipped content. The unit flags in States are global, so whoever sets them has to set them back.
 */
#include "app/screens/infographics/InfographicsProvider.h"

#include <gmock/gmock.h>
#include <zip.h>

#include "app/core/navigator/Navigator.h"
#include "app/core/scene/SkyCore.h"
#include "app/core/state/States.h"
#include "engine/core/Log.h"
#include "engine/render/ImageCodec.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Settings.h"
#include "foundation/device/LaterServices.h"
#include "foundation/threads/Dispatcher.h"
#include "sky/model/Objects.h"
#include "sky/model/SolarObject.h"
#include "sky/model/missions/MissionSolarObject.h"
#include "tests/app/core/SceneInTest.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

using namespace Corvane;
using namespace Corvane::Kelvara2;
using Engine::Files::WriteAtomically;
using testing::AnyOf;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

namespace {

/// Pictures are told apart by their widths.
std::string Png(int width) {
    Engine::ImageCodec::Image image;
    image.width = width;
    image.height = 1;
    // RGB24 takes three bytes a pixel, and there is a single row, so Png(5) needs 15 bytes.
    image.format = Engine::TextureFormat::RGB24;
    image.pixels.resize(size_t(width) * 3);
    return EncodePng(image);
}

using Files = std::map<std::string, std::string>;

// Packs the files, named by the map's keys, into a ZIP on disk and gives back its bytes, ready to
// be served.
std::string Archive(const Files& files) {
    const TemporaryFolder folder;
    const std::string path = folder / "a.zip";
    zip_t* archive = zip_open(path.c_str(), ZIP_CREATE | ZIP_TRUNCATE, nullptr);
    // libzip doesn't copy these buffers and reads them as late as zip_close, so the loop goes by
    // reference: the bytes must stay where they are in the caller's map until then.
    for (const auto& [name, bytes] : files)
        zip_file_add(archive, name.c_str(),
                     zip_source_buffer(archive, bytes.data(), bytes.size(), 0), 0);
    // The archive is written here; reading the path any earlier would miss the entries.
    zip_close(archive);
    return Engine::Files::Read(path);
}

/// A running layer whose package and cache are empty.
struct InfographicsProviderTest : testing::Test {
    InfographicsProviderTest() {
        // Members are built before this body runs, so the temporary folder is already there to be
        // named.
        Engine::Application::SetFolders({.content = folder / "content",
                                         .data = folder / "data",
                                         .cache = folder / "cache",
                                         .config = folder / "config"});
        Dispatcher::Instance()->Ensure();
    }
    // Runs after a failed test too, so one test's units don't leak into the next.
    ~InfographicsProviderTest() override { States::isImperial = States::isFahrenheit = false; }

    /// Names with the widths of their pictures; "none" where there is no answer.
    using Widths = std::map<std::string, int>;
    // Asks once and steps until the answer comes. The 2 fits the "@2" in the folder and file names
    // of these tests.
    std::optional<Widths> Ask(const std::vector<std::string>& names,
                              const std::string& object = "Mars") {
        int answers = 0;
        std::optional<Widths> widths;
        InfographicsProvider::GetImagesAsync(object, names, 2, [&](const auto& pictures) {
            // Counted before the null check, so that an answer without pictures ends the wait as
            // well.
            ++answers;
            if (!pictures)
                return;
            // Makes an empty map first: an answer that holds no pictures then differs from none at
            // all, which stays nullopt.
            widths.emplace();
            for (const auto& [name, picture] : *pictures)
                (*widths)[name] = picture->Width();
        });
        EXPECT_EQ(answers, 0) << "answered inside the call";
        EXPECT_TRUE(StepUntil([&] { return answers > 0; }));
        return widths;
    }
    // Adds the Infographics folder itself: with Package and "version.txt" the file is
    // content/data/Online/Infographics/version.txt.
    void Put(const char* where, const std::string& name, const std::string& bytes) const {
        WriteAtomically(folder / where / "Infographics" / name, bytes);
    }
    // The server belongs to each test of the fixture, but the provider learns its address here; a
    // test that doesn't call this expects no requests.
    void UseServer() { Engine::Settings::Set("ContentHostURL", server.Url()); }
    // Repeated requests stay in the list, so a test can check how often something was fetched and
    // in which order.
    std::vector<std::string> Paths() const {
        std::vector<std::string> paths;
        for (const auto& request : server.Requests())
            paths.push_back(request.path);
        return paths;
    }

    static constexpr const char* Package = "content/data/Online";
    // What is requested once the server names version 7: version, language, then object and scale.
    static constexpr const char* Archived = "/Infographics/7/en/Mars@2.zip";

    // Stands first so that it is built first and destroyed last, after the server and the runtime.
    TemporaryFolder folder;
    HttpTestServer server;
    Engine::Runtime runtime;
};

}  // namespace

TEST_F(InfographicsProviderTest, WithoutAServerThePackageHasPicturesForAllScalesAndLanguages) {
    EXPECT_EQ(Ask({"RADIUS"}), std::nullopt) << "nothing is packaged";
    // The line end must not become part of the version, or the folder "1" wouldn't be found.
    Put(Package, "version.txt", "1\n");
    Put(Package, "1/en/Mars@2/RADIUS_&&_Mars@2.png", Png(3));
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 3}}));
    // With the package alone, one missing name costs the whole answer; a fetched archive may lack
    // some, as a later test shows.
    EXPECT_EQ(Ask({"RADIUS", "MASS"}), std::nullopt);
    // An object's name becomes part of a path, so one that climbs out of its folder gets no
    // answer.
    EXPECT_EQ(Ask({"RADIUS"}, "../Mars"), std::nullopt);
    EXPECT_THAT(server.Requests(), IsEmpty());
}

TEST_F(InfographicsProviderTest, ANewVersionIsFetchedOnceAndServesWhenTheServerIsGone) {
    UseServer();
    Put(Package, "version.txt", "1");
    Put(Package, "1/en/Mars@2/RADIUS_&&_Mars@2.png", Png(3));
    // Blanks and line ends around the number have to go, or the path of the archive would be a
    // different one.
    server.Serve("/Infographics/version.txt", " 7\r\n");
    // The second entry would climb out of the object's folder and land beside it, in 7/en; its
    // absence there is checked below.
    server.Serve(Archived, Archive({{"RADIUS_&&_Mars@2.png", Png(5)}, {"../out.png", Png(9)}}));
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 5}}));
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 5}}));
    // Two questions make three requests: the version is asked for both times, the archive just
    // once, since the second answer comes from the cache.
    EXPECT_THAT(Paths(),
                ElementsAre("/Infographics/version.txt", Archived, "/Infographics/version.txt"));
    EXPECT_FALSE(std::filesystem::exists(folder / "cache/Infographics/7/en/out.png"));
    server.Stop();
    const Engine::Log::Capture log;
    // Width 5 and not 3: the cached version 7 still goes before the packaged version 1.
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 5}}));
    // Venus is neither cached nor packaged, and there is nobody left to ask.
    EXPECT_EQ(Ask({"RADIUS"}, "Venus"), std::nullopt);
}

TEST_F(InfographicsProviderTest, WhatCantBeUsedCostsNothingButThePictures) {
    UseServer();
    Put(Package, "version.txt", "1");
    Put(Package, "1/en/Mars@2/RADIUS_&&_Mars@2.png", Png(3));
    const Engine::Log::Capture log;
    // This would lead out of the folder if it were used as a version, so it must be ignored.
    server.Serve("/Infographics/version.txt", "../../secret");
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 3}})) << "the packaged version stays";

    server.Serve("/Infographics/version.txt", "7");
    const std::string archive = Archive({{"RADIUS_&&_Mars@2.png", Png(5)}});
    // A ZIP keeps its directory at the end, so the first half can't be opened.
    server.Serve(Archived, archive.substr(0, archive.size() / 2));
    // A damaged archive of version 7 gives no answer, although version 1 in the package has the
    // picture.
    EXPECT_EQ(Ask({"RADIUS"}), std::nullopt);
    server.Serve(Archived, archive);
    // The damaged archive must not have been kept, or this would fail again. MASS isn't in the
    // good one, and the answer simply leaves it out.
    EXPECT_EQ(Ask({"RADIUS", "MASS"}), (Widths{{"RADIUS", 5}})) << "the next opening tries again";
}

TEST_F(InfographicsProviderTest, TwoWhoWantOneArchiveShareIt) {
    UseServer();
    server.Serve("/Infographics/version.txt", "7");
    server.Serve(Archived, Archive({{"RADIUS_&&_Mars@2.png", Png(5)}}));
    int good = 0;
    // Both ask before anything is stepped, so the second comes while the first is still waiting.
    for (int i = 0; i < 2; ++i)
        InfographicsProvider::GetImagesAsync("Mars", {"RADIUS"}, 2, [&](const auto& pictures) {
            // Adds 1 for an answer with the picture and 0 for a null one, so the wait for 2 needs
            // both to succeed.
            good += pictures && pictures->contains("RADIUS");
        });
    EXPECT_TRUE(StepUntil([&] { return good == 2; }));
    EXPECT_THAT(Paths(), ElementsAre("/Infographics/version.txt", Archived));
}

/// Nobody looks at turning wheels for a minute while pictures lie in the package.
TEST_F(InfographicsProviderTest, WithoutAServerThatAnswersThePackageServes) {
    UseServer();
    Put(Package, "version.txt", "1");
    Put(Package, "1/en/Mars@2/RADIUS_&&_Mars@2.png", Png(3));
    server.Serve("/Infographics/version.txt", "7");
    // From here on each step takes away more of the server, and the packaged picture of width 3
    // has to come every time. Here version 7 is still announced, but its archive doesn't arrive.
    server.Behave(Archived, {.stall = 0});
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 3}})) << "the archive hangs";
    server.Behave("/Infographics/version.txt", {.stall = 0});
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 3}})) << "all hangs";
    server.Stop();
    const Engine::Log::Capture log;
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 3}})) << "it is gone";
    Engine::Settings::Set("ContentHostURL", "");
    EXPECT_EQ(Ask({"RADIUS"}), (Widths{{"RADIUS", 3}})) << "it isn't wanted any more";
}

/// The best picture for the person's units, by the whole name of its file.
TEST_F(InfographicsProviderTest, UnitsChooseAmongTheFiles) {
    Put(Package, "version.txt", "1");
    // The widths 1 to 7 tell which file was chosen. ORBIT has a plain and an imperial file,
    // TEMPERATURE has two with units and no plain one, MASS and DAY have one each.
    const std::pair<const char*, int> files[] = {
        {"ORBIT", 1}, {"ORBIT_IMP", 2}, {"TEMPERATURE_C", 3},          {"TEMPERATURE_F", 4},
        {"MASS", 5},  {"DAY", 6},       {"AVG_DISTANCE_FROM_EARTH", 7}};
    for (const auto& [name, width] : files)
        Put(Package, "1/en/Mars@2/" + std::string(name) + "_&&_Mars@2.png", Png(width));
    const std::vector<std::string> names{"ORBIT", "TEMPERATURE", "MASS", "DAY"};
    EXPECT_EQ(Ask(names), (Widths{{"ORBIT", 1}, {"TEMPERATURE", 3}, {"MASS", 5}, {"DAY", 6}}));
    // ORBIT moves from 1 to 2 and TEMPERATURE from 3 to 4; MASS and DAY have no other file and
    // keep theirs.
    States::isImperial = States::isFahrenheit = true;
    EXPECT_EQ(Ask(names), (Widths{{"ORBIT", 2}, {"TEMPERATURE", 4}, {"MASS", 5}, {"DAY", 6}}));
    // A search anywhere in the file names would find AVG_DISTANCE_FROM_EARTH and answer with width
    // 7.
    EXPECT_EQ(Ask({"DISTANCE_FROM_EARTH"}), std::nullopt) << "only the end of a name fits";
}

TEST(InfographicsItems, ComeFromTheObjectsListInThePersonsWordsAndUnits) {
    const ContentFolder content({});
    const Engine::Runtime runtime{Engine::Options{}};
    // Has to come before the look-up by tag below, whose result is dereferenced at once.
    Sky::Objects::Instance().FillSolarObjects();
    // There is no scene here to make a navigator, so the test sets the global one and clears it at
    // the end.
    SkyCore::navigator = std::make_shared<Navigator>();
    Sky::SolarObject& mars = *Sky::Objects::Instance().SolarObjectByTag("Mars");
    // The unit stands between the item's name and "_TAG_VALUE_": ORBIT for Mars in miles is
    // ORBIT_IMP_TAG_VALUE_Mars. Names of items have no unit.
    const std::map<std::string, std::string> texts{{"ORBIT_TAG_NAME", "Way"},
                                                   {"ORBIT_TAG_VALUE_Mars", "228 km"},
                                                   {"ORBIT_IMP_TAG_VALUE_Mars", "142 mi"},
                                                   {"TEMPERATURE_TAG_NAME", "Heat"},
                                                   {"TEMPERATURE_C_TAG_VALUE_Mars", "-63 C"},
                                                   {"TEMPERATURE_F_TAG_VALUE_Mars", "-81 F"}};
    // An unknown key comes back unchanged, which is how a missing text can be noticed.
    LaterServices::Current().Localize = [&](const std::string& key, const std::string&) {
        const auto text = texts.find(key);
        return text == texts.end() ? key : text->second;
    };
    // Writes the list for Mars anew and reads it back as one string. "none" means no list at all,
    // an empty string a list without usable items.
    const auto read = [&](const char* file) {
        content.Write("data/Info/Infographics/Mars.json", file);
        std::string all;
        const auto items = InfographicsProvider::GetInfographicsItems(&mars);
        for (const InfographicsItemInfo& item : items.value_or(std::vector<InfographicsItemInfo>()))
            all += item.LocalizedName + " " + item.LocalizedValue + "; ";
        return items ? all : "none";
    };
    constexpr const char* Both = R"([{"name": "ORBIT", "type": "text"},
                                     {"name": "TEMPERATURE", "type": "image"}])";
    EXPECT_EQ(read(Both), "Way 228 km; Heat -63 C; ");
    States::isImperial = States::isFahrenheit = true;
    EXPECT_EQ(read(Both), "Way 142 mi; Heat -81 F; ");
    States::isImperial = States::isFahrenheit = false;
    // There are no texts for AGE. The text item is dropped, while the picture stays with an empty
    // name and value, which gives a single " ; ".
    EXPECT_EQ(read(R"([{"name": "AGE", "type": "text"}, {"name": "AGE", "type": "image"}])"), " ; ")
        << "only a picture stays without words";

    const Engine::Log::Capture log;
    EXPECT_EQ(read("{}"), "none");
    EXPECT_EQ(read("[{"), "none");
    // Each entry has its own flaw: not an object, no name, no type, an unknown type. The list
    // itself is fine, so the result is empty and not "none".
    EXPECT_EQ(
        read(R"([1, {"type": "text"}, {"name": "ORBIT"}, {"name": "ORBIT", "type": "film"}])"), "");
    // Two files that can't be used and four bad entries make six.
    EXPECT_EQ(log.Texts(Engine::LogLevel::Error).size(), 6u);
    SkyCore::navigator = nullptr;
}

/// All that the program ships: who has chosen miles reads of no kilometre or kilogram, and nobody
/// reads "-" or that the Moon is 0 au away.
TEST(InfographicsItems, OfAllObjectsAreKnownAndInThePersonsUnits) {
    const SceneInTest scene;
    States::isImperial = true;
    int spacecraft = 0;
    for (const auto& [type, objects] : Sky::Objects::Instance().map)
        for (Sky::SkyObject* object : objects) {
            // Null for objects of other kinds; body is dereferenced further down, once there are
            // items.
            auto* body = dynamic_cast<Sky::SolarObject*>(object);
            const auto items = InfographicsProvider::GetInfographicsItems(body);
            if (!items)
                continue;
            // Counted so that the check at the end fails if the loop finds hardly any spacecraft
            // with items to look at.
            spacecraft += dynamic_cast<Sky::MissionSolarObject*>(body) != nullptr;
            // Units are compared as endings. The no-break space before "m" keeps a value in km
            // from passing for metres.
            for (const auto& [name, metric] : {std::pair("SIZE", "\u00A0m"),
                                               {"ELEV", "km"},
                                               {"RADIUS", "km"},
                                               {"LAUNCH_MASS", "\u00A0kg"},
                                               {"MASS", "\u00A0kg"}}) {
                const auto item = std::ranges::find(*items, name, &InfographicsItemInfo::Name);
                if (item != items->end()) {
                    EXPECT_FALSE(item->LocalizedValue.ends_with(metric))
                        << body->tag() << ": " << name << " " << item->LocalizedValue;
                }
            }
            for (const InfographicsItemInfo& item : *items)
                EXPECT_THAT(item.LocalizedValue, Not(AnyOf("-", "0 au")))
                    << body->tag() << ": " << item.Name;
        }
    States::isImperial = false;
    EXPECT_GT(spacecraft, 20);
}
