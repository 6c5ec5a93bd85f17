#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/core/Object.h"
#include "engine/core/ValueFields.h"

/// Stands inside every class that files or services make by name:
///
///     class Belt : public BaseSurface {
///         ENGINE_CLASS(Belt)
///     public: …
///
/// and in its source file, where `Describe` names what files may set:
///
///     ENGINE_REGISTER(Corvane::Sky::Vexa::Belt, "Corvane.Sky.Vexa.Belt")
///     void Belt::Describe(ClassBuilder<Belt>& c) {
///         c.FrameOrder(-670);
///         c.Field("RenderQueue", &Belt::RenderQueue).Field("_count", &Belt::count_);
///     }
///
/// Order numbers and fields of a base class with ENGINE_CLASS are inherited. Components derive
/// from Component, objects that only hold fields from DataAsset, other classes from Object;
/// structs of fields need no base.
#define ENGINE_CLASS(Class)                                                                  \
    friend struct ::Engine::ClassAccess;                                                     \
    template <class Derived>                                                                 \
    requires(!std::is_same_v<Derived, Class>) friend std::type_identity<Class> EngineBaseOf( \
        Class*, std::type_identity<Derived>) {                                               \
        return {};                                                                           \
    }                                                                                        \
    static void Describe(::Engine::ClassBuilder<Class>& c);

#define ENGINE_REGISTER(Class, fullName)                                          \
    [[maybe_unused]] static const ::Engine::ClassRegistration<Class> ENGINE_JOIN( \
        engineClass, __COUNTER__){fullName};
#define ENGINE_JOIN(a, b) ENGINE_JOIN_(a, b)
#define ENGINE_JOIN_(a, b) a##b

namespace Engine {

class Component;
template <class T>
class ClassBuilder;

/// An object that only holds fields, made by name or loaded from a ".asset.json" file.
class DataAsset : public Asset {};

/// A named value that files set and that copies take over. `owner` is an Object*, or the record.
class Field {
public:
    explicit Field(std::string name) : name_(std::move(name)) {}
    virtual ~Field() = default;

    const std::string& Name() const { return name_; }
    virtual void Read(void* owner, const Json& value, FieldReader& reader) const = 0;
    virtual void Copy(const void* from, void* to, const ObjectCopies& copies) const = 0;
    virtual void Write(const void* owner, Json& out) const = 0;

private:
    std::string name_;
};

enum class ClassKind {
    Component,
    Service,  ///< has one instance, which it makes itself; may be a component too
    DataAsset,
    Plain,
    Record  ///< a struct used as the type of a field
};

/// All that is known about a registered class.
class ClassInfo {
public:
    using BuildFunction = void (*)(ClassInfo&);

    ClassInfo(std::string fullName, std::type_index type, ClassKind kind, Object* (*make)(),
              BuildFunction build);

    /// "Corvane.Sky.Vexa.Belt"
    const std::string& FullName() const { return fullName_; }
    std::type_index Type() const { return type_; }
    ClassKind Kind() const { return Built().instance_ ? ClassKind::Service : kind_; }
    bool IsComponent() const { return kind_ == ClassKind::Component; }

    /// The nearest registered base class, or null.
    const ClassInfo* Base() const { return Built().base_; }
    bool DerivesFrom(const ClassInfo& other) const;

    /// False for abstract classes and those without a constructor without arguments.
    bool CanMake() const { return make_ != nullptr; }
    /// A new object, with its defaults. The caller owns it: a component goes to a node, an asset
    /// into a Ref. Throws ArgumentError when CanMake() is false, else what the constructor throws.
    Object* Make() const;
    /// The one instance of a service; null when it is gone or the class is no service.
    Object* Instance() const { return Built().instance_ ? Built().instance_() : nullptr; }

    /// For OnCreate and OnStart within one scene or template; lower first.
    int SetupOrder() const { return Built().setupOrder_; }
    /// For OnFrame and OnLateFrame; lower first.
    int FrameOrder() const { return Built().frameOrder_; }

    /// Those of the base classes first.
    const std::vector<std::shared_ptr<const Field>>& Fields() const { return Built().fields_; }
    const Field* FindField(std::string_view name) const;

private:
    template <class T>
    friend class ClassBuilder;
    template <class T>
    friend struct ClassRegistration;

    // Described at the first question: static objects come to life in no known order.
    const ClassInfo& Built() const;
    void Inherit(std::type_index base);
    void AddField(std::shared_ptr<const Field> field);

    std::string fullName_;
    std::type_index type_;
    ClassKind kind_;
    Object* (*make_)();
    BuildFunction build_;
    mutable std::once_flag built_;
    const ClassInfo* base_ = nullptr;
    std::function<Object*()> instance_;
    int setupOrder_ = 0;
    int frameOrder_ = 0;
    std::vector<std::shared_ptr<const Field>> fields_;
};

/// The registry of all classes in the program. Any thread.
namespace Classes {

/// By full name; what follows a comma (a library's name) doesn't count. Null when unknown.
const ClassInfo* Find(std::string_view fullName);
const ClassInfo* Find(std::type_index type);
std::vector<const ClassInfo*> All();
/// The full name; for a class that isn't registered the one in C++, with dots.
std::string NameOf(const std::type_info& type);

void Add(std::unique_ptr<ClassInfo> info);

}  // namespace Classes

struct ClassAccess {
    template <class T>
    static void Describe(ClassBuilder<T>& c) {
        T::Describe(c);
    }
    template <class T>
    static Object* Make() {
        if constexpr (std::is_base_of_v<Component, T>)
            return PrepareComponent(new T());
        else
            return new T();
    }
    template <class T>
    static constexpr bool HasBase = requires {
        EngineBaseOf(static_cast<T*>(nullptr), std::type_identity<T>{});
    };
    template <class T>
    static std::type_index BaseOf() {
        using Base = decltype(EngineBaseOf(static_cast<T*>(nullptr), std::type_identity<T>{}));
        return typeid(typename Base::type);
    }
};

namespace Classes {

/// The class T, or the nearest registered one that it derives from; null when there is none.
template <class T>
const ClassInfo* Nearest() {
    static const ClassInfo* const nearest = [] {
        const ClassInfo* info = Find(typeid(T));
        if constexpr (ClassAccess::HasBase<T>)
            return info ? info : Find(ClassAccess::BaseOf<T>());
        return info;
    }();
    return nearest;
}

}  // namespace Classes

/// Collects what `Describe` says about the class T.
template <class T>
class ClassBuilder {
public:
    explicit ClassBuilder(ClassInfo& info) : info_(info) {}

    ClassBuilder& SetupOrder(int number) {
        info_.setupOrder_ = number;
        return *this;
    }
    ClassBuilder& FrameOrder(int number) {
        info_.frameOrder_ = number;
        return *this;
    }
    /// Makes T a single-instance service: `instance` finds or makes the one object.
    ClassBuilder& Instance(std::function<Object*()> instance) {
        info_.instance_ = std::move(instance);
        return *this;
    }

    template <class V, class C>
    requires std::is_base_of_v<C, T> ClassBuilder& Field(std::string name, V C::*member) {
        return Add<V>(
            std::move(name), [member](const T& owner) -> const V& { return owner.*member; },
            [member](T& owner) -> V& { return owner.*member; });
    }

    /// For values that do more than lie there.
    template <class R, class C, class A, class D>
    requires std::is_base_of_v<C, T> && std::is_base_of_v<D, T> ClassBuilder& Field(
        std::string name, R (C::*get)() const, void (D::*set)(A)) {
        using V = std::remove_cvref_t<A>;
        return AddProperty<V>(
            std::move(name), [get](const T& owner) -> V { return (owner.*get)(); },
            [set](T& owner, V value) { (owner.*set)(std::move(value)); });
    }

    /// Only for files: copies of a live object can't take over a value that nobody can read.
    template <class A, class C>
    requires std::is_base_of_v<C, T> ClassBuilder& Field(std::string name, void (C::*set)(A)) {
        using V = std::remove_cvref_t<A>;
        return AddProperty<V>(std::move(name), nullptr,
                              [set](T& owner, V value) { (owner.*set)(std::move(value)); });
    }

private:
    static T& Owner(void* owner) {
        if constexpr (std::is_base_of_v<Object, T>)
            return static_cast<T&>(*static_cast<Object*>(owner));
        else
            return *static_cast<T*>(owner);
    }
    static const T& Owner(const void* owner) { return Owner(const_cast<void*>(owner)); }

    template <class V, class Get, class Change>
    ClassBuilder& Add(std::string name, Get get, Change change) {
        struct Member : Engine::Field {
            Member(std::string name, Get get, Change change)
                : Engine::Field(std::move(name)), get(get), change(change) {}
            void Read(void* owner, const Json& value, FieldReader& reader) const override {
                FieldType<V>::Read(change(Owner(owner)), value, reader);
            }
            void Copy(const void* from, void* to, const ObjectCopies& copies) const override {
                FieldType<V>::Copy(get(Owner(from)), change(Owner(to)), copies);
            }
            void Write(const void* owner, Json& out) const override {
                FieldType<V>::Write(get(Owner(owner)), out);
            }
            Get get;
            Change change;
        };
        info_.AddField(std::make_shared<Member>(std::move(name), get, change));
        return *this;
    }

    template <class V>
    ClassBuilder& AddProperty(std::string name, std::function<V(const T&)> get,
                              std::function<void(T&, V)> set) {
        struct Property : Engine::Field {
            Property(std::string name, std::function<V(const T&)> get,
                     std::function<void(T&, V)> set)
                : Engine::Field(std::move(name)), get(std::move(get)), set(std::move(set)) {}
            void Read(void* owner, const Json& value, FieldReader& reader) const override {
                V read = get ? get(Owner(owner)) : V{};
                FieldType<V>::Read(read, value, reader);
                set(Owner(owner), std::move(read));
            }
            void Copy(const void* from, void* to, const ObjectCopies& copies) const override {
                if (!get)
                    return;
                V copy{};
                FieldType<V>::Copy(get(Owner(from)), copy, copies);
                set(Owner(to), std::move(copy));
            }
            void Write(const void* owner, Json& out) const override {
                if (get)
                    FieldType<V>::Write(get(Owner(owner)), out);
            }
            std::function<V(const T&)> get;
            std::function<void(T&, V)> set;
        };
        info_.AddField(std::make_shared<Property>(std::move(name), std::move(get), std::move(set)));
        return *this;
    }

    ClassInfo& info_;
};

/// Data assets may also be written down in the field itself.
template <std::derived_from<DataAsset> T>
struct FieldType<Ref<T>> {
    static void Read(Ref<T>& field, const Json& value, FieldReader& reader) {
        if (!FieldValues::IsObject(value)) {
            ReadReference(field, value, reader);
            return;
        }
        const std::string name = FieldValues::ClassName(value);
        const ClassInfo* info = name.empty() ? Classes::Find(typeid(T)) : Classes::Find(name);
        if (!info || info->Kind() != ClassKind::DataAsset)
            ThrowUnexpected("the fields of a " + Classes::NameOf(typeid(T)), value);
        const Ref<Object> made(info->Make());
        reader.ReadFields(made.Get(), *info, value);
        field = made.template As<T>();
    }
    static void Copy(const Ref<T>& from, Ref<T>& to, const ObjectCopies&) { to = from; }
    static void Write(const Ref<T>& field, Json& out) {
        if (field)
            FieldValues::Set(out, std::string_view(field->Name()));
    }
};

/// A static object that ENGINE_REGISTER makes.
template <class T>
struct ClassRegistration {
    explicit ClassRegistration(std::string fullName) {
        Object* (*make)() = nullptr;
        if constexpr (std::is_base_of_v<Object, T> && std::is_default_constructible_v<T>)
            make = &ClassAccess::Make<T>;
        Classes::Add(
            std::make_unique<ClassInfo>(std::move(fullName), typeid(T), KindOf(), make, &Build));
    }

private:
    static constexpr ClassKind KindOf() {
        if constexpr (std::is_base_of_v<Component, T>)
            return ClassKind::Component;
        else if constexpr (std::is_base_of_v<DataAsset, T>)
            return ClassKind::DataAsset;
        else if constexpr (std::is_base_of_v<Object, T>)
            return ClassKind::Plain;
        else
            return ClassKind::Record;
    }
    static void Build(ClassInfo& info) {
        if constexpr (ClassAccess::HasBase<T>)
            info.Inherit(ClassAccess::BaseOf<T>());
        ClassBuilder<T> builder(info);
        ClassAccess::Describe(builder);
    }
};

template <class V>
concept Record = std::is_class_v<V> && !std::is_base_of_v<Object, V> && !FileValue<V>;

/// A struct with ENGINE_CLASS and ENGINE_REGISTER: an object with its fields as members.
template <Record V>
struct FieldType<V> {
    static void Read(V& record, const Json& value, FieldReader& reader) {
        reader.ReadFields(&record, Info(), value);
    }
    static void Copy(const V& from, V& to, const ObjectCopies& copies) {
        for (const auto& field : Info().Fields())
            field->Copy(&from, &to, copies);
    }
    static void Write(const V& record, Json& out) {
        FieldValues::SetObject(out);
        for (const auto& field : Info().Fields())
            field->Write(&record, FieldValues::AddMember(out, field->Name()));
    }

private:
    static const ClassInfo& Info() {
        const ClassInfo* info = Classes::Find(typeid(V));
        if (!info)
            throw FormatError(std::string(typeid(V).name()) + " is not registered");
        return *info;
    }
};

}  // namespace Engine
