#pragma once

#include <cmath>
#include <concepts>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Errors.h"
#include "engine/core/Json.h"
#include "engine/core/Ref.h"

namespace Engine {

/// The type of object that somebody asks for: a class, a base class or an interface.
struct WantedType {
    const std::type_info& type;
    bool isAsset;
    bool (*fits)(const Object&);

    template <class T>
    static WantedType Of() {
        return {typeid(T), std::is_base_of_v<Asset, T>,
                [](const Object& object) { return dynamic_cast<const T*>(&object) != nullptr; }};
    }
};

/// Follows the fields of one file: knows what its texts refer to, and whom to tell about faults.
class FieldReader {
public:
    virtual ~FieldReader() = default;

    /// The object of this type behind `text`. Throws FormatError when there is none.
    virtual Ref<Object> Find(const std::string& text, const WantedType& wanted) = 0;

    /// Runs `read`. What it throws is reported with `place` ("items", "[2]") and all places around
    /// it, and reading goes on behind it.
    template <class Action>
    void Within(std::string_view place, Action&& read) {
        const size_t length = place_.size();
        if (length > 0 && !place.starts_with('['))
            place_ += '.';
        place_ += place;
        try {
            read();
        } catch (const std::exception& fault) {
            Report(place_, fault.what());
        }
        place_.resize(length);
    }

protected:
    virtual void Report(const std::string& place, const std::string& fault) = 0;

private:
    std::string place_;
};

/// Where the copies of a node tree are, so that references inside the tree end inside its copy.
class ObjectCopies {
public:
    virtual ~ObjectCopies() = default;
    /// Null for what was not copied.
    virtual Object* CopyOf(const Object* original) const = 0;
};

/// What a field's type can do: Read from a file, Copy between objects, Write for people.
/// Specialise it to make fields of a further type possible.
template <class V>
struct FieldType;

[[noreturn]] void ThrowUnexpected(std::string_view expected, const Json& value);

template <>
struct FieldType<bool> {
    static void Read(bool& field, const Json& value, FieldReader&) {
        if (!value.is_boolean())
            ThrowUnexpected("true or false", value);
        field = value.get<bool>();
    }
    static void Copy(bool from, bool& to, const ObjectCopies&) { to = from; }
    static Json Write(bool field) { return field; }
};

template <std::integral V>
struct FieldType<V> {
    static void Read(V& field, const Json& value, FieldReader&) {
        const double number = value.is_number() ? value.get<double>() : std::nan("");
        if (!(number == std::floor(number) &&
              number >= static_cast<double>(std::numeric_limits<V>::min()) &&
              number <= static_cast<double>(std::numeric_limits<V>::max())))
            ThrowUnexpected("a whole number", value);
        field = value.get<V>();
    }
    static void Copy(V from, V& to, const ObjectCopies&) { to = from; }
    static Json Write(V field) { return field; }
};

template <std::floating_point V>
struct FieldType<V> {
    static void Read(V& field, const Json& value, FieldReader&) {
        if (!value.is_number())
            ThrowUnexpected("a number", value);
        field = value.get<V>();
    }
    static void Copy(V from, V& to, const ObjectCopies&) { to = from; }
    static Json Write(V field) { return field; }
};

template <>
struct FieldType<std::string> {
    static void Read(std::string& field, const Json& value, FieldReader&) {
        if (!value.is_string())
            ThrowUnexpected("a text", value);
        field = value.get<std::string>();
    }
    static void Copy(const std::string& from, std::string& to, const ObjectCopies&) { to = from; }
    static Json Write(const std::string& field) { return field; }
};

/// By name or number.
template <class V>
requires std::is_enum_v<V>
struct FieldType<V> {
    static void Read(V& field, const Json& value, FieldReader& reader) {
        if (value.is_string()) {
            const auto found = EnumValue<V>(value.get<std::string>());
            if (!found)
                ThrowUnexpected("one of " + EnumNameList<V>(), value);
            field = *found;
            return;
        }
        std::underlying_type_t<V> number{};
        FieldType<std::underlying_type_t<V>>::Read(number, value, reader);
        field = static_cast<V>(number);
    }
    static void Copy(V from, V& to, const ObjectCopies&) { to = from; }
    static Json Write(V field) {
        const std::string_view name = EnumName(field);
        return name.empty() ? Json(static_cast<std::underlying_type_t<V>>(field)) : Json(name);
    }
};

/// Nodes, components, interfaces and assets; null or an empty text for none.
template <class T>
struct FieldType<Ref<T>> {
    static void Read(Ref<T>& field, const Json& value, FieldReader& reader) {
        if (value.is_null() || value == "") {
            field = nullptr;
            return;
        }
        if (!value.is_string())
            ThrowUnexpected("the path of an object", value);
        field = reader.Find(value.get<std::string>(), WantedType::Of<T>()).template As<T>();
    }
    static void Copy(const Ref<T>& from, Ref<T>& to, const ObjectCopies& copies) {
        Object* copy = copies.CopyOf(dynamic_cast<Object*>(from.Get()));
        to = copy ? Ref<T>(dynamic_cast<T*>(copy)) : from;
    }
    static Json Write(const Ref<T>& field) {
        const auto* object = dynamic_cast<const Object*>(field.Get());
        return object ? Json(object->Name()) : Json();
    }
};

template <class V>
struct FieldType<std::vector<V>> {
    static void Read(std::vector<V>& field, const Json& value, FieldReader& reader) {
        if (!value.is_array())
            ThrowUnexpected("a list", value);
        field.clear();
        for (const Json& item : value) {
            V element{};
            reader.Within("[" + std::to_string(field.size()) + "]",
                          [&] { FieldType<V>::Read(element, item, reader); });
            field.push_back(std::move(element));
        }
    }
    static void Copy(const std::vector<V>& from, std::vector<V>& to, const ObjectCopies& copies) {
        to.clear();
        for (const auto& item : from) {
            V element{};
            FieldType<V>::Copy(item, element, copies);
            to.push_back(std::move(element));
        }
    }
    static Json Write(const std::vector<V>& field) {
        Json list = Json::array();
        for (const auto& item : field)
            list.push_back(FieldType<V>::Write(item));
        return list;
    }
};

}  // namespace Engine
