#pragma once

#include <cstdint>
#include <span>

namespace Corvane::Astronomy::Planets::Theories {

/// The series of ELP 2000-82B as a program of bytes and pairs (C, S); LunarElp82Orbit tells how to
/// read them.
std::span<const uint8_t> Elp82bInstructions();
std::span<const double> Elp82bCoefficients();

}  // namespace Corvane::Astronomy::Planets::Theories
