/*
 * Posts one query at construction, with the wanted tags written into its text, and keeps the
 * answer. `Take` stores the whole answer before it raises `dataFetchCompleted_`, so a handler can
 * read its part through `Data`. When the request fails, `Data` stays null and nothing is raised.
 */
#include "services/online/ConfigDataProvider.h"

#include <fmt/format.h>

#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "foundation/texts/JsonMembers.h"
#include "services/online/graphql/QueryPool.h"
#include "services/online/graphql/QueryRequest.h"

namespace Corvane::Service {

using Core::GraphQL::QueryRequest;

ConfigDataProvider::ConfigDataProvider(const IBaseServiceStates& states,
                                       std::vector<std::string> tags)
    : tags_(std::move(tags)), self_(std::make_shared<ConfigDataProvider*>(this)) {
    RequestData(states);
}

ConfigDataProvider::~ConfigDataProvider() = default;

const Json* ConfigDataProvider::Data(const std::string& tag) const {
    return response_ ? MemberOf(*response_, tag) : nullptr;
}

Engine::Subscription ConfigDataProvider::DataFetchCompleted(
    std::function<void(const std::string& tag)> handler) {
    return dataFetchCompleted_.Add(std::move(handler));
}

void ConfigDataProvider::RequestData(const IBaseServiceStates& states) {
    std::string tags;
    for (const std::string& tag : tags_)
        tags += tag + " ";
    std::string text = ConfigQueryDetails::ConfigDetails;
    constexpr std::string_view Place = "%tags%";
    // The tags "config" and "rateConfig" put "config rateConfig " here. The text must hold the
    // place, since `replace` throws at `npos`.
    text.replace(text.find(Place), Place.size(), tags);
    // The weak pointer expires with the provider, so an answer that comes after its end is
    // dropped.
    const auto completion = [self = std::weak_ptr(self_)](
                                const std::string&, QueryRequest::Status status, const Json& app) {
        const auto provider = self.lock();
        if (!provider)
            return;
        if (status == QueryRequest::Status::Complete)
            (*provider)->Take(app);
        else
            Engine::Log::Info(fmt::format("ConfigDataProvider.RequestData(): {}", NameOf(status)));
    };
    Core::GraphQL::QueryPool::Post(QueryRequest(ConfigQueryDetails::RequestTag, text, completion),
                                   states);
}

void ConfigDataProvider::Take(const Json& app) {
    Engine::Log::Info("ConfigDataProvider.RequestData(): file loaded!");
    response_ = std::make_unique<Json>(app);
    // A tag that the answer lacks raises nothing.
    for (const std::string& tag : tags_)
        if (Data(tag))
            dataFetchCompleted_.Raise(tag);
}

}  // namespace Corvane::Service
