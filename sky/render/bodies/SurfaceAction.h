#pragma once

#include <cstddef>
#include <string>

namespace Corvane::Sky {

/// "Open the layer Atlas."
class SurfaceAction {
public:
    SurfaceAction(std::string name, bool open) : SurfaceName(std::move(name)), Open(open) {}

    int priority = 0;  // the queue's generation
    std::string SurfaceName;
    bool Open;
    bool Playing = false;

    /// Same surface and direction.
    bool operator==(const SurfaceAction& other) const {
        return SurfaceName == other.SurfaceName && Open == other.Open;
    }
    size_t Hash() const { return std::hash<std::string>()(SurfaceName) + (Open ? 1 : 0); }
    /// "/ Atlas True /"
    std::string Description() const;
};

}  // namespace Corvane::Sky
