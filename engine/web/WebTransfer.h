#pragma once

#include <curl/curl.h>

#include <atomic>
#include <chrono>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <functional>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Engine {

/// The network's half of a `WebRequest`: what the main thread sets before it is sent, and what the
/// network thread brings back.
class WebTransfer {
public:
    explicit WebTransfer(const std::string& address);
    ~WebTransfer();
    WebTransfer(const WebTransfer&) = delete;
    WebTransfer& operator=(const WebTransfer&) = delete;

    /// "https://example.org:443"; empty when the address makes no sense.
    std::string Host() const;
    void OpenFile(const std::filesystem::path& path);
    /// Hands all settings to libcurl.
    void Prepare();

    /// Network thread: the end, with libcurl's result.
    void End(CURLcode result);
    /// Ends without any network.
    void Fail(const std::string& reason);
    /// Any thread. Nothing is received any more once this has returned.
    void Abort();
    bool Aborted() const { return aborted_; }

    std::optional<std::string> Header(std::string_view name) const;

    // Settings, before it is sent.
    const std::string url;
    curl_slist* headers = nullptr;
    std::string encodings;
    std::string range;
    std::string body;
    bool post = false;
    bool head = false;
    double timeout = 60;  // seconds without a byte; 0: none
    std::function<bool(std::string_view)> receive;

    // Results. All but the status are the caller's once it has ended.
    std::atomic<long> status = 0;
    std::string address;  // After redirects.
    std::string error;
    bool complete = false;
    std::string content;

    CURL* const handle;
    /// Called once at the end, mostly on the network thread: whether a good answer came.
    std::function<void(bool)> ended;

private:
    static size_t OnContent(char* bytes, size_t size, size_t count, void* transfer);
    static size_t OnHeader(char* bytes, size_t size, size_t count, void* transfer);
    static int OnProgress(void* transfer, curl_off_t total, curl_off_t received, curl_off_t toSend,
                          curl_off_t sent);

    bool Take(std::string_view bytes);
    /// What the request has kept so far, unpacked.
    std::int64_t taken_ = 0;
    void CloseFile(bool keep);

    // Recursive: the receiver of the content may abort.
    mutable std::recursive_mutex mutex_;
    std::atomic<bool> aborted_ = false;
    std::vector<std::pair<std::string, std::string>> answerHeaders_;
    char message_[CURL_ERROR_SIZE] = "";

    std::filesystem::path path_;
    std::filesystem::path partPath_;
    std::ofstream file_;

    // When something came or went last, and how much it was until then.
    std::chrono::steady_clock::time_point lastProgress_;
    curl_off_t progress_ = -1;
};

}  // namespace Engine
