/*
 * Rethrows the exception being handled to read its message, and asks the C++ ABI for its type.
 */
#include "foundation/texts/ExceptionText.h"

#include <cxxabi.h>

#include <cstdlib>
#include <exception>
#include <memory>

namespace Corvane {

std::string CurrentExceptionText(std::string_view between) {
    std::string message = "unknown error";
    try {
        // Needs a surrounding catch block: with no exception being handled, a bare throw calls
        // std::terminate.
        throw;
    } catch (const std::exception& error) {
        message = error.what();
    } catch (...) {
    }
    const std::type_info* type = abi::__cxa_current_exception_type();
    // The demangled name is allocated with malloc, hence std::free.
    const std::unique_ptr<char, decltype(&std::free)> name(
        type ? abi::__cxa_demangle(type->name(), nullptr, nullptr, nullptr) : nullptr, std::free);
    return message + std::string(between) + (name ? name.get() : "");
}

}  // namespace Corvane
