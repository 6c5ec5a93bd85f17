/*
 * Splits the server's answer among the request's tags and tells the completion about each. `Parse`
 * goes from text to JSON to the members of "data"; at the first obstacle it leaves through `Fail`
 * or `ParseErrors`, which make one report in place of one for each tag.
 */
#include "services/online/graphql/QueryRequest.h"

#include <algorithm>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/texts/JsonMembers.h"

namespace Corvane::Service::Core::GraphQL {

// `Tags` copies the member `QueryName`, as the parameter `name` has been moved from by then.
QueryRequest::QueryRequest(std::string name, std::string scheme, CompletionHandler completion,
                           Headers headers)
    : QueryName(std::move(name)),
      Scheme(std::move(scheme)),
      Header(std::move(headers)),
      Tags{QueryName},
      Completion(std::move(completion)) {}

bool QueryRequest::IsMutation() const {
    return Scheme.find("mutation ") != std::string::npos;
}

void QueryRequest::Report(const std::string& tag, Status status, const Json& node) const {
    if (Completion)
        Completion(tag, status, node);
}

void QueryRequest::Fail(Status status) const {
    Report(QueryName, status, nullptr);
}

void QueryRequest::Parse(const std::string& response) const {
    Json answer;
    try {
        answer = Engine::ParseJson(response);
    } catch (const std::exception& exception) {
        Engine::Log::Info(std::string("GraphQL.ParseResponseData.exception: ") + exception.what());
        return Fail(Status::ParseDataError);
    }
    const Json* data = MemberOf(answer, "data");
    // Errors beside usable data still make the whole answer fail.
    if (!data || MemberOf(answer, "errors"))
        return ParseErrors(answer);
    for (const std::string& tag : Tags) {
        // A tag that is missing gets a `DataError` and a null node; the others are served as
        // usual.
        const Json* part = MemberOf(*data, tag);
        Report(tag, part ? Status::Complete : Status::DataError, part ? *part : Json());
    }
}

/// The first error whose path names one of the tags is told; who asked for others hears nothing.
void QueryRequest::ParseErrors(const Json& answer) const {
    // With the tag "newsFeed", the path ["newsFeed", "edges", 3] matches at its first element;
    // numbers in a path are list positions and are skipped.
    for (const Json& error : ListOf(answer, "errors"))
        for (const Json& field : ListOf(error, "path"))
            if (field.is_string() && std::ranges::count(Tags, field.get<std::string>()))
                return Report(field.get<std::string>(), Status::DataError, error);
    Fail(Status::DataError);
}

const char* NameOf(QueryRequest::Status status) {
    // Indexed by the enum's value, so the order must follow it: 2 gives "ParseDataError".
    constexpr const char* Names[] = {"Complete", "ConnectionError", "ParseDataError", "DataError"};
    return Names[int(status)];
}

}  // namespace Corvane::Service::Core::GraphQL
