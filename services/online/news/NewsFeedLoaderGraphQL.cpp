/*
 * Loads pages of news from the server and falls back on stored ones. `Load` posts the query; a
 * good answer goes to `Take`, which checks it, stores it if asked and hands over the items, and
 * anything else goes to `TakeKept`, which tries the page kept in the cache and then the one
 * packaged with the program. Pages from the server and from the cache pass through `ParseData`,
 * which drops unreadable entries and tells when the last page is there. The lists of read and seen
 * ids are plain text files beside the cached pages.
 */
#include "services/online/news/NewsFeedLoaderGraphQL.h"

#include <fmt/format.h>

#include <sstream>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/ThreadPool.h"
#include "engine/runtime/Files.h"
#include "foundation/Utils.h"
#include "foundation/device/Paths.h"
#include "foundation/texts/JsonMembers.h"
#include "resources/net/CachedFile.h"
#include "resources/net/Document.h"
#include "services/online/IServiceStates.h"
#include "services/online/graphql/QueryPool.h"
#include "services/online/graphql/QueryRequest.h"
#include "ui/texts/Localization.h"

namespace Corvane::Service::NewsFeed {

namespace {

using Core::GraphQL::QueryRequest;

// The server knows both by their digests: not a blank may change.
constexpr const char* PageQuery = R"(
		query newsFeed ($langCode: LangCode, $after: NewsCursor, $appTags: [String!]){
			newsFeed(after: $after) {
				totalCount
				offset
				edges {
					cursor
					node {
						id
						date
						featured
						shareUrl (langCode: $langCode)
						copyright
						{
							author
							url
						}
						actions (appTags: $appTags)
						{
							id 
							title (langCode: $langCode)
							iconName
							url
						}
						content (langCode: $langCode) {
							title
							text
							auto
							mediaItem {
								__typename
								...on Image {
									id
									sourceUrl
									thumbnailContentType
									thumbnails
									copyright {
										author
										url
									}
								}
							}
						}
					}
				}
			}
		})";
// Unlike the page query, this one names no language for the content; its answer fills the "en"
// texts.
constexpr const char* ItemQuery = R"(
		query news ($id: NewsID!){
			news(id: $id) {
				content {
					title
					text
				}
			}
		})";

constexpr size_t MostItems = 500;         // Of a page; the first one is read at each start.
constexpr size_t LongestItem = 64 << 10;  // Bytes of all that is in it: twenty pages of a book.
constexpr size_t LongestId = 100;         // It becomes the name of a file.

constexpr const char* ReadFile = "NewsFeedReadItems";
constexpr const char* SeenFile = "NewsFeedSeenItems";

std::string InCache(const std::string& name) {
    return Paths::TemporaryCachePath() + "/" + name;
}

std::string Problem(const char* where, const std::string& reason) {
    return fmt::format("NewsFeedLoaderGraphQL.{}{}", where, reason);
}

/// The files hold JSON in one JSON text.
void Write(const std::string& path, const Json& value) {
    // The value is written as text, and that text again as a JSON string: {"a":1} becomes
    // "{\"a\":1}". `Read` undoes the two steps in reverse, so both must change together.
    Engine::Files::WriteAtomically(path, Json(value.dump()).dump());
}

Json Read(const std::string& path) {
    return Engine::ParseJson(Engine::ParseJson(Engine::Files::Read(path)).get<std::string>());
}

/// None when there is none, or it is unreadable.
std::optional<Json> LoadNewsFeedFile(const std::string& path) {
    try {
        return Read(path);
    } catch (const std::exception& exception) {
        Engine::Log::Info(Problem("LoadNewsFeedFile: can't load news feed: ", exception.what()));
        return std::nullopt;
    }
}

/// On another thread: a page may bring a hundred.
void SaveNewsFeedItemFile(const std::string& id, const Json& edge) {
    // The task owns its path and a copy of the entry, because the caller moves the entry away
    // right after this call. Exceptions have to end inside the task, as the caller's handlers
    // can't reach them on another thread.
    Engine::ThreadPool::Run([path = InCache("Gallery/" + Network::SafeFileName(id)), edge] {
        try {
            Write(path, edge);
        } catch (const std::exception& exception) {
            Engine::Log::Error(
                Problem("SaveNewsFeedItemFile: can't save news feed item: ", exception.what()));
        }
    });
}

INewsFeedLoader::Ids LoadIds(const char* file, const char* failure) {
    INewsFeedLoader::Ids ids;
    const auto text = Utils::ReadAllTextSafe(InCache(file));
    // A missing file is only logged and gives an empty list, as on a first start.
    if (!text)
        Engine::Log::Info(Problem(failure, "there is no such file"));
    std::istringstream lines(text.value_or(""));
    for (std::string id; std::getline(lines, id);)
        if (!id.empty())
            ids.push_back(id);
    return ids;
}

/// False when they can't be written.
bool SaveIds(const char* file, const INewsFeedLoader::Ids& ids) {
    // Each id ends with a line break, so one that contained a break would come back as two;
    // `ParseItem` refuses such ids.
    std::string text;
    for (const std::string& id : ids)
        text += id + "\n";
    return Utils::WriteAllTextSafe(InCache(file), text);
}

double NumberOf(const Json& object, const char* name) {
    const Json* value = MemberOf(object, name);
    // A member that is missing or no number counts as 0.
    return value && value->is_number() ? value->get<double>() : 0;
}

}  // namespace

// `self_` holds a pointer to this loader and goes away with it. Callbacks keep a weak reference to
// it and so notice when the loader is gone, without keeping it alive.
NewsFeedLoaderGraphQL::NewsFeedLoaderGraphQL(std::shared_ptr<const IServiceStates> states)
    : states_(std::move(states)), self_(std::make_shared<NewsFeedLoaderGraphQL*>(this)) {}

Engine::Subscription NewsFeedLoaderGraphQL::NoMoreNews(std::function<void()> handler) {
    return noMoreNews_.Add(std::move(handler));
}

INewsFeedLoader::Ids NewsFeedLoaderGraphQL::LoadReadItemIDs() {
    return LoadIds(ReadFile, "LoadReadItemIDs: can't load ReadItemIDs: ");
}

INewsFeedLoader::Ids NewsFeedLoaderGraphQL::LoadSeenItemIDs() {
    return LoadIds(SeenFile, "LoadSeenItemIDs: can't load SeenItemIDs: ");
}

void NewsFeedLoaderGraphQL::SaveReadItemIDs(const Ids& ids) {
    if (!SaveIds(ReadFile, ids))
        Engine::Log::Info(Problem("SaveReadItemIDs: can't save ReadItemIDs: ", InCache(ReadFile)));
}

void NewsFeedLoaderGraphQL::SaveSeenItemIDs(const Ids& ids) {
    if (!SaveIds(SeenFile, ids))
        Engine::Log::Error(Problem("SaveSeenItemIDs: can't save SeenItemIDs: ", InCache(SeenFile)));
}

std::string NewsFeedLoaderGraphQL::FileName() const {
    // One page is kept for each language, for instance "NewsFeed_en.json"; the packaged page is
    // looked up by the same name.
    return "NewsFeed_" + states_->Language() + ".json";
}

void NewsFeedLoaderGraphQL::Load(LoadCompletionHandler completion, const std::string& cursor,
                                 bool save) {
    const Json variables = {{"after", cursor},
                            {"langCode", states_->Language()},
                            {"appTags", states_->InstalledApps()}};
    const auto complete = [=, self = std::weak_ptr(self_)](
                              const std::string&, QueryRequest::Status status, const Json& page) {
        // When the loader is gone, the answer is dropped and `completion` isn't called.
        const auto loader = self.lock();
        if (!loader)
            return;
        if (status == QueryRequest::Status::Complete)
            return (*loader)->Take(page, save, completion);
        // Most people have no server: that is no mistake.
        if (!(*loader)->states_->ServerUrl().empty())
            Engine::Log::Error(Problem("Request: request status: ", NameOf(status)));
        (*loader)->TakeKept(completion);
    };
    // The name "newsFeed" is also the request's only tag, under which `Parse` looks in "data", so
    // it must equal the field in the query's text.
    Core::GraphQL::QueryPool::Post(QueryRequest("newsFeed", PageQuery, complete), variables,
                                   *states_);
}

// `page` is a copy because `ParseData` changes it: afterwards it holds only the entries that could
// be read, and that is what is compared and stored.
void NewsFeedLoaderGraphQL::Take(Json page, bool save, const LoadCompletionHandler& completion) {
    const std::optional<NewsFeedItems> items = ParseData(page);
    if (!items)
        return TakeKept(completion);
    const std::string file = InCache(FileName());
    // Read before anything is written, since the last line needs to know whether there was a page
    // before this one. An equal page isn't written again.
    const std::optional<Json> kept = LoadNewsFeedFile(file);
    if (save && (!kept || kept->dump() != page.dump())) {
        try {
            Write(file, page);
        } catch (const std::exception& exception) {
            Engine::Log::Error(
                Problem("SaveNewsFeedFile: can't save news feed: ", exception.what()));
        }
    }
    // Items are unread only if a page was kept before and this one was to be saved. On a first
    // start nothing was kept, so a new person doesn't find everything unread; pages loaded without
    // `save` are marked as read, too.
    completion(items, !kept || !save);
}

void NewsFeedLoaderGraphQL::TakeKept(const LoadCompletionHandler& completion) {
    // A kept page takes the same way as a fresh one, so it can raise `NoMoreNews` as well; its
    // items aren't marked as read.
    if (auto kept = LoadNewsFeedFile(InCache(FileName())))
        if (const auto items = ParseData(*kept))
            return completion(items, false);
    const auto packaged = Network::PackagedFile(FileName());
    const std::optional<Json> page = packaged ? LoadNewsFeedFile(*packaged) : std::nullopt;
    if (!page)
        return completion(std::nullopt, false);
    // Packaged entries don't go through `ParseData`: they raise no event, store no item files and
    // ask for no translation. Those that can't be read are left out.
    NewsFeedItems items;
    for (const Json& edge : ListOf(*page, "edges"))
        if (const NewsFeedItemPtr item = ParseItem(edge)) {
            item->isPackaged = true;
            items.push_back(item);
        }
    completion(items, true);
}

std::optional<NewsFeedItems> NewsFeedLoaderGraphQL::ParseData(Json& page) {
    if (page.is_null()) {
        Engine::Log::Error(Problem("ParseData: ", "json: null"));
        return std::nullopt;
    }
    const auto edges = page.find("edges");
    if (edges == page.end() || !edges->is_array()) {
        Engine::Log::Error(Problem("ParseData: ", "edges: null"));
        return std::nullopt;
    }
    // With offset 40, 20 entries and a total of 60, 40 + 20 >= 60 and this was the last page.
    // Counted before unreadable entries are dropped, as the server's total includes them. A
    // missing total counts as 0 and ends the list, too.
    if (NumberOf(page, "offset") + double(edges->size()) >= NumberOf(page, "totalCount"))
        noMoreNews_.Raise();
    NewsFeedItems items;
    Json read = Json::array();
    for (Json& edge : *edges) {
        // Once 500 items have been read, the remaining entries aren't even parsed and vanish from
        // the page.
        const NewsFeedItemPtr item = items.size() < MostItems ? ParseItem(edge) : nullptr;
        if (!item)
            continue;
        const std::string language = Localization::activeLanguage();
        // For a machine's translation the English original is fetched as well. It arrives later
        // and is written into the same shared item, after the list may have been handed over.
        if (language != "en" && item->AutoLocalization[language])
            RequestAutoTranslate(item);
        items.push_back(item);
        // Has to come before the entry is moved into `read`, which leaves nothing to store.
        SaveNewsFeedItemFile(item->ID, edge);
        read.push_back(std::move(edge));
    }
    *edges = std::move(read);
    return items;
}

/// Null when it can't be read.
NewsFeedItemPtr NewsFeedLoaderGraphQL::ParseItem(const Json& edge) {
    // Errors are caught for each entry, so a broken one costs only itself and not the page.
    try {
        auto item = std::make_shared<NewsFeedItem>(edge);
        // The files of marks have one id a line.
        if (item->ID.empty() || item->ID.size() > LongestId ||
            item->ID.find_first_of("\r\n") != std::string::npos)
            throw Engine::FormatError("expected an id of one short line");
        // Measured on the entry's whole JSON, not just its text; the limit is 64 * 1024 = 65536
        // bytes.
        if (edge.dump().size() > LongestItem)
            throw Engine::FormatError(item->ID + " is too long to read");
        return item;
    } catch (const std::exception& exception) {
        Engine::Log::Error(Problem("ParseItem: ", exception.what()));
        return nullptr;
    }
}

void NewsFeedLoaderGraphQL::RequestAutoTranslate(const NewsFeedItemPtr& item) {
    // Holds the item but not the loader, so the answer can still be used when the loader is gone.
    const auto complete = [item](const std::string&, QueryRequest::Status status,
                                 const Json& news) {
        if (status != QueryRequest::Status::Complete) {
            Engine::Log::Error(Problem("RequestAutoTranslate(): request status: ", NameOf(status)));
            return;
        }
        const Json* content = MemberOf(news, "content");
        // The limit for entries holds here as well; a larger answer is dropped without a word and
        // the item keeps the texts it has.
        if (!content || content->dump().size() > LongestItem)
            return;
        item->Names["en"] = TextOrEmpty(*content, "title");
        item->Descriptions["en"] = TextOrEmpty(*content, "text");
    };
    Core::GraphQL::QueryPool::Post(QueryRequest("news", ItemQuery, complete), {{"id", item->ID}},
                                   *states_);
}

}  // namespace Corvane::Service::NewsFeed
