#pragma once

#include <concepts>
#include <cstdint>
#include <functional>
#include <limits>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Errors.h"
#include "engine/core/JsonForward.h"
#include "engine/core/Ref.h"

namespace Engine {

class ClassInfo;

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

    /// All members of `values` but "class" into the fields of an Object* or record.
    void ReadFields(void* owner, const ClassInfo& info, const Json& values);

    /// Runs `read`. What it throws is reported with `place` ("items", "[2]") and all places around
    /// it, and reading goes on behind it.
    template <class Action>
    void Within(std::string_view place, Action&& read) {
        const size_t length = place_.size();
        if (length > 0 && !place.empty() && !place.starts_with('['))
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

// The values of a file, without the JSON library in this header.
namespace FieldValues {
bool IsNone(const Json& value);  // null or an empty text
bool IsText(const Json& value);
bool IsObject(const Json& value);
// These throw when the value is of another kind.
bool ToBool(const Json& value);
double ToNumber(const Json& value);
int64_t ToWhole(const Json& value, int64_t smallest, uint64_t largest);
std::string ToText(const Json& value, std::string_view expected = "a text");
void ForEachItem(const Json& value, const std::function<void(const Json& item)>& action);

void Set(Json& out, bool value);
void Set(Json& out, double value);
void Set(Json& out, float value);
void SetWhole(Json& out, int64_t value);
void Set(Json& out, std::string_view value);
void SetList(Json& out);
Json& AddItem(Json& list);
void SetObject(Json& out);
Json& AddMember(Json& object, const std::string& name);
// The member "class" of an object; empty when there is none.
std::string ClassName(const Json& object);
}  // namespace FieldValues

template <>
struct FieldType<bool> {
    static void Read(bool& field, const Json& value, FieldReader&) {
        field = FieldValues::ToBool(value);
    }
    static void Copy(bool from, bool& to, const ObjectCopies&) { to = from; }
    static void Write(bool field, Json& out) { FieldValues::Set(out, field); }
};

template <std::integral V>
struct FieldType<V> {
    static void Read(V& field, const Json& value, FieldReader&) {
        field = static_cast<V>(FieldValues::ToWhole(value, std::numeric_limits<V>::min(),
                                                    std::numeric_limits<V>::max()));
    }
    static void Copy(V from, V& to, const ObjectCopies&) { to = from; }
    static void Write(V field, Json& out) {
        FieldValues::SetWhole(out, static_cast<int64_t>(field));
    }
};

template <std::floating_point V>
struct FieldType<V> {
    static void Read(V& field, const Json& value, FieldReader&) {
        field = static_cast<V>(FieldValues::ToNumber(value));
    }
    static void Copy(V from, V& to, const ObjectCopies&) { to = from; }
    static void Write(V field, Json& out) { FieldValues::Set(out, field); }
};

template <>
struct FieldType<std::string> {
    static void Read(std::string& field, const Json& value, FieldReader&) {
        field = FieldValues::ToText(value);
    }
    static void Copy(const std::string& from, std::string& to, const ObjectCopies&) { to = from; }
    static void Write(const std::string& field, Json& out) {
        FieldValues::Set(out, std::string_view(field));
    }
};

/// By name or number.
template <class V>
requires std::is_enum_v<V>
struct FieldType<V> {
    static void Read(V& field, const Json& value, FieldReader& reader) {
        if (FieldValues::IsText(value)) {
            const auto found = EnumValue<V>(FieldValues::ToText(value));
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
    static void Write(V field, Json& out) {
        const std::string_view name = EnumName(field);
        if (name.empty())
            FieldValues::SetWhole(out, static_cast<int64_t>(field));
        else
            FieldValues::Set(out, name);
    }
};

template <class T>
void ReadReference(Ref<T>& field, const Json& value, FieldReader& reader) {
    if (FieldValues::IsNone(value)) {
        field = nullptr;
        return;
    }
    const std::string path = FieldValues::ToText(value, "the path of an object");
    field = reader.Find(path, WantedType::Of<T>()).template As<T>();
}

/// Nodes, components, interfaces and assets; null or an empty text for none.
template <class T>
struct FieldType<Ref<T>> {
    static void Read(Ref<T>& field, const Json& value, FieldReader& reader) {
        ReadReference(field, value, reader);
    }
    static void Copy(const Ref<T>& from, Ref<T>& to, const ObjectCopies& copies) {
        Object* copy = copies.CopyOf(dynamic_cast<Object*>(from.Get()));
        to = copy ? Ref<T>(dynamic_cast<T*>(copy)) : from;
    }
    static void Write(const Ref<T>& field, Json& out) {
        if (const auto* object = dynamic_cast<const Object*>(field.Get()))
            FieldValues::Set(out, std::string_view(object->Name()));
    }
};

template <class V>
struct FieldType<std::vector<V>> {
    static void Read(std::vector<V>& field, const Json& value, FieldReader& reader) {
        std::vector<V> items;
        FieldValues::ForEachItem(value, [&](const Json& item) {
            V element{};
            reader.Within("[" + std::to_string(items.size()) + "]",
                          [&] { FieldType<V>::Read(element, item, reader); });
            items.push_back(std::move(element));
        });
        field = std::move(items);
    }
    static void Copy(const std::vector<V>& from, std::vector<V>& to, const ObjectCopies& copies) {
        to.clear();
        for (const auto& item : from) {
            V element{};
            FieldType<V>::Copy(item, element, copies);
            to.push_back(std::move(element));
        }
    }
    static void Write(const std::vector<V>& field, Json& out) {
        FieldValues::SetList(out);
        for (const auto& item : field)
            FieldType<V>::Write(item, FieldValues::AddItem(out));
    }
};

}  // namespace Engine
