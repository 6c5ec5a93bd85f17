#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/runtime/AsyncOperation.h"

namespace Engine {

enum class WebMethod { Get, Post, Head };

/// One question to a web server:
///
///     WebRequest request(WebMethod::Get, "https://example.org/news.json");
///     request.SetHeader("Accept", "application/json");
///     if (co_await request.Send())
///         Read(request.Text());
///
/// Redirects are followed, certificates always checked. There is no cache: 304 comes out as 304.
/// What is asked for below changes from the next frame on, never inside `Send`. Main thread.
class WebRequest {
public:
    WebRequest(WebMethod method, std::string url);
    /// Aborts what is still running.
    ~WebRequest();
    WebRequest(WebRequest&&) noexcept;
    WebRequest& operator=(WebRequest&&) noexcept;

    /// Throws an ArgumentError for a name or value that HTTP doesn't allow; nothing is set then.
    /// Who accepts gzip gets the content unpacked, but not together with a range.
    void SetHeader(const std::string& name, const std::string& value);
    void SetBody(std::string bytes);
    /// The request fails when nothing comes or goes for so long, by default for a minute.
    void SetTimeout(double seconds);
    /// Asks for these bytes, both included.
    void SetRange(std::int64_t from, std::int64_t to);
    /// The content goes into this file, which appears when all of it is there. After an error, an
    /// abort or 304 the file is as it was. Throws an IoError when nothing can be written there.
    /// Content above 64 MB fails, here and in memory.
    void DownloadTo(const std::filesystem::path& path);
    /// The content, of any size, goes to this function, at most 1,024,000 bytes a call, on another
    /// thread. In it, `Status` and `Header` can be asked. False ends the request with a network
    /// error.
    void OnData(std::function<bool(std::string_view)> receive);
    /// From now on so many connections to this request's host instead of 4.
    void SetHostConnections(int count);

    /// Done with true: an answer below 400 came, complete.
    AsyncOperation<bool> Send();
    /// Ends the request with a network error. `OnData` gets nothing more once this has returned.
    void Abort();

    bool IsDone() const;
    /// 0 until the content of the answer begins.
    long Status() const;
    /// No complete answer came.
    bool NetworkError() const;
    /// 400 and more.
    bool HttpError() const;
    /// What went wrong; empty when nothing did.
    std::string Error() const;

    /// The content, if it went nowhere else.
    const std::string& Bytes() const;
    std::string Text() const;
    /// Of the answer; names in any case.
    std::optional<std::string> Header(std::string_view name) const;
    /// Where the answer came from, after all redirects.
    std::string Address() const;
    /// As the server announced it; below 0 when it didn't.
    std::int64_t ContentLength() const;

private:
    std::shared_ptr<class WebTransfer> transfer_;
    AsyncOperation<bool> operation_;
    bool sent_ = false;
};

}  // namespace Engine
