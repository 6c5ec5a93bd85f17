/*
 * Checks downloads into a file and the tag kept beside it, from the request headers to what is
 * left on disk. Finish starts one of the load variants, steps the runtime until the status arrives
 * and returns it. A server behaviour or a prepared file then decides the outcome: the target and
 * its tag change together on success and stay as they were otherwise. The last tests cover refused
 * headers and the queue, where a cancelled entry must leave no trace.
 */
#include "resources/net/DownloadFile.h"

#include <gmock/gmock.h>

#include <future>
#include <thread>

#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Files.h"
#include "tests/resources/net/NetTest.h"

using namespace Corvane::Network::DownloadFile;
using Engine::Files::Read;
using Engine::Files::TryRead;
using Engine::Files::WriteAtomically;
using Status = DownloadStatus;

namespace {

class DownloadFiles : public NetTest {
protected:
    using Start = std::function<void(const std::string& url, CompleteDelegate complete)>;

    Status Finish(const Start& load) {
        std::optional<Status> status;
        load(server_.Url("/file"), [&](Status reported) {
            EXPECT_FALSE(status) << "reported twice";
            status = reported;
        });
        EXPECT_FALSE(status) << "reported inside the call";
        EXPECT_TRUE(StepUntil([&] { return status.has_value(); }));
        // One more frame gives a second report the chance to show up and fail the check in the
        // callback.
        runtime_->Step();
        return status.value_or(Status::Complete);
    }

    std::string path_ = folder_ / "new/target";
    std::string etagPath_ = path_ + ".etag";
    // The path is read when the load starts, not when this function is made, so a test may change
    // path_ beforehand.
    Start plain_ = [this](const std::string& url, const CompleteDelegate& complete) {
        Load(url, path_, complete);
    };
};

}  // namespace

TEST_F(DownloadFiles, GoodAnswersReplaceTheFileAndOthersDont) {
    server_.Serve("/file", "new");
    const Start image = [this](const std::string& url, const CompleteDelegate& complete) {
        Params parameters;
        // The star is a wildcard: the type is matched as ^image/.*$, which accepts image/jpeg and
        // rejects text/html. An answer that names no type is let through.
        parameters.ContentType = "image/*";
        Load(url, path_, parameters, complete);
    };
    struct Case {
        const char* name;
        HttpTestServer::Behaviour behaviour;
        Start start;
        Status status;
        const char* logged;
    };
    const Case cases[] = {
        {"error status", {.status = 503}, plain_, Status::LoadingError, "target: HTTP status 503"},
        {"cut", {.cut = 1}, plain_, Status::LoadingError, ""},
        {"no answer", {.refuse = true}, plain_, Status::LoadingError, ""},
        {"unchanged", {.status = 304}, plain_, Status::NotModified, ""},
        {"wrong type",
         {.type = "text/html"},
         image,
         Status::LoadingError,
         "DownloadFile.CheckParams: ^image/.*$ text/html"},
        {"right type", {.type = "image/jpeg"}, image, Status::Complete, ""},
        {"no type", {.noType = true}, image, Status::Complete, ""},
        {"good", {}, plain_, Status::Complete, ""},
        {"packed", {.gzip = true}, plain_, Status::Complete, ""},
        {"without tag", {.noTag = true}, plain_, Status::Complete, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        // Each case starts from the same old file and tag, so whatever differs afterwards comes
        // from this download.
        WriteAtomically(path_, "old");
        WriteAtomically(etagPath_, "\"old\"");
        server_.Behave("/file", c.behaviour);
        Engine::Log::Capture capture;
        EXPECT_EQ(Finish(c.start), c.status);
        const bool replaced = c.status == Status::Complete;
        EXPECT_EQ(Read(path_), replaced ? "new" : "old");
        EXPECT_EQ(TryRead(etagPath_) == "\"old\"", !replaced);
        // When a new file comes without a tag, the old tag has to go. If it stayed, a later
        // request would describe the new content by the tag of the old.
        EXPECT_EQ(TryRead(etagPath_).has_value(), !c.behaviour.noTag);
        EXPECT_TRUE(*c.logged == 0 || capture.Contains(Engine::LogLevel::Info, c.logged));
        // Whether the download succeeded or failed, no partial file may remain in the cache
        // folder.
        EXPECT_TRUE(std::filesystem::is_empty(Engine::Application::TemporaryCachePath()));
    }
}

TEST_F(DownloadFiles, AskOnlyForWhatIsNew) {
    server_.Serve("/file", "new");
    const Start withEtag = [this](const std::string& url, const CompleteDelegate& complete) {
        LoadWithEtag(url, path_, complete);
    };
    const Start withDate = [this](const std::string& url, const CompleteDelegate& complete) {
        // The caller's encoding is replaced even though its name is written in lower case; the
        // check below expects the same value in each case.
        LoadWithDate(url, path_, complete, {{"accept-encoding", "br"}, {"X-Colour", "red"}});
    };
    struct Case {
        const char* name;
        bool exists;
        const char* etag;
        Start start;
        std::string ifNoneMatch;
        std::string ifModifiedSince;
    };
    // A tag is sent if it is quoted, with or without the weak mark, and if the file exists.
    // Without the file, an answer of "unchanged" would leave the caller with nothing. A missing
    // file is given a date so early that whatever the server has is newer.
    const Case cases[] = {
        {"strong tag", true, "\"a\"", withEtag, "\"a\"", ""},
        {"weak tag", true, "W/\"a\"", withEtag, "W/\"a\"", ""},
        {"no tag", true, "a", withEtag, "", ""},
        {"tag without file", false, "\"a\"", withEtag, "", ""},
        {"no file", false, "", withDate, "", "Mon, 01 Jan 1601 00:00:00 GMT"},
        {"old file", true, "", withDate, "", "Sun, 09 Sep 2001 01:46:40 GMT"},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        std::filesystem::remove(path_);
        if (c.exists) {
            WriteAtomically(path_, "old");
            // A billion seconds after the start of 1970 is 9 September 2001, 01:46:40, the date
            // expected in the header.
            const std::chrono::sys_seconds date(std::chrono::seconds(1'000'000'000));
            std::filesystem::last_write_time(path_, std::chrono::file_clock::from_sys(date));
        }
        WriteAtomically(etagPath_, c.etag);
        EXPECT_EQ(Finish(c.start), Status::Complete);
        const auto request = server_.Requests().back();
        EXPECT_EQ(request.Header("If-None-Match").value_or(""), c.ifNoneMatch);
        EXPECT_EQ(request.Header("If-Modified-Since").value_or(""), c.ifModifiedSince);
        EXPECT_EQ(request.Header("Accept-Encoding"), "gzip, identity");
    }
    // What has just been loaded is new enough for each of them.
    EXPECT_EQ(Finish(withEtag), Status::NotModified);
    EXPECT_EQ(Finish(withDate), Status::NotModified);
    // This variant settles the question without the server: the file is there, so the number of
    // requests stays the same.
    const size_t count = server_.Requests().size();
    EXPECT_EQ(Finish([this](const std::string& url, const CompleteDelegate& complete) {
                  LoadWithCheck(url, path_, complete);
              }),
              Status::NotModified);
    EXPECT_EQ(server_.Requests().size(), count);
}

TEST_F(DownloadFiles, UnchangedIsNoAnswerForAFileThatHasGone) {
    WriteAtomically(path_, "old");
    WriteAtomically(etagPath_, "\"a\"");
    server_.Handle("GET", "/file", [this](const HttpTestServer::Request& request) {
        if (!request.Header("If-None-Match"))
            return HttpTestServer::Response{.body = "new"};
        // The file vanishes between the question and the answer. "Unchanged" is then of no use, so
        // the download asks again without the tag and gets the content.
        std::filesystem::remove(path_);
        return HttpTestServer::Response{.status = 304};
    });
    EXPECT_EQ(Finish([this](const std::string& url, const CompleteDelegate& complete) {
                  LoadWithEtag(url, path_, complete);
              }),
              Status::Complete);
    EXPECT_EQ(TryRead(path_), "new");
    server_.Behave("/file", {.status = 304});
    std::filesystem::remove(path_);
    EXPECT_EQ(Finish(plain_), Status::LoadingError) << "without having been asked for changes";
}

TEST_F(DownloadFiles, WhatCantBeWrittenIsToldApart) {
    server_.Serve("/file", "new");
    // A file with the name of the needed folder makes it impossible to create the target.
    WriteAtomically(folder_ / "file", "in the way");
    path_ = folder_ / "file/target";
    EXPECT_EQ(Finish(plain_), Status::WriteError);

    std::filesystem::remove_all(folder_ / "cache");
    // Now the cache folder can't be used either. The failure is again reported as a write error,
    // and it is logged.
    WriteAtomically(folder_ / "cache", "in the way");
    Engine::Log::Capture capture;
    EXPECT_EQ(Finish(plain_), Status::WriteError);
    EXPECT_TRUE(capture.Contains(Engine::LogLevel::Error, "DownloadFile.LoadRoutine: "));
}

TEST_F(DownloadFiles, RefusedHeadersAreReportedAndTheRestGoesOut) {
    server_.Serve("/file", "new");
    std::vector<std::string> refused;
    SetRefusedHeaderReport([&](const std::string& name, const std::string&, const std::string&,
                               const std::string&) { refused.push_back(name); });
    Params parameters;
    // The line break in the first value would start a header of its own, so that header is left
    // out and reported. The one without a name is dropped without a report, and the good one is
    // sent.
    parameters.Header = {{"X-Bad", "a\r\nX-Smuggled: 1"}, {"X-Good", "b"}, {"", "c"}};
    // A download may go without a callback, so the test waits for the file instead.
    Load(server_.Url("/file"), path_, parameters, nullptr);
    ASSERT_TRUE(StepUntil([&] { return std::filesystem::exists(path_); }));
    EXPECT_THAT(refused, testing::ElementsAre("X-Bad"));
    EXPECT_EQ(server_.Requests().at(0).Header("X-Good"), "b");
    EXPECT_EQ(server_.Requests().at(0).Header("X-Smuggled"), std::nullopt);
}

TEST_F(DownloadFiles, TheQueuePreparesOneAfterTheOther) {
    server_.Serve("/file", "new");
    int reports = 0;
    const auto count = [&](Status) { ++reports; };
    // Until the first work is cancelled, no thread has time for the queue.
    std::promise<void> cancelled;
    const std::shared_future<void> wait = cancelled.get_future().share();
    // More waiting tasks than the pool is expected to have threads. The eight extra ones also
    // cover systems where hardware_concurrency gives 0.
    for (unsigned i = 0; i < 8 + std::thread::hardware_concurrency(); ++i)
        Engine::ThreadPool::Run([wait] { wait.wait(); });
    EnqueueLoad(server_.Url("/dropped"), folder_ / "c", count)->Cancel();
    cancelled.set_value();
    EnqueueLoad(server_.Url("/file"), folder_ / "a", count);
    EnqueueLoadWithEtag(server_.Url("/file"), folder_ / "b", count);
    EXPECT_TRUE(StepUntil([&] { return reports == 2; }));
    // Three were put in, two reported and two asked the server: the cancelled one neither called
    // back nor sent a request.
    EXPECT_EQ(server_.Requests().size(), 2);
}
