#pragma once

#include <string>

/// What people copied last, here or in another program. Main thread.
namespace Engine::Clipboard {

std::string Get();
void Set(const std::string& text);

}  // namespace Engine::Clipboard
