#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "astronomy/motion/IBodyMath.h"

namespace Corvane::Astronomy {

/// The Sun, the planets and their moons with names and parents, for tools and tests that go through
/// all of them. Positions are relative to the parent, or to the Sun without one.
struct ListedBody {
    std::string_view name;
    std::string_view parent;
    std::shared_ptr<IBodyMath> model;
};

/// With models of their own. Pluto's way around the Sun is that of its common centre with Charon;
/// "Pluto in the pair" is its way around that.
std::vector<ListedBody> MakeAllBodies();

}  // namespace Corvane::Astronomy
