#pragma once

#include <map>
#include <string>

#include "engine/math/Color.h"

namespace Corvane::Sky {

/// The interface's colours as the packaged file styles.json has them, for programs without an
/// interface.
class StyleColors {
public:
    /// Without the file there are no colours.
    StyleColors();

    /// That of the second key when the first is missing; white without either.
    Engine::Color Find(const std::string& key, const std::string& defaultKey) const;

private:
    std::map<std::string, Engine::Color> colors_;
};

}  // namespace Corvane::Sky
