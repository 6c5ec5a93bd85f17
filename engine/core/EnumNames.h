#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>

namespace Engine {

namespace Detail {

// The compiler spells the enumerator in the function's name: "… [with auto V = Colour::Red; …]",
// or "(Colour)7" when there is none.
template <auto V>
constexpr std::string_view EnumeratorName() {
    std::string_view text = __PRETTY_FUNCTION__;
    text.remove_prefix(text.find("V = ") + 4);
    text = text.substr(0, text.find_first_of(";]"));
    if (text.find('(') != text.npos || text.empty())
        return {};
    const size_t colon = text.rfind(':');
    return colon == text.npos ? text : text.substr(colon + 1);
}

// Values whose names are known: -1 to 62.
constexpr int FirstNamedValue = -1;

template <class E, int... I>
constexpr auto EnumeratorNames(std::integer_sequence<int, I...>) {
    return std::array{EnumeratorName<static_cast<E>(I + FirstNamedValue)>()...};
}

template <class E>
inline constexpr auto enumeratorNames = EnumeratorNames<E>(std::make_integer_sequence<int, 64>{});

}  // namespace Detail

/// The enumerator's name; empty when the value has none or is not between -1 and 62.
template <class E>
requires std::is_enum_v<E> std::string_view EnumName(E value) {
    const auto index = static_cast<long long>(value) - Detail::FirstNamedValue;
    const auto& names = Detail::enumeratorNames<E>;
    return index >= 0 && index < static_cast<long long>(names.size()) ? names[index]
                                                                      : std::string_view();
}

template <class E>
requires std::is_enum_v<E> std::optional<E> EnumValue(std::string_view name) {
    const auto& names = Detail::enumeratorNames<E>;
    for (size_t i = 0; !name.empty() && i < names.size(); ++i)
        if (names[i] == name)
            return static_cast<E>(static_cast<int>(i) + Detail::FirstNamedValue);
    return std::nullopt;
}

/// "Left, Center, Right", for messages.
template <class E>
requires std::is_enum_v<E> std::string EnumNameList() {
    std::string list;
    for (const std::string_view name : Detail::enumeratorNames<E>)
        if (!name.empty())
            list += (list.empty() ? "" : ", ") + std::string(name);
    return list;
}

}  // namespace Engine
