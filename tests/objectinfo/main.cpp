// Prints what the information panel says about an object: see Help.

#include <fmt/format.h>

#include <algorithm>
#include <cstdio>
#include <exception>
#include <set>

#include "app/core/scene/SkyCore.h"
#include "app/core/selection/SelectionScript.h"
#include "app/screens/info/InfoProvider.h"
#include "app/screens/info/MissionList.h"
#include "app/screens/info/TableList.h"
#include "engine/assets/Scenes.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Runtime.h"
#include "engine/text/CodePoints.h"
#include "sky/model/IInfoObject.h"
#include "sky/model/Objects.h"
#include "sky/model/SkyObject.h"
#include "tests/support/TemporaryFolder.h"
#include "ui/search/SearchIndex.h"
#include "ui/texts/Localization.h"

using namespace Corvane;
using Kelvara2::InfoProvider;
using Kelvara2::SkyCore;
using Sky::SkyObject;

namespace {

constexpr const char* Help =
    R"(objectinfo NAME [--locale de_DE]   all that the information panel says about an object, which is
                                   called so in that language or in English
objectinfo --all [--locale de_DE]  one line an object: its sections and how much is in them;
                                   exit code 1 when something is missing
)";

struct Request {
    std::string name;  // empty: all objects
    std::string locale = "en_US";
};

Request Parse(const std::vector<std::string>& words) {
    Request request;
    bool all = false;
    for (size_t i = 0; i < words.size(); ++i) {
        // A "--locale" at the end has no value, so it falls through to the error for unknown
        // options. A second name ends there too, because several words are not joined to one name.
        if (words[i] == "--all")
            all = true;
        else if (words[i] == "--locale" && i + 1 < words.size())
            request.locale = words[++i];
        else if (words[i].starts_with("--") || !request.name.empty())
            throw Engine::ArgumentError("nobody knows what to do with " + words[i]);
        else
            request.name = words[i];
    }
    // Both sides are equal only for "--all" without a name or a name without "--all". Giving both
    // or neither throws.
    if (all != request.name.empty())
        throw Engine::ArgumentError("expected the name of one object, or --all");
    return request;
}

/// The main scene without any pictures; the panel's provider tells of what is selected there.
class Scene {
public:
    // The runtime must exist before anything is loaded, and one frame runs before the first object
    // is selected.
    explicit Scene(const std::string& locale) : runtime_(Options(locale)) {
        Localization::Install();
        Engine::Scenes::Load("Main");
        runtime_.Step();
    }

    // Static, but it needs a living Scene. It returns the one shared provider, so the next call
    // overwrites what an earlier reference shows; print or copy before describing another object.
    static InfoProvider& Describe(SkyObject& object) {
        SkyCore::selection->SetSelectedObject(&object);
        InfoProvider::Instance().UpdateData(true);
        return InfoProvider::Instance();
    }

private:
    // A fixed date, time zone and frame time, and no network, keep the output from changing with
    // the day or the machine.
    static Engine::Options Options(const std::string& locale) {
        Engine::Options options;
        options.locale = locale;
        options.frameTime = 0.02;
        options.offline = true;
        options.now = Engine::DateTime(2026, 3, 1, 12, 0, 0);
        options.timeZone = "UTC";
        return options;
    }

    Engine::Runtime runtime_;
};

// Counts characters rather than bytes: "é" is 1, though it takes two bytes in UTF-8.
size_t Length(const std::string& text) {
    return Engine::Text::ToCodePoints(text).size();
}

// Missing relies on the fact that a key without a translation comes back unchanged.
std::string FigureTitle(const std::string& key) {
    return Localization::Localize(key + "_TAG_NAME", "infotags");
}

void PrintText(const std::string& text) {
    fmt::print("{}\n", text);
}

void PrintSection(const InfoProvider& info, const std::string& section) {
    // A section without a branch below gets its heading and nothing else.
    fmt::print("\n=== {}: {} ===\n", section, info.LocalizeItem("Menu" + section));
    if (section == "Infographics")
        for (const Kelvara2::InfographicsItemInfo& item : info.infographicsItemsInfo)
            fmt::print("{}{}: {}\n",
                       item.Type == Kelvara2::InfographicsItemType::Image ? "[picture] " : "",
                       item.LocalizedName, item.LocalizedValue);
    else if (section == "Figures")
        for (size_t i = 0; i < info.figuresKeys.size(); ++i) {
            // Keys and values are two lists with the same index. Keys that the panel hides are
            // skipped here, while Summary counts them.
            if (Interface::TableList::NeedShowKey(info.figuresKeys[i]))
                fmt::print("{}: {}\n", FigureTitle(info.figuresKeys[i]), info.figuresValues[i]);
        }
    else if (section == "GenInfo")
        PrintText(info.generalInfoBody);
    else if (section == "Myth")
        PrintText(info.mythBody);
    else if (section == "Interior")
        PrintText(info.interiorBody);
    else if (section == "Missions")
        for (const Sky::MissionData* mission : info.objectMissions)
            PrintText(Kelvara2::MissionList::TitleOf(*mission));
    else if (section == "Wiki")
        PrintText(info.wikiUrlString);
}

// Tries the names of the current language first, then the English ones, and returns nullptr if
// neither fits.
SkyObject* Find(const std::string& name) {
    Sky::Objects& objects = Sky::Objects::Instance();
    if (SkyObject* object = objects.SkyObjectByAnyName(name))
        return object;
    using Interface::SearchIndex;
    // Both sides go through the same preparation as in the search, so spelling differences that it
    // levels out do not matter.
    const std::u16string wanted = SearchIndex::PrepareString(name);
    // The first hit wins. For each object the full name is tried before the short one, so the
    // short name of an early object beats the full name of a later one.
    for (const auto& [kind, some] : objects.map)
        for (SkyObject* object : some)
            for (const char* key : {"name_", "shortname_"})
                if (const auto english = Localization::FindEnglish(key + object->tag(), "name");
                    english && SearchIndex::PrepareString(*english) == wanted)
                    return object;
    return nullptr;
}

int PrintObject(const std::string& name) {
    SkyObject* object = Find(name);
    if (!object)
        throw Engine::ArgumentError("nothing in the sky is called " + name);
    const InfoProvider& info = Scene::Describe(*object);
    fmt::print("{} ({})\n", object->Title(), object->tag());
    // The provider decides which sections are there and in what order.
    for (const std::string& section : info.availableItems)
        PrintSection(info, section);
    return 0;
}

// --- All objects ---

/// How much is in each section.
std::string Summary(const InfoProvider& info) {
    std::string line;
    // Sections the panel does not offer are left out, even if there is data for them. The amount
    // is a number of entries for lists and of characters for texts, as in "  Figures 12  Myth
    // 840".
    const auto add = [&](const char* section, size_t amount) {
        if (info.IsInfoItemAvailable(section))
            line += fmt::format("  {} {}", section, amount);
    };
    add("Infographics", info.infographicsItemsInfo.size());
    add("Figures", info.figuresKeys.size());
    add("GenInfo", Length(info.generalInfoBody));
    add("Myth", Length(info.mythBody));
    add("Missions", info.objectMissions.size());
    add("Interior", Length(info.interiorBody));
    // Pictures are part of the Infographics number as well; they are named again only when there
    // are some.
    const auto pictures =
        std::ranges::count(info.infographicsItemsInfo, Kelvara2::InfographicsItemType::Image,
                           &Kelvara2::InfographicsItemInfo::Type);
    return pictures ? fmt::format("{}  pictures {}", line, pictures) : line;
}

/// Empty: nothing is missing.
std::string Missing(const InfoProvider& info) {
    // Each finding starts with a comma and a space, and the first pair is cut off at the end: ", a
    // text, figures" becomes "a text, figures".
    std::string missing;
    if (info.generalInfoBody.empty())
        missing += ", a text";
    // One of the two is enough.
    if (!info.IsInfoItemAvailable("Figures") && !info.IsInfoItemAvailable("Infographics"))
        missing += ", figures";
    for (const std::string& key : info.figuresKeys)
        if (FigureTitle(key) == key + "_TAG_NAME")
            missing += ", the title of " + key;
    // An empty text is returned as it is, since substr(2) would throw on it.
    return missing.empty() ? missing : missing.substr(2);
}

int PrintAll() {
    int faults = 0;
    std::set<std::string> seen;
    for (const auto& [kind, objects] : Sky::Objects::Instance().map)
        for (SkyObject* object : objects) {
            // An object can be listed under several kinds, so its tag decides whether it was
            // printed before. The type is tested first: objects without information never enter
            // the set, and its size is the number of lines printed.
            if (!dynamic_cast<Sky::IInfoObject*>(object) || !seen.insert(object->tag()).second)
                continue;
            const InfoProvider& info = Scene::Describe(*object);
            fmt::print("{}:{}\n", object->Title(), Summary(info));
            if (const std::string missing = Missing(info); !missing.empty()) {
                ++faults;
                fmt::print("    missing: {}\n", missing);
            }
        }
    fmt::print("{} objects, {} lack something\n", seen.size(), faults);
    return faults ? 1 : 0;
}

}  // namespace

int main(int argc, char** argv) {
    const std::vector<std::string> words(argv + 1, argv + argc);
    if (words.empty() || std::ranges::count(words, "--help")) {
        std::fputs(Help, stdout);
        return 0;
    }
    // Of the log only errors are of interest here.
    const Engine::Log::Capture log;
    // Stays 2 if anything throws. Otherwise it is 0, or 1 when --all finds something missing.
    int result = 2;
    try {
        const Request request = Parse(words);
        // The catalogue is copied into the data folder, which belongs to the program.
        const TemporaryFolder folder;
        // Must be set before the scene starts; the third argument replaces values that the
        // caller's environment already has.
        for (const char* name : {"KELVARA2_DATA", "KELVARA2_CACHE", "KELVARA2_CONFIG"})
            setenv(name, (folder / name).c_str(), true);
        // Declared after the folder and so destroyed before it: the runtime still has its files
        // while it shuts down.
        const Scene scene(request.locale);
        result = request.name.empty() ? PrintAll() : PrintObject(request.name);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "objectinfo: %s\n", error.what());
    }
    // Runs after success and failure alike, and after the scene is gone, so errors from its
    // shutdown are included. They go to stderr and do not mix with the report.
    for (const std::string& error : log.Texts(Engine::LogLevel::Error))
        std::fprintf(stderr, "%s\n", error.c_str());
    return result;
}
