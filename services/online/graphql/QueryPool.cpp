/*
 * Sends a request with the server address and the ids that the states hold, and turns the outcome
 * into a call of the request's `Parse` or `Fail`. Both lambdas hold their own copy of the request,
 * so the caller's may be gone when the answer comes.
 */
#include "services/online/graphql/QueryPool.h"

#include "engine/core/Json.h"
#include "foundation/threads/Dispatcher.h"
#include "services/online/IServiceStates.h"
#include "services/online/graphql/Query.h"
#include "services/online/graphql/QueryRequest.h"

namespace Corvane::Service::Core::GraphQL::QueryPool {

namespace {

Query::Headers MainHeader(const IBaseServiceStates& states) {
    return {{"X-udtag", states.ViewerId()}, {"X-Corvane-App-Id", states.ChannelId()}};
}

}  // namespace

void Post(const QueryRequest& request, const IBaseServiceStates& states) {
    Post(request, nullptr, states);
}

void Post(const QueryRequest& request, const Json& variables, const IBaseServiceStates& states) {
    const std::string url = states.ServerUrl();
    if (url.empty()) {
        Dispatcher::Add([=] { request.Fail(QueryRequest::Status::ConnectionError); });
        return;
    }
    // The request's own headers are laid over these, so one with the same name replaces the value
    // from the states.
    Query::Headers headers = MainHeader(states);
    for (const auto& [name, value] : request.Header)
        headers[name] = value;
    Query::Post(request, variables, url, headers,
                [=](Query::Status status, const std::string& response) {
                    // Whatever isn't `Complete` reaches the request as a `ConnectionError`, an
                    // unknown digest included.
                    if (status == Query::Status::Complete)
                        request.Parse(response);
                    else
                        request.Fail(QueryRequest::Status::ConnectionError);
                });
}

}  // namespace Corvane::Service::Core::GraphQL::QueryPool
