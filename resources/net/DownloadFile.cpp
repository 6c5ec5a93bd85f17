/*
 * Fetches a file into a temporary name and moves it over the old copy only after the answer has
 * passed its tests. The Load forms set the options and conditional headers on the calling thread,
 * then hand a coroutine to the dispatcher, which sends the request, sorts out the answer, lets the
 * caller's check look at the new file and takes it over. The entity tag beside the file is written
 * after the move, and it shapes the next request. Each outcome goes through one helper that posts
 * the status to the dispatcher.
 */
#include "resources/net/DownloadFile.h"

#include <fmt/format.h>
#include <unicode/regex.h>

#include <filesystem>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/culture/DateTime.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/AsyncOperation.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Routine.h"
#include "engine/web/WebRequest.h"
#include "foundation/Utils.h"
#include "foundation/threads/BackgroundWorkQueue.h"
#include "foundation/threads/Dispatcher.h"

namespace Corvane::Network::DownloadFile {

namespace {

using Engine::DateTime;
using Engine::Routine;
using Engine::WebRequest;

auto& refusedHeader = Engine::Application::PerRun<HeaderReport>();
/// The queue of the `Enqueue…` forms
auto& queue = Engine::Application::PerRun<std::unique_ptr<BackgroundWorkQueue>>();

// Posts the callback instead of calling it, so that the caller's code doesn't run inside Load,
// even when the answer is known at once. An empty delegate posts nothing.
void Completion(CompleteDelegate complete, DownloadStatus status) {
    if (complete)
        Dispatcher::Add([complete = std::move(complete), status] { complete(status); });
}

void AddHeaders(WebRequest& request, const std::string& url, const Headers& headers) {
    for (const auto& [name, value] : headers) {
        if (name.empty())
            continue;
        // A header that the request refuses is reported and left out; the loop goes on, and the
        // request is sent with the others.
        try {
            request.SetHeader(name, value);
        } catch (const Engine::ArgumentError& error) {
            if (refusedHeader)
                refusedHeader(name, value, url, error.what());
        }
    }
}

/// ICU's expressions: those of the standard library run out of stack over long texts.
bool Matches(const std::string& text, const std::string& expression) {
    UErrorCode error = U_ZERO_ERROR;
    icu::RegexMatcher matcher(icu::UnicodeString::fromUTF8(expression), 0, error);
    const auto input = icu::UnicodeString::fromUTF8(text);
    // An expression that can't be compiled matches nothing, so a wrong pattern refuses the answer
    // instead of letting it through.
    if (U_FAILURE(error))
        return false;
    matcher.reset(input);
    // The whole text has to match, not just a part of it.
    return matcher.matches(error) && U_SUCCESS(error);
}

bool CheckContentType(const WebRequest& request, const std::string& wanted) {
    const auto type = request.Header("Content-Type");
    // An answer that doesn't name its type passes, as does any type when the caller wants none in
    // particular.
    if (wanted.empty() || !type)
        return true;
    std::string expression = "^";
    for (const char c : wanted)
        expression += c == '*' ? ".*" : std::string(1, c);
    expression += "$";
    if (Matches(*type, expression))
        return true;
    Engine::Log::Info("DownloadFile.CheckParams: " + expression + " " + *type);
    return false;
}

/// What an answer without a new file means; none when there is one.
std::optional<DownloadStatus> WithoutFile(const WebRequest& request, const std::string& path,
                                          const Params& parameters) {
    // Has to come before the next test, which counts every 304 that is left as a failure.
    // "Unchanged" is good news only while there is a file it can refer to.
    if (request.Status() == 304 && !request.NetworkError() && Utils::IsFileExists(path))
        return DownloadStatus::NotModified;
    if (request.NetworkError() || request.HttpError() || request.Status() == 304) {
        // Not the address: it may hold a key.
        const std::string reason = request.Error();
        Engine::Log::Info(fmt::format("DownloadFile: {}: {}", path,
                                      reason.empty() ? "unchanged, but there is none" : reason));
        return DownloadStatus::LoadingError;
    }
    if (!CheckContentType(request, parameters.ContentType))
        return DownloadStatus::LoadingError;
    return std::nullopt;
}

/// Whether the caller's check lets the new file pass.
Engine::AsyncOperation<bool> Inspect(const Params& parameters, const std::string& newFile,
                                     const std::string& path) {
    const Engine::AsyncSource<bool> source;
    // The work holds its own copies of the check and both paths, as it runs on another thread. An
    // exception derived from std::exception turns into false here, so the waiting routine gets an
    // answer either way.
    Engine::ThreadPool::Run([=, check = parameters.Check] {
        try {
            check(newFile);
            source.Finish(true);
        } catch (const std::exception& exception) {
            Engine::Log::Warning(fmt::format("{}: {}", path, exception.what()));
            source.Finish(false);
        }
    });
    return source.Operation();
}

DownloadStatus TakeOver(const WebRequest& request, const std::string& newFile,
                        const std::string& path) {
    // When the move fails the function ends before it touches the tag, so the old tag stays with
    // the old file.
    if (!Utils::MoveFileSafe(newFile, path)) {
        Engine::Log::Info(fmt::format("DownloadFile: {}: can't be written", path));
        return DownloadStatus::WriteError;
    }
    // After the file: a tag of content that isn't there would keep it away for ever.
    SaveEtagToFile(path, request.Header("Etag").value_or(""));
    return DownloadStatus::Complete;
}

/// True when there was a condition, under which the server might send nothing.
bool RemoveConditions(Headers& headers) {
    // The sum is deliberate: with "||" a first header that was found would keep the second from
    // being erased. Each erase answers 0 or 1.
    return headers.erase("If-None-Match") + headers.erase("If-Modified-Since") > 0;
}

// The parameters are taken by value because a coroutine keeps them in its own frame. References to
// the caller's strings could be gone by the time it resumes.
Routine LoadRoutine(std::string url, std::string path, Params parameters,
                    CompleteDelegate complete) {
    WebRequest request(Engine::WebMethod::Get, url);
    AddHeaders(request, url, parameters.Header);
    // The answer goes to a name of its own in the cache folder, so a broken transfer or a refused
    // file leaves `path` untouched.
    const std::string newFile =
        Engine::Files::UnfinishedName(Engine::Application::TemporaryCachePath() / "download");
    try {
        request.DownloadTo(newFile);
    } catch (const Engine::IoError& error) {
        Engine::Log::Error(std::string("DownloadFile.LoadRoutine: ") + error.what());
        // Nothing has been sent yet, so this is a local failure and is told apart from a loading
        // error.
        Completion(std::move(complete), DownloadStatus::WriteError);
        co_return;
    }
    co_await request.Send();
    // "Unchanged" says nothing about a file that has gone meanwhile.
    if (request.Status() == 304 && !Utils::IsFileExists(path) &&
        RemoveConditions(parameters.Header)) {
        // Asks again without conditions, so that the server has to send the content. This happens
        // at most once: the second routine finds no condition to remove and goes on to report a
        // failure if it gets 304 again. `complete` moves along, so there is still one report.
        Dispatcher::Add(
            LoadRoutine(std::move(url), path, std::move(parameters), std::move(complete)));
        co_return;
    }
    std::optional<DownloadStatus> status = WithoutFile(request, path, parameters);
    if (!status) {
        // Without a check the file is good as it is. With one, the routine waits for the other
        // thread, and the old file stays in place until then.
        const bool isGood = !parameters.Check || co_await Inspect(parameters, newFile, path);
        status = isGood ? TakeOver(request, newFile, path) : DownloadStatus::LoadingError;
    }
    // Clears away an answer that was refused or couldn't be moved. This comes before the report,
    // so the callback finds the work finished.
    Utils::DeleteFileSafe(newFile);
    Completion(std::move(complete), *status);
}

// The queue is made at the first use and without a lock, which is why the callers have to stay on
// one thread.
Work Enqueue(std::function<void()> load) {
    if (!queue)
        queue = std::make_unique<BackgroundWorkQueue>();
    return queue->EnqueueWork(std::move(load));
}

std::string EtagPath(const std::string& path) {
    return path + ".etag";
}

}  // namespace

void Load(const std::string& url, const std::string& path, Params parameters,
          CompleteDelegate complete) {
    // Existence alone decides here: no request is made, however old the file is.
    if (parameters.ExistCheck && Utils::IsFileExists(path)) {
        Completion(std::move(complete), DownloadStatus::NotModified);
        return;
    }
    // The headers are completed before the routine is queued, so the date and the tag are read on
    // the calling thread and describe the file at the time of the call. They replace entries of
    // the same name that the caller has set.
    GzipHeader(parameters.Header);
    if (parameters.DateCheck)
        IfModifiedSinceHeader(parameters.Header, path);
    if (parameters.EtagCheck)
        IfNoneMatchHeader(parameters.Header, path);
    Dispatcher::Add(LoadRoutine(url, path, std::move(parameters), std::move(complete)));
}

void Load(const std::string& url, const std::string& path, CompleteDelegate complete) {
    Load(url, path, Params{}, std::move(complete));
}

void LoadWithCheck(const std::string& url, const std::string& path, CompleteDelegate complete) {
    Params parameters;
    parameters.ExistCheck = true;
    Load(url, path, std::move(parameters), std::move(complete));
}

void LoadWithDate(const std::string& url, const std::string& path, CompleteDelegate complete,
                  Headers extraHeaders) {
    Params parameters;
    parameters.DateCheck = true;
    parameters.Header = std::move(extraHeaders);
    Load(url, path, std::move(parameters), std::move(complete));
}

void LoadWithEtag(const std::string& url, const std::string& path, CompleteDelegate complete) {
    Params parameters;
    parameters.EtagCheck = true;
    Load(url, path, std::move(parameters), std::move(complete));
}

Work EnqueueLoad(const std::string& url, const std::string& path, CompleteDelegate complete) {
    // The strings and the callback are captured by copy, since the work runs after this call has
    // returned.
    return Enqueue([=] { Load(url, path, complete); });
}

Work EnqueueLoadWithEtag(const std::string& url, const std::string& path,
                         CompleteDelegate complete) {
    return Enqueue([=] { LoadWithEtag(url, path, complete); });
}

Work EnqueueLoadWithCheck(const std::string& url, const std::string& path,
                          CompleteDelegate complete) {
    return Enqueue([=] { LoadWithCheck(url, path, complete); });
}

Work EnqueueLoadWithDate(const std::string& url, const std::string& path,
                         CompleteDelegate complete) {
    return Enqueue([=] { LoadWithDate(url, path, complete); });
}

// The map tells "accept-encoding" from "Accept-Encoding", but HTTP doesn't. All spellings are
// removed first, or the request would carry the header twice.
void GzipHeader(Headers& headers) {
    for (auto header = headers.begin(); header != headers.end();) {
        const bool same = strcasecmp(header->first.c_str(), "Accept-Encoding") == 0;
        // Erasing gives the next position, as the erased iterator may not be used any more.
        header = same ? headers.erase(header) : std::next(header);
    }
    headers["Accept-Encoding"] = "gzip, identity";
}

void IfModifiedSinceHeader(Headers& headers, const std::string& path) {
    std::error_code missing;
    const auto written = std::filesystem::last_write_time(path, missing);
    // Without a file any copy of the server is newer.
    const DateTime date =
        missing ? DateTime(1601, 1, 1) : DateTime::From(std::chrono::file_clock::to_sys(written));
    headers["If-Modified-Since"] = date.Rfc1123();
}

void IfNoneMatchHeader(Headers& headers, const std::string& path) {
    // Without a usable tag no condition is added here, and the server sends the whole file.
    if (const auto etag = LoadEtagFromFile(path))
        headers["If-None-Match"] = *etag;
}

std::optional<std::string> LoadEtagFromFile(const std::string& path) {
    const auto etag = Engine::Files::TryRead(EtagPath(path));
    // An entity tag is a quoted text, with W/ in front when it is weak. Anything else in the file,
    // such as an empty or cut text, isn't sent to the server.
    const bool isTag = etag && (etag->starts_with('"') || etag->starts_with("W/\""));
    // A tag whose file is gone isn't used: it could bring a 304 for content that isn't there.
    return isTag && Utils::IsFileExists(path) ? etag : std::nullopt;
}

void SaveEtagToFile(const std::string& path, const std::string& etag) {
    // An answer without a tag must clear the old one too, or that would go on describing content
    // that has been replaced.
    if (etag.empty()) {
        Utils::DeleteFileSafe(EtagPath(path));
        return;
    }
    try {
        Engine::Files::WriteAtomically(EtagPath(path), etag);
        Utils::SetNoBackupFlag(EtagPath(path));
    } catch (const Engine::IoError&) {
        // The old tag belongs to the old content.
        Utils::DeleteFileSafe(EtagPath(path));
    }
}

// Only the tag goes; the file stays. The next load by tag is then unconditional and brings the
// content again, where the kept tag could have brought "unchanged" for a file that can't be read.
void Forget(const std::string& path, const std::exception& reason) {
    Engine::Log::Warning(fmt::format("{}: {}", path, reason.what()));
    SaveEtagToFile(path, "");
}

void SetRefusedHeaderReport(HeaderReport report) {
    refusedHeader = std::move(report);
}

}  // namespace Corvane::Network::DownloadFile
