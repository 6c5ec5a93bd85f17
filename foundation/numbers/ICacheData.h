#pragma once

namespace Corvane::MathLib {

/// A function of an object and a parameter whose result may be remembered.
template <class O, class T, class R>
class ICacheData {
public:
    virtual ~ICacheData() = default;

    /// The remembered result, where there is one.
    virtual R CachedData(O obj, T param) = 0;
    /// Asks the function; remembers nothing.
    virtual R Data(O obj, T param) = 0;
    /// Asks the function and tells whether its result differs from the remembered one.
    virtual bool IsNew(O obj, T param) = 0;
};

}  // namespace Corvane::MathLib
