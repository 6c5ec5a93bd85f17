#include <cmath>

#include "engine/core/Fields.h"
#include "engine/core/Json.h"

namespace Engine::FieldValues {

bool IsNone(const Json& value) {
    return value.is_null() || value == "";
}

bool IsText(const Json& value) {
    return value.is_string();
}

bool IsObject(const Json& value) {
    return value.is_object();
}

bool ToBool(const Json& value) {
    if (!value.is_boolean())
        ThrowUnexpected("true or false", value);
    return value.get<bool>();
}

double ToNumber(const Json& value) {
    if (!value.is_number())
        ThrowUnexpected("a number", value);
    return value.get<double>();
}

int64_t ToWhole(const Json& value, int64_t smallest, uint64_t largest) {
    const double number = value.is_number() ? value.get<double>() : std::nan("");
    if (!(number == std::floor(number) && number >= static_cast<double>(smallest) &&
          number <= static_cast<double>(largest)))
        ThrowUnexpected("a whole number", value);
    return value.get<int64_t>();
}

std::string ToText(const Json& value, std::string_view expected) {
    if (!value.is_string())
        ThrowUnexpected(expected, value);
    return value.get<std::string>();
}

void ForEachItem(const Json& value, const std::function<void(const Json&)>& action) {
    if (!value.is_array())
        ThrowUnexpected("a list", value);
    for (const Json& item : value)
        action(item);
}

std::string ClassName(const Json& object) {
    const auto name = object.find("class");
    return name != object.end() && name->is_string() ? name->get<std::string>() : "";
}

void Set(Json& out, bool value) {
    out = value;
}

void Set(Json& out, double value) {
    out = value;
}

void Set(Json& out, float value) {
    out = value;
}

void SetWhole(Json& out, int64_t value) {
    out = value;
}

void Set(Json& out, std::string_view value) {
    out = value;
}

void SetList(Json& out) {
    out = Json::array();
}

Json& AddItem(Json& list) {
    list.push_back(nullptr);
    return list.back();
}

void SetObject(Json& out) {
    out = Json::object();
}

Json& AddMember(Json& object, const std::string& name) {
    return object[name];
}

}  // namespace Engine::FieldValues
