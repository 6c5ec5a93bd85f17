/*
 * Looks up named settings as text and turns them into numbers or flags. Find asks four places in
 * turn: values given through Set, the environment, the settings.json of the configuration folder
 * and the one of the data folder. One mutex guards the given values and both files, which are read
 * at the first lookup that gets as far as them. A reset action empties it all, so the next run
 * reads them afresh.
 */
#include "engine/runtime/Settings.h"

#include <fmt/format.h>

#include <charconv>
#include <cstdlib>
#include <map>
#include <mutex>
#include <optional>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Files.h"

namespace Engine::Settings {

namespace {

/// A settings.json, read at its first question.
struct File {
    std::filesystem::path path;
    Json values;

    void Read(const std::filesystem::path& newPath) {
        // Each path is read once, so changes on disk aren't seen until the path changes or a reset
        // clears it. A missing or broken file isn't tried again either.
        if (path == newPath)
            return;
        path = newPath;
        // An empty object makes lookups simply find nothing when the file is missing or malformed.
        values = Json::object();
        const auto content = Files::TryRead(path);
        if (!content)
            return;
        try {
            Json read = ParseJson(Text::Decode(*content), true);
            if (read.is_object())
                values = std::move(read);
            else
                Log::Error(path.string() + ": expected an object of settings");
        } catch (const FormatError& error) {
            Log::Exception(path.string(), error);
        }
    }
};

struct State {
    std::mutex mutex;
    std::map<std::string, std::string, std::less<>> given;
    File config;
    File content;
};

State& Shared() {
    static State& state = *new State;
    // A static, so the reset action is registered once, at the first use.
    static const bool reset = (Application::OnReset([] {
                                   const std::scoped_lock lock(state.mutex);
                                   state.given.clear();
                                   state.config = {};
                                   state.content = {};
                               }),
                               true);
    (void)reset;
    return state;
}

std::optional<std::string> Find(std::string_view name) {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    if (const auto found = state.given.find(name); found != state.given.end())
        return found->second;
    // The setting's name is appended unchanged, capitals included. A variable that is set but
    // empty counts as a value.
    if (const char* value = std::getenv(fmt::format("KELVARA2_SET_{}", name).c_str()))
        return value;
    state.config.Read(Application::ConfigPath() / "settings.json");
    state.content.Read(Application::DataPath() / "settings.json");
    for (const File* file : {&state.config, &state.content}) {
        const auto found = file->values.find(name);
        // A null leaves the question to the next file. Values that aren't strings are given as
        // their JSON text: 60 becomes "60", true becomes "true".
        if (found != file->values.end() && !found->is_null())
            return found->is_string() ? found->get<std::string>() : found->dump();
    }
    return std::nullopt;
}

}  // namespace

std::string Text(std::string_view name, std::string_view missing) {
    return Find(name).value_or(std::string(missing));
}

double Number(std::string_view name, double missing) {
    const auto text = Find(name);
    if (!text)
        return missing;
    double value = 0;
    const char* end = text->data() + text->size();
    const auto [last, error] = std::from_chars(text->data(), end, value);
    // The whole text must be a number; "60fps" is logged as an error and gives `missing`.
    if (error == std::errc() && last == end)
        return value;
    Log::Error(fmt::format("Setting {}: expected a number, got \"{}\"", name, *text));
    return missing;
}

// Only these exact spellings count, so "True" is logged and gives `missing`. An empty text means
// false, unlike a setting that isn't there.
bool Flag(std::string_view name, bool missing) {
    const auto text = Find(name);
    if (!text)
        return missing;
    for (const char* yes : {"true", "yes", "on", "1"}) {
        if (*text == yes)
            return true;
    }
    for (const char* no : {"false", "no", "off", "0", ""}) {
        if (*text == no)
            return false;
    }
    Log::Error(fmt::format("Setting {}: expected true or false, got \"{}\"", name, *text));
    return missing;
}

void Set(std::string name, std::string value) {
    State& state = Shared();
    const std::scoped_lock lock(state.mutex);
    // Replaces an earlier value of the same name and outranks the environment and both files until
    // the reset.
    state.given[std::move(name)] = std::move(value);
}

}  // namespace Engine::Settings
