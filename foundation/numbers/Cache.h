#pragma once

#include <functional>
#include <utility>

#include "foundation/numbers/ICacheData.h"

namespace Corvane::MathLib {

/// Remembers one result for all objects, until it is asked with another parameter.
/// With the parameter 0 it answers R{} before anything was computed: ask `IsNew` first.
template <class O, class T, class R>
class Cache : public ICacheData<O, T, R> {
public:
    explicit Cache(std::function<R(O, T)> func) : func_(std::move(func)) {}

    R CachedData(O obj, T param) override {
        if (param != eqParam_) {
            eqParam_ = param;
            result_ = func_(obj, param);
        }
        return result_;
    }

    R Data(O obj, T param) override { return func_(obj, param); }

    bool IsNew(O obj, T param) override {
        const R result = func_(obj, param);
        if (result == result_)
            return false;
        result_ = result;
        return true;
    }

private:
    T eqParam_{};
    std::function<R(O, T)> func_;
    R result_{};
};

}  // namespace Corvane::MathLib
