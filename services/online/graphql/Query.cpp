#include "services/online/graphql/Query.h"

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Routine.h"
#include "engine/web/WebRequest.h"
#include "foundation/texts/JsonMembers.h"
#include "foundation/threads/Dispatcher.h"
#include "resources/net/UriHelper.h"
#include "services/online/graphql/QueryCache.h"
#include "services/online/graphql/QueryRequest.h"

namespace Corvane::Service::Core::GraphQL::Query {

namespace {

using Engine::WebRequest;

/// One question as it goes over the line.
struct Question {
    QueryRequest request;
    std::string url;
    std::optional<std::string> body;  // none: GET
    Headers headers;
    CompletionHandler completion;
};

void SetHeaders(WebRequest& web, const Question& question, const std::string& etag) {
    Headers headers{{"Content-Type", "application/json"}};
    if (!etag.empty())
        headers["If-None-Match"] = etag;
    for (const auto& [name, value] : question.headers)
        headers[name] = value;
    for (const auto& [name, value] : headers) {
        try {
            web.SetHeader(name, value);
        } catch (const Engine::ArgumentError& error) {
            Engine::Log::Warning(std::string("GraphQL: ") + error.what());
        }
    }
}

bool IsJson(const WebRequest& web) {
    return web.Header("Content-Type").value_or("").find("application/json") != std::string::npos;
}

/// What isn't may not be kept: the server would say "unchanged" from then on.
bool CanBeRead(const std::string& answer) {
    try {
        return Engine::ParseJson(answer).is_object();
    } catch (const std::exception&) {
        return false;
    }
}

/// The answer's text; none after any failure.
std::optional<std::string> TakeAnswer(const WebRequest& web, const QueryRequest& request) {
    if (web.NetworkError() || web.HttpError()) {
        Engine::Log::Info("GraphQL.WaitForRequest: There was an error sending request: " +
                          web.Error());
        return std::nullopt;
    }
    if (!IsJson(web))
        return std::nullopt;
    if (const auto etag = web.Header("Etag"); etag && CanBeRead(web.Text()))
        QueryCache::SaveResponse(request, web.Text(), *etag);
    return web.Text();
}

Engine::Routine WaitForRequest(Question question, bool isConditional = true) {
    const std::string etag = isConditional ? QueryCache::LoadEtag(question.request) : "";
    WebRequest web(question.body ? Engine::WebMethod::Post : Engine::WebMethod::Get, question.url);
    SetHeaders(web, question, etag);
    if (question.body)
        web.SetBody(*question.body);
    co_await web.Send();
    std::optional<std::string> answer;
    if (web.Status() != 304 || web.NetworkError()) {
        answer = TakeAnswer(web, question.request);
    } else if (isConditional && QueryCache::IsResponseExists(question.request) &&
               QueryCache::LoadEtag(question.request) != etag) {
        // Meanwhile the answer to other variables of the same query has taken the place.
        Dispatcher::Add(WaitForRequest(std::move(question), false));
        co_return;
    } else {
        answer = QueryCache::LoadResponse(question.request);
    }
    question.completion(answer ? Status::Complete : Status::Error, answer.value_or(""));
}

bool IsPersistedQueryNotFound(const std::string& response, const QueryRequest& request) {
    try {
        const Json answer = Engine::ParseJson(response);
        return std::ranges::any_of(ListOf(answer, "errors"), [](const Json& error) {
            return TextOf(error, "message") == "PersistedQueryNotFound";
        });
    } catch (const std::exception& exception) {
        // Not the address: it may hold a password.
        Engine::Log::Info("Query.PostCached: " + request.QueryName + ": " + exception.what());
        return false;
    }
}

}  // namespace

void Post(const QueryRequest& request, const Json& variables, const std::string& url,
          const Headers& headers, CompletionHandler completion) {
    if (request.IsMutation())
        return PostRaw(request, variables, url, headers, std::move(completion));
    PostCached(request, variables, url, headers, [=](Status status, const std::string& response) {
        if (status == Status::PersistedQueryNotFound)
            PostRaw(request, variables, url, headers, completion);
        else
            completion(status, response);
    });
}

void PostRaw(const QueryRequest& request, const Json& variables, const std::string& url,
             const Headers& headers, CompletionHandler completion) {
    const Json body = {{"operationName", request.QueryName},
                       {"query", request.Scheme},
                       {"variables", variables},
                       {"extensions", Engine::ParseJson(QueryCache::Extensions(request))}};
    Dispatcher::Add(WaitForRequest({request, url, body.dump(), headers, std::move(completion)}));
}

void PostCached(const QueryRequest& request, const Json& variables, const std::string& url,
                const Headers& headers, CompletionHandler completion) {
    const std::string address = CreateCachedUrl(request, variables, url);
    const auto check = [=](Status status, const std::string& response) {
        const bool isUnknown =
            status == Status::Complete && IsPersistedQueryNotFound(response, request);
        completion(isUnknown ? Status::PersistedQueryNotFound : status, response);
    };
    Dispatcher::Add(WaitForRequest({request, address, std::nullopt, headers, check}));
}

std::string CreateCachedUrl(const QueryRequest& request, const Json& variables,
                            const std::string& url) {
    std::string address = url + "/?operationName=" + UriHelper::UrlEncoded(request.QueryName) +
                          "&extensions=" + UriHelper::UrlEncoded(QueryCache::Extensions(request));
    if (!variables.is_null())
        address += "&variables=" + UriHelper::UrlEncoded(variables.dump());
    return address;
}

}  // namespace Corvane::Service::Core::GraphQL::Query
