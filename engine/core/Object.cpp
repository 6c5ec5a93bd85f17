#include "engine/core/Object.h"

#include <mutex>
#include <utility>
#include <vector>

#include "engine/core/MainThread.h"

namespace Engine {

namespace {

std::atomic<int32_t> lastId{0};
std::atomic<int> alive{0};

// Assets whose last owner died on another thread.
struct Released {
    std::mutex mutex;
    std::vector<Object*> objects;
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
    if (Object* last = object.load()) {
        const std::scoped_lock lock(ReleasedAssets().mutex);
        ReleasedAssets().objects.push_back(last);
    }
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
    std::vector<Object*> objects;
    {
        const std::scoped_lock lock(ReleasedAssets().mutex);
        objects.swap(ReleasedAssets().objects);
    }
    for (Object* object : objects)
        delete object;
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
