/*
 * Covers three helpers for talking to servers. The connection pool is driven against the local
 * test server and must report each stage of a request in order. The internet checker runs in its
 * own runtime with half-second frames and prepared network answers, so its times can be compared
 * exactly. The URI helper is checked with plain tables of input and result.
 */
#include <gmock/gmock.h>

#include "engine/core/Log.h"
#include "engine/runtime/Time.h"
#include "resources/net/BaseConnectionPool.h"
#include "resources/net/InternetChecker.h"
#include "resources/net/UriHelper.h"
#include "tests/resources/net/NetTest.h"

using namespace Corvane;
using testing::ElementsAre;
using testing::Pair;

namespace {

using Connections = NetTest;

}  // namespace

TEST_F(Connections, PoolReportsEachStepOfAQuestion) {
    using Pool = BaseConnectionPool;
    using Status = Pool::RequestStatus;
    server_.Handle("POST", "/ask", [](const HttpTestServer::Request& request) {
        return HttpTestServer::Response{.body = request.body + "!"};
    });
    std::vector<Status> statuses;
    std::string parsed, error;
    const auto complete = [&](Status status, const Pool::Details& details) {
        statuses.push_back(status);
        if (details.contains("error"))
            error = details.at("error");
    };
    const auto parse = [&](const std::string& message, const Pool::CompleteDelegate& done) {
        parsed = message;
        // The parser has to report back itself; without this call the third status would never
        // come.
        done(Status::Parsed, {});
    };
    Dispatcher::Add(Pool::SendRequest(server_.Url("/ask"), "ü", complete, parse));
    ASSERT_TRUE(StepUntil([&] { return statuses.size() == 3; }));
    EXPECT_THAT(statuses, ElementsAre(Status::Sended, Status::Received, Status::Parsed));
    EXPECT_EQ(parsed, "ü!");
    const auto request = server_.Requests().at(0);
    // The letter is one character but two bytes in UTF-8, and the header counts bytes.
    EXPECT_EQ(request.Header("Content-Length"), "2");
    EXPECT_EQ(request.Header("Content-Type"), "application/octet-stream");
    EXPECT_EQ(request.Header("Pragma"), "no-cache");

    statuses.clear();
    Engine::Log::Capture capture;
    // An empty message is sent as GET. The server has a handler for POST alone, so the request
    // fails after it was sent, and the error in the details matches the logged one.
    Dispatcher::Add(Pool::SendRequest(server_.Url("/ask"), "", complete, parse));
    ASSERT_TRUE(StepUntil([&] { return statuses.size() == 2; }));
    EXPECT_THAT(statuses, ElementsAre(Status::Sended, Status::Failed));
    EXPECT_EQ(server_.Requests().at(1).method, "GET");
    EXPECT_TRUE(capture.Has(Engine::LogLevel::Error, "SendRequest error: " + error));
}

TEST(InternetChecker, AsksOnceAMinuteWhenThereIsAWayOut) {
    using Engine::NetworkReachability;
    Engine::Options options;
    options.frameTime = 0.5;
    Engine::Runtime runtime(options);
    std::vector<double> answers;
    const auto stepTo = [&](double time) {
        while (Engine::Time::Now() < time)
            runtime.Step();
        // Hands out the times collected since the last call and empties the list, so each
        // expectation covers just its own stretch of time.
        return std::exchange(answers, {});
    };
    const auto answer = [](NetworkReachability reachability, bool ping) {
        Engine::Network::SetAnswers({reachability, ping});
    };
    answer(NetworkReachability::None, true);
    InternetChecker& checker = *InternetChecker::Instance();
    const auto subscription =
        checker.InternetAvailableAction.Add([&] { answers.push_back(Engine::Time::Now()); });
    EXPECT_THAT(stepTo(10), ElementsAre());
    answer(NetworkReachability::LocalNetwork, true);
    // The network appears at 10 and is noticed one frame later. The next answer follows after a
    // minute and one more frame: 10.5 + 60 + 0.5 = 71.
    EXPECT_THAT(stepTo(75), ElementsAre(10.5, 71));
    // Nothing comes: the question is given up after two seconds and asked again a minute later.
    answer(NetworkReachability::LocalNetwork, false);
    checker.ForceCheck();
    EXPECT_THAT(stepTo(77.5), ElementsAre());
    answer(NetworkReachability::LocalNetwork, true);
    EXPECT_THAT(stepTo(137), ElementsAre());
    EXPECT_THAT(stepTo(139), ElementsAre(138));
    // Coming back from a pause asks at once instead of waiting for the minute to pass, hence an
    // answer one frame after 139.
    runtime.SetPaused(true);
    runtime.SetPaused(false);
    EXPECT_THAT(stepTo(140), ElementsAre(139.5));
}

TEST(UriHelper, QueriesAndPaths) {
    // Repeated names are kept in order. A part without "=" gets an empty value, and so does one
    // with two of them.
    EXPECT_THAT(UriHelper::ParseQueryString("http://a/b?x=1&y&z=1=2&x=3"),
                ElementsAre(Pair("x", "1"), Pair("y", ""), Pair("z", ""), Pair("x", "3")));
    EXPECT_THAT(UriHelper::ParseQueryString("x=1"), ElementsAre(Pair("x", "1")));
    struct Case {
        const char *uri, *path, *query;
    };
    // Escapes and ".." stay as written, the fragment is dropped, user and port-like colons in the
    // host don't confuse the search for the path, and a missing path stays empty.
    const Case cases[] = {{"http://host/a%2Fb/../c?d=%20#e", "/a%2Fb/../c", "?d=%20"},
                          {"http://me@[::1]/a", "/a", ""},
                          {"https://host", "", ""}};
    for (const Case& c : cases) {
        const auto parts = UriHelper::ForceCanonicalPathAndQuery(c.uri);
        EXPECT_EQ(parts.Path, c.path);
        EXPECT_EQ(parts.Query, c.query);
    }
}
