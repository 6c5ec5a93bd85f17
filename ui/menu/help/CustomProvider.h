#pragma once

#include <string>
#include <vector>

#include "ui/menu/SectionDescription.h"

/// Pages of the menu that are made of whole string tables: those whose names begin with "HOWTO",
/// and the glossary. The keys are numbered from 1 without a gap. Main thread.
namespace Corvane::CustomProvider {

bool Supports(const std::string& listName);
/// No section for any other name.
std::vector<Interface::Menu::SectionDescription> CreateList(
    const std::string& listName, Interface::Menu::IMenuController& controller,
    Interface::Menu::IMenuBuilder& builder, Engine::Node* parent);

}  // namespace Corvane::CustomProvider
