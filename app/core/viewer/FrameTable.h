#pragma once

#include <cstddef>
#include <cstdint>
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
        if (frame_ != Engine::Time::FrameCount()) {
            frame_ = Engine::Time::FrameCount();
            Invalidate();
        }
        const auto place = static_cast<size_t>(object.number);
        if (place < values_.size() && values_[place].round == round_)
            return values_[place].value;
        const T value = compute();
        if (place >= values_.size())
            values_.resize(place + 1);
        values_[place] = {value, round_};
        return value;
    }

    void Invalidate() { ++round_; }

private:
    struct Entry {
        T value{};
        uint64_t round = 0;
    };
    std::vector<Entry> values_;
    uint64_t round_ = 1;
    int frame_ = -1;
};

}  // namespace Corvane::Kelvara2
