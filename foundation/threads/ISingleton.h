#pragma once

namespace Corvane {

/// Marks services of which exactly one exists. They offer a static `Instance()`, which finds or
/// makes it; whoever starts services asks that instead of making an object.
class ISingleton {
public:
    virtual ~ISingleton() = default;
};

}  // namespace Corvane
