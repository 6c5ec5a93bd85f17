/*
 * Gives the main thread a handle on one HTTP exchange that runs on the `WebThread`. What describes
 * the request is written into a shared `WebTransfer` and has to be set before `Send`, which hands
 * it over and ties its end to an `AsyncOperation`. Until that operation is done, the getters for
 * content and errors give empty or false results, since the network thread may still be writing.
 */
#include "engine/web/WebRequest.h"

#include <fmt/format.h>
#include <strings.h>

#include <algorithm>
#include <charconv>

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/web/WebThread.h"

namespace Engine {

namespace {

bool IsTokenCharacter(unsigned char c) {
    // `strchr` also finds the closing zero of its string, so 0 is ruled out first.
    return std::isalnum(c) || (c != 0 && std::strchr("!#$%&'*+-.^_`|~", c));
}

bool IsControl(unsigned char c) {
    return (c < ' ' && c != '\t') || c == 127;
}

}  // namespace

WebRequest::WebRequest(WebMethod method, std::string url)
    : transfer_(std::make_shared<WebTransfer>(std::move(url))) {
    transfer_->post = method == WebMethod::Post;
    transfer_->head = method == WebMethod::Head;
}

WebRequest::~WebRequest() {
    // A request that was moved from has no transfer left.
    if (transfer_)
        Abort();
}

WebRequest::WebRequest(WebRequest&&) noexcept = default;

WebRequest& WebRequest::operator=(WebRequest&& other) noexcept {
    // The request held here until now isn't aborted by this; it lives on in `other` until that is
    // destroyed.
    std::swap(transfer_, other.transfer_);
    std::swap(operation_, other.operation_);
    std::swap(sent_, other.sent_);
    return *this;
}

void WebRequest::SetHeader(const std::string& name, const std::string& value) {
    if (name.empty() || !std::all_of(name.begin(), name.end(), IsTokenCharacter))
        throw ArgumentError(fmt::format("\"{}\" can't be the name of a header", name));
    if (std::any_of(value.begin(), value.end(), IsControl))
        throw ArgumentError(
            fmt::format("the value of the header {} has a control character", name));
    if (strcasecmp(name.c_str(), "Accept-Encoding") == 0) {
        // Kept apart because libcurl unpacks content only when told through its own option, and
        // `Prepare` leaves it out when a range is set.
        transfer_->encodings = value;
        return;
    }
    if (strcasecmp(name.c_str(), "Content-Length") == 0)
        return;  // The body has its own.
    // libcurl leaves a header without a value out, unless it ends with a semicolon.
    const std::string line = value.empty() ? name + ";" : name + ": " + value;
    transfer_->headers = curl_slist_append(transfer_->headers, line.c_str());
}

void WebRequest::SetBody(std::string bytes) {
    transfer_->body = std::move(bytes);
}

void WebRequest::SetTimeout(double seconds) {
    transfer_->timeout = seconds;
}

void WebRequest::SetRange(std::int64_t from, std::int64_t to) {
    // 0 and 99 make "0-99", which is 100 bytes.
    transfer_->range = fmt::format("{}-{}", from, to);
}

void WebRequest::DownloadTo(const std::filesystem::path& path) {
    transfer_->OpenFile(path);
}

void WebRequest::OnData(std::function<bool(std::string_view)> receive) {
    transfer_->receive = std::move(receive);
}

void WebRequest::SetHostConnections(int count) {
    WebThread::Shared().SetHostConnections(transfer_->Host(), count);
}

AsyncOperation<bool> WebRequest::Send() {
    if (std::exchange(sent_, true))
        throw ArgumentError("a web request can be sent once");
    const AsyncSource<bool> source(AsyncKind::Remote);
    operation_ = source.Operation();
    // Set before the transfer is sent, because offline `Send` calls it before it returns.
    transfer_->ended = [source](bool loaded) { source.Finish(loaded); };
    WebThread::Shared().Send(transfer_);
    return operation_;
}

void WebRequest::Abort() {
    if (!sent_ || IsDone())
        return;
    transfer_->Abort();
    // Else the network thread might sleep up to 200 ms before it notices.
    WebThread::Shared().Wake();
}

bool WebRequest::IsDone() const {
    return sent_ && operation_.IsDone();
}

long WebRequest::Status() const {
    return transfer_->status;
}

bool WebRequest::NetworkError() const {
    return IsDone() && !transfer_->complete;
}

bool WebRequest::HttpError() const {
    return IsDone() && transfer_->complete && transfer_->status >= 400;
}

std::string WebRequest::Error() const {
    return IsDone() ? transfer_->error : "";
}

const std::string& WebRequest::Bytes() const {
    static const std::string none;
    return IsDone() ? transfer_->content : none;
}

std::string WebRequest::Text() const {
    return Engine::Text::Decode(Bytes());
}

std::string WebRequest::Address() const {
    // Before the end this is the address asked for, with percent codes.
    return IsDone() ? transfer_->address : transfer_->url;
}

std::optional<std::string> WebRequest::Header(std::string_view name) const {
    return transfer_->Header(name);
}

std::int64_t WebRequest::ContentLength() const {
    std::int64_t length = -1;
    // A text that doesn't begin with a number leaves the -1 standing.
    if (const auto text = Header("Content-Length"))
        std::from_chars(text->data(), text->data() + text->size(), length);
    return length;
}

}  // namespace Engine
