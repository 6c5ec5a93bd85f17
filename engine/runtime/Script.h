#pragma once

#include <deque>
#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/LogListener.h"

namespace Engine {

/// The values of one command line, by their names in its pattern.
class ScriptValues {
public:
    void Set(std::string name, std::string text) { texts_[std::move(name)] = std::move(text); }
    /// Whether an optional word was written.
    bool Has(const std::string& name) const { return texts_.contains(name); }
    const std::string& Text(const std::string& name) const { return texts_.at(name); }
    double Number(const std::string& name) const;
    int Whole(const std::string& name) const { return int(Number(name)); }

private:
    std::map<std::string, std::string> texts_;
};

/// What a command does before each frame until it says true; none: it was done at once.
using ScriptAction = std::function<bool()>;

/// A command that scripts know. Modules add theirs with static objects:
///
///     static const ScriptCommand Wheel("wheel X Y STEPS", [](const ScriptValues& v) { … });
///
/// Small words stand in scripts as they are. Words in capitals are values: numbers are X, Y, DX,
/// DY, FROM, TO, STEPS and so on, as `Script.cpp` lists them, all others are texts. What stands in
/// brackets may be left out. A command that can't do its work throws a std::runtime_error, which
/// ends the run with exit code 1.
struct ScriptCommand {
    using Begin = std::function<ScriptAction(const ScriptValues& values)>;
    ScriptCommand(std::string pattern, Begin begin);
};

/// A text file that drives the program, one command a line, "#" before comments.
class Script {
public:
    /// A FormatError names the file, the line and what is allowed.
    explicit Script(const std::filesystem::path& file);

    /// Before each frame: runs commands up to one that has to wait. An exception says with file and
    /// line what went wrong.
    void Step();

    /// The one that runs; commands use it. Null when there is none.
    static Script* Current();
    ~Script();

    /// Frames and seconds since its start. They go on while the program is paused.
    int Frames() const { return frames_; }
    double Elapsed() const { return elapsed_; }

    /// Whether a line with this text was logged since the one that was found last.
    bool FindLog(std::string_view text);
    const std::vector<std::string>& Errors() const { return errors_; }

private:
    struct Line {
        int number;
        const ScriptCommand::Begin* begin;
        ScriptValues values;
    };

    void ReadLog();

    std::string file_;
    std::deque<Line> lines_;
    std::optional<ScriptAction> action_;
    int frames_ = -1;
    double elapsed_ = 0;
    double start_;

    Log::Listener listener_;
    std::deque<std::string> log_;  // Not searched yet.
    std::vector<std::string> errors_;
};

}  // namespace Engine
