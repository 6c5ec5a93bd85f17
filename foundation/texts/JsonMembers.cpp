/*
 * Looks up members of JSON whose shape isn't assured. The typed readers go through MemberOf, and a
 * member of the wrong kind ends as none, empty or false.
 */
#include "foundation/texts/JsonMembers.h"

namespace Corvane {

const Json* MemberOf(const Json& object, std::string_view name) {
    if (!object.is_object())
        return nullptr;
    const auto member = object.find(name);
    return member == object.end() ? nullptr : &*member;
}

std::optional<std::string> TextOf(const Json& object, std::string_view name) {
    const Json* member = MemberOf(object, name);
    return member && member->is_string() ? std::optional(member->get<std::string>()) : std::nullopt;
}

std::string TextOrEmpty(const Json& object, std::string_view name) {
    return TextOf(object, name).value_or("");
}

bool FlagOf(const Json& object, std::string_view name, bool missing) {
    const Json* member = MemberOf(object, name);
    // `missing` counts only for an absent member; true, "1" and null are present but no numbers,
    // so they give false.
    return member ? member->is_number() && member->get<double>() == 1 : missing;
}

const Json& ListOf(const Json& object, std::string_view name) {
    // Static, so that the returned reference outlives the call. A list that is found belongs to
    // `object` and lives no longer than it.
    static const Json none = Json::array();
    const Json* member = MemberOf(object, name);
    return member && member->is_array() ? *member : none;
}

}  // namespace Corvane
