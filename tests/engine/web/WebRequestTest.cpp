/*
 * Sends real requests to a local HTTP server and checks what comes back, what the server received,
 * and what is left on disk. A request is set up, sent, and then finished by stepping the runtime,
 * since its end shows in a frame and not inside Send(). The server is told per path how to
 * misbehave, which produces failures on demand. Time limits, aborts and connection counts are
 * checked against the delays set that way.
 */
#include "engine/web/WebRequest.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <atomic>
#include <cstdio>
#include <thread>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/Runtime.h"
#include "engine/web/Network.h"
#include "tests/support/HttpTestServer.h"
#include "tests/support/StepUntil.h"
#include "tests/support/TemporaryFolder.h"

using namespace Engine;
using namespace std::chrono_literals;

namespace {

using Behaviour = HttpTestServer::Behaviour;

class WebRequests : public testing::Test {
protected:
    WebRequests() {
        server_.Serve("/text", "Mars", {{"X-Colour", "red"}});
        server_.Serve("/long", std::string(3'000'000, 'x'));
    }

    // Steps frames until the request is done; false means that it didn't end in the time StepUntil
    // allows.
    static bool Finish(const WebRequest& request) {
        return StepUntil([&] { return request.IsDone(); });
    }

    // Members are destroyed in reverse order: the runtime ends first, while the server and the
    // folder its requests may use still exist.
    HttpTestServer server_;
    TemporaryFolder folder_;
    Runtime runtime_;
};

}  // namespace

TEST_F(WebRequests, AnswersOfEachKind) {
    server_.Serve("/packed", "Mars Mars Mars Mars");
    server_.Serve("/Fête 1", "blank");
    server_.Redirect("/there", "/text");
    server_.Redirect("/round", "/round");
    server_.Redirect("/file", "file:///etc/passwd");
    // Fine, Http and Network exclude each other: a 404 is an Http error with a body, while a
    // broken connection is a Network error even if status 200 had come.
    enum Kind { Fine, Http, Network };
    struct Case {
        std::string path;
        Behaviour behaviour;
        std::pair<std::string, std::string> header;
        long status;
        Kind kind;
        std::string content;
    };
    // A path with raw letters and blanks is escaped, while one already escaped isn't escaped
    // twice: both spellings reach "/Fête 1". Redirects that go round or lead to a file address end
    // with the 302 itself. A cut answer keeps the two bytes that came, and a refused one has
    // status 0.
    const Case cases[] = {
        {"/text", {}, {}, 200, Fine, "Mars"},
        {"/text", {}, {"If-None-Match", "*"}, 304, Fine, ""},
        {"/Fête 1", {}, {}, 200, Fine, "blank"},
        {"/F%C3%AAte%201", {}, {}, 200, Fine, "blank"},
        {"/missing", {}, {}, 404, Http, "not found\n"},
        {"/text", {.status = 503}, {}, 503, Http, "Mars"},
        {"/packed",
         {.gzip = true},
         {"Accept-Encoding", "gzip, identity"},
         200,
         Fine,
         "Mars Mars Mars Mars"},
        {"/text", {.chunked = true}, {}, 200, Fine, "Mars"},
        {"/there", {}, {}, 200, Fine, "Mars"},
        {"/round", {}, {}, 302, Network, ""},
        {"/file", {}, {}, 302, Network, ""},
        {"/text", {.cut = 2}, {}, 200, Network, "Ma"},
        {"/text", {.refuse = true}, {}, 0, Network, ""},
    };
    for (const Case& c : cases) {
        for (const bool toFile : {false, true}) {
            SCOPED_TRACE(c.path + " " + c.header.first + (toFile ? " to a file" : ""));
            // Set anew for each case, since a path such as "/text" appears several times and the
            // 503 of one case must not last into the next.
            server_.Behave(c.path, c.behaviour);
            const auto target = folder_ / "target";
            // The old content shows whether a request replaced the file, left it alone or spoiled
            // it.
            Files::WriteAtomically(target, "old");
            WebRequest request(WebMethod::Get, server_.Url(c.path));
            if (!c.header.first.empty())
                request.SetHeader(c.header.first, c.header.second);
            if (toFile)
                request.DownloadTo(target);
            const auto sent = request.Send();
            // Even a refused connection isn't reported before a frame has run.
            EXPECT_FALSE(request.IsDone());
            ASSERT_TRUE(Finish(request));
            EXPECT_EQ(sent.Result(), c.kind == Fine);
            EXPECT_EQ(request.Status(), c.status);
            EXPECT_EQ(request.NetworkError(), c.kind == Network) << request.Error();
            EXPECT_EQ(request.HttpError(), c.kind == Http);
            EXPECT_EQ(request.Error().empty(), c.kind == Fine);
            EXPECT_EQ(request.Text(), toFile ? "" : c.content);
            // A file changes only when all of a good answer has come, and nothing else is left.
            const bool replaced = toFile && c.kind == Fine && c.status == 200;
            // 304 counts as fine but brings no content, so the old file has to stay, just as after
            // an error.
            EXPECT_EQ(Files::Read(target), replaced ? c.content : "old");
            const std::filesystem::directory_iterator files(folder_.Path());
            // One entry is the target itself; a second would be a partial download left behind.
            EXPECT_EQ(std::distance(begin(files), end(files)), 1);
        }
    }
}

TEST_F(WebRequests, RefuseACertificateThatNobodyKnows) {
    // The certificate names localhost, so the name fits and what fails is its unknown issuer. Port
    // 0 lets the system choose a free one, and -naccept 1 makes the server quit after one
    // connection, without which pclose() would wait on. With exec the server takes the shell's
    // place.
    const std::string command =
        "cd '" + folder_.Path().string() +
        "' && openssl req -x509 -newkey rsa:2048 -nodes -days 2 -subj /CN=localhost"
        " -keyout key.pem -out cert.pem 2>&1 &&"
        " exec openssl s_server -WWW -accept 0 -naccept 1 -key key.pem -cert cert.pem </dev/null "
        "2>&1";
    FILE* server = popen(command.c_str(), "r");
    ASSERT_TRUE(server);
    std::string line, port;  // "ACCEPT [::]:41925"
    // Lines printed while the key is made are skipped; the last one read is kept for the failure
    // message.
    for (char part[256]; port.empty() && std::fgets(part, sizeof part, server);) {
        line = part;
        // In the example above the last colon is at 11 and the last digit at 16, so five
        // characters from 12 are taken: "41925", without the line break.
        if (line.starts_with("ACCEPT"))
            port = line.substr(line.rfind(':') + 1, line.find_last_not_of('\n') - line.rfind(':'));
    }
    ASSERT_NE(port, "") << line;
    WebRequest request(WebMethod::Get, "https://localhost:" + port);
    request.Send();
    EXPECT_TRUE(Finish(request));
    EXPECT_TRUE(request.NetworkError());
    EXPECT_THAT(request.Error(), testing::HasSubstr("certificate"));
    // Waits for the server process to exit, so it must follow the request that uses up its one
    // connection.
    pclose(server);
}

TEST_F(WebRequests, SendWhatTheyAreTold) {
    WebRequest post(WebMethod::Post, server_.Url("/text?q=1"));
    post.SetBody("möglich");
    post.SetHeader("X-Empty", "");
    post.SetHeader("Content-Type", "text/plain");
    // A line break in a name or value is refused by SetHeader itself, and the request stays usable
    // without that header.
    EXPECT_THROW(post.SetHeader("X-Bad", "a\r\nX-Smuggled: 1"), ArgumentError);
    EXPECT_THROW(post.SetHeader("X-Bad\n", "a"), ArgumentError);
    post.Send();
    ASSERT_TRUE(Finish(post));
    WebRequest head(WebMethod::Head, server_.Url("/long"));
    head.Send();
    ASSERT_TRUE(Finish(head));
    // A HEAD answer tells the length of the content but carries none of it.
    EXPECT_EQ(head.ContentLength(), 3'000'000);
    EXPECT_EQ(head.Bytes(), "");
    WebRequest part(WebMethod::Get, server_.Url("/text"));
    part.SetHeader("Accept-Encoding", "gzip");
    // Both ends count from 0 and are included: bytes 1 to 2 of "Mars" are "ar".
    part.SetRange(1, 2);
    part.Send();
    ASSERT_TRUE(Finish(part));
    EXPECT_EQ(part.Status(), 206);
    EXPECT_EQ(part.Text(), "ar");
    // Header names are found whatever their case; the server sent "X-Colour".
    EXPECT_EQ(part.Header("x-colour"), "red");

    const auto requests = server_.Requests();
    // Each request was finished before the next was sent, so the order here is the order above.
    ASSERT_EQ(requests.size(), 3);
    EXPECT_EQ(requests[0].method, "POST");
    EXPECT_EQ(requests[0].query, "q=1");
    EXPECT_EQ(requests[0].body, "möglich");
    // Bytes are counted, not letters: "möglich" has seven letters, and the ö takes two bytes in
    // UTF-8.
    EXPECT_EQ(requests[0].Header("Content-Length"), "8");
    EXPECT_EQ(requests[0].Header("X-Empty"), "");
    EXPECT_EQ(requests[0].Header("X-Smuggled"), std::nullopt);
    EXPECT_EQ(requests[1].method, "HEAD");
    // A request for a range goes out without Accept-Encoding, although one was set.
    EXPECT_EQ(requests[2].Header("Accept-Encoding"), std::nullopt);
}

TEST_F(WebRequests, DataStopsWithTheAbort) {
    server_.Behave("/long", {.rate = 1'000'000});
    // Atomic because the data handler runs on another thread: the loop below sees bytes arrive
    // without stepping the runtime.
    std::atomic<size_t> received = 0;
    WebRequest request(WebMethod::Get, server_.Url("/long"));
    request.OnData([&](std::string_view bytes) {
        EXPECT_EQ(request.Status(), 200);
        received += bytes.size();
        return true;
    });
    request.Send();
    while (received == 0)
        std::this_thread::sleep_for(1ms);
    request.Abort();
    // Read right after Abort() returns; from then on the handler may not be called again, or the
    // last comparison fails.
    const size_t atAbort = received;
    ASSERT_TRUE(Finish(request));
    EXPECT_TRUE(request.NetworkError());
    EXPECT_EQ(received, atAbort);
}

TEST_F(WebRequests, TimeOutWhenNothingComes) {
    // One server is silent before its answer, the other stops in the middle of it; both must run
    // into the timeout.
    server_.Behave("/text", {.delay = 1min});
    server_.Behave("/long", {.stall = 1000});
    for (const char* path : {"/text", "/long"}) {
        WebRequest request(WebMethod::Get, server_.Url(path));
        request.SetTimeout(0.3);
        request.Send();
        ASSERT_TRUE(Finish(request)) << path;
        EXPECT_TRUE(request.NetworkError()) << path;
    }
    // Slow isn't silent: a byte comes every 50 ms, all of them in three seconds.
    const std::string text(60, 'x');
    server_.Serve("/slow", text);
    server_.Behave("/slow", {.rate = 1});
    WebRequest slow(WebMethod::Get, server_.Url("/slow"));
    // The whole takes longer than these two seconds, so the timeout has to measure the silence
    // between bytes and not the total time.
    slow.SetTimeout(2);
    slow.Send();
    ASSERT_TRUE(Finish(slow));
    EXPECT_EQ(slow.Text(), text) << slow.Error();
}

TEST_F(WebRequests, TakeNoMoreThanTheyCanHold) {
    // 65 << 20 is 1 MB above the limit. Zeros pack into very little, so it is the unpacked size
    // that has to be counted, in memory as well as on the way to a file.
    server_.Serve("/bomb", std::string(65 << 20, '\0'));
    server_.Behave("/bomb", {.gzip = true});
    for (const bool toFile : {false, true}) {
        WebRequest request(WebMethod::Get, server_.Url("/bomb"));
        request.SetHeader("Accept-Encoding", "gzip");
        if (toFile)
            request.DownloadTo(folder_ / "bomb");
        request.Send();
        ASSERT_TRUE(Finish(request));
        EXPECT_TRUE(request.NetworkError());
        EXPECT_EQ(request.Error(), "more than 64 MB came");
        // What was written before the limit was hit has to be gone again.
        EXPECT_TRUE(std::filesystem::is_empty(folder_.Path()));
    }
}

TEST_F(WebRequests, ShareAFewConnectionsToEachHost) {
    // The delay keeps connections busy, so that the thirty requests overlap and the limit is
    // reached.
    server_.Behave("/text", {.delay = 20ms});
    const auto load = [&](int connections) {
        std::vector<WebRequest> requests;
        for (int i = 0; i < 30; ++i) {
            // The vector grows while earlier requests are under way, so a request must survive
            // being moved.
            requests.emplace_back(WebMethod::Get, server_.Url("/text"));
            if (connections)
                requests.back().SetHostConnections(connections);
            requests.back().Send();
        }
        for (const WebRequest& request : requests) {
            // A failed ASSERT leaves the lambda, not the test.
            ASSERT_TRUE(Finish(request));
            EXPECT_EQ(request.Text(), "Mars");
        }
    };
    // Zero leaves the default, four connections. The smaller number goes first, so that a highest
    // count kept since the start would still tell the two loads apart.
    load(0);
    EXPECT_EQ(server_.MostConnections(), 4);
    load(9);
    EXPECT_EQ(server_.MostConnections(), 9);
}

TEST_F(WebRequests, EndWithTheirOwnerOrTheLayer) {
    server_.Behave("/text", {.delay = 1min});
    const auto begin = std::chrono::steady_clock::now();
    {
        WebRequest gone(WebMethod::Get, server_.Url("/text"));
        gone.DownloadTo(folder_ / "gone");
        gone.Send();
        // Makes sure that the request has reached the server, so that it is destroyed while really
        // waiting for an answer.
        server_.WaitFor(1);
    }
    // No frame is run in between: the destructor itself has to clear away the partial file.
    EXPECT_TRUE(std::filesystem::is_empty(folder_.Path()));
    WebRequest left(WebMethod::Get, server_.Url("/text"));
    left.Send();
    // One request is already under way when the network goes offline, the other is sent afterwards
    // and fails in the next frame.
    Network::SetOffline(true);
    WebRequest offline(WebMethod::Get, server_.Url("/text"));
    offline.Send();
    EXPECT_FALSE(offline.IsDone());
    runtime_.Step();
    EXPECT_TRUE(offline.NetworkError());
    server_.Stop();
    // The server would answer after a minute, so 30 seconds is enough to show that nothing waited
    // for it.
    EXPECT_LT(std::chrono::steady_clock::now() - begin, 30s) << "somebody waited for the server";
}

TEST_F(WebRequests, UnwritableTargetIsToldAtOnce) {
    WebRequest request(WebMethod::Get, server_.Url("/text"));
    // The target is opened or tried before Send(), and /proc takes no new folders.
    EXPECT_THROW(request.DownloadTo("/proc/none/file"), IoError);
}

TEST_F(WebRequests, WithoutAServerFailAtOnce) {
    // Without a scheme and host there is nothing to connect to; one frame is enough to report it.
    for (const char* address : {"", "AssetBundles/Mars", "/Mars"}) {
        WebRequest request(WebMethod::Get, address);
        request.Send();
        runtime_.Step();
        EXPECT_TRUE(request.NetworkError()) << address;
    }
}
