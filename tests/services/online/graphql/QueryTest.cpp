/*
 * Follows questions to the server from the call to the answer: QueryPool posts a QueryRequest,
 * tries the cache and the network, and reports a tag, a status and a JSON node to its Completion.
 * Ask wraps this into one line of text that the tests compare as a whole. The server's record
 * shows whether GET or POST was used, and AnswerWith replaces its answers to provoke errors. The
 * last test goes one level up, to ConfigDataProvider, which asks for several parts at once.
 */
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "services/online/ConfigDataProvider.h"
#include "services/online/StatesProvider.h"
#include "services/online/graphql/QueryCache.h"
#include "services/online/graphql/QueryPool.h"
#include "services/online/graphql/QueryRequest.h"
#include "tests/services/ServiceTest.h"

using namespace Corvane::Service;
using namespace Corvane::Service::Core::GraphQL;
using Status = QueryRequest::Status;

namespace {

class Queries : public ServiceTest {
protected:
    /// "Complete {"id":"kelvara2-google"}"
    std::string Ask(QueryRequest request, const Json& variables = nullptr) {
        std::string heard;
        // request is a copy, so setting Completion leaves shared constants such as Config as they
        // are.
        request.Completion = [&](const std::string& tag, Status status, const Json& node) {
            heard += tag + " " + NameOf(status) + " " + node.dump() + "\n";
        };
        QueryPool::Post(request, variables, BaseServiceStates());
        // Answers must come in a later step, even those that are known at once, such as a missing
        // server. Callers may rely on having finished their own setup by then.
        EXPECT_EQ(heard, "") << "answered inside the call";
        EXPECT_TRUE(StepUntil([&] { return !heard.empty(); }));
        return heard;
    }
    /// Methods and answers' sizes say which way a question went.
    std::string Methods() {
        std::string methods;
        for (const auto& request : server_.Server().Requests())
            methods += request.method + " ";
        return methods;
    }
    void AnswerWith(int status, const std::string& body, const std::string& type) {
        server_.Server().Handle("", "/graphql", [=](const auto&) {
            return HttpTestServer::Response{.status = status, .body = body, .type = type};
        });
    }
};

const QueryRequest Config("app", "query app { app { id config rateConfig  } }");

}  // namespace

TEST_F(Queries, GoWholeOnceAndThenByTheirDigest) {
    const std::string answer =
        "app Complete {\"id\":\"kelvara2-google\",\"config\":{},"
        "\"rateConfig\":" +
        Json::parse(Engine::Files::Read("content/online/rate.json")).dump() + "}\n";
    EXPECT_EQ(Ask(Config), answer);
    // The first GET carries just the digest, which the server doesn't know yet, so the POST
    // follows with the whole query. After that the digest alone is enough, and one GET is added.
    EXPECT_EQ(Methods(), "GET POST ");
    EXPECT_EQ(Ask(Config), answer) << "from the cache";
    EXPECT_EQ(Methods(), "GET POST GET ");
    const auto last = server_.Server().Requests().back();
    // The second question names the kept answer, so the server can reply that it is unchanged and
    // the text comes from the cache.
    EXPECT_TRUE(last.Header("If-None-Match"));
    EXPECT_EQ(last.Header("X-Corvane-App-Id"), "kelvara2-google");
    EXPECT_EQ(last.Header("X-udtag")->size(), 36u);
}

TEST_F(Queries, KeepNameAndPasswordOutOfTheLog) {
    // The type claims JSON, so the answer gets as far as the parser and fails there, which gives
    // the log something to report.
    AnswerWith(200, "<html>", "application/json");
    std::string address = server_.Url();
    address.insert(address.find("//") + 2, "name:password@");
    Engine::Settings::Set("ServerURL", address);
    const Engine::Log::Capture log;
    EXPECT_EQ(Ask(Config), "app ParseDataError null\n");
    for (const auto& line : log.Lines())
        EXPECT_EQ(line.text.find("password"), std::string::npos) << line.text;
}

TEST_F(Queries, MutationsAreNeverAskedByGet) {
    Ask(QueryRequest("count", "mutation count { count }"));
    EXPECT_EQ(Methods(), "POST ");
}

TEST_F(Queries, VariablesArriveUnchanged) {
    // Unencoded, & would end the parameter, # would cut off the address and + could turn into a
    // space.
    const Json variables = {{"id", "a&b+c#d/ü\""}};
    server_.Server().Handle("GET", "/graphql", [](const auto& request) {
        const std::string at = "&variables=";
        // Takes everything up to the end of the query, so variables has to be its last parameter.
        // What was decoded is sent back as the answer, which makes the comparison cover the whole
        // way.
        const std::string sent = request.query.substr(request.query.find(at) + at.size());
        const Json back = {{"data", {{"q", Json::parse(HttpTestServer::DecodePercents(sent))}}}};
        return HttpTestServer::Response{.body = back.dump()};
    });
    EXPECT_EQ(Ask(QueryRequest("q", "query q"), variables),
              "q Complete " + variables.dump() + "\n");
}

TEST_F(Queries, UnchangedMeansNothingOnceAnotherAnswerTookThePlace) {
    server_.Server().Handle("GET", "/graphql", [](const auto&) {
        return HttpTestServer::Response{.body = R"({"data":{"q":1}})"};
    });
    const QueryRequest query("q", "query q");
    EXPECT_EQ(Ask(query), "q Complete 1\n");
    // While the next question is under way, the answer to other variables is kept.
    server_.Server().Handle("GET", "/graphql", [&](const auto& request) {
        // The first question has no such header, so this happens just when the pool already refers
        // to the kept answer 1. The cache then holds 2 under another tag.
        if (request.Header("If-None-Match"))
            QueryCache::SaveResponse(query, R"({"data":{"q":2}})", "\"other\"");
        return HttpTestServer::Response{.body = R"({"data":{"q":1}})"};
    });
    // Reading the cache after an "unchanged" would give 2 here, an answer to something else. The
    // result has to be 1.
    EXPECT_EQ(Ask(query), "q Complete 1\n");
}

TEST_F(Queries, SayWhatWentWrong) {
    struct Case {
        int status;
        const char *body, *type, *heard;
    };
    // The checks run in this order: status and content type, then parsing, then the data. A
    // correct body sent as text/html therefore counts as a connection error. With errors present,
    // the one whose path contains the tag at some position is handed on, here [0,"app"]; an error
    // for "other" gives null.
    const Case cases[] = {
        {500, "{}", "application/json", "app ConnectionError null"},
        {200, R"({"data":{"app":1}})", "text/html", "app ConnectionError null"},
        {200, "{\"data\":", "application/json", "app ParseDataError null"},
        {200, "", "application/json", "app ParseDataError null"},
        {200, "{}", "application/json", "app DataError null"},
        {200, R"({"data":{"other":1}})", "application/json", "app DataError null"},
        {200, R"({"data":{},"errors":[{"path":[0,"app"]}]})", "application/json",
         R"(app DataError {"path":[0,"app"]})"},
        {200, R"({"errors":[{"path":["other"]}]})", "application/json", "app DataError null"},
    };
    for (const Case& c : cases) {
        AnswerWith(c.status, c.body, c.type);
        EXPECT_EQ(Ask(Config), std::string(c.heard) + "\n") << c.body;
    }
    Engine::Settings::Set("ServerURL", "");
    // Taken here because the cases above have left their own requests in the record.
    const size_t before = server_.Server().Requests().size();
    EXPECT_EQ(Ask(Config), "app ConnectionError null\n");
    EXPECT_EQ(server_.Server().Requests().size(), before);
}

TEST_F(Queries, TheConfigurationTellsWhichPartsCame) {
    AnswerWith(200, R"({"data":{"app":{"config":{"a":1}}}})", "application/json");
    ConfigDataProvider provider(BaseServiceStates(), {"config", "rateConfig"});
    std::string heard;
    // Subscribing after the constructor is early enough, since answers wait for a later step.
    const auto subscription =
        provider.DataFetchCompleted([&](const std::string& tag) { heard += tag + " "; });
    EXPECT_TRUE(StepUntil([&] { return !heard.empty(); }));
    // Just the part that came is announced; the other one was asked for too but stays null.
    EXPECT_EQ(heard, "config ");
    EXPECT_EQ(provider.Data("config")->dump(), R"({"a":1})");
    EXPECT_EQ(provider.Data("rateConfig"), nullptr);
}
