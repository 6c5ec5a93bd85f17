#include "sky/missions/OrbitBuilder.h"

namespace Corvane::Sky {

std::map<OrbitKind, OrbitBuilder::Maker>& OrbitBuilder::Makers() {
    static std::map<OrbitKind, Maker> makers;
    return makers;
}

}  // namespace Corvane::Sky
