/*
 * Carries one HTTP exchange on a libcurl easy handle. `Prepare` turns the fields a caller has set
 * into options; from then on libcurl calls back on the network thread, where headers are collected
 * and content goes to a function, into a file or into memory. `End` closes a transfer that libcurl
 * has run, `Fail` one that it hasn't, and both settle the file before they call `ended`. `Abort`
 * may come from another thread meanwhile, so the callbacks and the callers share the results under
 * `mutex_`.
 */
#include "engine/web/WebTransfer.h"

#include <fmt/format.h>
#include <strings.h>

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

namespace Engine {

namespace {

constexpr long MostRedirects = 10;
constexpr long BufferSize = 1 << 18;
// Whoever wants more takes it in pieces. A few packed bytes may become any number.
constexpr std::int64_t MostContent = 64 << 20;

/// Programs on this machine are never asked through a proxy.
std::string HostsWithoutProxy() {
    std::string hosts = "localhost,127.0.0.0/8,::1";
    for (const char* name : {"no_proxy", "NO_PROXY"}) {
        if (const char* more = std::getenv(name))
            hosts += std::string(",") + more;
    }
    return hosts;
}

/// Callers write addresses with blanks and all letters; servers want them in percent codes. What
/// has codes already keeps them.
std::string Escaped(const std::string& address) {
    std::string url;
    for (const unsigned char c : address) {
        // "a b" becomes "a%20b", and an é in UTF-8, the bytes C3 and A9, becomes "%C3%A9". The
        // percent sign itself is allowed, which is why "%20" stays as it is.
        const bool isAllowed = c > ' ' && c < 127 && !std::strchr("\"<>\\^`{|}", c);
        url += isAllowed ? std::string(1, static_cast<char>(c)) : fmt::format("%{:02X}", c);
    }
    return url;
}

std::string Reason() {
    return std::error_code(errno, std::generic_category()).message();
}

}  // namespace

WebTransfer::WebTransfer(const std::string& address)
    : url(Escaped(address)), handle(curl_easy_init()) {}

WebTransfer::~WebTransfer() {
    curl_easy_cleanup(handle);
    curl_slist_free_all(headers);
    CloseFile(false);
}

std::string WebTransfer::Host() const {
    std::string host;
    CURLU* parts = curl_url();
    if (curl_url_set(parts, CURLUPART_URL, url.c_str(), 0) == CURLUE_OK) {
        for (const CURLUPart part : {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT}) {
            char* text = nullptr;
            if (curl_url_get(parts, part, &text, CURLU_DEFAULT_PORT) == CURLUE_OK)
                host += std::string(host.empty() ? "" : ":") + text;
            curl_free(text);
        }
    }
    curl_url_cleanup(parts);
    return host;
}

void WebTransfer::OpenFile(const std::filesystem::path& path) {
    // Drops the unfinished file of an earlier call.
    CloseFile(false);
    path_ = path;
    partPath_ = Files::UnfinishedName(path);
    std::error_code ignored;  // Opening the file tells.
    std::filesystem::create_directories(path.parent_path(), ignored);
    file_.open(partPath_, std::ios::binary | std::ios::trunc);
    if (!file_) {
        // Taken first, because closing and removing the file may change `errno`.
        const std::string reason = Reason();
        CloseFile(false);
        throw IoError(fmt::format("{}: {}", path.string(), reason));
    }
}

void WebTransfer::Prepare() {
    static const std::string withoutProxy = HostsWithoutProxy();
    static const std::string agent = "Kelvara2/" + Application::Version();
    // `WebThread::EndFinished` gets from the handle back to the transfer with this.
    curl_easy_setopt(handle, CURLOPT_PRIVATE, this);
    curl_easy_setopt(handle, CURLOPT_URL, url.c_str());
    curl_easy_setopt(handle, CURLOPT_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    curl_easy_setopt(handle, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(handle, CURLOPT_MAXREDIRS, MostRedirects);
    curl_easy_setopt(handle, CURLOPT_NOPROXY, withoutProxy.c_str());
    // The handle runs on a thread of its own, where libcurl must not use signals for its
    // time-outs.
    curl_easy_setopt(handle, CURLOPT_NOSIGNAL, 1L);
    // Else whoever ends a transfer waits for name servers that don't answer.
    curl_easy_setopt(handle, CURLOPT_QUICK_EXIT, 1L);
    curl_easy_setopt(handle, CURLOPT_USERAGENT, agent.c_str());
    curl_easy_setopt(handle, CURLOPT_BUFFERSIZE, BufferSize);
    curl_easy_setopt(handle, CURLOPT_ERRORBUFFER, message_);
    curl_easy_setopt(handle, CURLOPT_HTTPHEADER, headers);
    if (post) {
        curl_easy_setopt(handle, CURLOPT_POST, 1L);
        curl_easy_setopt(handle, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(body.size()));
        // libcurl doesn't copy the body, so it has to stay unchanged until the transfer has ended.
        // The size is given because the bytes may contain zeros.
        curl_easy_setopt(handle, CURLOPT_POSTFIELDS, body.data());
    }
    if (head)
        curl_easy_setopt(handle, CURLOPT_NOBODY, 1L);
    // Ranges count packed bytes, which nobody could unpack from the middle.
    if (!range.empty())
        curl_easy_setopt(handle, CURLOPT_RANGE, range.c_str());
    else if (!encodings.empty())
        curl_easy_setopt(handle, CURLOPT_ACCEPT_ENCODING, encodings.c_str());
    curl_easy_setopt(handle, CURLOPT_WRITEFUNCTION, &OnContent);
    curl_easy_setopt(handle, CURLOPT_WRITEDATA, this);
    curl_easy_setopt(handle, CURLOPT_HEADERFUNCTION, &OnHeader);
    curl_easy_setopt(handle, CURLOPT_HEADERDATA, this);
    // Without this libcurl wouldn't call `OnProgress`, which looks for aborts and time-outs.
    curl_easy_setopt(handle, CURLOPT_NOPROGRESS, 0L);
    curl_easy_setopt(handle, CURLOPT_XFERINFOFUNCTION, &OnProgress);
    curl_easy_setopt(handle, CURLOPT_XFERINFODATA, this);
}

void WebTransfer::End(CURLcode result) {
    const std::scoped_lock lock(mutex_);
    long answer = 0;
    curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &answer);
    status = answer;
    const char* last = nullptr;
    curl_easy_getinfo(handle, CURLINFO_EFFECTIVE_URL, &last);
    address = last ? last : url;
    // An abort counts even if libcurl got everything before it noticed.
    complete = result == CURLE_OK && !aborted_;
    // A text that is there already stays: `Take`, `OnProgress` and `Abort` know the cause, while
    // libcurl would only report that a callback stopped it.
    if (complete && answer >= 400)
        error = fmt::format("HTTP status {}", answer);
    else if (!complete && error.empty())
        error = message_[0] ? message_ : curl_easy_strerror(result);
    // Before `ended`, because a file that can't be put in place clears `complete`, and the request
    // then ends with false. A 200 keeps the file and ends with true, a 304 drops it and ends with
    // true, a 404 drops it and ends with false.
    CloseFile(complete && answer < 400 && answer != 304);
    ended(complete && answer < 400);
}

void WebTransfer::Fail(const std::string& reason) {
    const std::scoped_lock lock(mutex_);
    if (error.empty())
        error = reason;
    CloseFile(false);
    ended(false);
}

void WebTransfer::Abort() {
    // `OnContent` holds this lock while it hands content on, so a call of `receive` on the network
    // thread is over before this goes on. `ended` isn't called here; the network thread does that
    // when it drops the transfer.
    const std::scoped_lock lock(mutex_);
    if (aborted_.exchange(true) || complete)
        return;
    error = "aborted";
    CloseFile(false);
}

std::optional<std::string> WebTransfer::Header(std::string_view name) const {
    const std::scoped_lock lock(mutex_);
    for (const auto& [key, value] : answerHeaders_) {
        // The sizes are compared first, or "Content" would match the beginning of
        // "Content-Length".
        if (key.size() == name.size() && strncasecmp(key.data(), name.data(), name.size()) == 0)
            return value;
    }
    return {};
}

size_t WebTransfer::OnContent(char* bytes, size_t size, size_t count, void* data) {
    auto& transfer = *static_cast<WebTransfer*>(data);
    const std::scoped_lock lock(transfer.mutex_);
    if (transfer.status == 0) {
        long answer = 0;
        curl_easy_getinfo(transfer.handle, CURLINFO_RESPONSE_CODE, &answer);
        transfer.status = answer;
    }
    // A count other than the one given makes libcurl end the transfer with a write error.
    return !transfer.aborted_ && transfer.Take({bytes, size * count}) ? size * count : 0;
}

bool WebTransfer::Take(std::string_view bytes) {
    if (receive) {
        // An exception must not pass through libcurl, which is C code.
        try {
            return receive(bytes);
        } catch (const std::exception& exception) {
            Log::Exception("WebRequest", exception);
            return false;
        }
    }
    // Counts unpacked bytes, as libcurl unpacks before it calls. Exactly 64 << 20 = 67,108,864
    // bytes still pass; one more fails. Content for `receive` has left above and isn't counted.
    taken_ += static_cast<std::int64_t>(bytes.size());
    if (taken_ > MostContent) {
        error = fmt::format("more than {} MB came", MostContent >> 20);
        return false;
    }
    if (path_.empty()) {
        content.append(bytes);
        return true;
    }
    if (!file_.write(bytes.data(), static_cast<std::streamsize>(bytes.size())))
        error = fmt::format("{}: {}", path_.string(), Reason());
    return static_cast<bool>(file_);
}

size_t WebTransfer::OnHeader(char* bytes, size_t size, size_t count, void* data) {
    auto& transfer = *static_cast<WebTransfer*>(data);
    const std::scoped_lock lock(transfer.mutex_);
    const std::string_view line(bytes, size * count);
    if (line.starts_with("HTTP/"))  // The answer after a redirect begins anew.
        transfer.answerHeaders_.clear();
    else if (const size_t colon = line.find(':'); colon != std::string_view::npos) {
        // libcurl passes the line with its end, so "Content-Length: 12\r\n" is stored as
        // "Content-Length" and "12".
        const auto isBlank = [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; };
        std::string_view value = line.substr(colon + 1);
        while (!value.empty() && isBlank(value.front()))
            value.remove_prefix(1);
        while (!value.empty() && isBlank(value.back()))
            value.remove_suffix(1);
        transfer.answerHeaders_.emplace_back(line.substr(0, colon), value);
    }
    return size * count;
}

int WebTransfer::OnProgress(void* data, curl_off_t, curl_off_t received, curl_off_t,
                            curl_off_t sent) {
    auto& transfer = *static_cast<WebTransfer*>(data);
    if (transfer.aborted_)
        return 1;
    const auto now = std::chrono::steady_clock::now();
    // Bytes in either direction start the wait anew, so a long upload doesn't time out while it
    // moves.
    if (received + sent != transfer.progress_) {
        transfer.progress_ = received + sent;
        transfer.lastProgress_ = now;
    }
    const std::chrono::duration<double> quiet = now - transfer.lastProgress_;
    // With a time-out of 60, 59 quiet seconds go on and 60 end the transfer; 0 or less waits
    // without limit.
    if (transfer.timeout <= 0 || quiet.count() < transfer.timeout)
        return 0;
    const std::scoped_lock lock(transfer.mutex_);
    transfer.error = fmt::format("nothing came for {} seconds", transfer.timeout);
    return 1;
}

void WebTransfer::CloseFile(bool keep) {
    if (partPath_.empty())
        return;
    // Emptied at once, so that a second call, as from `End` after `Abort`, does nothing.
    const std::filesystem::path part = std::exchange(partPath_, {});
    // Closing writes what is still buffered and may fail, for instance on a full disk, so the
    // stream is tested only afterwards.
    file_.close();
    std::error_code failure;
    if (keep && file_)
        std::filesystem::rename(part, path_, failure);
    if (keep && (!file_ || failure)) {
        complete = false;
        error = fmt::format("{}: {}", path_.string(), failure ? failure.message() : Reason());
    }
    if (!keep || !complete)
        std::filesystem::remove(part, failure);
}

}  // namespace Engine
