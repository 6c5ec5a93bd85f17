#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "engine/core/Errors.h"

namespace Corvane::MathLib {

/// A queue with two ends whose elements keep their index while others come and go at either end:
/// the window of a line of samples moves along without renumbering.
template <class T>
class IndexedDeque {
public:
    int Count() const { return static_cast<int>(deque_.size()); }
    int32_t FirstIndex() const { return firstIndex_; }
    void SetFirstIndex(int32_t index) { firstIndex_ = index; }
    int32_t LastIndex() const { return firstIndex_ + Count() - 1; }

    const T& operator[](int32_t index) const {
        if (index < firstIndex_ || index > LastIndex())
            throw Engine::IndexError(
                "IndexedDeque: expected an index from " + std::to_string(firstIndex_) + " to " +
                std::to_string(LastIndex()) + ", got " + std::to_string(index));
        return deque_[static_cast<size_t>(index - firstIndex_)];
    }

    const T& First() const {
        RefuseEmpty();
        return deque_.front();
    }
    const T& Last() const {
        RefuseEmpty();
        return deque_.back();
    }

    /// Into an empty deque it goes at `FirstIndex`, otherwise before it.
    void AddFirst(const T& item) {
        if (!deque_.empty())
            --firstIndex_;
        deque_.push_front(item);
    }
    void AddLast(const T& item) { deque_.push_back(item); }

    void RemoveFirst() {
        RefuseEmpty();
        deque_.pop_front();
        ++firstIndex_;
    }
    void RemoveLast() {
        RefuseEmpty();
        deque_.pop_back();
    }

    void Clear() {
        deque_.clear();
        firstIndex_ = 0;
    }

private:
    void RefuseEmpty() const {
        if (deque_.empty())
            throw Engine::IndexError("IndexedDeque: it is empty");
    }

    std::deque<T> deque_;
    int32_t firstIndex_ = 0;
};

}  // namespace Corvane::MathLib
