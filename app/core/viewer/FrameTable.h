#pragma once

#include <cstddef>
#include <vector>

#include "engine/runtime/Time.h"
#include "sky/model/SkyObject.h"

namespace Corvane::Kelvara2 {

/// Remembers a value for each sky object until the next frame.
template <class T>
class FrameTable {
public:
    /// Asks `compute` at most once a frame and object; it may use the table for other objects.
    template <class Compute>
    T Get(const Sky::SkyObject& object, Compute&& compute) {
        const auto place = static_cast<size_t>(object.number);
        const int frame = Engine::Time::FrameCount();
        if (place < values_.size() && values_[place].frame == frame)
            return values_[place].value;
        const T value = compute();
        if (place >= values_.size())
            values_.resize(place + 1);
        values_[place] = {value, frame};
        return value;
    }

    void Invalidate() { values_.assign(values_.size(), {}); }

private:
    struct Entry {
        T value{};
        int frame = -1;
    };
    std::vector<Entry> values_;
};

}  // namespace Corvane::Kelvara2
