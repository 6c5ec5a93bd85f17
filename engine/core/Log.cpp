/*
 * Passes log lines from all threads through Write, under a single mutex. Each line is copied to
 * every living capture and listener; if there is a capture, it ends there. Otherwise errors are
 * also kept for TakeUnclaimedErrors, a line equal to the one before is only counted, and the rest
 * goes to stderr and the log file. Until WriteTo has opened a file, the output gathers in memory
 * and later becomes the start of that file.
 */
#include "engine/core/Log.h"

#include <fmt/chrono.h>
#include <fmt/format.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <mutex>

#include "engine/core/LogListener.h"

namespace Engine::Log {

// Owned jointly by a Capture and the list in State; read and changed only under the mutex of
// State.
struct Capture::Store {
    std::vector<Line> lines;
};

namespace {

// Further errors are still printed, just not kept.
constexpr size_t MostUnclaimedErrors = 1000;
// Checked before a line is added, so the last one goes in whole: at 99,990 bytes a line of 200
// still fits and makes 100,190. Later lines reach only stderr.
constexpr size_t LongestBeginning = 100'000;  // Bytes.

struct State {
    std::mutex mutex;
    std::vector<std::shared_ptr<Capture::Store>> captures;
    // Points into the Listener objects, which take themselves out when they die.
    std::vector<std::vector<Line>*> listeners;
    std::vector<std::string> unclaimedErrors;
    std::FILE* file = nullptr;
    std::string beginning;  // What was logged before there was a file.
    Line last{LogLevel::Info, ""};
    int repeats = 0;
};

State& Shared() {
    // Never destroyed: static objects of other files may log while the program ends.
    static State& state = *new State;
    return state;
}

const char* Mark(LogLevel level) {
    switch (level) {
        case LogLevel::Info:
            return "I";
        case LogLevel::Warning:
            return "W";
        case LogLevel::Error:
            return "E";
    }
    return "?";
}

std::string TimeOfDay() {
    const auto now = std::chrono::system_clock::now();
    // The remainder is the part that time_t can't hold: 12,007 ms gives 7, printed as ".007".
    const auto milliseconds =
        std::chrono::duration_cast<std::chrono::milliseconds>(now.time_since_epoch()).count() %
        1000;
    return fmt::format("{:%H:%M:%S}.{:03}",
                       fmt::localtime(std::chrono::system_clock::to_time_t(now)), milliseconds);
}

// The caller holds the mutex, and `line` brings its own line break.
void Print(State& state, const std::string& line) {
    std::fputs(line.c_str(), stderr);
    if (state.file) {
        std::fputs(line.c_str(), state.file);
        // At once, so that the line is in the file even if the program crashes next.
        std::fflush(state.file);
    } else if (state.beginning.size() < LongestBeginning) {
        state.beginning += line;
    }
}

// Parts of the system log in every frame; people want to read such a line once.
void PrintRepeats(State& state) {
    if (state.repeats > 0)
        Print(state, fmt::format("  … {} times more\n", state.repeats));
    state.repeats = 0;
}

void Write(LogLevel level, std::string_view text) {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    for (const auto& capture : state.captures)
        capture->lines.push_back({level, std::string(text)});
    // Before the return below, so that listeners also get what a capture claims.
    for (std::vector<Line>* lines : state.listeners)
        lines->push_back({level, std::string(text)});
    if (!state.captures.empty())
        return;
    if (level == LogLevel::Error && state.unclaimedErrors.size() < MostUnclaimedErrors)
        state.unclaimedErrors.emplace_back(text);
    // Lines A, A, A, B come out as A, "… 2 times more", B. Empty text is exempt because `last`
    // starts out as an empty info line, which nobody has printed.
    if (state.last.level == level && state.last.text == text && !text.empty()) {
        ++state.repeats;
        return;
    }
    // Before the new line, so that the count stands right below the line it belongs to.
    PrintRepeats(state);
    state.last = {level, std::string(text)};
    Print(state, fmt::format("{} {} {}\n", Mark(level), TimeOfDay(), text));
}

}  // namespace

void Info(std::string_view text) {
    Write(LogLevel::Info, text);
}

void Warning(std::string_view text) {
    Write(LogLevel::Warning, text);
}

void Error(std::string_view text) {
    Write(LogLevel::Error, text);
}

void Exception(std::string_view where, const std::exception& exception) {
    Error(fmt::format("{}: {}", where, exception.what()));
}

// Call it only inside a catch block: `throw;` without a current exception ends the program.
void CurrentException(std::string_view where) {
    try {
        throw;
    } catch (const std::exception& exception) {
        Exception(where, exception);
    } catch (...) {
        Error(fmt::format("{}: unknown exception", where));
    }
}

void WriteTo(const std::filesystem::path& file) {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    // What is still held back belongs to the old file, so it goes out before that is closed.
    PrintRepeats(state);
    // Otherwise a line equal to the last one of the old file would be missing from the new one.
    state.last = {LogLevel::Info, ""};
    if (state.file)
        std::fclose(state.file);
    state.file = nullptr;
    // From here on lines gather in `beginning` again, for the next file.
    if (file.empty())
        return;
    std::error_code ignored;  // There is no previous file on the first run.
    std::filesystem::path previous = file;
    // "logs/game.log" becomes "logs/game-1.log".
    previous.replace_filename(file.stem().string() + "-1" + file.extension().string());
    std::filesystem::create_directories(file.parent_path(), ignored);
    std::filesystem::rename(file, previous, ignored);
    state.file = std::fopen(file.c_str(), "w");
    if (!state.file) {
        // Not Warning(): that would lock the mutex a second time and hang.
        Print(state, fmt::format("W {} Log: can't write {}\n", TimeOfDay(), file.string()));
        return;
    }
    // Emptied as it is written, so that a later file doesn't start with the same lines. They have
    // been on stderr already.
    std::fputs(std::exchange(state.beginning, {}).c_str(), state.file);
    std::fflush(state.file);
}

Capture::Capture() : store_(std::make_shared<Store>()) {
    const std::scoped_lock lock(Shared().mutex);
    Shared().captures.push_back(store_);
}

Capture::~Capture() {
    const std::scoped_lock lock(Shared().mutex);
    std::erase(Shared().captures, store_);
}

// A copy, so that other threads can go on logging while the caller reads.
std::vector<Line> Capture::Lines() const {
    const std::scoped_lock lock(Shared().mutex);
    return store_->lines;
}

std::vector<Line> Capture::Take() {
    const std::scoped_lock lock(Shared().mutex);
    // Read and emptied under one lock, so no line gets lost in between.
    return std::exchange(store_->lines, {});
}

bool Capture::Has(LogLevel level, std::string_view text) const {
    // Searches a copy; the mutex is free again by now.
    const auto lines = Lines();
    return std::any_of(lines.begin(), lines.end(),
                       [&](const Line& line) { return line.level == level && line.text == text; });
}

bool Capture::Contains(LogLevel level, std::string_view part) const {
    const auto lines = Lines();
    return std::any_of(lines.begin(), lines.end(), [&](const Line& line) {
        return line.level == level && line.text.find(part) != std::string::npos;
    });
}

std::vector<std::string> Capture::Texts(LogLevel level) const {
    std::vector<std::string> texts;
    for (const Line& line : Lines())
        if (line.level == level)
            texts.push_back(line.text);
    return texts;
}

void Capture::Clear() {
    const std::scoped_lock lock(Shared().mutex);
    store_->lines.clear();
}

Listener::Listener() {
    const std::scoped_lock lock(Shared().mutex);
    // Write fills `lines_` by its address, so the listener has to stay where it is.
    Shared().listeners.push_back(&lines_);
}

// Runs before `lines_` is destroyed, and waits for a Write that is still adding to it.
Listener::~Listener() {
    const std::scoped_lock lock(Shared().mutex);
    std::erase(Shared().listeners, &lines_);
}

std::vector<Line> Listener::Take() {
    const std::scoped_lock lock(Shared().mutex);
    return std::exchange(lines_, {});
}

std::vector<std::string> TakeUnclaimedErrors() {
    const std::scoped_lock lock(Shared().mutex);
    // Also makes room for new errors when the list was full.
    return std::exchange(Shared().unclaimedErrors, {});
}

}  // namespace Engine::Log
