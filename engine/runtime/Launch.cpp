#include "engine/runtime/Launch.h"

#include <unicode/ustring.h>

#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/runtime/Application.h"

namespace Engine {

namespace {

void Take(std::string& field, const std::string& value, bool isOwn, const std::string& expected) {
    if (isOwn) {
        field = value;
    } else if (!value.empty()) {  // Menus leave the place of a link empty when there is none.
        constexpr size_t Longest = 100;
        std::string shown = value.substr(0, Longest);
        std::ranges::replace_if(
            shown, [](unsigned char c) { return c < ' ' || c == 0x7F; }, ' ');
        Log::Warning(fmt::format("Opening without \"{}{}\": expected {}", shown,
                                 value.size() > Longest ? " …" : "", expected));
    }
}

bool IsUtf8(const std::string& text) {
    UErrorCode error = U_ZERO_ERROR;
    int32_t length;
    u_strFromUTF8(nullptr, 0, &length, text.data(), int32_t(text.size()), &error);
    return error != U_INVALID_CHAR_FOUND;
}

bool IsObject(const std::string& text) {
    try {
        return ParseJson(text).is_object();
    } catch (const FormatError&) {
        return false;
    }
}

}  // namespace

void Launch::SetLink(const std::string& value) {
    const bool isOwn = std::ranges::any_of(
        Schemes, [&](const std::string scheme) { return value.starts_with(scheme + "://"); });
    // The message bus takes no others, and a second program would open.
    Take(link, value, isOwn && IsUtf8(value),
         "a link such as kelvara2://select/typeID=2&objectID=6");
}

void Launch::SetShortcut(const std::string& value) {
    const bool isOwn = std::ranges::any_of(
        Shortcuts, [&](const char* name) { return value == Application::BundleId() + "." + name; });
    Take(shortcut, value, isOwn,
         Application::BundleId() + "." + fmt::format("{}", fmt::join(Shortcuts, "|")));
}

void Launch::SetNotification(const std::string& value) {
    Take(notification, value, IsObject(value), "what a notice of this program carries");
}

}  // namespace Engine
