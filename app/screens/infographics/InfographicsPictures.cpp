// How the pictures of figures come: out of the package, the cache or an archive of a server.

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <map>
#include <memory>
#include <string_view>
#include <utility>

#include "app/core/state/States.h"
#include "app/screens/infographics/InfographicsProvider.h"
#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/render/ImageCodec.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Routine.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/ExceptionText.h"
#include "foundation/texts/Zip.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/CachedFile.h"
#include "resources/net/DownloadFile.h"
#include "resources/net/UriHelper.h"
#include "ui/texts/Localization.h"

namespace Corvane::Kelvara2 {

namespace fs = std::filesystem;
using Engine::AsyncOperation;
using Engine::AsyncSource;
using Engine::ImageCodec::Image;
using Engine::Log::Error;

namespace {

constexpr const char* Folder = "Infographics";
constexpr const char* VERSION_FILE_NAME = "version.txt";

// --- Files ---

void LogFailure(const std::string& what) {
    Error("InfographicsProvider." + what + CurrentExceptionText(" "));
}

std::string Trimmed(const std::string& text) {
    constexpr std::string_view Blanks = " \t\r\n";
    // Blanks alone give an empty string. For " 12\r\n" first is 1 and the last kept character is
    // at 2, so substr takes 2 + 1 - 1 = 2 characters: "12".
    const size_t first = text.find_first_not_of(Blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

/// It becomes a folder and a part of addresses.
bool IsVersion(const std::string& text) {
    // There is no slash among them, so a version stays a single folder name. Dots are allowed, as
    // in "1.2", which is why "." and ".." need a test of their own.
    constexpr std::string_view Allowed =
        "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789._-";
    return !text.empty() && text != "." && text != ".." &&
           text.find_first_not_of(Allowed) == text.npos;
}

std::string VersionFile() {
    return fmt::format("{}/{}", Folder, VERSION_FILE_NAME);
}

/// Empty: none.
std::string LoadVersion(const std::optional<std::string>& file) {
    if (!file)
        return "";
    try {
        const std::string version = Trimmed(Engine::Files::Read(*file));
        return IsVersion(version) ? version : "";
    } catch (const std::exception&) {
        LogFailure("ReadAllText: error: ");
        return "";
    }
}

/// The file of a picture, in these units.
std::string CombineImageName(const std::string& magnitude, const std::string& object,
                             const std::string& scale, bool isImperial,
                             std::optional<bool> isFahrenheit) {
    std::string name = magnitude;
    if (isImperial && InfographicsProvider::CanBeImperial(magnitude))
        name += "_IMP";
    if (isFahrenheit && InfographicsProvider::IsTemperature(magnitude))
        name += *isFahrenheit ? "_F" : "_C";
    return name + "_&&_" + object + "@" + scale + ".png";
}

struct Units {
    bool isImperial, isFahrenheit;
};

/// The best that there is for these units.
std::optional<fs::path> FindPicture(const std::map<std::string, fs::path>& files,
                                    const std::string& magnitude, const std::string& object,
                                    const std::string& scale, const Units& units) {
    // Goes from the most fitting name to the plainest: imperial names first, if wanted, and in
    // each round the one with a temperature unit before the one without. With Fahrenheit,
    // TEMPERATURE is looked up with "_F" and then with no suffix, but not with "_C".
    for (const bool isImperial : {true, false}) {
        if (isImperial && !units.isImperial)
            continue;
        for (const std::optional<bool> isFahrenheit : {std::optional(units.isFahrenheit), {}}) {
            const auto file =
                files.find(CombineImageName(magnitude, object, scale, isImperial, isFahrenheit));
            if (file != files.end())
                return file->second;
        }
    }
    return std::nullopt;
}

std::optional<Image> ReadPicture(const fs::path& file) {
    try {
        return Engine::ImageCodec::Decode(Engine::Files::Read(file));
    } catch (const std::exception&) {
        LogFailure("ReadAllBytes: error: " + file.string() + " ");
        return std::nullopt;
    }
}

/// Files that lie in the folder itself, by their names. None when it can't be read.
std::optional<std::map<std::string, fs::path>> DirectoryGetFiles(const fs::path& folder) {
    try {
        std::map<std::string, fs::path> files;
        for (const auto& entry : fs::directory_iterator(folder))
            if (entry.is_regular_file())
                files[entry.path().filename()] = entry.path();
        return files;
    } catch (const std::exception&) {
        LogFailure("DirectoryGetFiles: error: ");
        return std::nullopt;
    }
}

InfographicsProvider::Pictures CreateTextureMap(std::map<std::string, Image> images) {
    InfographicsProvider::Pictures pictures;
    for (auto& [name, image] : images) {
        auto texture = Engine::Make<Engine::Texture2D>(1, 1, Engine::TextureFormat::RGBA32, false);
        texture->TakeImage(std::move(image));
        // Clamp keeps the edges from picking up colour from the opposite side.
        texture->SetWrap(Engine::WrapMode::Clamp);
        pictures[name] = texture;
    }
    return pictures;
}

/// One wish for the pictures of an object.
struct Wish {
    std::string object;
    std::vector<std::string> magnitudes;
    std::string scale;  // "1.5"
    std::string language;
    std::string server;
    Units units;
};

// Version 12, language en, object Mars and scale 2 give "Infographics/12/en/Mars@2". A new version
// thus has a folder of its own, and old pictures aren't taken for new ones.
std::string Place(const Wish& wish, const std::string& version, const std::string& language,
                  const std::string& scale) {
    return fmt::format("{}/{}/{}/{}@{}", Folder, version, language, wish.object, scale);
}

/// By the names of their magnitudes. Null: there are none.
using Images = std::shared_ptr<std::map<std::string, Image>>;

/// With `isAll` a missing one means none.
AsyncOperation<Images> LoadImages(const fs::path& folder, const std::string& scale,
                                  const Wish& wish, bool isAll) {
    const AsyncSource<Images> source;
    // The capture by value keeps folder, scale and wish alive for the pool, which may run this
    // after the call has returned. Each way out has to call Finish, or whoever awaits the
    // operation would wait for ever.
    Engine::ThreadPool::Run([=] {
        const auto files = folder.empty() ? std::nullopt : DirectoryGetFiles(folder);
        if (!files)
            return source.Finish(nullptr);
        const auto images = std::make_shared<std::map<std::string, Image>>();
        for (const std::string& magnitude : wish.magnitudes)
            if (const auto file = FindPicture(*files, magnitude, wish.object, scale, wish.units))
                if (auto image = ReadPicture(*file))
                    images->emplace(magnitude, std::move(*image));
        // Three pictures out of four give null with isAll, so that the caller can try another
        // source; without it the three are handed over. A file that couldn't be decoded counts as
        // missing.
        source.Finish(isAll && images->size() < wish.magnitudes.size() ? nullptr : images);
    });
    return source.Operation();
}

/// Its pictures hold no words: they serve all languages and scales.
AsyncOperation<Images> LoadPackage(const Wish& wish) {
    constexpr const char* Language = "en";
    constexpr const char* Scale = "2";
    const std::string version = LoadVersion(Network::PackagedFile(VersionFile()));
    const auto folder = Network::PackagedFile(Place(wish, version, Language, Scale));
    return LoadImages(folder.value_or(""), Scale, wish, true);
}

/// What lies in the cache, or in the package when that has the same version.
AsyncOperation<Images> LoadPresent(const Wish& wish, const std::string& version) {
    // A folder in the cache decides alone: if it lacks a picture the result is null, and the
    // package isn't looked at here.
    if (const auto own = Network::CachedFile(Place(wish, version, wish.language, wish.scale)))
        return LoadImages(*own, wish.scale, wish, true);
    // BringPictures lets no empty version through. Otherwise a package without a readable version,
    // which is empty as well, would seem to match.
    if (version == LoadVersion(Network::PackagedFile(VersionFile())))
        return LoadPackage(wish);
    return {};
}

// --- Downloads ---

/// Several may want one file: they share the work that brings it.
AsyncOperation<bool> Once(const std::string& path,
                          const std::function<AsyncOperation<bool>()>& work) {
    // Finished work is dropped first, so a wish after a failure starts afresh and the version can
    // be asked for again in the same run. The map has no lock and relies on being used from one
    // thread.
    static auto& begun = Engine::Application::PerRun<std::map<std::string, AsyncOperation<bool>>>();
    std::erase_if(begun, [](const auto& each) { return each.second.IsDone(); });
    // The work is called here or not at all, so the lambdas passed in may capture by reference.
    if (!begun.contains(path))
        begun[path] = work();
    return begun[path];
}

AsyncOperation<bool> Download(const std::string& url, const std::string& path,
                              const std::function<void(const std::string&)>& check) {
    using Network::DownloadFile::DownloadStatus;
    Network::DownloadFile::Params parameters;
    parameters.Check = check;
    const AsyncSource<bool> source(Engine::AsyncKind::Remote);
    Network::DownloadFile::Load(url, path, parameters, [=](DownloadStatus status) {
        const std::string where = url + " " + path;
        if (status == DownloadStatus::WriteError)
            Error("InfographicsProvider.Download: write error: " + where);
        if (status == DownloadStatus::LoadingError)
            Engine::Log::Warning("InfographicsProvider.Download: loading error: " + where);
        source.Finish(status == DownloadStatus::Complete);
    });
    return source.Operation();
}

/// Without a server the answer is no.
AsyncOperation<bool> DownloadVersion(const std::string& server) {
    if (server.empty())
        return {};
    const std::string path = Engine::Application::TemporaryCachePath() / VersionFile();
    return Once(path, [&] {
        return Download(server + "/" + VersionFile(), path, [](const std::string& file) {
            // An error page in HTML has characters such as "<" that IsVersion refuses, so the
            // check throws instead of taking it for a version.
            if (!IsVersion(Trimmed(Engine::Files::Read(file))))
                throw Engine::FormatError("expected a version, such as 12");
        });
    });
}

bool ExtractFiles(const fs::path& archive) {
    try {
        Zip::ExtractFiles(archive, archive.parent_path());
    } catch (const std::exception&) {
        LogFailure("Extract: error: " + archive.string() + " ");
        return false;
    }
    // The pictures are out by now, so an archive that can't be deleted is logged and the answer
    // stays yes. FindPicture looks up exact names and passes over it.
    try {
        fs::remove(archive);
    } catch (const std::exception&) {
        LogFailure("FileDelete: error: ");
    }
    return true;
}

/// Its files come into the folder.
AsyncOperation<bool> DownloadArchive(const Wish& wish, const std::string& version,
                                     const fs::path& folder) {
    const std::string url =
        fmt::format("{}/{}/{}/{}/{}@{}.zip", wish.server, Folder, version, wish.language,
                    UriHelper::UrlEncoded(wish.object), wish.scale);
    // The folder already tells version, language and scale apart, so this path is a fitting key
    // for Once. The object's name is encoded in the address but not here, because the folder must
    // match Place.
    const fs::path archive = folder / (wish.object + ".zip");
    return Once(archive, [&] {
        const AsyncSource<bool> source(Engine::AsyncKind::Remote);
        Download(url, archive, {}).Then([=](bool isThere) {
            if (!isThere)
                return source.Finish(false);
            // The shared operation ends after the unpacking and not after the download, so those
            // who await it find the files in place.
            Engine::ThreadPool::Run([=] { source.Finish(ExtractFiles(archive)); });
        });
        return source.Operation();
    });
}

// --- The way to the pictures ---

/// A server that lets people wait is asked further on, but nobody waits for it any more until it
/// has answered.
bool& IsServerSlow() {
    static bool& isSlow = Engine::Application::PerRun<bool>();
    return isSlow;
}

/// Waits for a server, but only for a few seconds.
Engine::Routine Patience(AsyncOperation<bool> work) {
    // Zero seconds ends the loop before its first frame. The end of the wait doesn't stop the
    // work, so callers must ask IsDone to learn which of the two came first.
    const auto patience = std::chrono::seconds(IsServerSlow() ? 0 : 4);
    const auto begin = std::chrono::steady_clock::now();
    while (!work.IsDone() && std::chrono::steady_clock::now() - begin < patience)
        co_await Engine::NextFrame();
}

/// The server says which version there is. Pictures of that one lie in the cache or the package, or
/// come in an archive. Whenever the server is missing or lets people wait, the package serves.
Engine::Routine BringPictures(Wish wish, InfographicsProvider::Completion completion) {
    std::string version = LoadVersion(Network::CachedFile(VersionFile()));
    // The question goes out before any waiting. With a version in the cache the wait is bounded;
    // without one there is no folder to look in yet, so the answer is awaited in full.
    const AsyncOperation<bool> answer = DownloadVersion(wish.server);
    if (version.empty())
        co_await answer;
    else
        co_await Patience(answer);
    // Both are noted now, since the answer may still come during the awaits below and must not
    // change the choice of source halfway.
    const bool isTooLate = !answer.IsDone(), isNew = answer.Result();
    if (isTooLate) {
        // Set before Then, so that a callback that comes at once has the last word. It clears the
        // flag for a failed answer too.
        IsServerSlow() = true;
        answer.Then([](bool) { IsServerSlow() = false; });
    }
    if (isNew)
        version = LoadVersion(Network::CachedFile(VersionFile()));
    if (version.empty())
        co_return completion({});

    Images images = co_await LoadPresent(wish, version);
    // A server that was too late with the version isn't asked for the archive as well.
    if (!images && !isTooLate && !wish.server.empty()) {
        const fs::path folder = Engine::Application::TemporaryCachePath() /
                                Place(wish, version, wish.language, wish.scale);
        const AsyncOperation<bool> archive = DownloadArchive(wish, version, folder);
        co_await Patience(archive);
        // If the archive takes longer than the patience, the package is tried. When that has no
        // full set either, the co_await below waits for the archive without a limit. Its pictures
        // are then taken even if some are missing, hence the false for isAll.
        if (!archive.IsDone())
            images = co_await LoadPackage(wish);  // The archive comes in handy next time.
        if (!images && co_await archive)
            images = co_await LoadImages(folder, wish.scale, wish, false);
    }
    // After a version just confirmed by the server this step is left out, and a failed archive
    // ends in nullopt.
    if (!images && !isNew)
        images = co_await LoadPackage(wish);
    // LoadImages makes a new map for each call, so the move takes no pictures away from another
    // wish.
    completion(images ? std::optional(CreateTextureMap(std::move(*images))) : std::nullopt);
}

/// It becomes the name of a folder.
bool IsObjectName(const std::string& name) {
    // The name goes into paths unencoded, where a slash would add a folder level.
    return !name.empty() && name != ".." && name.find('/') == name.npos;
}

}  // namespace

void InfographicsProvider::GetImagesAsync(const std::string& objectName,
                                          const std::vector<std::string>& magnitudeNames,
                                          float pixelScale, Completion completion) {
    if (!completion)
        completion = [](const auto&) {};
    if (!IsObjectName(objectName) || magnitudeNames.empty())
        return Dispatcher::Add([completion] { completion({}); });
    // The settings are copied now, so a change of language or units while the routine waits can't
    // mix two kinds of pictures in one answer.
    Wish wish{.object = objectName,
              .magnitudes = magnitudeNames,
              .scale = fmt::format("{}", pixelScale),
              .language = Localization::ActiveLanguagePath(),
              .server = Paths::ServiceURL("ContentHostURL"),
              .units = {States::isImperial, States::isFahrenheit}};
    // The coroutine takes both by value; references would dangle once this function has returned
    // and the routine is still waiting.
    Dispatcher::Add(BringPictures(std::move(wish), std::move(completion)));
}

}  // namespace Corvane::Kelvara2
