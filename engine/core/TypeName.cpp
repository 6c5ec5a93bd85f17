/*
 * Demangles a C++ type name and turns each "::" into a dot; where demangling fails, the raw name
 * gets the same treatment.
 */
#include "engine/core/TypeName.h"

#include <cxxabi.h>

#include <cstdlib>
#include <memory>

namespace Engine {

std::string ReadableName(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> text(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    std::string name = status == 0 ? text.get() : type.name();
    for (size_t at = 0; (at = name.find("::", at)) != std::string::npos;) {
        name.erase(at, 1);
        name[at] = '.';
    }
    return name;
}

}  // namespace Engine
