// How the pictures of figures come: out of the package, the cache or an archive of a server.

#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <filesystem>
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
    const size_t first = text.find_first_not_of(Blanks);
    return first == text.npos ? "" : text.substr(first, text.find_last_not_of(Blanks) + 1 - first);
}

/// It becomes a folder and a part of addresses.
bool IsVersion(const std::string& text) {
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
        texture->SetWrap(Engine::WrapMode::Clamp);
        pictures[name] = texture;
    }
    return pictures;
}

// --- Downloads ---

using Done = std::function<void(bool isGood)>;

/// Several may want one file: the first one brings it, the others hear how that ended.
void Once(const std::string& path, const std::function<void(Done)>& work, Done done) {
    static auto& waiting = Engine::Application::PerRun<std::map<std::string, std::vector<Done>>>();
    waiting[path].push_back(std::move(done));
    if (waiting[path].size() > 1)
        return;
    work([path](bool isGood) {
        const auto all = waiting.extract(path);
        for (const Done& each : all.mapped())
            each(isGood);
    });
}

void Download(const std::string& url, const std::string& path,
              const std::function<void(const std::string&)>& check, const Done& done) {
    using Network::DownloadFile::DownloadStatus;
    Network::DownloadFile::Params parameters;
    parameters.Check = check;
    Network::DownloadFile::Load(url, path, parameters, [=](DownloadStatus status) {
        const std::string where = url + " " + path;
        if (status == DownloadStatus::WriteError)
            Error("InfographicsProvider.Download: write error: " + where);
        if (status == DownloadStatus::LoadingError)
            Engine::Log::Warning("InfographicsProvider.Download: loading error: " + where);
        done(status == DownloadStatus::Complete);
    });
}

fs::path CacheFolder() {
    return Engine::Application::TemporaryCachePath() / Folder;
}

/// Without a server the answer is no.
void DownloadVersion(const std::string& server, const Done& done) {
    if (server.empty())
        return Dispatcher::Add([done] { done(false); });
    const std::string path = CacheFolder() / VERSION_FILE_NAME;
    const auto check = [](const std::string& file) {
        if (!IsVersion(Trimmed(Engine::Files::Read(file))))
            throw Engine::FormatError("expected a version, such as 12");
    };
    Once(
        path,
        [&](const Done& finish) {
            Download(server + "/" + Folder + "/" + VERSION_FILE_NAME, path, check, finish);
        },
        done);
}

bool ExtractFiles(const fs::path& archive) {
    try {
        Zip::ExtractFiles(archive, archive.parent_path());
    } catch (const std::exception&) {
        LogFailure("Extract: error: " + archive.string() + " ");
        return false;
    }
    try {
        fs::remove(archive);
    } catch (const std::exception&) {
        LogFailure("FileDelete: error: ");
    }
    return true;
}

/// A server that lets people wait is asked further on, but nobody waits for it any more until it
/// has answered.
bool& IsServerSlow() {
    static bool& isSlow = Engine::Application::PerRun<bool>();
    return isSlow;
}

/// Goes on with what is there if the server is still waited for after a few seconds.
Engine::Routine LosePatience(std::function<bool()> isWaiting, std::function<void()> goOn) {
    const auto patience = std::chrono::seconds(IsServerSlow() ? 0 : 4);
    const auto begin = std::chrono::steady_clock::now();
    while (isWaiting() && std::chrono::steady_clock::now() - begin < patience)
        co_await Engine::NextFrame();
    if (isWaiting())
        goOn();
}

/// One wish for the pictures of an object.
struct Request : std::enable_shared_from_this<Request> {
    std::string object;
    std::vector<std::string> magnitudes;
    std::string scale;  // "1.5"
    std::string language;
    std::string version;
    std::string server;
    Units units;
    InfographicsProvider::Completion completion;

    void Start() {
        version = LoadVersion(Network::CachedFile(VersionFile()));
        DownloadVersion(server, [self = shared_from_this()](bool isNew) {
            IsServerSlow() = false;
            if (self->answer_ == Answer::None)
                self->GoOn(isNew ? Answer::Version : Answer::Error);
        });
        if (server.empty() || version.empty())
            return;
        const auto isWaiting = [self = shared_from_this()] {
            return self->answer_ == Answer::None;
        };
        Dispatcher::Add(LosePatience(isWaiting, [self = shared_from_this()] {
            IsServerSlow() = true;
            self->GoOn(Answer::TooLate);
        }));
    }

private:
    /// What the server said when it was asked for the version.
    enum class Answer { None, Version, Error, TooLate };

    void GoOn(Answer answer) {
        answer_ = answer;
        if (answer == Answer::Version)
            version = LoadVersion(Network::CachedFile(VersionFile()));
        version.empty() ? completion({}) : LookIntoCache();
    }

    std::string Place(const std::string& inLanguage, const std::string& atScale) const {
        return fmt::format("{}/{}/{}/{}@{}", Folder, version, inLanguage, object, atScale);
    }

    void LookIntoCache() {
        const InfographicsProvider::Completion next =
            [self = shared_from_this()](const auto& pictures) {
                if (pictures)
                    self->completion(pictures);
                else if (self->server.empty() || self->answer_ == Answer::TooLate)
                    self->LoadPackage(self->completion);
                else
                    self->DownloadArchive();
            };
        if (const auto own = Network::CachedFile(Place(language, scale)))
            LoadImages(*own, scale, true, next);
        else if (version == LoadVersion(Network::PackagedFile(VersionFile())))
            LoadPackage(next);
        else
            next({});
    }

    /// Its pictures hold no words: they serve all languages and scales.
    void LoadPackage(const InfographicsProvider::Completion& next) {
        constexpr const char* Language = "en";
        constexpr const char* Scale = "2";
        version = LoadVersion(Network::PackagedFile(VersionFile()));
        LoadImages(Network::PackagedFile(Place(Language, Scale)).value_or(""), Scale, true, next);
    }

    void DownloadArchive() {
        const fs::path folder = Engine::Application::TemporaryCachePath() / Place(language, scale);
        const fs::path archive = folder / (object + ".zip");
        const std::string url = fmt::format("{}/{}/{}/{}/{}@{}.zip", server, Folder, version,
                                            language, UriHelper::UrlEncoded(object), scale);
        const auto bring = [&](const Done& finish) {
            Download(url, archive, {}, [archive, finish](bool isThere) {
                if (!isThere)
                    return finish(false);
                Engine::ThreadPool::Run([archive, finish] {
                    const bool isGood = ExtractFiles(archive);
                    Dispatcher::Add([finish, isGood] { finish(isGood); });
                });
            });
        };
        isWaitingForArchive_ = true;
        Once(archive, bring, [folder, self = shared_from_this()](bool isGood) {
            if (!std::exchange(self->isWaitingForArchive_, false))
                return;  // It comes in handy next time.
            if (isGood)
                self->LoadImages(folder, self->scale, false, self->completion);
            else if (self->answer_ == Answer::Error)
                self->LoadPackage(self->completion);  // Nobody is there.
            else
                self->completion({});
        });
        const auto isWaiting = [self = shared_from_this()] { return self->isWaitingForArchive_; };
        Dispatcher::Add(LosePatience(isWaiting, [self = shared_from_this()] {
            self->LoadPackage([self](const auto& pictures) {
                if (pictures && std::exchange(self->isWaitingForArchive_, false))
                    self->completion(pictures);
            });
        }));
    }

    /// Reads them on another thread. With `allOrNothing` a missing one means none.
    void LoadImages(const fs::path& folder, const std::string& folderScale, bool allOrNothing,
                    const InfographicsProvider::Completion& next) {
        Engine::ThreadPool::Run([=, self = shared_from_this()] {
            const auto files = folder.empty() ? std::nullopt : DirectoryGetFiles(folder);
            auto images = std::make_shared<std::map<std::string, Image>>();
            for (const std::string& magnitude : self->magnitudes)
                if (const auto file = files ? FindPicture(*files, magnitude, self->object,
                                                          folderScale, self->units)
                                            : std::nullopt)
                    if (auto image = ReadPicture(*file))
                        images->emplace(magnitude, std::move(*image));
            const bool isEnough = !allOrNothing || images->size() == self->magnitudes.size();
            Dispatcher::Add([=] {
                if (files && isEnough)
                    next(CreateTextureMap(std::move(*images)));
                else
                    next({});
            });
        });
    }

    Answer answer_ = Answer::None;
    bool isWaitingForArchive_ = false;
};

/// It becomes the name of a folder.
bool IsObjectName(const std::string& name) {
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
    const auto request = std::make_shared<Request>();
    request->object = objectName;
    request->magnitudes = magnitudeNames;
    request->scale = fmt::format("{}", pixelScale);
    request->language = Localization::ActiveLanguagePath();
    request->server = Paths::ServiceURL("ContentHostURL");
    request->units = {States::isImperial, States::isFahrenheit};
    request->completion = std::move(completion);
    request->Start();
}

}  // namespace Corvane::Kelvara2
