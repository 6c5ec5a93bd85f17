/*
 * Hands addresses to the desktop through `xdg-open`, after checking them against a list of
 * schemes. `Open` and `OpenProgram` differ in their list and share `OpenWith`, which refuses and
 * logs what doesn't fit. Mail addresses are first cut down by `PlainMail`, so the checks see the
 * text that is really opened.
 */
#include "engine/bridge/Addresses.h"

#include <algorithm>
#include <array>
#include <span>

#include "engine/bridge/StartProgram.h"
#include "engine/core/Log.h"

namespace Engine::Android {

namespace {

constexpr const char* MailScheme = "mailto:";
constexpr std::array WebSchemes{"http://", "https://", MailScheme};
constexpr std::array ProgramSchemes{"tessarin2://", "tessarin2free://", "kelvara2://",
                                    "kelvara2free://", "kelvara2edu://"};

std::string Lowered(std::string text) {
    // `std::tolower` is undefined for negative values, which a plain char may have, hence the
    // unsigned parameter.
    std::transform(text.begin(), text.end(), text.begin(),
                   [](unsigned char letter) { return std::tolower(letter); });
    return text;
}

bool HasScheme(const std::string& whole, std::span<const char* const> schemes) {
    const std::string address = Lowered(whole);
    return std::any_of(schemes.begin(), schemes.end(),
                       [&](const char* scheme) { return address.starts_with(scheme); });
}

// Refuses spaces, control characters and 127. Bytes from 128 on pass, as they are compared
// unsigned.
bool IsPlain(const std::string& address) {
    return std::all_of(address.begin(), address.end(),
                       [](unsigned char letter) { return letter > ' ' && letter != 127; });
}

/// Some mail programs attach any file that an address names: only subject and text remain.
std::string PlainMail(const std::string& address) {
    // Without a "?" this is the end of the text: the loop is skipped and the address comes back
    // whole.
    size_t at = std::min(address.find('?'), address.size());
    std::string plain = address.substr(0, at);
    while (at < address.size()) {
        const size_t begin = at + 1;
        at = std::min(address.find('&', begin), address.size());
        const std::string part = address.substr(begin, at - begin);
        const std::string name = Lowered(part.substr(0, part.find('=')));
        // "mailto:a?attach=x&subject=Hi&body=Yo" becomes "mailto:a?subject=Hi&body=Yo": the first
        // part kept gets the "?", later ones an "&". Names are compared without decoding, so one
        // written with % escapes is dropped.
        if (name == "subject" || name == "body")
            plain += (plain.find('?') == plain.npos ? "?" : "&") + part;
    }
    return plain;
}

bool OpenWith(std::span<const char* const> schemes, const char* allowed,
              const std::string& address) {
    if (!HasScheme(address, schemes) || !IsPlain(address)) {
        // Without the rest, which may hold what is nobody's business.
        Log::Warning(std::string("Addresses: only ") + allowed + " are opened, not \"" +
                     address.substr(0, std::min<size_t>(address.find(':'), 100)) + "\"");
        return false;
    }
    // True means that the program could be started, and says nothing about what it did with the
    // address.
    return CanOpenPrograms() && StartProgram({"xdg-open", address});
}

}  // namespace

bool Addresses::Open(const std::string& address) {
    const bool isMail = HasScheme(address, std::span(&MailScheme, 1));
    return OpenWith(WebSchemes, "web and mail addresses", isMail ? PlainMail(address) : address);
}

bool Addresses::OpenProgram(const std::string& link) {
    return OpenWith(ProgramSchemes, "links of our programs", link);
}

}  // namespace Engine::Android
