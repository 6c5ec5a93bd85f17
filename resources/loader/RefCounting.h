#pragma once

#include <fmt/format.h>

#include <cstdint>
#include <limits>
#include <map>
#include <memory>
#include <string>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

namespace Corvane {

inline const std::string& TextOf(const std::string& id) {
    return id;
}

template <class T>
const void* IdentityOf(const std::shared_ptr<T>& object) {
    return object.get();
}
/// The same before and after the object is destroyed.
template <class T>
const void* IdentityOf(const Engine::Ref<T>& object) {
    return object.Link();
}

/// Objects by an id, each with the number of those who use it. An object is there exactly while its
/// number is 1 or more. Main thread.
template <class Id, class Obj>
class IdentifiedRefCounting {
public:
    /// The answer to questions without an id or object.
    static constexpr int32_t NoCount = std::numeric_limits<int32_t>::min();

    Obj GetCachedObj(const Id& id) const {
        const auto entry = entries_.find(id);
        return entry == entries_.end() ? Obj() : entry->second.object;
    }

    /// The new number. Only the first call for an id stores the object.
    int32_t IncrementRefCount(const Id& id, const Obj& object) {
        if (id == Id())
            return NoCount;
        auto entry = entries_.find(id);
        if (entry == entries_.end()) {
            if (!object) {
                Engine::Log::Error(
                    "IdentifiedRefCounting.IncrementRefCount: null obj for the first ref "
                    "increment: " +
                    TextOf(id));
                return 0;
            }
            entry = entries_.emplace(id, Entry{object, 0}).first;
            ids_[IdentityOf(object)] = id;
        }
        return ++entry->second.count;
    }

    int32_t DecrementRefCount(const Obj& object) {
        const auto id = ids_.find(IdentityOf(object));
        return id == ids_.end() ? NoCount : DecrementRefCountOf(Id(id->second));
    }

    int32_t DecrementRefCountOf(const Id& id) {
        if (id == Id())
            return NoCount;
        const auto entry = entries_.find(id);
        if (entry == entries_.end()) {
            Engine::Log::Error(
                "IdentifiedRefCounting.DecrementRefCount: ref count is already 0 for " +
                TextOf(id));
            return 0;
        }
        const int32_t count = --entry->second.count;
        if (count == 0) {
            // The object goes last: its end may come back here.
            const Obj last = entry->second.object;
            ids_.erase(IdentityOf(last));
            entries_.erase(entry);
        }
        return count;
    }

private:
    struct Entry {
        Obj object;
        int32_t count;
    };

    std::map<Id, Entry> entries_;
    std::map<const void*, Id> ids_;
};

/// Objects with the number of those who use them. Main thread.
template <class Obj>
class RefCounting {
public:
    static constexpr int32_t NoCount = std::numeric_limits<int32_t>::min();

    /// The new number.
    int32_t IncrementRefCount(const Obj& object) {
        if (!object)
            return NoCount;
        return ++counts_.try_emplace(IdentityOf(object), Entry{object, 0}).first->second.count;
    }

    int32_t DecrementRefCount(const Obj& object) {
        if (!object)
            return NoCount;
        const auto entry = counts_.find(IdentityOf(object));
        if (entry == counts_.end()) {
            Engine::Log::Error(
                fmt::format("RefCounting.DecrementRefCount: ref count is already 0 for {}",
                            IdentityOf(object)));
            return 0;
        }
        const int32_t count = --entry->second.count;
        if (count == 0)
            counts_.erase(entry);
        return count;
    }

private:
    struct Entry {
        Obj object;
        int32_t count;
    };

    std::map<const void*, Entry> counts_;
};

}  // namespace Corvane
