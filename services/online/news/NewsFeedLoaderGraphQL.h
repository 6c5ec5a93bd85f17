#pragma once

#include <memory>
#include <string>

#include "engine/core/JsonForward.h"
#include "services/online/news/INewsFeedLoader.h"

namespace Corvane::Service {
class IServiceStates;
}

namespace Corvane::Service::NewsFeed {

/// News of the maker's service. The first page of each language is kept; without one, those that
/// come with the program are read. Main thread.
class NewsFeedLoaderGraphQL : public INewsFeedLoader {
public:
    explicit NewsFeedLoaderGraphQL(std::shared_ptr<const IServiceStates> states);

    Engine::Subscription NoMoreNews(std::function<void()> handler) override;
    Ids LoadReadItemIDs() override;
    Ids LoadSeenItemIDs() override;
    void Load(LoadCompletionHandler completion, const std::string& cursor, bool save) override;
    void SaveReadItemIDs(const Ids& ids) override;
    void SaveSeenItemIDs(const Ids& ids) override;

private:
    std::string FileName() const;
    void Take(Json page, bool save, const LoadCompletionHandler& completion);
    void TakeKept(const LoadCompletionHandler& completion);
    /// Leaves in the page what it could read.
    std::optional<NewsFeedItems> ParseData(Json& page);
    NewsFeedItemPtr ParseItem(const Json& edge);
    void RequestAutoTranslate(const NewsFeedItemPtr& item);

    std::shared_ptr<const IServiceStates> states_;
    Engine::Event<> noMoreNews_;
    std::shared_ptr<NewsFeedLoaderGraphQL*> self_;  // what a late answer looks for
};

}  // namespace Corvane::Service::NewsFeed
