#pragma once

#include <string>
#include <typeinfo>

namespace Engine {

/// "Corvane.Sky.SkyObject": a C++ name as people read it, for messages.
std::string ReadableName(const std::type_info& type);

}  // namespace Engine
