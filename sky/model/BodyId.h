#pragma once

#include <cstdint>

/// Numbers of bodies that rules of their own hold for. All others stand only in the catalogue.
namespace Corvane::Sky::BodyId {

constexpr int32_t Sun = 0;
constexpr int32_t Earth = 3;
/// The middle between Pluto and Charon, which run round it: nothing to be seen.
constexpr int32_t PlutoSystem = 9;
constexpr int32_t Pluto = 91;
constexpr int32_t Charon = 92;
constexpr int32_t NinthPlanet = 10;

}  // namespace Corvane::Sky::BodyId
