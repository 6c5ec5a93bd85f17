/*
 * Registers the basic script commands: waiting, pausing, resizing, printing, quitting and checks
 * of nodes, fields and errors. Each entry gets the values of its line and either does its work at
 * once and returns null, or returns an action that Script::Step asks each frame. Failed checks and
 * waits that take too long throw a std::runtime_error, to which the script adds file and line. The
 * commands rely on a current Script and Runtime, which exist while a script runs.
 */
#include <cstdio>

#include "engine/core/Json.h"
#include "engine/runtime/Application.h"
#include "engine/runtime/Runtime.h"
#include "engine/runtime/Screen.h"
#include "engine/runtime/Script.h"
#include "engine/scene/Node.h"

/// The commands that need neither a picture nor input.
namespace Engine {

namespace {

constexpr const char* LongestWait = "60s";  // For `until` without a time of its own.

/// True once "30" frames or "1.5s" have passed since this call.
ScriptAction After(const std::string& time) {
    // The reference may be captured because the script itself holds the action.
    const Script& script = *Script::Current();
    if (!time.ends_with('s')) {
        // At frame 10, "30" ends at frame 40. Only the whole part of a frame count is used, so
        // "2.5" waits 2 frames.
        const int end = script.Frames() + std::atoi(time.c_str());
        return [&script, end] { return script.Frames() >= end; };
    }
    // strtod stops at the "s". The small allowance keeps a sum that rounding left just under the
    // end from costing one more frame.
    const double end = script.Elapsed() + std::strtod(time.c_str(), nullptr) - 1e-5;
    return [&script, end] { return script.Elapsed() >= end; };
}

ScriptAction Until(const ScriptValues& values, const std::string& what,
                   std::function<bool()> condition) {
    const std::string time = values.Has("TIME") ? values.Text("TIME") : LongestWait;
    // After is called while the lambda is made, so the time limit counts from the begin of the
    // command and not from the first check.
    return [=, over = After(time)] {
        // Asked before the limit, so a condition that comes true in the very last frame still
        // counts.
        if (condition())
            return true;
        if (over())
            throw std::runtime_error(fmt::format("{} didn't come within {}{}", what, time,
                                                 time.ends_with('s') ? "" : " frames"));
        return false;
    };
}

// The plain search finds active nodes only; the second one, with true, takes in inactive nodes and
// so tells "inactive" from "missing".
std::string StateOf(const std::string& path) {
    if (Node::FindGlobal(path))
        return "active";
    return Node::FindGlobal(path, true) ? "inactive" : "missing";
}

void ExpectState(const ScriptValues& values, const std::string& expected) {
    const std::string& path = values.Text("PATH");
    if (const std::string state = StateOf(path); state != expected)
        throw std::runtime_error(
            fmt::format("expected node \"{}\" to be {}, it is {}", path, expected, state));
}

/// Numbers may differ by what rounding to single precision does.
bool Same(const Json& a, const Json& b) {
    if (a.is_number() && b.is_number()) {
        const double x = a.get<double>(), y = b.get<double>();
        // The tolerance is 1e-6 up to a size of 1 and grows with the numbers above it: at 1000 it
        // is 0.001. A float 0.1 read as double is off by about 1.5e-9 and passes.
        return std::abs(x - y) <= 1e-6 * std::max({1.0, std::abs(x), std::abs(y)});
    }
    // Goes into arrays and objects, so the tolerance also holds for the numbers inside, such as
    // the parts of a vector.
    if (a.is_structured() && a.type() == b.type() && a.size() == b.size())
        return std::equal(a.begin(), a.end(), b.begin(), Same);
    return a == b;
}

// Takes the first fitting component in the node's order, on inactive nodes too. Components whose
// class isn't registered are passed over.
Component& FindComponent(const std::string& path, const std::string& className) {
    const ClassInfo* wanted = Classes::Find(className);
    if (!wanted)
        throw std::runtime_error(fmt::format("there is no class \"{}\"", className));
    const Node* node = Node::FindGlobal(path, true);
    if (!node)
        throw std::runtime_error(fmt::format("there is no node \"{}\"", path));
    for (Component* component : node->Components()) {
        const ClassInfo* info = Classes::Find(typeid(*component));
        if (info && info->DerivesFrom(*wanted))
            return *component;
    }
    throw std::runtime_error(fmt::format("\"{}\" has no {}", path, className));
}

void ExpectField(const ScriptValues& values) {
    const std::string& name = values.Text("FIELD");
    const std::string& text = values.Text("VALUE");
    Component& component = FindComponent(values.Text("PATH"), values.Text("CLASS"));
    // Looked up in the component's real class, so a field of a derived class can be checked under
    // the name of its base. The class is known here, since FindComponent returns only components
    // that have one.
    const Field* field = Classes::Find(typeid(component))->FindField(name);
    if (!field)
        throw std::runtime_error(fmt::format("{} has no field \"{}\"", values.Text("CLASS"), name));
    Json value;
    field->Write(static_cast<Object*>(&component), value);
    // Text that isn't JSON doesn't throw here; it gives a value marked as discarded.
    const Json expected = Json::parse(text, nullptr, false);
    // The text is first compared as a plain string, so Hello needs no JSON quotes in the script. A
    // 5 fits the number 5 as well as the string "5".
    if (value != Json(text) && !Same(value, expected))
        throw std::runtime_error(
            fmt::format("expected {} to be {}, it is {}", name, text, value.dump()));
}

const ScriptCommand Commands[] = {
    {"wait TIME", [](const ScriptValues& v) { return After(v.Text("TIME")); }},
    {"until node PATH active [timeout TIME]",
     [](const ScriptValues& v) {
         const std::string path = v.Text("PATH");
         return Until(v, fmt::format("node \"{}\"", path),
                      [path] { return Node::FindGlobal(path) != nullptr; });
     }},
    {"until log TEXT [timeout TIME]",
     [](const ScriptValues& v) {
         const std::string text = v.Text("TEXT");
         return Until(v, fmt::format("log line \"{}\"", text),
                      [text] { return Script::Current()->FindLog(text); });
     }},
    {"resize WIDTH HEIGHT",
     [](const ScriptValues& v) {
         const int width = v.Whole("WIDTH"), height = v.Whole("HEIGHT");
         if (width < 1 || height < 1 || width > 32768 || height > 32768)
             throw std::runtime_error("no size for a picture");
         Screen::SetSize(width, height);
         // Null becomes an empty action, so the next command begins in the same frame.
         return nullptr;
     }},
    {"pause",
     [](const ScriptValues&) {
         // Frames and seconds of the script go on during the pause, so a "wait" between "pause"
         // and "resume" ends as usual.
         Runtime::Current()->SetPaused(true);
         return nullptr;
     }},
    {"resume",
     [](const ScriptValues&) {
         Runtime::Current()->SetPaused(false);
         return nullptr;
     }},
    {"low-memory",
     [](const ScriptValues&) {
         Application::LowMemory().Raise("");
         return nullptr;
     }},
    {"print TEXT",
     [](const ScriptValues& v) {
         std::puts(v.Text("TEXT").c_str());
         // Flushed at once, so a program that reads the output through a pipe sees the line while
         // this one still runs.
         std::fflush(stdout);
         return nullptr;
     }},
    {"expect node PATH active",
     [](const ScriptValues& v) {
         ExpectState(v, "active");
         return nullptr;
     }},
    {"expect node PATH inactive",
     [](const ScriptValues& v) {
         ExpectState(v, "inactive");
         return nullptr;
     }},
    {"expect node PATH missing",
     [](const ScriptValues& v) {
         ExpectState(v, "missing");
         return nullptr;
     }},
    {"expect field PATH CLASS FIELD VALUE",
     [](const ScriptValues& v) {
         ExpectField(v);
         return nullptr;
     }},
    {"expect no errors",
     [](const ScriptValues&) {
         // The log is read once at the start of each script step, so an error logged by a command
         // earlier in the same step isn't counted yet.
         if (const auto& errors = Script::Current()->Errors(); !errors.empty())
             throw std::runtime_error(
                 fmt::format("expected no errors, got {}: {}", errors.size(), errors.front()));
         return nullptr;
     }},
    {"quit",
     [](const ScriptValues&) {
         Runtime::Current()->Quit();
         // Never being done holds the queue at this line.
         return [] { return false; };  // Nothing behind it runs.
     }},
};

}  // namespace

}  // namespace Engine
