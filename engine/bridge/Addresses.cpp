#include "engine/bridge/Addresses.h"

#include <algorithm>
#include <array>

#include "engine/bridge/StartProgram.h"
#include "engine/core/Log.h"

namespace Engine::Android {

namespace {

bool HasAllowedScheme(std::string address) {
    std::transform(address.begin(), address.end(), address.begin(),
                   [](unsigned char letter) { return std::tolower(letter); });
    constexpr std::array Schemes{"http://", "https://", "mailto:"};
    return std::any_of(Schemes.begin(), Schemes.end(),
                       [&](const char* scheme) { return address.starts_with(scheme); });
}

bool IsPlain(const std::string& address) {
    return std::all_of(address.begin(), address.end(),
                       [](unsigned char letter) { return letter > ' ' && letter != 127; });
}

}  // namespace

bool Addresses::Open(const std::string& address) {
    if (!HasAllowedScheme(address) || !IsPlain(address)) {
        // Without the rest, which may hold what is nobody's business.
        Log::Warning("Addresses: only web and mail addresses are opened, not \"" +
                     address.substr(0, address.find(':')) + "\"");
        return false;
    }
    return StartProgram({"xdg-open", address});
}

}  // namespace Engine::Android
