#pragma once

#include "engine/core/JsonForward.h"

namespace Corvane::Service {
class IBaseServiceStates;
}

namespace Corvane::Service::Core::GraphQL {

class QueryRequest;

/// Asks the maker's service. The answer comes through `request.Completion`, never inside the call;
/// without a server it is a `ConnectionError` in a later frame. Main thread.
namespace QueryPool {

void Post(const QueryRequest& request, const IBaseServiceStates& states);
void Post(const QueryRequest& request, const Json& variables, const IBaseServiceStates& states);

}  // namespace QueryPool

}  // namespace Corvane::Service::Core::GraphQL
