#pragma once

#include <cstddef>
#include <type_traits>
#include <typeinfo>
#include <utility>

#include "engine/core/Errors.h"
#include "engine/core/Object.h"
#include "engine/core/TypeName.h"

namespace Engine {

/// The handle for all objects of the layer. It reads as null as soon as its object is destroyed.
/// Nodes and components are owned by their scene: a Ref only looks. Assets live as long as a Ref
/// to them. `T` may also be an interface that the object implements.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) { Attach(object, LinkOf(object)); }
    Ref(const Ref& other) { Attach(other.object_, other.link_); }
    Ref(Ref&& other) noexcept
        : object_(std::exchange(other.object_, nullptr)),
          link_(std::exchange(other.link_, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) {
        Attach(other.Get(), other.Link());
    }
    ~Ref() { Detach(); }

    Ref& operator=(const Ref& other) { return *this = Ref(other); }
    Ref& operator=(Ref&& other) noexcept {
        std::swap(object_, other.object_);
        std::swap(link_, other.link_);
        return *this;
    }

    T* Get() const {
        return link_ && link_->object.load(std::memory_order_acquire) ? object_ : nullptr;
    }
    T* operator->() const { return &Checked(); }
    T& operator*() const { return Checked(); }
    explicit operator bool() const { return Get() != nullptr; }

    /// The same object under another type; empty when it has none such.
    template <class U>
    Ref<U> As() const {
        return Ref<U>(dynamic_cast<U*>(Get()));
    }

    ObjectLink* Link() const { return link_; }

    template <class U>
    bool operator==(const Ref<U>& other) const {
        return Get() == other.Get();
    }
    bool operator==(const T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return Get() == nullptr; }

private:
    static ObjectLink* LinkOf(T* object) {
        if (!object)
            return nullptr;
        if constexpr (std::is_convertible_v<T*, const Object*>)
            return static_cast<const Object*>(object)->Link();
        else {
            const auto* base = dynamic_cast<const Object*>(object);
            if (!base)
                throw CastError(ReadableName(typeid(*object)) + " is no object of the engine");
            return base->Link();
        }
    }

    void Attach(T* object, ObjectLink* link) {
        if (!object || !link)
            return;
        object_ = object;
        link_ = link;
        link_->AddHolder();
        if (link_->counted)
            link_->AddOwner();
    }

    void Detach() {
        if (!link_)
            return;
        ObjectLink* link = std::exchange(link_, nullptr);
        if (link->counted)
            link->RemoveOwner();
        link->RemoveHolder();
    }

    T& Checked() const {
        T* object = Get();
        if (!object)
            throw NullReferenceError("empty reference to " + ReadableName(typeid(T)));
        return *object;
    }

    T* object_ = nullptr;
    ObjectLink* link_ = nullptr;
};

/// Makes an asset; it lives as long as somebody keeps a Ref to it.
template <class T, class... A>
Ref<T> Make(A&&... arguments) {
    return Ref<T>(new T(std::forward<A>(arguments)...));
}

}  // namespace Engine
