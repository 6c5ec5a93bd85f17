/*
 * Serves HTTP/1.1 over plain sockets and can misbehave on request. State holds rules, behaviours,
 * recorded requests and open sockets, shared by all threads under one mutex. An acceptor thread
 * starts a detached thread per client, where a Connection reads a request, records it, picks a
 * behaviour, finds the answer and sends it, until the connection ends. Those threads use State, so
 * Stop has to wake them and wait for the last one before State may be freed.
 */
#include "tests/support/HttpTestServer.h"

#include <arpa/inet.h>
#include <fcntl.h>
#include <fmt/chrono.h>
#include <fmt/format.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <strings.h>
#include <sys/socket.h>
#include <sys/stat.h>
#include <unistd.h>
#include <zlib.h>

#include <algorithm>
#include <charconv>
#include <condition_variable>
#include <ctime>
#include <deque>
#include <map>
#include <mutex>
#include <random>
#include <set>
#include <stdexcept>
#include <thread>

namespace {

namespace fs = std::filesystem;
using Headers = HttpTestServer::Headers;
using Request = HttpTestServer::Request;
using Behaviour = HttpTestServer::Behaviour;

/// Bytes to send: a text, or a part of a file, which may be larger than the memory.
struct Body {
    std::string text;
    // Copies of a body share the descriptor, which is closed with the last of them. Null means
    // that the bytes are in text.
    std::shared_ptr<const int> file;  // an open descriptor
    std::int64_t begin = 0;
    std::int64_t size = 0;

    static Body Of(std::string bytes) {
        const auto size = static_cast<std::int64_t>(bytes.size());
        return {std::move(bytes), nullptr, 0, size};
    }

    // Counts from begin, so after a range of 100-199 Read(0, 50) gives the bytes 100 to 149. A
    // file that has become shorter gives fewer bytes, and a failed read gives none.
    std::string Read(std::int64_t at, std::int64_t count) const {
        if (!file)
            return text.substr(begin + at, count);
        std::string bytes(count, '\0');
        const ssize_t got = pread(*file, bytes.data(), count, begin + at);
        bytes.resize(std::max<ssize_t>(got, 0));
        return bytes;
    }
};

struct Answer {
    int status = 200;
    std::string type{};
    std::string tag{};
    std::optional<std::time_t> modified{};
    Headers headers{};
    Body body{};
};

// Other codes can be sent too; they get the word "Status" as their reason.
const std::map<int, const char*> Reasons = {{200, "OK"},
                                            {204, "No Content"},
                                            {206, "Partial Content"},
                                            {301, "Moved Permanently"},
                                            {302, "Found"},
                                            {304, "Not Modified"},
                                            {400, "Bad Request"},
                                            {404, "Not Found"},
                                            {416, "Range Not Satisfiable"},
                                            {500, "Internal Server Error"},
                                            {503, "Service Unavailable"}};

std::string HttpDate(std::time_t time) {
    return fmt::format("{:%a, %d %b %Y %H:%M:%S GMT}", fmt::gmtime(time));
}

std::optional<std::time_t> ParseHttpDate(const std::string& text) {
    std::tm parts{};
    if (!strptime(text.c_str(), "%a, %d %b %Y %H:%M:%S GMT", &parts))
        return {};
    // timegm takes the parts as UTC, where mktime would apply the machine's time zone.
    return timegm(&parts);
}

std::string TypeOf(const fs::path& path) {
    static const std::map<std::string, std::string> types = {
        {".json", "application/json"}, {".txt", "text/plain; charset=utf-8"},
        {".html", "text/html"},        {".xml", "application/xml"},
        {".jpg", "image/jpeg"},        {".png", "image/png"},
        {".webp", "image/webp"},       {".zip", "application/zip"}};
    const auto type = types.find(path.extension().string());
    return type == types.end() ? "application/octet-stream" : type->second;
}

std::string Gzip(const std::string& bytes) {
    z_stream stream{};
    // 15 is zlib's largest window, and 16 more asks for a gzip header instead of zlib's own.
    constexpr int GzipFormat = 15 + 16;
    deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, GzipFormat, 8, Z_DEFAULT_STRATEGY);
    // The bound is large enough for the whole result, so a single deflate with Z_FINISH does it.
    // total_out then cuts off the unused rest.
    std::string packed(deflateBound(&stream, bytes.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

Answer FileAnswer(const fs::path& path) {
    struct stat facts {};
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    // A folder can be opened for reading too, hence the test for a regular file. No shared pointer
    // owns the descriptor yet, so this branch closes it itself.
    if (descriptor < 0 || fstat(descriptor, &facts) != 0 || !S_ISREG(facts.st_mode)) {
        if (descriptor >= 0)
            close(descriptor);
        return {.status = 404, .type = "text/plain", .body = Body::Of("not found\n")};
    }
    const std::shared_ptr<const int> file(new int(descriptor), [](const int* d) {
        close(*d);
        delete d;
    });
    // The tag joins time and size in hexadecimal: time 16 and size 255 give "10-ff" in quotes. The
    // contents needn't be read for it.
    return {.type = TypeOf(path),
            .tag = fmt::format("\"{:x}-{:x}\"", facts.st_mtime, facts.st_size),
            .modified = facts.st_mtime,
            .body = {"", file, 0, facts.st_size}};
}

bool IsUnchanged(const Request& request, const Answer& answer) {
    // When the client sends tags, its date no longer counts, as HTTP demands. The header may list
    // several tags, so ours is searched within it. An empty tag must be excluded first, because
    // find would meet it in any text.
    if (const auto tags = request.Header("If-None-Match"))
        return !answer.tag.empty() && (*tags == "*" || tags->find(answer.tag) != std::string::npos);
    const auto date = request.Header("If-Modified-Since");
    const auto known = date ? ParseHttpDate(*date) : std::nullopt;
    return known && answer.modified && *answer.modified <= *known;
}

/// "bytes=100-199", "bytes=100-" or "bytes=-100". Other forms are ignored, as HTTP allows.
void ApplyRange(const std::string& range, Answer& answer) {
    const std::int64_t size = answer.body.size;
    std::int64_t first = -1, last = -1;
    const char* end = range.data() + range.size();
    // The first six characters are skipped; a shorter header leaves the pointer at its end.
    const char* at = range.data() + std::min(range.size(), std::string("bytes=").size());
    at = std::from_chars(at, end, first).ptr;
    // The pointer hasn't moved, so there was no number, as in "bytes=x". The answer stays whole.
    if (first < 0 && at != end && at == range.data() + 6)
        return;
    if (first < 0) {  // "-100" was read as a negative number: the last 100 bytes
        // Of 1000 bytes "-100" gives 900 to 999. A suffix longer than the body begins at 0.
        first = std::max<std::int64_t>(size + first, 0);
        last = size - 1;
    } else if (at == end || *at != '-') {
        return;
    } else if (std::from_chars(at + 1, end, last).ptr == at + 1) {
        // Nothing follows the dash, as in "100-": the range reaches to the end.
        last = size - 1;
    } else if (last < first) {
        return;
    }
    // With 1000 bytes, "1000-" already begins behind the last one. An empty body has no range that
    // fits, so it ends here as well.
    if (first >= size) {
        answer.status = 416;
        answer.headers.emplace_back("Content-Range", fmt::format("bytes */{}", size));
        answer.body = {};
        return;
    }
    // Of 1000 bytes "100-5000" becomes 100 to 999, with a size of 900.
    last = std::min(last, size - 1);
    answer.status = 206;
    answer.headers.emplace_back("Content-Range", fmt::format("bytes {}-{}/{}", first, last, size));
    // Just the bounds move; the bytes are read when they are sent. Setting begin this way relies
    // on the body having started at 0.
    answer.body.begin = first;
    answer.body.size = last - first + 1;
}

std::string TagOf(const std::string& bytes) {
    // Equal bytes have equal tags within one run. std::hash doesn't promise the same value in
    // another run.
    return fmt::format("\"{:x}\"", std::hash<std::string>()(bytes));
}

/// The page that comes in place of all others until somebody has agreed to something.
Answer LoginPage() {
    const std::string page = "<!doctype html><title>Welcome</title><p>Please log in.";
    return {.type = "text/html", .tag = TagOf(page), .body = Body::Of(page)};
}

std::string Garbage(std::int64_t size) {
    // The generator begins with its default seed, so the same size gives the same bytes each time.
    std::minstd_rand random;
    std::string bytes(size, '\0');
    std::ranges::generate(bytes, [&] { return static_cast<char>(random() >> 8); });
    return bytes;
}

/// "/~delay=5000/news" → "/news", with the trouble "delay=5000".
void TakeTrouble(Request& request) {
    if (!request.path.starts_with("/~"))
        return;
    // The search begins behind the leading slash. In "/~delay=5000/news" it finds 12, and ten
    // characters from index 2 are the trouble. In "/~status=503" no slash follows, so the path
    // becomes "/".
    const size_t end = std::min(request.path.find('/', 1), request.path.size());
    request.trouble = request.path.substr(2, end - 2);
    request.path = end == request.path.size() ? "/" : request.path.substr(end);
}

Behaviour ParseBehaviour(const std::string& query) {
    Behaviour behaviour;
    // Parts look like "delay=500&cut=100&gzip". Unknown names are skipped, so a program's own
    // parameters may stand among them, and of a repeated name the last value counts.
    for (size_t at = 0; at < query.size();) {
        const size_t end = std::min(query.find('&', at), query.size());
        const std::string part = query.substr(at, end - at);
        const std::string name = part.substr(0, part.find('='));
        const std::string value = name.size() < part.size() ? part.substr(name.size() + 1) : "";
        // Text that isn't a number gives 0. A rate is raised to at least 1 below.
        const std::int64_t number = std::strtoll(value.c_str(), nullptr, 10);
        if (name == "status")
            behaviour.status = static_cast<int>(number);
        else if (name == "cut")
            behaviour.cut = number;
        else if (name == "stall")
            behaviour.stall = number;
        else if (name == "delay")
            behaviour.delay = std::chrono::milliseconds(number);
        else if (name == "rate")
            behaviour.rate = std::max<std::int64_t>(number, 1);
        else if (name == "type")
            behaviour.type = HttpTestServer::DecodePercents(value);
        else if (name == "length")
            behaviour.length = number;
        else if (name == "norange")
            behaviour.ignoreRange = true;
        else if (name == "noetag")
            behaviour.noTag = true;
        else if (name == "notype")
            behaviour.noType = true;
        else if (name == "gzip")
            behaviour.gzip = true;
        else if (name == "chunked")
            behaviour.chunked = true;
        else if (name == "refuse")
            behaviour.refuse = true;
        else if (name == "garbage")
            behaviour.garbage = true;
        else if (name == "login")
            behaviour.login = true;
        at = end + 1;
    }
    return behaviour;
}

}  // namespace

std::string HttpTestServer::DecodePercents(const std::string& text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned value = 0;
        const char* digits = text.data() + i + 1;
        // Two characters must follow, and both must be hexadecimal digits. "%2F" becomes a slash,
        // while "%zz" and a "%4" at the end stay as they are. A plus sign isn't turned into a
        // blank.
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(digits, digits + 2, value, 16).ptr == digits + 2) {
            result += static_cast<char>(value);
            i += 2;
        } else {
            result += text[i];
        }
    }
    return result;
}

struct HttpTestServer::State {
    struct Rule {
        std::string method, prefix;
        std::function<Answer(const Request&)> answer;
        bool whole = false;  // the prefix is the whole path
    };

    // Guards the fields from connections on. The listener and the port are set before the acceptor
    // starts, and its thread reads the listener without the lock.
    mutable std::mutex mutex;
    // Signals a new request, for WaitFor, and a closed connection, for Stop.
    mutable std::condition_variable changed;
    int listener = -1;
    int port = 0;
    std::thread acceptor;
    std::set<int> connections;  // Descriptors, so that Stop can wake their threads.
    int mostConnections = 0;
    std::vector<Rule> rules;
    // These hold for every request of a path, whereas each entry in turns is used up by one
    // request.
    std::map<std::string, Behaviour> behaviours;
    std::map<std::string, std::deque<Behaviour>> turns;
    bool asAsked = false;
    std::vector<Request> requests;

    void AddRule(Rule rule) {
        const std::scoped_lock lock(mutex);
        rules.push_back(std::move(rule));
    }

    void Accept();
    Behaviour TakeBehaviour(const Request& request);
    Answer Find(const Request& request);
};

/// One client, served by a thread of its own until either side hangs up.
class HttpTestServer::Connection {
public:
    Connection(State& state, int socket) : state_(state), socket_(socket) {}

    void Serve() {
        while (std::optional<Request> request = Receive()) {
            {
                // The trouble is taken off first, so the recorded path is the one that rules and
                // behaviours are looked up by. The request is recorded before the reply, so
                // WaitFor can return while the answer is still on its way.
                const std::scoped_lock lock(state_.mutex);
                if (state_.asAsked)
                    TakeTrouble(*request);
                state_.requests.push_back(*request);
                state_.changed.notify_all();
            }
            if (!Reply(*request))
                return;
        }
    }

private:
    /// False when the client is gone or the server stops. A negative time waits for just that.
    bool Wait(std::chrono::milliseconds time) {
        // Only a hang-up is asked for, so further data from the client doesn't cut the wait short.
        // poll returns 0 when the time has passed, which makes this a sleep that Stop can
        // interrupt.
        pollfd wanted{socket_, POLLRDHUP, 0};
        return poll(&wanted, 1, static_cast<int>(time.count())) == 0;
    }

    bool Send(const std::string& bytes) {
        for (size_t sent = 0; sent < bytes.size();) {
            // send may take just a part of the bytes, hence the loop. Without MSG_NOSIGNAL a
            // client that has gone would end the whole process with SIGPIPE.
            const ssize_t count =
                send(socket_, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
            if (count <= 0)
                return false;
            sent += count;
        }
        return true;
    }

    bool ReceiveMore() {
        char block[65536];
        const ssize_t count = recv(socket_, block, sizeof block, 0);
        // Bytes collect here across calls, as one block may end within a head or already contain
        // the next request.
        if (count > 0)
            received_.append(block, count);
        return count > 0;
    }

    std::optional<Request> Receive() {
        size_t end;
        while ((end = received_.find("\r\n\r\n")) == std::string::npos) {
            if (!ReceiveMore())
                return {};
        }
        Request request = ParseHead(received_.substr(0, end));
        received_.erase(0, end + 4);
        // Some clients hold back a large body until they get this interim answer.
        if (request.Header("Expect"))
            Send("HTTP/1.1 100 Continue\r\n\r\n");
        // The length comes from Content-Length alone, and a missing header means no body. Text
        // that isn't a number throws, which ends the connection in Accept's thread.
        const size_t length = std::stoull(request.Header("Content-Length").value_or("0"));
        while (received_.size() < length) {
            if (!ReceiveMore())
                return {};
        }
        request.body = received_.substr(0, length);
        // What remains is the beginning of the next request on this connection.
        received_.erase(0, length);
        return request;
    }

    static Request ParseHead(const std::string& head) {
        Request request;
        size_t at = std::min(head.find("\r\n"), head.size());
        const std::string line = head.substr(0, at);
        // In "GET /a?b=1 HTTP/1.1" the target begins at 4, the path is "/a" and the query "b=1".
        const size_t target = line.find(' ') + 1;
        const std::string address = line.substr(target, line.find(' ', target) - target);
        const size_t question = std::min(address.find('?'), address.size());
        request.method = line.substr(0, target - 1);
        // Decoded after the split, so that "%3F" in a path isn't taken for the start of a query.
        // The query stays encoded for its readers.
        request.path = DecodePercents(address.substr(0, question));
        request.query = address.substr(std::min(question + 1, address.size()));
        while (at < head.size()) {
            // Skips the line break at which the previous line ended. The head comes without its
            // closing blank line, so the last header ends at the end of the text.
            const size_t begin = at + 2;
            at = std::min(head.find("\r\n", begin), head.size());
            const size_t colon = std::min(head.find(':', begin), at);
            const size_t value = std::min(head.find_first_not_of(' ', colon + 1), at);
            request.headers.emplace_back(head.substr(begin, colon - begin),
                                         head.substr(value, at - value));
        }
        return request;
    }

    /// False ends the connection.
    bool Reply(const Request& request) {
        const Behaviour behaviour = state_.TakeBehaviour(request);
        if (behaviour.delay.count() > 0 && !Wait(behaviour.delay))
            return false;
        if (behaviour.refuse) {
            // Lingering for zero seconds makes the later close send a reset instead of an orderly
            // end.
            const linger reset{1, 0};
            setsockopt(socket_, SOL_SOCKET, SO_LINGER, &reset, sizeof reset);
            return false;
        }
        // With a login page the rules aren't asked, so no handler runs.
        Answer answer = behaviour.login ? LoginPage() : state_.Find(request);
        // The size stays that of the real answer, as do its type and tag.
        if (behaviour.garbage)
            answer.body = Body::Of(Garbage(answer.body.size));
        // Cleared before the conditions below, so that a tag the client remembers can't match.
        if (behaviour.noTag)
            answer.tag.clear();
        // A forced status goes first and leaves out both the comparison with the client's copy and
        // the range. A range applies only if If-Range is missing or names the current tag;
        // otherwise the client gets everything, as its first part belongs to other contents.
        if (behaviour.status)
            answer.status = *behaviour.status;
        else if (answer.status == 200 && request.method != "POST" && IsUnchanged(request, answer))
            answer.status = 304;
        else if (const auto range = request.Header("Range");
                 range && answer.status == 200 && !behaviour.ignoreRange &&
                 request.Header("If-Range").value_or(answer.tag) == answer.tag)
            ApplyRange(*range, answer);
        const auto encodings = request.Header("Accept-Encoding");
        if (behaviour.gzip && encodings && encodings->find("gzip") != std::string::npos) {
            // Packs what a range has left over and replaces the body, so the length in the head is
            // that of the packed bytes.
            answer.body = Body::Of(Gzip(answer.body.Read(0, answer.body.size)));
            answer.headers.emplace_back("Content-Encoding", "gzip");
        }
        // HTTP allows no body with these, and the client would take its bytes for the next answer.
        // HEAD differs: its head still states the length.
        const bool bodiless = answer.status == 304 || answer.status == 204;
        if (!Send(Head(answer, behaviour, bodiless)))
            return false;
        const bool sent = bodiless || request.method == "HEAD" || SendBody(answer.body, behaviour);
        // With a made-up length the client can't tell where the next answer begins, so the
        // connection ends. Chunks mark their own end.
        return sent && !(behaviour.length && !behaviour.chunked);
    }

    static std::string Head(const Answer& answer, const Behaviour& behaviour, bool bodiless) {
        const auto reason = Reasons.find(answer.status);
        std::string head = fmt::format("HTTP/1.1 {} {}\r\n", answer.status,
                                       reason == Reasons.end() ? "Status" : reason->second);
        const auto add = [&](const char* name, const std::string& value) {
            // Empty values leave out the whole line, which is how an answer without a tag or type
            // is sent.
            if (!value.empty())
                head += fmt::format("{}: {}\r\n", name, value);
        };
        add("Date", HttpDate(std::time(nullptr)));
        add("ETag", answer.tag);
        if (answer.modified)
            add("Last-Modified", HttpDate(*answer.modified));
        for (const auto& [name, value] : answer.headers)
            add(name.c_str(), value);
        if (!bodiless) {
            if (!behaviour.noType)
                add("Content-Type", behaviour.type.empty() ? answer.type : behaviour.type);
            // A negative length leaves the header out, so that the body lasts until the connection
            // closes.
            const std::int64_t length = behaviour.length.value_or(answer.body.size);
            if (behaviour.chunked)
                add("Transfer-Encoding", "chunked");
            else if (length >= 0)
                add("Content-Length", std::to_string(length));
        }
        if (behaviour.length)
            add("Connection", "close");
        return head + "\r\n";
    }

    bool SendBody(const Body& body, const Behaviour& behaviour) {
        // The head has already promised the full length. Of 1000 bytes with cut=100 the client
        // gets 100 and then the end of the connection.
        const std::int64_t end = std::min(
            {body.size, behaviour.cut.value_or(body.size), behaviour.stall.value_or(body.size)});
        constexpr std::int64_t Block = 1 << 18;
        constexpr int BlocksASecond = 20;  // with a rate
        // A rate of 1000 gives blocks of 50 bytes with 50 milliseconds after each. Below 20 the
        // block stays at one byte.
        const std::int64_t block =
            behaviour.rate ? std::max<std::int64_t>(*behaviour.rate / BlocksASecond, 1) : Block;
        for (std::int64_t at = 0; at < end;) {
            std::string bytes = body.Read(at, std::min(block, end - at));
            // The file gives less than the head has promised. Going on would repeat this read
            // forever.
            if (bytes.empty())
                return false;
            at += static_cast<std::int64_t>(bytes.size());
            // Each chunk begins with its size in hexadecimal: 26 bytes are announced as "1a".
            if (behaviour.chunked)
                bytes = fmt::format("{:x}\r\n{}\r\n", bytes.size(), bytes);
            if (!Send(bytes) ||
                (behaviour.rate && !Wait(std::chrono::milliseconds(1000 / BlocksASecond))))
                return false;
        }
        // Waits without a limit, until the client hangs up or Stop shuts the socket.
        if (behaviour.stall && end < body.size)
            Wait(std::chrono::milliseconds(-1));
        if (end < body.size)
            return false;
        // A chunk of size zero ends the body and leaves the connection usable.
        return !behaviour.chunked || Send("0\r\n\r\n");
    }

    State& state_;
    int socket_;
    std::string received_;
};

void HttpTestServer::State::Accept() {
    while (true) {
        // Fails once Stop has shut the listener, and this is how the thread ends.
        const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
        if (socket < 0)
            return;
        const int on = 1;
        // Head and body go out in separate sends; without this the system may hold back a small
        // one until the first is acknowledged.
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        {
            // Entered before its thread starts. As Stop joins the acceptor first, it then finds
            // every connection in the set.
            const std::scoped_lock lock(mutex);
            connections.insert(socket);
            mostConnections = std::max(mostConnections, static_cast<int>(connections.size()));
        }
        std::thread([this, socket] {
            // An exception that left the thread would end the whole process, for example one
            // thrown by a handler.
            try {
                Connection(*this, socket).Serve();
            } catch (const std::exception& error) {
                fmt::print(stderr, "HttpTestServer: {}\n", error.what());
            }
            // The last step of the thread: whoever sees the set empty may free this object.
            const std::scoped_lock lock(mutex);
            // Closing and erasing share one lock. Otherwise accept could reuse the number and
            // enter it in between, and erase would remove the new connection.
            close(socket);
            connections.erase(socket);
            changed.notify_all();
        }).detach();
    }
}

Behaviour HttpTestServer::State::TakeBehaviour(const Request& request) {
    const std::scoped_lock lock(mutex);
    // A queued behaviour goes first, then the lasting one of the path, and then what the address
    // asks for. When the queue is used up, the lasting one counts again.
    if (std::deque<Behaviour>& next = turns[request.path]; !next.empty()) {
        const Behaviour behaviour = next.front();
        next.pop_front();
        return behaviour;
    }
    if (const auto always = behaviours.find(request.path); always != behaviours.end())
        return always->second;
    if (!asAsked)
        return {};
    return ParseBehaviour(request.trouble.empty() ? request.query : request.trouble);
}

Answer HttpTestServer::State::Find(const Request& request) {
    // Copied under the lock but called without it, so that a slow handler doesn't stop other
    // clients and may itself use the server's methods.
    std::function<Answer(const Request&)> answer;
    {
        const std::scoped_lock lock(mutex);
        // The loop goes on after a match, so the last fitting rule wins and a test can replace an
        // earlier answer by adding another.
        for (const Rule& rule : rules) {
            const bool fits =
                rule.whole ? request.path == rule.prefix : request.path.starts_with(rule.prefix);
            if (fits && (rule.method.empty() || rule.method == request.method))
                answer = rule.answer;
        }
    }
    if (!answer)
        return {.status = 404, .type = "text/plain", .body = Body::Of("not found\n")};
    return answer(request);
}

std::optional<std::string> HttpTestServer::Request::Header(const std::string& name) const {
    // Names are compared without regard to case, and the first of several equal ones counts.
    for (const auto& [key, value] : headers) {
        if (strcasecmp(key.c_str(), name.c_str()) == 0)
            return value;
    }
    return {};
}

HttpTestServer::HttpTestServer(int port, const std::string& host)
    : state_(std::make_unique<State>()) {
    state_->listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const int on = 1;
    // Lets a new server take a fixed port while connections of an earlier one are still fading
    // out.
    setsockopt(state_->listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{};
    socklen_t size = sizeof address;
    address.sin_family = AF_INET;
    if (inet_pton(AF_INET, host.c_str(), &address.sin_addr) != 1)
        throw std::runtime_error("no such address: " + host);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    if (bind(state_->listener, reinterpret_cast<sockaddr*>(&address), size) != 0 ||
        listen(state_->listener, 64) != 0) {
        // Read before close, which may change errno.
        const std::string reason = strerror(errno);
        close(state_->listener);
        throw std::runtime_error(fmt::format("port {}: {}", port, reason));
    }
    // For port 0 the system has chosen one, which is learnt here.
    getsockname(state_->listener, reinterpret_cast<sockaddr*>(&address), &size);
    state_->port = ntohs(address.sin_port);
    // Started last, when the socket listens and the port is known. The thread holds the State, not
    // the server object.
    state_->acceptor = std::thread([state = state_.get()] { state->Accept(); });
}

HttpTestServer::~HttpTestServer() {
    Stop();
}

std::string HttpTestServer::Url(const std::string& path) const {
    return fmt::format("http://127.0.0.1:{}{}", state_->port, path);
}

void HttpTestServer::Serve(const std::string& path, std::string bytes, Headers headers) {
    // Time and tag are fixed once, so repeated requests find the file unchanged. The rule keeps
    // copies of everything, as it outlives this call.
    const std::time_t now = std::time(nullptr);
    const std::string tag = TagOf(bytes);
    state_->AddRule({"", path,
                     [=](const Request&) {
                         return Answer{.type = TypeOf(path),
                                       .tag = tag,
                                       .modified = now,
                                       .headers = headers,
                                       .body = Body::Of(bytes)};
                     },
                     true});
}

void HttpTestServer::ServeFolder(const std::string& prefix, const fs::path& folder) {
    state_->AddRule(
        {"", prefix, [=](const Request& request) {
             // Dropping the leading slashes keeps an absolute path from replacing the folder.
             // After normalising, ".." can only stand at the front: "a/../b" becomes "b", but
             // "a/../../b" becomes "../b" and gets the empty path, which ends in a 404.
             const fs::path below =
                 fs::path(request.path.substr(prefix.size())).relative_path().lexically_normal();
             return FileAnswer(below.begin() != below.end() && *below.begin() == ".."
                                   ? fs::path()
                                   : folder / below);
         }});
}

void HttpTestServer::Handle(const std::string& method, const std::string& prefix,
                            std::function<Response(const Request&)> answer) {
    state_->AddRule({method, prefix, [=](const Request& request) {
                         Response response = answer(request);
                         // Members are initialised in the order of their declaration, so the tag
                         // is computed before the body is moved away.
                         const bool isTagged = response.status == 200 && !response.noTag;
                         return Answer{.status = response.status,
                                       .type = response.type,
                                       .tag = isTagged ? TagOf(response.body) : "",
                                       .headers = response.headers,
                                       .body = Body::Of(std::move(response.body))};
                     }});
}

void HttpTestServer::Redirect(const std::string& path, const std::string& address, int status) {
    state_->AddRule({"", path,
                     [=](const Request&) {
                         return Answer{.status = status, .headers = {{"Location", address}}};
                     },
                     true});
}

void HttpTestServer::Behave(const std::string& path, Behaviour behaviour) {
    const std::scoped_lock lock(state_->mutex);
    state_->behaviours[path] = std::move(behaviour);
}

void HttpTestServer::BehaveInTurn(const std::string& path, std::vector<Behaviour> behaviours) {
    const std::scoped_lock lock(state_->mutex);
    // Replaces whatever is left of an earlier queue.
    state_->turns[path].assign(behaviours.begin(), behaviours.end());
}

void HttpTestServer::BehaveAsAsked() {
    const std::scoped_lock lock(state_->mutex);
    state_->asAsked = true;
}

std::vector<Request> HttpTestServer::Requests() const {
    const std::scoped_lock lock(state_->mutex);
    // A copy, since other threads may add requests as soon as the lock is gone.
    return state_->requests;
}

bool HttpTestServer::WaitFor(size_t count, std::chrono::milliseconds limit) const {
    std::unique_lock lock(state_->mutex);
    // Counts all requests since the start, not those after this call. False means that the time
    // ran out.
    return state_->changed.wait_for(lock, limit, [&] { return state_->requests.size() >= count; });
}

int HttpTestServer::MostConnections() const {
    const std::scoped_lock lock(state_->mutex);
    return state_->mostConnections;
}

void HttpTestServer::Stop() {
    // A second call, such as the destructor's after an explicit Stop, ends here.
    if (!state_->acceptor.joinable())
        return;
    // Wakes the acceptor out of accept4. The descriptor is closed after the join, so its number
    // can't be reused while that thread still needs it.
    shutdown(state_->listener, SHUT_RDWR);
    state_->acceptor.join();
    close(state_->listener);
    std::unique_lock lock(state_->mutex);
    // Ends any recv, send or poll under way; the threads close their sockets themselves.
    for (const int socket : state_->connections)
        shutdown(socket, SHUT_RDWR);
    // Waiting releases the lock, which the threads need to leave the set. A handler that is still
    // running holds this up until it returns.
    state_->changed.wait(lock, [&] { return state_->connections.empty(); });
}
