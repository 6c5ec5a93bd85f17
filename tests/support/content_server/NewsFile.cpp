#include "tests/support/content_server/NewsFile.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "tools/texts/LongTexts.h"
#include "tools/texts/Texts.h"

namespace {

using namespace Corvane::Texts;

/// The texts of one language.
class Words {
public:
    Words(const Group& group, size_t language) : group_(group), language_(language) {}

    const std::string& operator[](const std::string& key) const {
        const auto entry = std::ranges::find(group_.entries, key, &Entry::key);
        if (entry == group_.entries.end())
            throw Engine::FormatError("texts/news.txt: there is no text " + key);
        return entry->texts[language_];
    }

private:
    const Group& group_;
    size_t language_;
};

Json MakeEdge(const Json& item, const Words& words) {
    const std::string id = item.at("id");
    const std::string key = "news_" + id.substr(id.rfind('_') + 1);
    const Json author = {{"author", "Kelvara 2"}, {"url", ""}};
    Json actions = Json::array();
    for (const Json& action : item.at("actions"))
        actions.push_back({{"id", action.at("text")},
                           {"title", words[action.at("text")]},
                           {"iconName", "Kelvara2"},
                           {"url", action.at("url")}});
    const Json picture = {{"__typename", "Image"},
                          {"id", id},
                          {"sourceUrl", ""},
                          {"thumbnailContentType", "image/webp"},
                          {"thumbnails", {"1280x720", "320x180"}},
                          {"copyright", author}};
    return {{"cursor", ""},
            {"node",
             {{"id", id},
              {"date", item.at("date")},
              {"featured", false},
              {"shareUrl", ""},
              {"copyright", author},
              {"actions", actions},
              {"content",
               {{"title", words[key + "_title"]},
                {"text", words[key + "_text"]},
                {"auto", false},
                {"mediaItem", picture}}}}}};
}

}  // namespace

std::map<std::string, std::string> MakeNewsFiles(const std::filesystem::path& content) {
    const Json items = Engine::ParseJson(Engine::Files::Read(content / "online/news.json"));
    const Group texts = ReadGroup(content / "texts/news.txt");
    std::map<std::string, std::string> files;
    for (size_t i = 0; i < Languages().size(); ++i) {
        Json edges = Json::array();
        for (const Json& item : items)
            edges.push_back(MakeEdge(item, Words(texts, i)));
        const Json page = {{"totalCount", edges.size()}, {"offset", 0}, {"edges", edges}};
        std::string code = Languages()[i];
        std::ranges::replace(code, '_', '-');
        files["NewsFeed_" + code + ".json"] = Json(page.dump()).dump() + "\n";
    }
    return files;
}
