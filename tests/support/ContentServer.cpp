/*
 * Answers the program's web requests from files on disk, on top of HttpTestServer. The constructor
 * registers folders and handlers, from general addresses to special ones, because the last fitting
 * rule wins. GraphQL questions go to AnswerQuery, which finds the operation by its query's digest
 * and takes the data from DataOf. Content is read from disk anew for each request. The digests of
 * posted queries are the state this class keeps between requests, under its mutex.
 */
#include "tests/support/ContentServer.h"

#include <fmt/format.h>
#include <openssl/sha.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <map>
#include <stdexcept>

#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "tests/support/Repeated.h"

namespace {

namespace fs = std::filesystem;

// Both folders are relative to the working directory.
constexpr const char* Packaged = "content/data/";
constexpr const char* Gallery = "content/data/Online/Gallery/";
constexpr size_t PageSize = 4;

/// The queries that the program asks, by their digests. A client that changes a blank in one hears
/// of it at once.
const std::map<std::string, std::string> Queries = {
    {"f24cbf0487cf61dfb15b77f5fd49b26f359af0558a5388af721d358b371ac552", "app"},
    {"daf859597eb5d87811d3ee76cff5db3f277a624174f315441027a9e337265f13", "newsFeed"},
    {"2b43a00b4fae8cb9a9ca04f132633ac440a2e71e9f967fdc043836221657ff8f", "news"},
    {"4846338743a9e07f87d01dfee7a6cc5c3b0d60ae855db688bc8b7c79560a00c1", "channel"},
    {"16c5761a381e7d50ba29c3f79d0e58f9b4b57a4b444661796c54f1b6653848be", "startAdImpression"},
    {"ed44ffd861e3a51265688fb9de38923c7ed22f45a6693bf0470e5db7d475424e", "finishAdImpression"},
};

std::string Sha256(const std::string& text) {
    std::array<unsigned char, SHA256_DIGEST_LENGTH> digest;
    SHA256(reinterpret_cast<const unsigned char*>(text.data()), text.size(), digest.data());
    std::string result;
    // Two lower-case digits for each byte, with a leading zero where needed, match the form of the
    // keys in Queries.
    for (const unsigned char byte : digest)
        result += fmt::format("{:02x}", byte);
    return result;
}

/// The value of a name in "a=1&b=%7B%7D".
std::string FromQuery(const std::string& query, const std::string& name) {
    for (size_t at = 0; at < query.size();) {
        // Without another '&' the part reaches to the end of the text, and the next start lies
        // beyond it, which ends the loop. In "a=1&b=2" the parts end at 3 and 7.
        const size_t end = std::min(query.find('&', at), query.size());
        const std::string part = query.substr(at, end - at);
        // The "=" belongs to the comparison, so that "b" doesn't find "bc=1".
        if (part.starts_with(name + "="))
            return HttpTestServer::DecodePercents(part.substr(name.size() + 1));
        at = end + 1;
    }
    return "";
}

// The innermost braces make an object and those around it a list: {"errors": [{"message": "…"}]}.
Json ErrorNamed(const std::string& message) {
    return {{"errors", {{{"message", message}}}}};
}

/// "0007" of "news_2_0007"
std::string ShortId(const std::string& id) {
    // Without an underscore, npos + 1 wraps to 0 and the whole id remains.
    return id.substr(id.rfind('_') + 1);
}

/// Behind which item a page begins. Differs from an id, which stands for the item itself.
std::string CursorOf(const Json& edge) {
    return "after:" + edge.at("node").at("id").get<std::string>();
}

// Index of a page's first item. If news_2_0007 is at index 6, its cursor "after:news_2_0007" gives
// 7, but the short id "0007" gives 6. A value that matches nothing begins at 0.
size_t BeginOf(const Json& edges, const std::string& after) {
    for (size_t i = 0; i < edges.size(); ++i) {
        if (CursorOf(edges[i]) == after)
            return i + 1;
        if (ShortId(edges[i].at("node").at("id")) == after)
            return i;
    }
    return 0;
}

/// "zh-TW" → the packaged news of that language, or the English ones.
Json NewsIn(const std::string& language) {
    const auto file = [](const std::string& code) {
        return fs::path(Packaged) / ("Online/NewsFeed_" + code + ".json");
    };
    // The code becomes part of a file name, and a slash or dots could lead to another folder. Such
    // codes get the English news, like languages without a file.
    const bool isPlain = language.find_first_of("/\\.") == std::string::npos;
    const fs::path found = isPlain && fs::exists(file(language)) ? file(language) : file("en");
    // The file holds one JSON string whose text is JSON again, hence two parses.
    return Json::parse(Json::parse(Engine::Files::Read(found)).get<std::string>());
}

/// With the one text of each {"en": …, "de": …}.
Json In(const std::string& language, Json value) {
    // An object with an "en" key counts as a translated text. For "de", {"title": {"en": "Hi",
    // "de": "Hallo"}} becomes {"title": "Hallo"}. The language must equal a key exactly, otherwise
    // the English text is taken.
    if (value.is_object() && value.contains("en"))
        return value.at(value.contains(language) ? language : "en");
    if (value.is_structured())
        for (Json& part : value)
            part = In(language, std::move(part));
    return value;
}

/// A packaged file of the gallery.
HttpTestServer::Response GalleryFile(const std::string& name,
                                     const std::string& type = "application/json") {
    if (const auto text = Engine::Files::TryRead(Gallery + name))
        return {.body = *text, .type = type};
    return {.status = 404, .body = "not found\n", .type = "text/plain"};
}

/// "objects/Sun", as the address says it → "objects%2FSun"
std::string FolderFile(std::string path) {
    // The server has already decoded the address, while the file names contain "%2F" literally.
    // The replacement has no slash, so the search can go on from the same place.
    for (size_t at = 0; (at = path.find('/', at)) != std::string::npos;)
        path.replace(at, 1, "%2F");
    return path;
}

/// What a careless or hostile server may send: a letter with 20,000 accents, a text of 12,000 rows
/// and one of 100,000, an item without a date, one with an endless id, one with an endless button,
/// and hundreds of others.
void MakeStrange(Json& edges) {
    // Items 0 to 3 must exist, so this needs a full first page.
    const auto content = [&](int index) -> Json& { return edges[index].at("node").at("content"); };
    content(0)["title"] = "a" + Repeated(20'000, "\u0301");
    content(1)["text"] = Repeated(12'000, "- a\n");
    content(2)["text"] = Repeated(100'000, "- a\n");
    edges[3].at("node").erase("date");
    // A page has four items, so these copies must be added before items 4 and 5 are changed below.
    // They repeat item 1 with its long text; the ids differ so that they count as separate news.
    for (int i = 0; i < 600; ++i) {
        edges.push_back(edges[1]);
        edges.back().at("node")["id"] = fmt::format("news_2_{}", 1000 + i);
    }
    edges[4].at("node")["id"] = std::string(300'000, '1');
    edges[5].at("node")["actions"] = {{{"id", "a"}, {"title", std::string(1 << 20, 'x')}}};
}

/// Somebody saw an advert, or answered it.
Json TellImpression(const std::string& operation, const Json& impression) {
    fmt::print("{} {}\n", operation, impression.dump());
    // Output into a pipe is buffered, and a reader there would otherwise see the line much later.
    std::fflush(stdout);
    return true;
}

}  // namespace

ContentServer::ContentServer(fs::path content, int port, const std::string& address)
    : content_(std::move(content)), server_(port, address) {
    // Checked before the rules are made, so that a start in the wrong folder ends with a message
    // instead of failing at single requests.
    for (const fs::path& file : {content_ / "config.json", fs::path(Gallery) / "tags"})
        if (!fs::exists(file))
            throw std::runtime_error(
                fmt::format("there is no {} here; it runs in the project's folder", file.string()));
    // This prefix fits every path and serves whatever no later rule takes.
    server_.ServeFolder("/", content_ / "files");
    server_.ServeFolder("/calendars/Kelvara2/v6/", fs::path(Packaged) / "calendar");
    server_.ServeFolder("/Infographics/", fs::path(Packaged) / "Online/Infographics");
    server_.ServeFolder("/-/", Gallery);
    // This rule and the one for folders must follow "/-/", which fits their addresses too.
    server_.Handle("GET", "/-/tags/", [](const Request&) { return GalleryFile("tags"); });
    const std::string folders = "/-/folders/";
    server_.Handle("GET", folders, [folders](const Request& request) {
        return GalleryFile(FolderFile(request.path.substr(folders.size())));
    });
    server_.Handle("GET", "/corvane-gallery-v2/",
                   [this](const Request& request) { return Picture(request); });
    server_.Handle("GET", "/corvane-config/apps", [this](const Request&) {
        return Response{.body = Engine::Files::Read(content_ / "apps.json")};
    });
    server_.Handle("GET", "/TextExperiments/kelvara2-google.json", [this](const Request&) {
        return Response{.body = Engine::Files::Read(content_ / "text-experiments.json")};
    });
    // The empty method lets both GET and POST through; AnswerQuery tells them apart.
    server_.Handle("", "/graphql", [this](const Request& request) { return AnswerQuery(request); });
    server_.BehaveAsAsked();
}

/// /corvane-gallery-v2/MEDIA/320x180
ContentServer::Response ContentServer::Picture(const Request& request) const {
    const fs::path path(request.path);
    // The last two parts of the path form the name: "MEDIA_320x180.webp".
    const std::string file =
        path.parent_path().filename().string() + "_" + path.filename().string() + ".webp";
    return GalleryFile(file, "image/webp");
}

Json ContentServer::ReadFile(const std::string& name) const {
    return Json::parse(Engine::Files::Read(content_ / name));
}

ContentServer::Response ContentServer::AnswerQuery(const Request& request) {
    // A client first asks by GET with the digest alone. On PersistedQueryNotFound it posts the
    // whole query, and from then on the digest is enough.
    const bool isWhole = request.method == "POST";
    // Broken JSON doesn't throw here but gives a discarded value. The first at() on it throws
    // inside the try block and leads to a 400.
    const Json question =
        isWhole ? Json::parse(request.body, nullptr, false)
                : Json{{"extensions",
                        Json::parse(FromQuery(request.query, "extensions"), nullptr, false)},
                       {"variables",
                        Json::parse(FromQuery(request.query, "variables"), nullptr, false)}};
    try {
        const std::string digest =
            question.at("extensions").at("persistedQuery").at("sha256Hash").get<std::string>();
        if (isWhole && Sha256(question.at("query").get<std::string>()) != digest)
            throw std::invalid_argument("provided sha does not match query");
        const auto query = Queries.find(digest);
        if (isWhole && query == Queries.end())
            throw std::invalid_argument("nobody asks this query");
        // Held until the answer is ready, so questions are answered one at a time and printed
        // impressions don't mix.
        const std::scoped_lock lock(mutex_);
        // The refusal carries no tag because the same address gets another answer once the query
        // has been posted.
        if (isWhole)
            posted_.insert(digest);
        else if (!posted_.contains(digest))
            return {.body = ErrorNamed("PersistedQueryNotFound").dump(), .noTag = true};
        // Only digests found in Queries enter posted_, so the iterator is valid here for a GET
        // too.
        const Json data = DataOf(query->second, question.value("variables", Json()), request);
        return {.body = Json{{"data", {{query->second, data}}}}.dump()};
    } catch (const std::exception& exception) {
        return {.status = 400, .body = ErrorNamed(exception.what()).dump()};
    }
}

// An operation without a branch of its own ends in NewsPage, as "newsFeed" does. A new entry in
// Queries needs a branch here unless it asks for news pages. Missing variables throw, which
// AnswerQuery turns into a 400.
Json ContentServer::DataOf(const std::string& operation, const Json& variables,
                           const Request& request) const {
    if (operation == "app")
        return {{"id", "kelvara2-google"},
                {"config", ReadFile("config.json")},
                {"rateConfig", ReadFile("rate.json")}};
    if (operation == "news")
        return NewsItem(variables.at("id"));
    if (operation == "channel")
        return {{"id", variables.at("channelId")},
                {"adUnits", Adverts(variables.at("adUnitIds"),
                                    request.Header("Accept-Language").value_or("en"))}};
    if (operation == "startAdImpression" || operation == "finishAdImpression")
        return TellImpression(operation, variables);
    return NewsPage(variables, request);
}

Json ContentServer::Adverts(const Json& places, const std::string& language) const {
    const Json all = ReadFile("adverts.json");
    Json units = Json::array();
    // A place that adverts.json doesn't know still gets a unit, with null as its advert, so the
    // answer has one unit per question.
    for (const Json& place : places)
        units.push_back(
            {{"id", place}, {"ad", In(language, all.value(place.get<std::string>(), Json()))}});
    return units;
}

Json ContentServer::NewsPage(const Json& variables, const Request& request) const {
    const Json all = NewsIn(variables.at("langCode")).at("edges");
    // With ten items the first page holds indexes 0 to 3. The cursor of item 3 leads to 4 to 7,
    // and the next page has just 8 and 9. totalCount remains 10.
    const size_t begin = BeginOf(all, variables.at("after"));
    // Taken from the request, so that pictures are asked at the same name and port that the client
    // used.
    const std::string gallery =
        fmt::format("http://{}/corvane-gallery-v2/", request.Header("Host").value_or("127.0.0.1"));
    Json edges = Json::array();
    for (size_t i = begin; i < std::min(begin + PageSize, all.size()); ++i) {
        Json edge = all[i];
        edge["cursor"] = CursorOf(edge);
        Json& content = edge.at("node").at("content");
        Json& picture = content.at("mediaItem");
        picture["sourceUrl"] = gallery + picture.at("id").get<std::string>();
        content["auto"] = request.trouble.find("auto") != std::string::npos;
        edges.push_back(std::move(edge));
    }
    // Only the first page, as otherwise each following one would bring hundreds of items again.
    if (request.trouble == "strange" && begin == 0)
        MakeStrange(edges);
    return {{"totalCount", all.size()}, {"offset", begin}, {"edges", edges}};
}

Json ContentServer::NewsItem(const std::string& id) const {
    // The English file is searched whatever the client's language. An unknown id gives null as
    // data, not an error.
    const Json page = NewsIn("en");
    for (const Json& edge : page.at("edges"))
        if (edge.at("node").at("id") == id) {
            const Json& content = edge.at("node").at("content");
            return {{"content", {{"title", content.at("title")}, {"text", content.at("text")}}}};
        }
    return nullptr;
}
