/*
 * Turns the rows of the gallery table into JSON texts, held in memory by file name; writing them
 * to disk is left to the caller. MakeDocuments first makes a document for each picture, then has
 * PicturesByObject group the same rows and makes a list for each object. The two index lists grow
 * in that second loop, so they name just those objects that have a picture.
 */
#include "tools/gallery/Documents.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>

#include "engine/core/Json.h"
#include "resources/net/Document.h"
#include "resources/net/UriHelper.h"
#include "tools/gallery/Pictures.h"
#include "tools/texts/Texts.h"

namespace Corvane::GalleryTool {

namespace {

/// Maps that others made, as CREDITS.md names them.
struct OutsideMap {
    const char *body, *event;  // the second one: kinds of events whose scene shows it
    const char* credit;
};
constexpr OutsideMap OutsideMaps[] = {
    {"Earth", "SolarEclipse", "NASA, V. Asturiano"},
    {"Moon", "LunarEclipse", "NASA, Lunar Reconnaissance Orbiter, V. Asturiano"}};

// An event matches when its id contains either word, a sky picture when its first argument is
// exactly the body or "--before" stands directly in front of it. `take[1]` exists because
// ReadGallery refuses shorter rows.
bool Shows(const PictureRow& picture, const OutsideMap& map) {
    const std::vector<std::string>& take = picture.take;
    if (take[0] == "event")
        return take[1].find(map.body) != std::string::npos ||
               take[1].find(map.event) != std::string::npos;
    const std::array<std::string, 2> behind{"--before", map.body};
    return take[1] == map.body || !std::ranges::search(take, behind).empty();
}

// A picture that shows both bodies gets both credits, in the order of the table above.
std::string CopyrightOf(const PictureRow& picture) {
    std::string copyright = "Kelvara 2";
    for (const OutsideMap& map : OutsideMaps)
        if (Shows(picture, map))
            copyright += std::string("; ") + map.credit;
    return copyright;
}

Json DocumentOf(const PictureRow& picture) {
    Json data{{"name", picture.words[0].name}, {"description", picture.words[0].sentence}};
    Json localization = Json::array();
    // Starts at 1 because the first language already stands at the top level. Fill made one entry
    // for each language, so the same index fits both lists.
    for (size_t i = 1; i < picture.words.size(); ++i)
        localization.push_back({{"language", Texts::Languages()[i]},
                                {"name", picture.words[i].name},
                                {"description", picture.words[i].sentence}});
    data["localization"] = std::move(localization);
    data["copyright"] = CopyrightOf(picture);
    Json attachments = Json::object();
    for (const auto& size : Sizes)
        attachments[fmt::format("{}x{}", size.x, size.y)] = {{"content_type", "image/webp"}};
    return {{"_id", picture.id}, {"data", data}, {"_attachments", attachments}};
}

/// One row a line, so that a new picture is a new line.
std::string ListOf(const std::vector<Json>& rows) {
    std::string text = "{\"rows\":[\n";
    // The last row is known by its address, as JSON allows no comma after it. Without rows the
    // text is still valid, with an empty array.
    for (const Json& row : rows)
        text += row.dump() + (&row == &rows.back() ? "\n" : ",\n");
    return text + "]}\n";
}

}  // namespace

std::map<std::string, std::string> MakeDocuments(const std::vector<PictureRow>& pictures) {
    std::map<std::string, std::string> files;
    for (const PictureRow& picture : pictures)
        files[Network::SafeFileName(picture.id)] = DocumentOf(picture).dump() + "\n";
    std::vector<Json> tags, list;
    // The map is sorted by tag, so the lists keep their order from run to run.
    for (const auto& [tag, shown] : PicturesByObject(pictures)) {
        const std::string id = "folder_2_objects/" + tag;
        tags.push_back({{"key", tag}, {"id", id}});
        list.push_back({{"key", tag}, {"value", tag}, {"id", id}});
        std::vector<Json> rows;
        for (const PictureRow* picture : shown)
            rows.push_back({{"id", picture->id}});
        files[UriHelper::UrlEncoded("objects/" + tag)] = ListOf(rows);
    }
    files["tags"] = ListOf(tags);
    files["folders"] = ListOf(list);
    return files;
}

}  // namespace Corvane::GalleryTool
