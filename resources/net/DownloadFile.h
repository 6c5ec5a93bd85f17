#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "foundation/threads/BackgroundWork.h"

/// Fetches files over HTTP into a local path and keeps them fresh. The file changes only once all
/// of a good answer is there; whatever goes wrong, the copy that was there stays.
///
/// Each call reports exactly one status, on the main thread and never inside the call. The `Load…`
/// forms may be called from any thread. Two downloads into one path at the same time aren't
/// coordinated: callers keep their own record.
namespace Corvane::Network::DownloadFile {

enum class DownloadStatus {
    Complete = 0,      // a new copy is in place
    NotModified = 1,   // the copy that is there is good
    LoadingError = 2,  // no network, an error status, another content than wanted
    WriteError = 3     // the file couldn't be written
};

/// May be empty.
using CompleteDelegate = std::function<void(DownloadStatus)>;
using Headers = std::map<std::string, std::string>;

struct Params {
    bool ExistCheck = false;  // loads only when there is no file yet
    bool EtagCheck = false;   // asks with the entity tag that came with the file
    bool DateCheck = false;   // asks with the date of the file
    std::string ContentType;  // a regular expression in which "*" stands for anything; empty: all
    Headers Header;
    /// Looks at what came, on another thread, before it takes the place of the old file. When it
    /// throws, that one stays. See `Document.h`.
    std::function<void(const std::string& newFile)> Check;
};

void Load(const std::string& url, const std::string& path, Params parameters,
          CompleteDelegate complete);
void Load(const std::string& url, const std::string& path, CompleteDelegate complete);
void LoadWithCheck(const std::string& url, const std::string& path, CompleteDelegate complete);
void LoadWithDate(const std::string& url, const std::string& path, CompleteDelegate complete,
                  Headers extraHeaders = {});
/// What most callers want.
void LoadWithEtag(const std::string& url, const std::string& path, CompleteDelegate complete);

/// The same one after the other on a background queue, which only prepares the requests: the
/// downloads may overlap. Cancelling the work before its turn drops it without a report. Main
/// thread.
using Work = std::shared_ptr<BackgroundWork>;
Work EnqueueLoad(const std::string& url, const std::string& path, CompleteDelegate complete);
Work EnqueueLoadWithEtag(const std::string& url, const std::string& path,
                         CompleteDelegate complete);
Work EnqueueLoadWithCheck(const std::string& url, const std::string& path,
                          CompleteDelegate complete);
Work EnqueueLoadWithDate(const std::string& url, const std::string& path,
                         CompleteDelegate complete);

void GzipHeader(Headers& headers);
void IfModifiedSinceHeader(Headers& headers, const std::string& path);
void IfNoneMatchHeader(Headers& headers, const std::string& path);

/// The tag is kept beside the file, in PATH.etag. None when the file is missing or the text is no
/// tag.
std::optional<std::string> LoadEtagFromFile(const std::string& path);
/// An empty tag removes the old one.
void SaveEtagToFile(const std::string& path, const std::string& etag);
/// What belongs there can't be used: the reason is logged, the tag removed.
void Forget(const std::string& path, const std::exception& reason);

/// Hears of headers that can't be sent: name, value, address, reason. Whoever owns crash reports
/// installs it each time the layer starts.
using HeaderReport = std::function<void(const std::string& name, const std::string& value,
                                        const std::string& url, const std::string& reason)>;
void SetRefusedHeaderReport(HeaderReport report);

}  // namespace Corvane::Network::DownloadFile
