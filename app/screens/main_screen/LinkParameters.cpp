/*
 * Cuts a link into a command and its parameters, then reads ids, a date or an organization out of
 * those parameters. The parsing goes through a `Reader` that only moves forward, so a second way
 * of reading the same text needs a fresh one. Text of the wrong shape gives an empty result, or
 * zeros from `ParseSelect`; ids that are digits but don't convert throw.
 */
#include "app/screens/main_screen/LinkParameters.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <span>

#include "engine/core/Errors.h"
#include "foundation/texts/NumberOf.h"

namespace Corvane::Kelvara2::Links {

namespace {

constexpr const char* Schemes[] = {"kelvara2",  "kelvara2free",  "kelvara2edu",
                                   "tessarin2", "tessarin2free", "self"};
// `Parse` takes this many schemes from the front of the array, so the program's own ones must stay
// first.
constexpr size_t OwnSchemes = 3;

/// Takes a text from its beginning.
class Reader {
public:
    explicit Reader(std::string_view text) : text_(text) {}

    bool Take(std::string_view word) {
        if (!text_.starts_with(word))
            return false;
        text_.remove_prefix(word.size());
        return true;
    }
    template <class Belongs>
    std::string_view TakeWhile(Belongs belongs) {
        // The cast matters: the functions of <cctype> are undefined for negative values, which a
        // plain char may have in UTF-8 text.
        const auto end = std::ranges::find_if_not(
            text_, [&](char c) { return belongs(static_cast<unsigned char>(c)); });
        const std::string_view taken = text_.substr(0, end - text_.begin());
        text_.remove_prefix(taken.size());
        return taken;
    }
    std::string_view TakeDigits() {
        return TakeWhile([](int c) { return std::isdigit(c); });
    }
    bool IsAtEnd() const { return text_.empty(); }
    std::string_view Rest() const { return text_; }

private:
    std::string_view text_;
};

int64_t IdOf(std::string_view digits) {
    if (const auto number = NumberOf<int64_t>(digits))
        return *number;
    // Only the first 30 digits go into the message, as a link can hold any number of them.
    throw Engine::ArgumentError("no object has the number " + std::string(digits.substr(0, 30)) +
                                " …");
}

/// "typeID=2&objectID=6", and then the end or one more value, whose name `reader` still holds.
std::optional<Object> TakeIds(Reader& reader) {
    if (!reader.Take("typeID="))
        return std::nullopt;
    const std::string_view typeID = reader.TakeDigits();
    if (typeID.empty() || !reader.Take("&objectID="))
        return std::nullopt;
    const std::string_view objectID = reader.TakeDigits();
    if (objectID.empty())
        return std::nullopt;
    return Object{IdOf(typeID), IdOf(objectID), "", 0};
}

/// Digits with at most one point; 0 without any.
double TakeDate(Reader& reader) {
    std::string date(reader.TakeDigits());
    if (reader.Take("."))
        date += "." + std::string(reader.TakeDigits());
    // Stays 0 when there is nothing to convert. "2460409.26" is put together from "2460409", "."
    // and "26"; from_chars reads it the same way in every locale.
    double jd = 0;
    std::from_chars(date.data(), date.data() + date.size(), jd);
    return jd;
}

}  // namespace

std::optional<Command> Parse(std::string_view link, bool withSisters) {
    const size_t end = link.find("://");
    const std::span known(Schemes, withSisters ? std::size(Schemes) : OwnSchemes);
    if (end == std::string_view::npos || !std::ranges::count(known, link.substr(0, end)))
        return std::nullopt;
    Reader reader(link.substr(end + 3));
    Command command{std::string(reader.TakeWhile([](int c) { return std::isalpha(c); })), ""};
    // "select" and "select/" both pass, with empty parameters; "select?x" doesn't, because the
    // name must be followed by a slash or by nothing.
    if (command.name.empty() || !(reader.IsAtEnd() || reader.Take("/")))
        return std::nullopt;
    command.parameters = reader.Rest();
    return command;
}

Object ParseSelect(std::string_view parameters) {
    Reader reader(parameters);
    // At the end of the text `TakeDate` finds no digits and leaves 0. Ids followed by anything
    // other than "&jd=" don't count as an object here.
    if (auto object = TakeIds(reader); object && (reader.IsAtEnd() || reader.Take("&jd="))) {
        object->jd = TakeDate(reader);
        return *object;
    }
    Reader onlyDate(parameters);
    return {0, 0, "", onlyDate.Take("jd=") ? TakeDate(onlyDate) : 0};
}

std::optional<Object> ParseLock(std::string_view parameters) {
    Reader reader(parameters);
    auto object = TakeIds(reader);
    if (!object || !(reader.IsAtEnd() || reader.Take("&org=")))
        return std::nullopt;
    // Ends at the first character that isn't a letter, a digit or an underscore; what follows is
    // ignored.
    object->organization = reader.TakeWhile([](int c) { return std::isalnum(c) || c == '_'; });
    return object;
}

}  // namespace Corvane::Kelvara2::Links
