#pragma once

#include <string>
#include <string_view>

/// What the program is told from outside: server addresses, keys, where files lie.
/// Looked for in this order: `Set` (the option --set NAME=VALUE), the environment variable
/// KELVARA2_SET_NAME, settings.json in the config folder, content/settings.json.
/// An empty server address means: behave as offline. Any thread.
namespace Engine::Settings {

std::string Text(std::string_view name, std::string_view missing = "");
/// A value that is no number gives an error line and `missing`.
double Number(std::string_view name, double missing = 0);
/// true, yes, on and 1; false, no, off, 0 and nothing.
bool Flag(std::string_view name, bool missing = false);

/// Goes before all other places, until the layer ends.
void Set(std::string name, std::string value);

}  // namespace Engine::Settings
