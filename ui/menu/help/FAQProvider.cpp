/*
 * Builds the page of questions and answers from a JSON description and a table of texts, and
 * replaces both with newer ones from a server. PrepareFAQ downloads the archive, ExtractFAQ
 * unpacks it, and TakeOver checks the files and moves them to where LoadFAQ looks. LoadFAQ prefers
 * the downloaded pair and otherwise reads the packaged description, copying packaged texts into
 * place if there are none. CreateFAQ looks the texts up, removes such a copy and then makes the
 * rows. The shared State holds the once-a-run flag, the mark for the copy and the number of
 * questions.
 */
#include "ui/menu/help/FAQProvider.h"

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "engine/core/EnumNames.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/texts/StringList.h"
#include "resources/net/DownloadFile.h"
#include "resources/net/ThreadedExtractor.h"
#include "ui/menu/FAQItem.h"
#include "ui/texts/Localization.h"

namespace Corvane::FAQProvider {

namespace {

namespace fs = std::filesystem;
namespace Log = Engine::Log;
using Interface::Menu::FAQItem;
using Interface::Menu::SectionDescription;
using Network::DownloadFile::DownloadStatus;

constexpr const char* Table = "faq";
constexpr const char* Description = "faq.json";
constexpr const char* TextsEnd = ".strings";

struct State {
    // CreateFAQ replaces it once a description has been read; a page that fails leaves the number
    // as it was.
    int faqItems = 8;
    bool initDone = false;
    /// The active language's packaged texts stand in for downloaded ones until they have been read.
    bool useDefaultLocalization = false;
};

State& Shared() {
    static auto& state = Engine::Application::PerRun<State>();
    return state;
}

// Makes the folder if need be, so that callers can write into it without a check of their own.
std::string MakeFolder(const char* name) {
    const std::string folder = Paths::PersistentDataPath() + "/" + name;
    fs::create_directories(folder);
    return folder;
}

std::string TextsOf(const std::string& language) {
    return language + "_" + Table + TextsEnd;
}

std::string Packaged(const std::string& file) {
    return Paths::StreamingAssetsPath() + "/faq/" + file;
}

/// None for everything that isn't a list of questions.
std::optional<Json> Read(const std::optional<std::string>& text) {
    if (!text || text->empty())
        return std::nullopt;
    try {
        Json description = Engine::ParseJson(*text);
        // Anything but an object yields end(), which the next test takes as not found. An empty
        // array passes and makes a page without questions.
        const auto questions =
            description.is_object() ? description.find("FAQ") : description.end();
        if (questions != description.end() && questions->is_array() &&
            std::ranges::all_of(*questions, &Json::is_object))
            return description;
    } catch (const Engine::FormatError& error) {
        Log::Error(std::string("FAQProvider: ") + error.what());
    }
    return std::nullopt;
}

/// Throws when a file from the server can't be used: a broken table would turn the whole program
/// English.
std::vector<fs::path> CheckedTexts(const fs::path& folder) {
    if (!Read(Utils::ReadAllTextSafe((folder / Description).string())))
        throw Engine::FormatError("there is no description of questions");
    // Collected first and moved by the caller afterwards, so one bad table stops everything before
    // any file has changed places.
    std::vector<fs::path> texts;
    for (const auto& file : fs::directory_iterator(folder))
        if (file.is_regular_file() && file.path().extension() == TextsEnd) {
            // Read for its exception alone; the result isn't kept.
            StringList::Read(Utils::ReadAllText(file.path().string()));
            texts.push_back(file.path());
        }
    return texts;
}

void Move(const fs::path& file, const std::string& folder) {
    const std::string target = folder + "/" + file.filename().string();
    if (!Utils::MoveFileSafe(file.string(), target))
        throw Engine::IoError("can't write " + target);
}

void TakeOver(const std::string& folder) {
    Utils::SetNoBackupFlag(folder);
    for (const fs::path& texts : CheckedTexts(folder))
        Move(texts, LocalizationDir());
    // Last, because IsUnpacked goes by the time of this file: if moving a text fails, the
    // description in use isn't touched and can't pass the archive off as unpacked.
    Move(fs::path(folder) / Description, FAQDir());
}

/// Whoever ended the program too early finds the archive still packed at the next start.
bool IsUnpacked(const std::string& archive) {
    std::error_code missing;
    // Without a description in place `missing` is set and the answer is no. It is tested before
    // the second call writes to it again. Equal times count as unpacked.
    const auto unpacked = fs::last_write_time(FAQDir() + "/" + Description, missing);
    return !missing && unpacked >= fs::last_write_time(archive, missing);
}

/// A member that isn't a text counts as missing.
std::string TextOf(const Json& entry, const char* member) {
    const auto key = entry.find(member);
    return key != entry.end() && key->is_string()
               ? Localization::Localize(key->get<std::string>(), Table)
               : std::string();
}

/// Its texts have been read and hold for the rest of the run. A copy that stayed would keep newer
/// packaged ones away.
void RemoveSubstitute() {
    // The exchange clears the mark, so each copy is deleted once at most. The name must be the one
    // LoadFAQ wrote to, so the active language may not change in between.
    if (std::exchange(Shared().useDefaultLocalization, false))
        Utils::DeleteFileSafe(LocalizationDir() + "/" + TextsOf(FAQLang()));
}

}  // namespace

int FAQItemsCount() {
    return Shared().faqItems;
}

std::string FAQLang() {
    return Localization::ActiveLanguagePath();
}

std::string FAQDir() {
    return MakeFolder(Table);
}

std::string LocalizationDir() {
    return MakeFolder("Localization");
}

std::string ServerUrl() {
    const std::string server = Paths::ServerURL();
    return server.empty() ? "" : server + "/FAQ/";
}

// --- From the server ---

void PrepareFAQ(const std::string& url) {
    Log::Info("Active Language: " + Localization::activeLanguage() +
              ", system: " + Localization::systemLanguage() + ", faq: " + FAQLang());
    // The flag is set before the server is looked at, so a call without a server uses up the run's
    // one request too.
    if (std::exchange(Shared().initDone, true) || ServerUrl().empty())
        return;
    const std::string archive = FAQDir() + "/faq.zip";
    // `url` must be empty or end with a slash, as the file name follows directly: "new/" leads to
    // "/FAQ/new/faq.zip".
    Network::DownloadFile::LoadWithEtag(
        ServerUrl() + url + "faq.zip", archive, [archive](DownloadStatus status) {
            Log::Info(fmt::format("FAQLoaded {}", Engine::EnumName(status)));
            const bool isThere =
                status == DownloadStatus::Complete || status == DownloadStatus::NotModified;
            if (!isThere || IsUnpacked(archive))
                return;
            Utils::SetNoBackupFlag(archive);
            ExtractFAQ(archive);
        });
}

void ExtractFAQ(const std::string& localArchivePath) {
    using Result = ThreadedExtractor::ExtractResult;
    // The archive's path without its ending: "faq.zip" is unpacked into the folder "faq" beside
    // it.
    const std::string folder = fs::path(localArchivePath).replace_extension().string();
    ThreadedExtractor::Extract(
        localArchivePath, folder, ThreadedExtractor::ExtractMode::FolderMode, [=](Result result) {
            Log::Info(fmt::format("FAQExtracted {}", Engine::EnumName(result)));
            try {
                // Only a bad archive is deleted. After other failures it stays, and IsUnpacked can
                // send it here again in a later run.
                if (result == Result::ErrorBadArchive)
                    Utils::DeleteFileSafe(localArchivePath);
                else if (result == Result::Extracted)
                    TakeOver(folder);
            } catch (...) {
                Log::Error("FAQ extract exception: " + CurrentExceptionText("\n"));
            }
        });
}

// --- The page ---

bool RequiredFAQFilesExist(const std::string& language) {
    const std::string description = FAQDir() + "/" + Description;
    const std::string texts = LocalizationDir() + "/" + TextsOf(language);
    Log::Info("FAQProvider: " + description + ", " + texts);
    return fs::exists(description) && fs::exists(texts);
}

std::optional<Json> LoadFAQ() {
    // Both files must be there and the description must be readable, or the packaged description
    // is used.
    if (RequiredFAQFilesExist(FAQLang()))
        if (auto downloaded = Read(Utils::ReadAllTextSafe(FAQDir() + "/" + Description)))
            return downloaded;
    const std::string texts = LocalizationDir() + "/" + TextsOf(FAQLang());
    if (!fs::exists(texts)) {
        // If "zh" has no packaged texts, the English ones are copied, but still under the name
        // "zh_faq.strings" that belongs to the active language.
        const std::string own = Packaged(TextsOf(FAQLang()));
        const bool hasOwn = Utils::LoadTextFromStreamingAssets(own).has_value();
        Utils::CopyFileFromStreamingAssets(hasOwn ? own : Packaged(TextsOf("en")), texts);
        Shared().useDefaultLocalization = true;
    }
    return Read(Utils::LoadTextFromStreamingAssets(Packaged(Description)));
}

std::vector<SectionDescription> CreateFAQ(Interface::Menu::IMenuController& controller,
                                          Interface::Menu::IMenuBuilder& builder,
                                          Engine::Node* parent) {
    const std::optional<Json> description = LoadFAQ();
    // The texts are looked up while the table's file is still in place; RemoveSubstitute may
    // delete it right after.
    std::vector<std::pair<std::string, std::string>> questions;
    if (description)
        for (const Json& entry : (*description)["FAQ"])
            questions.emplace_back(TextOf(entry, "question"), TextOf(entry, "answer"));
    RemoveSubstitute();
    if (!description)
        return {};

    const int count = Shared().faqItems = static_cast<int>(questions.size());
    SectionDescription section;
    // With 3 questions, rows 0 to 2 are the questions and 3 to 5 the answers, so question 0 gets
    // 3, the index of its answer. Answers get 0, the top of the page.
    for (int i = 0; i < count; ++i)
        section.Items.push_back(std::make_shared<FAQItem>(fmt::format("q{}", i + 1),
                                                          questions[i].first, "", i + count));
    for (int i = 0; i < count; ++i)
        section.Items.push_back(std::make_shared<FAQItem>(
            fmt::format("a{}", i + 1), questions[i].first, questions[i].second, 0));
    for (const auto& item : section.Items)
        item->Init(controller, builder, parent);
    return {section};
}

}  // namespace Corvane::FAQProvider
