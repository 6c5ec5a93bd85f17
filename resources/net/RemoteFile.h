#pragma once

#include <atomic>
#include <cstdint>
#include <fstream>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/runtime/Routine.h"
#include "engine/web/WebRequest.h"

namespace Corvane {

/// A large file that comes in pieces: what is on the disk stays there, and the next transfer goes
/// on behind it, unless the server has another file by then. Main thread; see `RemoteFileLoader`.
class RemoteFile {
public:
    enum class LoadStatus {
        Complete = 0,     // as long as the server's file
        NotModified = 1,  // never reported
        Interrupted = 2
    };
    using CompleteDelegate = std::function<void(LoadStatus status, const std::string& datapath)>;
    using ProgressDelegate =
        std::function<void(std::int64_t loadedBytesCount, const std::string& datapath)>;

    RemoteFile(std::string remoteFile, std::string localFile);

    /// The packs that want this file.
    std::vector<std::string> loaderIDs;

    /// One transfer; ends at once while another runs.
    Engine::Routine Download();
    /// Asks for the size of the file.
    Engine::Routine RequestInfo();
    /// The next transfer asks for it once more.
    void ForgetSize() { statusCode_ = 0; }

    /// Adds callbacks, which stay.
    void RegisterDelegates(ProgressDelegate progress, CompleteDelegate complete);
    /// Ends the transfer and reports it. One that still asks for the size goes no further.
    void ReadingFinished();
    void StopLoading() { ReadingFinished(); }

    bool StatusCodeOK() const { return statusCode_ == 200; }
    /// Bytes in the local file.
    std::int64_t CurrentFileSize() const { return totalLength_; }

private:
    /// False when there is nothing to ask for.
    bool Begin();
    /// The network thread brings more.
    bool Append(const Engine::WebRequest& request, std::string_view bytes);
    /// What comes is the missing part, or all of the file.
    bool OpenFor(const Engine::WebRequest& request);
    /// Whether the transfer goes on.
    bool Follow();
    void LogStatus(const char* category, long status) const;

    const std::string remoteFile_;
    const std::string localFile_;
    std::int64_t remoteFileSize_ = 0;
    long statusCode_ = 0;  // of the question for the size; 0 until there was one
    bool headerRequestSent_ = false;
    bool isStopped_ = false;

    // The network thread's, until the request is aborted
    std::ofstream outStream_;
    bool isOtherFile_ = false;  // The size has to be asked for again.

    std::atomic<std::int64_t> totalLength_ = 0;
    std::int64_t lengthSeen_ = 0;
    double lastTimeReadDone_ = 0;
    std::unique_ptr<Engine::WebRequest> request_;  // Ends before what its thread writes to.

    Engine::Event<std::int64_t, std::string> progress_;
    Engine::Event<LoadStatus, std::string> complete_;
    std::vector<Engine::Subscription> registered_;
};

}  // namespace Corvane
