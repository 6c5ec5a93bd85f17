#pragma once

#include <cstdint>
#include <functional>
#include <unordered_map>
#include <utility>

namespace Corvane::MathLib {

/// Remembers a result for each object, until it is asked with another parameter, normally the
/// number of the frame. O is a pointer or another small key.
template <class O, class T, class R>
class CacheEx {
public:
    explicit CacheEx(std::function<R(O, T)> func) : func_(std::move(func)) {}

    R CachedData(O obj, T param) {
        if (param != eqParam_) {
            eqParam_ = param;
            Invalidate();
        }
        Result& result = results_[obj];
        if (result.generation != generation_) {
            const R value = func_(obj, param);
            result = {value, generation_};
        }
        return result.value;
    }

    /// Asks the function; remembers nothing.
    R Data(O obj, T param) { return func_(obj, param); }

    /// Asks the function and tells whether its result differs from the remembered one.
    bool IsNew(O obj, T param) {
        const R value = func_(obj, param);
        Result& result = results_[obj];
        if (result.generation == generation_ && result.value == value)
            return false;
        result = {value, generation_};
        return true;
    }

    /// Forgets all results.
    void Invalidate() { ++generation_; }

private:
    /// Old results stay in the table, so that a new frame allocates nothing.
    struct Result {
        R value{};
        uint64_t generation = 0;
    };

    T eqParam_{};
    std::function<R(O, T)> func_;
    std::unordered_map<O, Result> results_;
    uint64_t generation_ = 1;
};

}  // namespace Corvane::MathLib
