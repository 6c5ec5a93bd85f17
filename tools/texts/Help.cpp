#include "tools/texts/Help.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/culture/Culture.h"
#include "engine/runtime/Files.h"
#include "foundation/texts/StringExtensions.h"
#include "tools/tables/TextTable.h"
#include "tools/texts/LongTexts.h"

namespace Corvane::Texts {

namespace {

namespace fs = std::filesystem;
using Findings = std::vector<std::string>;

constexpr const char* Question = "_QUESTION";
constexpr const char* Answer = "_ANSWER";

std::vector<Entry> ReadTable(const fs::path& root, const std::string& name) {
    return ReadEntries(root / "content/texts" / (name + ".tsv"));
}

Engine::Culture CultureOf(std::string language) {
    std::ranges::replace(language, '_', '-');
    return Engine::Culture::Named(language);
}

// --- Licences ---

using Cells = std::vector<std::string>;

/// "| a | `b` |" → "a", "b", fit for HTML.
Cells CellsOf(const std::string& line) {
    Cells cells;
    std::istringstream stream(line.substr(1));
    for (std::string cell; std::getline(stream, cell, '|');) {
        std::erase(cell, '`');
        const size_t from = cell.find_first_not_of(' ');
        cell = from == std::string::npos ? ""
                                         : cell.substr(from, cell.find_last_not_of(' ') + 1 - from);
        StringExtensions::ReplaceAll(cell, "&", "&amp;");
        StringExtensions::ReplaceAll(cell, "<", "&lt;");
        cells.push_back(cell);
    }
    return cells;
}

/// "MIT, published figures": what has a page of its own becomes a link.
std::string LinkLicences(const std::string& licences) {
    std::string html;
    std::string rest = licences;
    while (!rest.empty()) {
        const size_t comma = rest.find(", ");
        const std::string licence = rest.substr(0, comma);
        const bool isPlain =
            licence.find(' ') != std::string::npos || licence == "facts" || licence == "figures";
        html += html.empty() ? "" : ", ";
        html += isPlain ? licence
                        : fmt::format(R"(<a href="https://spdx.org/licenses/{0}.html">{0}</a>)",
                                      licence);
        rest = comma == std::string::npos ? "" : rest.substr(comma + 2);
    }
    return html;
}

// --- Checks ---

constexpr int MostWords = 60;

/// The longer texts of a table: a heading may well get twice as long in another language.
void CheckLanguages(const std::string& table, const std::vector<Entry>& entries,
                    Findings& findings) {
    Group group{table, false, {}};
    for (const Entry& entry : entries) {
        const std::string& english = entry.texts.front();
        if (!english.ends_with('.'))
            continue;
        group.entries.push_back(entry);
        if (std::ranges::count(english, ' ') >= MostWords)
            findings.push_back(
                fmt::format("{}: {}: more than {} words", entry.place, entry.key, MostWords));
    }
    std::ranges::move(CheckGroup(group), std::back_inserter(findings));
}

/// Each page of how-to items has its items without a gap, and no item lies on no page.
void CheckItems(const Json& menu, const std::vector<Entry>& howto, Findings& findings) {
    std::set<std::string> keys, expected;
    for (const Entry& entry : howto)
        keys.insert(entry.key);
    for (const auto& [list, sections] : menu.items()) {
        if (!list.starts_with("HOWTO"))
            continue;
        const auto items = std::ranges::count_if(keys, [&](const std::string& key) {
            return key.starts_with(list) && key.ends_with("_TITLE");
        });
        if (items == 0)
            findings.push_back("howto.tsv has no items for the page " + list);
        for (int i = 1; i <= items; ++i) {
            expected.insert(fmt::format("{}_{}_TITLE", list, i));
            expected.insert(fmt::format("{}_{}_TEXT", list, i));
        }
    }
    std::vector<std::string> odd;
    std::ranges::set_symmetric_difference(keys, expected, std::back_inserter(odd));
    for (const std::string& key : odd)
        findings.push_back("howto.tsv: " + key +
                           (keys.contains(key) ? " is shown on no page" : " is missing"));
}

/// How many stars there are, and to how many people can fly, is said in each language.
void CheckStars(const fs::path& root, const std::vector<Entry>& faq, Findings& findings) {
    const auto stars = Catalog::TextTable::Read(root / "content/catalog/stars.tsv");
    size_t named = 0;
    for (size_t i = 0; i < stars.Size(); ++i)
        named += stars[i].Text("named") == "1";
    const auto answer = std::ranges::find(faq, "STARS_ANSWER", &Entry::key);
    if (answer == faq.end())
        return;
    for (size_t i = 0; i < answer->texts.size(); ++i) {
        std::string figures = answer->texts[i];
        std::erase_if(figures, [](char c) { return c < '0' || c > '9'; });
        if (figures != fmt::format("{}{}", stars.Size(), named))
            findings.push_back(fmt::format("{}: {}: there are {} stars, {} of them with a name",
                                           answer->place, Languages()[i], stars.Size(), named));
    }
}

}  // namespace

std::vector<Pair> PairsOf(const std::vector<Entry>& entries, const std::string& firstEnd,
                          const std::string& secondEnd) {
    std::vector<Pair> pairs;
    for (size_t i = 0; i < entries.size(); i += 2) {
        const Entry& first = entries[i];
        const std::string name = first.key.substr(0, first.key.rfind('_'));
        if (first.key != name + firstEnd || i + 1 == entries.size() ||
            entries[i + 1].key != name + secondEnd)
            throw Engine::FormatError(fmt::format("{}: {} isn't followed by {}{}", first.place,
                                                  first.key, name, secondEnd));
        pairs.push_back({first, entries[i + 1]});
    }
    return pairs;
}

std::vector<Entry> SortTerms(const std::vector<Entry>& glossary) {
    const std::vector<Pair> terms = PairsOf(glossary, "_TERM", "_DESC");
    std::vector<Entry> sorted;
    for (size_t i = 0; i < terms.size(); ++i)
        for (const char* end : {"TERM", "DESC"})
            sorted.push_back(
                {fmt::format("GLOSSARY_{:02}_{}", i + 1, end), {}, terms[i].first.place});
    for (size_t language = 0; language < Languages().size(); ++language) {
        const Engine::Culture culture = CultureOf(Languages()[language]);
        std::vector<const Pair*> order;
        for (const Pair& term : terms)
            order.push_back(&term);
        std::ranges::stable_sort(order, [&](const Pair* a, const Pair* b) {
            return culture.Compare(a->first.texts[language], b->first.texts[language]) < 0;
        });
        for (size_t i = 0; i < order.size(); ++i) {
            sorted[2 * i].texts.push_back(order[i]->first.texts[language]);
            sorted[2 * i + 1].texts.push_back(order[i]->second.texts[language]);
        }
    }
    return sorted;
}

std::string LicencesPage(const std::string& credits) {
    std::string html =
        "<!DOCTYPE html>\n<!-- Made by \"texts build\" of CREDITS.md. -->\n<html lang=\"en\">\n"
        "<head><meta charset=\"utf-8\"><title>Licences</title>"
        "<link rel=\"stylesheet\" href=\"licences.css\"></head>\n<body>\n";
    std::set<std::string> listed;
    Cells columns;
    std::istringstream lines(credits);
    for (std::string line; std::getline(lines, line);) {
        if (!line.starts_with('|')) {
            columns.clear();
            continue;
        }
        const Cells cells = CellsOf(line);
        if (columns.empty()) {
            columns = cells;
            html += std::ranges::find(columns, "Library") == columns.end()
                        ? "<h2>Figures and pictures</h2>\n"
                        : "<h2>Libraries</h2>\n";
            continue;
        }
        const auto cell = [&](const char* column) {
            const size_t i = std::ranges::find(columns, column) - columns.begin();
            return i < cells.size() && cells[i] != "–" ? cells[i] : std::string();
        };
        const std::string licence = cell("Licence");
        if (licence.empty() || licence.starts_with("---"))
            continue;
        std::string entry = "<p><b>" + cell("Source") + cell("Library") + "</b><br>";
        if (const std::string credit = cell("Credit"); !credit.empty())
            entry += credit + "<br>";
        entry += LinkLicences(licence) + "</p>\n";
        if (listed.insert(entry).second)
            html += entry;
    }
    return html + "</body>\n</html>\n";
}

std::map<std::string, std::string> MakeHelp(const fs::path& root) {
    const std::vector<Entry> faq = ReadTable(root, "faq");
    std::map<std::string, std::string> files;
    for (auto& [name, text] : MakeFiles({{"faq", faq}}))
        files["data/faq/" + name] = text;
    Json questions = Json::array();
    for (const Pair& pair : PairsOf(faq, Question, Answer))
        questions.push_back({{"question", pair.first.key}, {"answer", pair.second.key}});
    files["data/faq/faq.json"] = Json{{"FAQ", questions}}.dump(2) + "\n";
    files["data/HTML/licences.html"] = LicencesPage(Engine::Files::Read(root / "CREDITS.md"));
    return files;
}

Findings CheckMenu(const std::string& description, const Tables& tables) {
    Findings findings;
    const Json menu = Engine::ParseJson(description);
    const auto needText = [&](const std::string& list, const std::string& key) {
        if (!key.empty() && !Has(tables, "main", key))
            findings.push_back("menu.json: " + list + ": no text " + key);
    };
    for (const auto& [list, sections] : menu.items()) {
        needText(list, list);
        for (const Json& section : sections) {
            needText(list, section.at("name"));
            for (const Json& row : section.at("items")) {
                for (const char* member : {"text", "comment", "beforeLink", "link", "afterLink"})
                    needText(list, row.value(member, ""));
                const std::string page = row.value("parameter", "");
                if (row.value("action", "") == "OpenItem" && !menu.contains(page))
                    findings.push_back("menu.json: " + list + ": there is no page " + page);
            }
        }
    }
    return findings;
}

Findings CheckHelp(const fs::path& root, const Tables& tables) {
    const std::string description = Engine::Files::Read(root / "content/data/menu.json");
    Findings findings = CheckMenu(description, tables);
    CheckItems(Engine::ParseJson(description), tables.at("howto"), findings);
    const std::vector<Entry> faq = ReadTable(root, "faq");
    CheckStars(root, faq, findings);
    CheckLanguages("howto", tables.at("howto"), findings);
    CheckLanguages("faq", faq, findings);
    CheckLanguages("glossary", ReadTable(root, "glossary"), findings);
    for (const auto& [name, text] : MakeHelp(root)) {
        const fs::path file = root / "content" / name;
        if (!fs::exists(file) || Engine::Files::Read(file) != text)
            findings.push_back("content/" + name +
                               " isn't what its sources give: run \"texts build\"");
    }
    return findings;
}

}  // namespace Corvane::Texts
