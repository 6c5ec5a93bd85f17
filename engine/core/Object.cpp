#include "engine/core/Object.h"

#include <mutex>
#include <vector>

#include "engine/core/MainThread.h"

namespace Engine {

namespace {

std::atomic<int32_t> lastId{0};
std::atomic<int> alive{0};

// Assets whose last owner died on another thread. The links stay valid when the main thread finds
// and frees such an asset before the list is emptied.
struct Released {
    std::mutex mutex;
    std::vector<ObjectLink*> links;
};

Released& ReleasedAssets() {
    static Released& released = *new Released;  // Outlives static Refs.
    return released;
}

}  // namespace

void ObjectLink::RemoveOwner() {
    if (owners.fetch_sub(1, std::memory_order_acq_rel) != 1)
        return;
    if (MainThread::IsCurrent()) {
        delete object.load();
        return;
    }
    AddHolder();
    const std::scoped_lock lock(ReleasedAssets().mutex);
    ReleasedAssets().links.push_back(this);
}

Object::Object() : id_(++lastId), link_(new ObjectLink{.object = this}) {
    ++alive;
}

Object::Object(const Object& other) : Object() {
    name_ = other.name_;
    flags_ = other.flags_;
}

Object& Object::operator=(const Object& other) {
    name_ = other.name_;
    flags_ = other.flags_;
    return *this;
}

Object::~Object() {
    Invalidate();
    link_->RemoveHolder();
    --alive;
}

void Object::Invalidate() {
    link_->object = nullptr;
}

void Object::Kill(bool) {
    delete this;
}

void Object::FreeReleased() {
    std::vector<ObjectLink*> links;
    {
        const std::scoped_lock lock(ReleasedAssets().mutex);
        links.swap(ReleasedAssets().links);
    }
    for (ObjectLink* link : links) {
        // Somebody may have found a new use for it meanwhile.
        if (link->owners == 0)
            delete link->object.load();
        link->RemoveHolder();
    }
}

int Object::AliveCount() {
    return alive;
}

Asset::Asset() {
    Link()->counted = true;
}

Asset::Asset(const Asset& other) : Object(other) {
    Link()->counted = true;
}

void Destroy(Object* object) {
    if (object)
        object->Kill(false);
}

void DestroyNow(Object* object) {
    if (object)
        object->Kill(true);
}

}  // namespace Engine
