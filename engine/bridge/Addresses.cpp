#include "engine/bridge/Addresses.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/bridge/StartProgram.h"
#include "engine/core/Log.h"

namespace Engine::Android {

namespace {

constexpr std::array WebSchemes{"http://", "https://", "mailto:"};
constexpr std::array ProgramSchemes{"tessarin2://", "tessarin2free://", "kelvara2://",
                                    "kelvara2free://", "kelvara2edu://"};

bool HasScheme(std::string address, std::span<const char* const> schemes) {
    std::transform(address.begin(), address.end(), address.begin(),
                   [](unsigned char letter) { return std::tolower(letter); });
    return std::any_of(schemes.begin(), schemes.end(),
                       [&](const char* scheme) { return address.starts_with(scheme); });
}

bool IsPlain(const std::string& address) {
    return std::all_of(address.begin(), address.end(),
                       [](unsigned char letter) { return letter > ' ' && letter != 127; });
}

bool OpenWith(std::span<const char* const> schemes, const char* allowed,
              const std::string& address) {
    if (!HasScheme(address, schemes) || !IsPlain(address)) {
        // Without the rest, which may hold what is nobody's business.
        Log::Warning(std::string("Addresses: only ") + allowed + " are opened, not \"" +
                     address.substr(0, std::min<size_t>(address.find(':'), 100)) + "\"");
        return false;
    }
    return StartProgram({"xdg-open", address});
}

}  // namespace

bool Addresses::Open(const std::string& address) {
    return OpenWith(WebSchemes, "web and mail addresses", address);
}

bool Addresses::OpenProgram(const std::string& link) {
    return OpenWith(ProgramSchemes, "links of our programs", link);
}

}  // namespace Engine::Android
