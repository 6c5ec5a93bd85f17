#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <string>

namespace Engine {

class Object;

/// What all `Ref`s to one object share. It outlives the object.
struct ObjectLink {
    std::atomic<Object*> object;  // Null once the object is destroyed.
    std::atomic<int> holders{1};  // The object itself and every Ref.
    std::atomic<int> owners{0};   // Refs that keep an asset alive.
    bool counted = false;         // Only assets are owned by their Refs.

    void AddHolder() { holders.fetch_add(1, std::memory_order_relaxed); }
    void RemoveHolder() {
        if (holders.fetch_sub(1, std::memory_order_acq_rel) == 1)
            delete this;
    }
    void AddOwner() { owners.fetch_add(1, std::memory_order_relaxed); }
    void RemoveOwner();
};

/// Root of everything that a `Ref` can point to.
class Object {
public:
    Object();
    Object(const Object& other);
    Object& operator=(const Object& other);
    virtual ~Object();

    /// Unique in this process, never used again.
    int32_t InstanceId() const { return id_; }
    virtual const std::string& Name() const { return name_; }
    virtual void SetName(std::string name) { name_ = std::move(name); }
    /// Kept for callers; without effect.
    int Flags() const { return flags_; }
    void SetFlags(int flags) { flags_ = flags; }

    ObjectLink* Link() const { return link_; }

    /// Destroys what other threads gave up since the last call. Main thread, once a frame.
    static void FreeReleased();
    /// Objects alive in this process, to find out what was left behind.
    static int AliveCount();

protected:
    /// From now on every Ref to this object reads null.
    void Invalidate();

private:
    friend void Destroy(Object* object);
    friend void DestroyNow(Object* object);
    /// `now`: inside the call instead of at the end of the frame, where the kind allows a choice.
    virtual void Kill(bool now);

    int32_t id_;
    int flags_ = 0;
    std::string name_;
    ObjectLink* link_;
};

/// Textures, materials, meshes, templates, texts, clips, fonts, bundles: made with `Make<T>(…)`,
/// owned by their Refs, freed with the last one.
class Asset : public Object {
public:
    Asset();
    Asset(const Asset& other);
    Asset& operator=(const Asset& other) = default;

    /// Runs `action` once the asset can be used without holding up the frame. Asynchronous loads
    /// report only then. Main thread.
    virtual void WhenReady(std::function<void()> action) { action(); }
};

/// Nodes and components leave at the end of the frame, assets at once. None and twice do nothing.
void Destroy(Object* object);
/// Everything leaves inside the call.
void DestroyNow(Object* object);

}  // namespace Engine
