/*
 * Reads a script file into a queue of commands and works through it, one call of Step before each
 * frame. ScriptCommand objects add their patterns to a shared list; the Script constructor checks
 * each line against that list, so mistakes in spelling show before anything runs. Step begins the
 * command at the front, asks its action once a frame until it is done, and then goes on to the
 * next within the same call. It also gathers the log, which commands search through FindLog and
 * Errors.
 */
#include "engine/runtime/Script.h"

#include "engine/core/Errors.h"
#include "engine/core/Text.h"
#include "engine/runtime/Files.h"
#include "engine/runtime/TimeState.h"

namespace Engine {

namespace {

// Values with these names must be numbers when the script is read, which is what lets
// ScriptValues::Number take them without a check. A new numeric name has to be added here.
constexpr std::string_view Numbers[] = {"X",    "Y",  "X2",    "Y2",     "DX",    "DY",
                                        "FROM", "TO", "STEPS", "FRAMES", "WIDTH", "HEIGHT"};
constexpr std::size_t MostLogLines = 10'000;  // Kept for `until log`.

struct Pattern {
    std::string text;
    std::vector<std::string> words;
    std::vector<std::string> optionalWords;
    ScriptCommand::Begin begin;
};

std::vector<Pattern>& Patterns() {
    static std::vector<Pattern>& patterns = *new std::vector<Pattern>;  // For static objects.
    return patterns;
}

struct Word {
    std::string text;
    bool quoted = false;
};

/// Words are separated by blanks; one in quotes may hold blanks, \" and \\.
std::vector<Word> SplitWords(std::string_view line) {
    std::vector<Word> words;
    std::size_t at = 0;
    while (true) {
        at = line.find_first_not_of(" \t\r", at);
        // A "#" starts a comment only where a word could begin; in a#b it is part of the word.
        if (at == std::string_view::npos || line[at] == '#')
            return words;
        Word word;
        if (line[at] == '"') {
            word.quoted = true;
            for (++at; at < line.size() && line[at] != '"'; ++at) {
                // The character behind a backslash is taken as it is, so an escaped quotation mark
                // doesn't end the word.
                if (line[at] == '\\' && at + 1 < line.size())
                    ++at;
                word.text += line[at];
            }
            if (at == line.size())
                throw FormatError("a quotation mark is missing");
            ++at;
        } else {
            const std::size_t end = std::min(line.find_first_of(" \t\r", at), line.size());
            word.text = line.substr(at, end - at);
            at = end;
        }
        words.push_back(std::move(word));
    }
}

// The whole text must be a finite number: "12px", "inf" and an empty text give nothing.
std::optional<double> ParseNumber(std::string_view text) {
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(number))
        return std::nullopt;
    return number;
}

// Both "30" and "1.5s" pass; negative times and a lone "s" don't.
bool IsTime(std::string_view text) {
    if (text.ends_with('s'))
        text.remove_suffix(1);
    const auto number = ParseNumber(text);
    return number && *number >= 0;
}

// The first letter of the pattern's word decides: small means the same word without quotes, a
// capital means a value. Texts may be quoted or not, numbers and times may not.
bool Accepts(const std::string& expected, const Word& word) {
    if (std::islower(static_cast<unsigned char>(expected.front())))
        return !word.quoted && word.text == expected;
    if (std::find(std::begin(Numbers), std::end(Numbers), expected) != std::end(Numbers))
        return !word.quoted && ParseNumber(word.text);
    if (expected == "TIME")
        return !word.quoted && IsTime(word.text);
    return true;
}

/// `words` from `at` on against the pattern's; takes over the values.
bool Match(const std::vector<std::string>& pattern, const std::vector<Word>& words, std::size_t at,
           ScriptValues& values) {
    if (words.size() < at + pattern.size())
        return false;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        if (!Accepts(pattern[i], words[at + i]))
            return false;
        values.Set(pattern[i], words[at + i].text);
    }
    return true;
}

// The optional part is there as a whole or not at all: "until log TEXT [timeout TIME]" takes three
// or five words, never four.
std::optional<ScriptValues> Match(const Pattern& pattern, const std::vector<Word>& words) {
    ScriptValues values;
    if (!Match(pattern.words, words, 0, values))
        return std::nullopt;
    if (words.size() == pattern.words.size())
        return values;
    if (words.size() == pattern.words.size() + pattern.optionalWords.size() &&
        Match(pattern.optionalWords, words, pattern.words.size(), values))
        return values;
    return std::nullopt;
}

/// Patterns of the command, or of all.
std::string Usage(std::string_view command) {
    std::string usage;
    for (const Pattern& pattern : Patterns()) {
        if (command.empty() || pattern.words.front() == command)
            usage += (usage.empty() ? "" : " | ") + pattern.text;
    }
    return usage;
}

}  // namespace

double ScriptValues::Number(const std::string& name) const {
    return ParseNumber(Text(name)).value();
}

// In "[timeout TIME]" the brackets are cut off the words. Everything from the opening bracket on
// counts as optional, so such a part has to stand last. The full text is kept for error messages.
ScriptCommand::ScriptCommand(std::string text, Begin begin) {
    Pattern pattern{text, {}, {}, std::move(begin)};
    bool optional = false;
    for (Word& word : SplitWords(text)) {
        if (word.text.starts_with('[')) {
            optional = true;
            word.text.erase(0, 1);
        }
        if (word.text.ends_with(']'))
            word.text.pop_back();
        (optional ? pattern.optionalWords : pattern.words).push_back(word.text);
    }
    Patterns().push_back(std::move(pattern));
}

static Script* current = nullptr;

// Throws at the first line that fits no pattern. Counting starts at 0 and blank lines count too,
// so messages add 1.
Script::Script(const std::filesystem::path& file)
    : file_(file.string()), start_(TimeState::Current().Real()) {
    const std::string text = Text::Decode(Files::Read(file));
    int number = 0;
    for (std::size_t at = 0; at < text.size(); ++number) {
        const std::size_t end = std::min(text.find('\n', at), text.size());
        const std::string_view line(text.data() + at, end - at);
        at = end + 1;
        const auto fail = [&](const std::string& reason) {
            throw FormatError(fmt::format("{}:{}: {}", file_, number + 1, reason));
        };
        std::vector<Word> words;
        try {
            words = SplitWords(line);
        } catch (const FormatError& error) {
            fail(error.what());
        }
        if (words.empty())
            continue;
        std::optional<ScriptValues> values;
        for (const Pattern& pattern : Patterns()) {
            values = Match(pattern, words);
            if (values) {
                // The first pattern that fits wins. The line keeps a pointer into the shared list,
                // so commands must be registered before a script is read: a growing vector would
                // move its elements.
                lines_.push_back({number + 1, &pattern.begin, *values});
                break;
            }
        }
        if (values)
            continue;
        // A known first word gets the forms of that command, an unknown one the list of all.
        const std::string usage = Usage(words.front().text);
        if (usage.empty())
            fail(fmt::format("unknown command \"{}\", expected {}", words.front().text, Usage("")));
        fail(fmt::format("expected {}", usage));
    }
    // Set only once the whole file was accepted, since a constructor that throws has no destructor
    // call to clear it.
    current = this;
}

Script::~Script() {
    current = nullptr;
}

Script* Script::Current() {
    return current;
}

// Errors stay for the whole run and also go into the searchable lines, of which the oldest are
// dropped beyond the limit.
void Script::ReadLog() {
    for (const Log::Line& line : listener_.Take()) {
        if (line.level == LogLevel::Error)
            errors_.push_back(line.text);
        log_.push_back(line.text);
    }
    while (log_.size() > MostLogLines)
        log_.pop_front();
}

// Lines are used up to and including the match, so a second search for the same text needs a new
// line.
bool Script::FindLog(std::string_view text) {
    while (!log_.empty()) {
        const bool found = log_.front().find(text) != std::string::npos;
        log_.pop_front();
        if (found)
            return true;
    }
    return false;
}

void Script::Step() {
    // Starts at -1, so the first call is frame 0.
    ++frames_;
    const TimeState& time = TimeState::Current();
    // With a fixed frame time the seconds follow from the frames, 30 frames of 0.02 giving 0.6, so
    // waits end at the same frame in each run.
    elapsed_ = time.FixedFrameTime() ? frames_ * *time.FixedFrameTime() : time.Real() - start_;
    ReadLog();
    while (!lines_.empty()) {
        try {
            // No action means the command hasn't begun yet; an empty function inside means it was
            // done at once. A waiting action is kept over the return and asked again next frame.
            if (!action_)
                action_ = (*lines_.front().begin)(lines_.front().values);
            if (*action_ && !(*action_)())
                return;
        } catch (const std::exception& error) {
            // Taken before the lines are cleared, as it lives in the first of them. With no lines
            // left, further calls run no commands.
            const int number = lines_.front().number;
            lines_.clear();
            throw std::runtime_error(fmt::format("{}:{}: {}", file_, number, error.what()));
        }
        action_.reset();
        lines_.pop_front();
    }
}

}  // namespace Engine
