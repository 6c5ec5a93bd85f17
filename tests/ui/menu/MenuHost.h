/*
 * Plays the part of the program behind a menu, so that a test needs no real settings. What a row
 * asks for comes from the maps or from fixed answers, while clicks, plain actions and changed
 * values are added to calls as text, in order of arrival. Tests fill the maps and empty calls
 * themselves.
 */
#pragma once

#include <fmt/format.h>

#include <map>
#include <string>
#include <vector>

#include "ui/menu/IMenuController.h"

/// Holds any setting, and writes down what rows tell it.
struct MenuHost : Corvane::Interface::Menu::IMenuController {
    std::vector<std::string> calls;
    std::map<std::string, bool> booleans;
    std::map<std::string, std::string> strings;
    // Both hold the exception, because operator[] adds an unknown name as false: a row that no
    // test has mentioned is visible and enabled.
    std::map<std::string, bool> hidden, disabled;
    Engine::Event<> orientationChanged;

    Engine::Event<>& OrientationChanged() override { return orientationChanged; }
    bool IsItemEnabled(const std::string& name) override { return !disabled[name]; }
    bool IsItemVisible(const std::string& name) override { return !hidden[name]; }
    std::optional<bool> ItemHasSeparator(const std::string&) override { return std::nullopt; }
    void PlayClick() override { calls.push_back("click"); }
    void PerformAction(const std::string& name,
                       const std::optional<std::string>& parameter) override {
        // A missing parameter is written as "null", so that its absence can be compared as text
        // too.
        calls.push_back(name + " " + parameter.value_or("null"));
    }
    bool PerformResultAction(const std::string&, const std::string&) override { return true; }
    bool GetBoolean(const std::string& name) override { return booleans[name]; }
    void SetBoolean(const std::string& name, bool value) override {
        booleans[name] = value;
        calls.push_back(name + (value ? " on" : " off"));
    }
    std::string GetString(const std::string& name) override { return strings[name]; }
    void SetString(const std::string& name, const std::string& value) override {
        strings[name] = value;
        calls.push_back(name + " is " + value);
    }
    float GetFloat(const std::string&) override { return 0.25f; }
    void SetFloat(const std::string& name, float value) override {
        // Noted but not kept: GetFloat goes on answering 0.25. A whole number is written without a
        // fraction, so 1 gives "Volume is 1".
        calls.push_back(fmt::format("{} is {}", name, value));
    }
    Corvane::FloatRange GetFloatRange(const std::string&) override { return {}; }
    void SetFloatRange(const std::string& name, const Corvane::FloatRange& value) override {
        calls.push_back(fmt::format("{} from {}", name, value.Low()));
    }
    float DefaultItemHeight() const override { return 48; }
    float DefaultSectionHeaderHeight() const override { return 0; }
    bool UseDefaultRootTitleBar() const override { return true; }
    std::string GetMenuSectionHeaderPath() const override { return "Header"; }
};
