/*
 * Gathers names from three sources into one list, corrects them and writes them as a table that
 * ReadEntries can read. Each Add function brings its source's data into the same form, a key with
 * names by language, and derives one Chinese script from the other by transliteration. Correct has
 * to come after them, since it changes only names that are already in the list. ImportPackages
 * then drops what has no usable English name and fills gaps with "=".
 */
#include "tools/texts/Packages.h"

#include <fmt/format.h>
#include <unicode/translit.h>
#include <unicode/uscript.h>

#include <algorithm>
#include <map>
#include <set>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/runtime/Files.h"
#include "tools/tables/TextTable.h"
#include "tools/texts/Texts.h"

namespace Corvane::Texts {

namespace {

namespace fs = std::filesystem;
using Catalog::TextTable;
using Names = std::map<std::string, std::string>;  // by language

/// "Hant-Hans" makes simplified Chinese of traditional one.
class Transliteration {
public:
    explicit Transliteration(const char* id) {
        UErrorCode error = U_ZERO_ERROR;
        // The caller owns what createInstance returns. An ID that the library doesn't know shows
        // up in the error code, which has to be tested before the rules are used.
        rules_.reset(icu::Transliterator::createInstance(id, UTRANS_FORWARD, error));
        if (U_FAILURE(error))
            throw Engine::ArgumentError(fmt::format("{}: {}", id, u_errorName(error)));
    }

    std::string operator()(const std::string& text) const {
        icu::UnicodeString letters = icu::UnicodeString::fromUTF8(text);
        rules_->transliterate(letters);
        std::string result;
        letters.toUTF8String(result);
        return result;
    }

private:
    std::unique_ptr<icu::Transliterator> rules_;
};

// True only if every character is a Chinese one: a Latin letter, a digit or a blank is enough for
// false, and so is an empty text. The index moves by whole code points, as rare characters take
// two units of UTF-16.
bool IsHan(const std::string& text) {
    const icu::UnicodeString letters = icu::UnicodeString::fromUTF8(text);
    for (int32_t i = 0; i < letters.length(); i = letters.moveIndex32(i, 1)) {
        UErrorCode error = U_ZERO_ERROR;
        if (uscript_getScript(letters.char32At(i), &error) != USCRIPT_HAN)
            return false;
    }
    return !letters.isEmpty();
}

/// Without marks of stress and of writing direction, and with single blanks.
std::string Clean(const std::string& text) {
    icu::UnicodeString result;
    const icu::UnicodeString letters = icu::UnicodeString::fromUTF8(text);
    for (int32_t i = 0; i < letters.length(); ++i) {
        const char16_t c = letters[i];
        constexpr char16_t Stress = 0x301, LeftToRight = 0x200e;
        const bool isBlank = c == ' ' || c == '\t';
        // Looks at the end of the result and not at the letter before, so that two blanks with
        // only a dropped mark between them become one as well. An accented letter that is a single
        // character keeps its accent.
        if (c != Stress && c != LeftToRight && !(isBlank && result.endsWith(u" ", 1)))
            result.append(isBlank ? char16_t(' ') : c);
    }
    std::string utf8;
    result.trim().toUTF8String(utf8);
    return utf8;
}

Names NamesOf(const Json& object) {
    Names names;
    // Values that aren't strings are passed over.
    for (const auto& [language, name] : object.items())
        if (name.is_string())
            names[language] = Clean(name.get<std::string>());
    return names;
}

struct Named {
    std::string key;
    Names names;
};

void AddConstellations(const fs::path& content, std::vector<Named>& all) {
    const Transliteration simplify("Hant-Hans");
    const Json constellations =
        Engine::ParseJson(Engine::Files::Read(content / "catalog/constellation-names.json"));
    for (const auto& [key, object] : constellations.items()) {
        Names names = NamesOf(object);
        // The source has traditional characters under "zh_CN". They have to be copied to "zh_TW"
        // before the simplified form takes their place.
        names["zh_TW"] = names["zh_CN"];
        names["zh_CN"] = simplify(names["zh_TW"]);
        all.push_back({key, std::move(names)});
    }
    const TextTable table = TextTable::Read(content / "catalog/constellations.tsv");
    // The Latin names get entries of their own, "syn_" with the constellation's code. They have
    // only English, so the other columns become "=".
    for (size_t i = 0; i < table.Size(); ++i)
        all.push_back({"syn_" + table[i].Text("code"), {{"en", table[i].Text("latinName")}}});
}

void AddStars(const fs::path& content, std::vector<Named>& all) {
    const Transliteration complicate("Hans-Hant");
    const auto stars = Json::parse(Engine::Files::Read(content / "catalog/star-names.json"));
    for (const auto& [key, object] : stars.items()) {
        Names names = NamesOf(object);
        // A name that isn't wholly Chinese isn't used as one: its column becomes "=", unless a
        // correction fills it.
        if (!IsHan(names["zh_CN"]))
            names.erase("zh_CN");
        else
            names["zh_TW"] = complicate(names["zh_CN"]);
        all.push_back({key, std::move(names)});
    }
}

void AddMessierObjects(const fs::path& sources, std::vector<Named>& all) {
    const Transliteration complicate("Hans-Hant");
    const auto read = [&](const char* file) {
        return Engine::ParseJson(Engine::Files::Read(sources / "package/data" / file));
    };
    const Json names = read("dsonames.json"), objects = read("messier.json");
    for (const Json& object : objects.at("features")) {
        const Json& properties = object.at("properties");
        const auto found = names.find(properties.at("desig").get<std::string>());  // "NGC 224"
        // An object that dsonames.json lacks is still added, with empty names. That lets Correct
        // find its key and name it; otherwise ImportPackages leaves it out.
        Names own = found == names.end() ? Names() : NamesOf(*found);
        own["en"] = own["name"];
        own["zh_CN"] = own["zh"];
        own["zh_TW"] = complicate(own["zh"]);
        all.push_back({"name_" + properties.at("name").get<std::string>(), std::move(own)});
    }
}

void Correct(const fs::path& file, std::vector<Named>& all) {
    const TextTable corrections = TextTable::Read(file);
    for (size_t i = 0; i < corrections.Size(); ++i) {
        const TextTable::Row row = corrections[i];
        const auto named = std::ranges::find(all, row.Text("key"), &Named::key);
        // A correction whose key has gone from the packages stops the import, so that it doesn't
        // lie in the file without effect.
        if (named == all.end())
            row.Fail("no package has this name");
        for (const std::string& language : Languages())
            if (const std::string& text = row.Text(language); !text.empty())
                named->names[language] = text;
    }
}

}  // namespace

void ImportPackages(const fs::path& sources, const fs::path& content) {
    std::vector<Named> all;
    AddConstellations(content, all);
    AddStars(content, all);
    AddMessierObjects(sources, all);
    Correct(content / "texts/package-corrections.tsv", all);

    std::vector<std::string> columns{"key"};
    columns.insert(columns.end(), Languages().begin(), Languages().end());
    TextTable table(columns);
    std::set<std::string> stars;
    for (Named& named : all) {
        // Read after the corrections, so a "-" in their English column takes a name out of the
        // table.
        const std::string english = named.names["en"];
        if (english.empty() || english == "-")
            continue;
        // They come by brightness: the brightest keeps a name that several have.
        if (named.key.starts_with("name_hr") && !stars.insert(english).second)
            continue;
        std::vector<std::string> row{named.key, english};
        // Starts at 1 because the English name is already in the row: English has to be the first
        // of Languages(). A translation that is missing or the same becomes "=", which ReadEntries
        // turns back into the English text.
        for (size_t i = 1; i < Languages().size(); ++i) {
            const std::string& text = named.names[Languages()[i]];
            row.push_back(text.empty() || text == english ? "=" : text);
        }
        table.Add(std::move(row));
    }
    table.Write(content / "texts/from-packages.tsv",
                "Names of constellations, stars and Messier's objects. Made by \"texts import\"; "
                "mistakes are "
                "mended in\npackage-corrections.tsv. Source: npm package d3-celestial 0.7.35 "
                "(BSD-3-Clause, O. Frohn)");
}

}  // namespace Corvane::Texts
