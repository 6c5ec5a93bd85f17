/*
 * Turns the files of texts/info into groups of entries and tells what is wrong or still missing in
 * them. ReadGroups lists and sorts the files, and ReadGroup feeds the lines of each to a
 * GroupReader, which throws on a line that it can't place. Texts that could be read are judged
 * afterwards: CheckGroup compares translations with their English original, and CheckObjects
 * compares the keys with the objects that exist and the texts that are needed. Both collect
 * findings and return them together. TellWork counts what the groups in work still lack.
 */
#include "tools/texts/LongTexts.h"

#include <fmt/format.h>

#include <algorithm>
#include <functional>
#include <regex>
#include <set>
#include <sstream>

#include "engine/core/Errors.h"
#include "engine/runtime/Files.h"
#include "engine/text/CodePoints.h"

namespace Corvane::Texts {

namespace {

namespace fs = std::filesystem;
using Findings = std::vector<std::string>;

/// Takes a file's lines one after the other.
class GroupReader {
public:
    // The group is called after its file without the extension, "moons" for moons.txt.
    // CheckObjects and TellWork look up its needs by that name.
    explicit GroupReader(const fs::path& file) : file_(file.generic_string()) {
        group_.name = file.stem().string();
    }

    void Take(const std::string& line) {
        // Counted before empty lines and comments are dropped, so that Place() gives the line that
        // an editor shows.
        ++line_;
        if (line.empty() || line.front() == '#')
            return;
        if (line == "in work")
            group_.isInWork = true;
        else if (line.front() == '[')
            Begin(line);
        else
            TakeText(line);
    }

    // Moves the group out of the reader, so this has to be the last call.
    Group Finish() { return std::move(group_); }

private:
    std::string Place() const { return fmt::format("{}:{}", file_, line_); }
    [[noreturn]] void Fail(const std::string& reason) const {
        throw Engine::FormatError(Place() + ": " + reason);
    }

    void Begin(const std::string& line) {
        if (line.back() != ']')
            Fail("a key stands between [ and ]");
        // A key gets a slot for each language at once, in the order of Languages(). A slot that
        // stays empty is what CheckGroup and TellWork take for a missing text. The place is the
        // key's line, so findings about its texts point there.
        group_.entries.push_back({line.substr(1, line.size() - 2),
                                  std::vector<std::string>(Languages().size()), Place()});
        // Without this, a paragraph right after a key would be added to the last text of the entry
        // before.
        text_ = nullptr;
    }

    void TakeText(const std::string& line) {
        const size_t tab = line.find('\t');
        if (tab == std::string::npos)
            Fail("a text begins with its language and a tab, a further paragraph with a tab");
        const std::string text = WithApostrophes(line.substr(tab + 1));
        // A leading tab continues the text above. The empty line between paragraphs is put in here
        // because Take drops the file's own empty lines.
        if (tab == 0) {
            if (!text_)
                Fail("a paragraph without a text before it");
            *text_ += "\n\n" + text;
            return;
        }
        const std::string code = line.substr(0, tab);
        const auto language = std::ranges::find(Languages(), code);
        if (group_.entries.empty() || language == Languages().end())
            Fail(group_.entries.empty() ? "a text without a key before it"
                                        : "there is no language \"" + code + "\"");
        // The pointer holds until the next key: the slots of an entry are never added to or
        // removed, and Begin clears it when the list of entries grows.
        text_ = &group_.entries.back().texts[language - Languages().begin()];
        if (!text_->empty())
            Fail("a second text in the language \"" + code + "\"");
        *text_ = text;
    }

    std::string file_;
    int line_ = 0;
    Group group_;
    std::string* text_ = nullptr;
};

/// How long a text gets in each language, as a share of the English one's characters.
double UsualShare(const std::string& language) {
    if (language.starts_with("zh"))
        return 0.33;
    return language == "ja" ? 0.48 : language == "ko" ? 0.52 : 1.1;
}

/// The figures of a text, without signs between thousands. `isYear` tells whether a number could be
/// one: it has no such signs, no fraction and no "million" behind it.
struct Figure {
    std::string digits;
    bool isYear;
};

std::vector<Figure> FiguresOf(const std::string& text) {
    // The expression works on bytes, so the wide blanks and the apostrophe are alternatives and
    // not members of a bracket: there, single bytes of them would match. "(?![0-9])" keeps
    // "1,2345" from being read as 1,234 with a 5 left over.
    static const std::regex figure(
        "([0-9]{1,3}(?:(?:[,.]| |\u00a0|\u202f|’)[0-9]{3})+(?![0-9])|[0-9]+)"
        "((?:[.,][0-9]+)?)"
        "(?: |\u00a0|\u202f)?(million|billion|thousand|千|万|萬|亿|億|兆|천|만|억)?");
    std::vector<Figure> figures;
    for (std::sregex_iterator found(text.begin(), text.end(), figure), end; found != end; ++found) {
        std::string digits = (*found)[1];
        const size_t written = digits.size();
        std::erase_if(digits, [](char c) { return c < '0' || c > '9'; });
        // "1,969" shrinks from five characters to four digits and is no year; neither is the 1969
        // of "1969.5" or "1969 million". A plain "1969" is one.
        const bool isPlain =
            written == digits.size() && (*found)[2].length() == 0 && (*found)[3].length() == 0;
        figures.push_back({digits, isPlain && (digits.size() == 3 || digits.size() == 4)});
    }
    return figures;
}

bool Has(const std::vector<Figure>& figures, const std::string& digits) {
    return std::ranges::find(figures, digits, &Figure::digits) != figures.end();
}

/// Years that only one of two texts has. A translation may write "1990s" for "the nineties", and
/// "2000" or "109" for words.
std::vector<std::string> OddYears(const std::string& english, const std::string& translation) {
    const std::vector<Figure> ours = FiguresOf(english), theirs = FiguresOf(translation);
    std::vector<std::string> odd;
    // Has looks at all figures of the other text, not just at years, so a number that is written
    // there with a sign between its thousands counts as present.
    for (const Figure& figure : ours)
        if (figure.isYear && !figure.digits.ends_with("00") && !Has(theirs, figure.digits))
            odd.push_back(figure.digits);
    const bool hasDecade = english.find("ties") != std::string::npos;
    // Stricter than the loop above, as translations write figures for English words: three digits
    // are passed over, and so is "1990" when the English text has "nineties".
    for (const Figure& figure : theirs)
        if (figure.isYear && figure.digits.size() == 4 &&
            !figure.digits.ends_with(hasDecade ? "0" : "00") && !Has(ours, figure.digits))
            odd.push_back(figure.digits);
    return odd;
}

/// "b" of "<b>" that nothing closes.
std::string UnclosedTag(const std::string& text) {
    // Open tags lie on a stack, and a closing one has to match the top. "<b><i>x</b></i>" ends at
    // "</b>" with "b", because "i" is still open.
    static const std::regex tag("<(/?)([a-z]+)[^>]*>");
    std::vector<std::string> open;
    for (std::sregex_iterator found(text.begin(), text.end(), tag), end; found != end; ++found) {
        if ((*found)[1].length() == 0)
            open.push_back((*found)[2]);
        else if (open.empty() || open.back() != (*found)[2])
            return (*found)[2];
        else
            open.pop_back();
    }
    return open.empty() ? "" : open.back();
}

void CheckLanguage(const std::string& english, const std::string& text, const std::string& language,
                   const std::function<void(const std::string&)>& report) {
    // Tables of short texts use "=" for "as in English", which ReadEntries resolves. ReadGroup
    // doesn't, so here the sign itself would be shown.
    if (text == "=")
        report("\"=\" in place of a long text");
    if (text.find("  ") != std::string::npos)
        report("two blanks");
    if (const std::string tag = UnclosedTag(text); !tag.empty())
        report("the tag \"" + tag + "\" isn't closed");
    // Tags go first because the quotation marks of their attributes have to be straight.
    static const std::regex anyTag("<[^>]*>");
    if (std::regex_replace(text, anyTag, "").find('"') != std::string::npos)
        report("a straight quotation mark");
    // What follows compares with the English text, which is this one.
    if (language == Languages().front())
        return;
    const double share = static_cast<double>(Engine::Text::ToCodePoints(text).size()) /
                         static_cast<double>(Engine::Text::ToCodePoints(english).size()) /
                         UsualShare(language);
    // For 1000 English characters, Japanese usually takes 480: fewer than 120 or more than 960 are
    // reported. Characters are counted as code points, since bytes would make Chinese, Japanese
    // and Korean look about three times as long.
    if (share < 0.25 || share > 2)
        report(share < 1 ? "much shorter than usual" : "much longer than usual");
    for (const std::string& year : OddYears(english, text))
        report(year + " stands only in this text or only in the English one");
}

// "info_Mimas" gives "Mimas". Only the first "_" separates, so a tag may have more of them; a key
// without any is returned whole.
std::string ObjectOf(const std::string& key) {
    return key.substr(key.find('_') + 1);
}

std::set<std::string> KeysOf(const std::vector<Group>& groups) {
    std::set<std::string> keys;
    for (const Group& group : groups)
        for (const Entry& entry : group.entries)
            keys.insert(entry.key);
    return keys;
}

}  // namespace

Group ReadGroup(const fs::path& file) {
    GroupReader reader(file);
    std::istringstream lines(Engine::Files::Read(file));
    for (std::string line; std::getline(lines, line);)
        reader.Take(line);
    return reader.Finish();
}

std::vector<Group> ReadGroups(const fs::path& content) {
    std::vector<fs::path> files;
    for (const auto& file : fs::directory_iterator(content / "texts/info"))
        if (file.path().extension() == ".txt")
            files.push_back(file.path());
    // The order of a directory's files isn't specified; sorting makes the tables and findings the
    // same on each machine.
    std::ranges::sort(files);
    std::vector<Group> groups;
    for (const fs::path& file : files)
        groups.push_back(ReadGroup(file));
    return groups;
}

Findings CheckGroup(const Group& group) {
    Findings findings;
    for (const Entry& entry : group.entries)
        for (size_t i = 0; i < entry.texts.size(); ++i) {
            const auto report = [&](const std::string& what) {
                findings.push_back(
                    fmt::format("{}: {}: {}: {}", entry.place, entry.key, Languages()[i], what));
            };
            if (!entry.texts[i].empty())
                CheckLanguage(entry.texts.front(), entry.texts[i], Languages()[i], report);
            else if (!group.isInWork || i == 0)
                report("no text");
        }
    return findings;
}

Findings CheckObjects(const std::vector<Group>& groups, const Needs& needs,
                      const std::vector<std::string>& objects) {
    Findings findings;
    const std::set<std::string> known(objects.begin(), objects.end());
    for (const Group& group : groups)
        for (const Entry& entry : group.entries)
            if (!known.contains(ObjectOf(entry.key)))
                findings.push_back(entry.place + ": " + entry.key + ": there is no such object");
    const std::set<std::string> keys = KeysOf(groups);
    for (const auto& [name, needed] : needs) {
        // A group in work may lack texts. A group without any file isn't excused: each of its
        // needed keys is reported.
        const auto group = std::ranges::find(groups, name, &Group::name);
        if (group != groups.end() && group->isInWork)
            continue;
        for (const std::string& key : needed)
            if (!keys.contains(key))
                findings.push_back("content/texts/info/" + name + ".txt: no text " + key);
    }
    return findings;
}

std::vector<std::string> TellWork(const std::vector<Group>& groups, const Needs& needs) {
    std::vector<std::string> lines;
    const std::set<std::string> keys = KeysOf(groups);
    for (const Group& group : groups) {
        if (!group.isInWork)
            continue;
        size_t untranslated = 0, unwritten = 0;
        // Counts empty slots, not entries: a key with nothing but English among five languages
        // adds 4. Needed keys that no group has are counted apart, as unwritten.
        for (const Entry& entry : group.entries)
            untranslated += std::ranges::count(entry.texts, "");
        if (const auto needed = needs.find(group.name); needed != needs.end())
            unwritten = std::ranges::count_if(
                needed->second, [&](const std::string& key) { return !keys.contains(key); });
        lines.push_back(fmt::format("in work: {} (texts to write: {}, translations: {})",
                                    group.name, unwritten, untranslated));
    }
    return lines;
}

}  // namespace Corvane::Texts
