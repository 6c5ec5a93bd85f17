/*
 * Completes a local file piece by piece with range requests. A transfer first learns the remote
 * size from a HEAD request, compares it with the bytes on the disk, and asks for the rest. The
 * network thread appends what comes, while the routine on the main thread watches the byte count
 * each frame, reports progress and gives up on a stall. The two share an atomic count; the stream
 * belongs to the network thread until the request is aborted, so ending a transfer has to abort
 * first.
 */
#include "resources/net/RemoteFile.h"

#include <fmt/format.h>

#include <cerrno>
#include <cstring>
#include <filesystem>
#include <map>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "foundation/device/LaterServices.h"
#include "resources/net/DownloadFile.h"

namespace Corvane {

using Engine::NextFrame;
using Engine::Routine;
using Engine::WebMethod;
using Engine::WebRequest;
using Engine::Log::Error;

namespace {

constexpr long WholeContent = 200;
constexpr long PartialContent = 206;
constexpr long BadRequest = 400;
constexpr int HeaderConnections = 20;  // to one host
constexpr double AnswerTimeout = 30;   // seconds
constexpr int StallTimeout = 6;        // seconds without data

std::string StatusName(long status) {
    static const std::map<long, const char*> names = {{200, "OK"},
                                                      {204, "NoContent"},
                                                      {206, "PartialContent"},
                                                      {304, "NotModified"},
                                                      {400, "BadRequest"}};
    const auto name = names.find(status);
    return name == names.end() ? std::to_string(status) : name->second;
}

/// Error statuses and missing answers all count as a bad request.
long StatusOf(const WebRequest& request) {
    // A finished request that got 404, or no answer, gives 400. While it still runs, the status is
    // passed on as it is.
    return request.IsDone() && (request.NetworkError() || request.HttpError()) ? BadRequest
                                                                               : request.Status();
}

std::int64_t SizeOf(const std::string& path) {
    std::error_code missing;
    const auto size = std::filesystem::file_size(path, missing);
    // A missing file counts as 0 bytes, so the transfer begins at the start.
    return missing ? 0 : static_cast<std::int64_t>(size);
}

}  // namespace

RemoteFile::RemoteFile(std::string remoteFile, std::string localFile)
    : remoteFile_(std::move(remoteFile)), localFile_(std::move(localFile)) {}

void RemoteFile::RegisterDelegates(ProgressDelegate progress, CompleteDelegate complete) {
    if (progress)
        registered_.push_back(progress_.Add(std::move(progress)));
    if (complete)
        registered_.push_back(complete_.Add(std::move(complete)));
}

Routine RemoteFile::RequestInfo() {
    // Marks the question as running and learns whether it already was, so a second caller leaves
    // without asking twice.
    if (std::exchange(headerRequestSent_, true))
        co_return;
    WebRequest head(WebMethod::Head, remoteFile_);
    head.SetHostConnections(HeaderConnections);
    co_await head.Send();
    remoteFileSize_ = head.ContentLength();
    // Without a length there is no range to ask for and no way to tell when the file is whole, so
    // even a good answer counts as failed.
    statusCode_ = remoteFileSize_ < 0 ? BadRequest : StatusOf(head);
    headerRequestSent_ = false;
    if (!StatusCodeOK())
        Engine::Log::Info(fmt::format("RemoteFile: {}: {}", localFile_,
                                      head.Error().empty() ? "of unknown size" : head.Error()));
    LogStatus("RemoteFileHeader", statusCode_);
}

Routine RemoteFile::Download() {
    isStopped_ = false;
    if (headerRequestSent_)
        co_return;
    // A size that was once learned is used again by later transfers, until the status is cleared.
    if (!StatusCodeOK())
        co_await RequestInfo();
    // A stop during the question has already been reported by ReadingFinished, so it must not be
    // reported a second time here.
    if (!StatusCodeOK() && !isStopped_)
        complete_.Raise(LoadStatus::Interrupted, localFile_);
    if (!StatusCodeOK() || isStopped_ || request_ || !Begin())
        co_return;
    // Each wait gives others the chance to stop the transfer, which empties `request_`; it is
    // tested again before every use.
    while (request_ && request_->Status() == 0 && !request_->IsDone())
        co_await NextFrame();
    if (!request_)
        co_return;
    LogStatus("RemoteFile", StatusOf(*request_));
    // The stall clock starts with the answer, so the wait for the server doesn't count as a stall.
    lastTimeReadDone_ = Engine::Time::RealSinceStart();
    while (request_ && Follow())
        co_await NextFrame();
    // Without a request somebody has stopped the transfer, and that has been reported.
    if (request_)
        ReadingFinished();
}

bool RemoteFile::Begin() {
    totalLength_ = SizeOf(localFile_);
    // Only the lengths are compared. An equal one ends the transfer without a request.
    if (totalLength_ == remoteFileSize_) {
        complete_.Raise(LoadStatus::Complete, localFile_);
        return false;
    }
    // A file longer than the server's can't be its beginning, so it is dropped and loaded from the
    // start.
    if (totalLength_ > remoteFileSize_) {
        std::error_code ignored;  // Opening the file tells.
        std::filesystem::remove(localFile_, ignored);
        totalLength_ = 0;
    }
    lengthSeen_ = totalLength_;
    outStream_ = {};
    request_ = std::make_unique<WebRequest>(WebMethod::Get, remoteFile_);
    request_->SetTimeout(AnswerTimeout);
    // Both ends are included: with 300 of 1000 bytes on the disk it asks for 300 to 999.
    request_->SetRange(totalLength_, remoteFileSize_ - 1);
    // Without it the rest of a newer file would be put behind the beginning of the old one.
    if (const auto tag = Network::DownloadFile::LoadEtagFromFile(localFile_); tag && totalLength_)
        request_->SetHeader("If-Range", *tag);
    // Returning false refuses the data. The callback writes to members of this object, so the
    // request must not outlive them.
    request_->OnData([this, request = request_.get()](std::string_view bytes) {
        return Append(*request, bytes);
    });
    request_->Send();
    return true;
}

bool RemoteFile::OpenFor(const WebRequest& request) {
    if (request.Status() == WholeContent) {
        // Another length than the one that was asked for: a login page, or a file that has just
        // been replaced.
        isOtherFile_ = request.ContentLength() >= 0 && request.ContentLength() != remoteFileSize_;
        if (isOtherFile_)
            return false;
        // The server sends everything from the first byte, so the count starts again. This has to
        // come before the file is opened, because the count chooses the mode below.
        totalLength_ = 0;
    } else if (request.Status() != PartialContent) {
        return false;
    }
    std::error_code ignored;  // Opening the file tells.
    std::filesystem::create_directories(std::filesystem::path(localFile_).parent_path(), ignored);
    // With 300 bytes kept and a partial answer the new bytes go behind them; with a count of 0 the
    // old content is cut away.
    outStream_.open(localFile_,
                    std::ios::binary | (totalLength_ ? std::ios::app : std::ios::trunc));
    // Saved with the first bytes and not at the end, so that an interrupted file already has the
    // tag its next transfer sends as If-Range.
    Network::DownloadFile::SaveEtagToFile(localFile_, request.Header("ETag").value_or(""));
    return true;
}

bool RemoteFile::Append(const WebRequest& request, std::string_view bytes) {
    // The file is opened by the first bytes, when the status is known. An answer that doesn't fit
    // is refused before the local file is touched.
    if (!outStream_.is_open() && !OpenFor(request))
        return false;
    outStream_.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    // At once, so that whatever happens the next transfer can go on from here.
    if (!outStream_.flush()) {
        Error(fmt::format("RemoteFile.ReadAsyncCallback.Error: {}: {}", localFile_,
                          std::strerror(errno)));
        return false;
    }
    // Counted only after the flush, so the main thread doesn't see bytes that failed to be
    // written.
    totalLength_ += static_cast<std::int64_t>(bytes.size());
    return true;
}

bool RemoteFile::Follow() {
    if (request_->IsDone())
        return false;
    // A handler may stop the transfer from inside this call, hence the new test of `request_`
    // after it.
    progress_.Raise(totalLength_, localFile_);
    if (!request_)
        return false;
    const double now = Engine::Time::RealSinceStart();
    // The count is read once, as the network thread may raise it between the comparison and the
    // assignment.
    if (const std::int64_t length = totalLength_; length != lengthSeen_) {
        lengthSeen_ = length;
        lastTimeReadDone_ = now;
    }
    // Whole seconds count: after 5.9 seconds the value is 5 and the transfer goes on, at 6 it
    // ends.
    if (static_cast<int>(now - lastTimeReadDone_) < StallTimeout)
        return true;
    LaterServices::Current().LogEvent("RemoteFile", remoteFile_, "StreamTimeout", false);
    return false;
}

void RemoteFile::ReadingFinished() {
    // Tells a Download that still waits for the size to go no further.
    isStopped_ = true;
    if (request_)
        request_->Abort();  // From here on nobody else writes to the file.
    request_ = nullptr;
    outStream_ = {};
    // Whether what has come is whole doesn't depend on a new question for the size.
    const bool isWhole = StatusCodeOK() && totalLength_ == remoteFileSize_;
    // The size belonged to a file that the server no longer sends, so the next Download has to ask
    // for it again. The flag is read only now, when the network thread is done with it.
    if (std::exchange(isOtherFile_, false))
        statusCode_ = 0;
    // Without a completion handler the last progress isn't raised either.
    if (!complete_.HasHandlers())
        return;
    progress_.Raise(totalLength_, localFile_);
    complete_.Raise(isWhole ? LoadStatus::Complete : LoadStatus::Interrupted, localFile_);
}

void RemoteFile::LogStatus(const char* category, long status) const {
    LaterServices::Current().LogEvent(category, remoteFile_, StatusName(status), false);
}

}  // namespace Corvane
