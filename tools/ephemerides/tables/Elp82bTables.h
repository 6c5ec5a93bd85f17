#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace Corvane::EphemerisTables {

/// Arguments of ELP 2000-82B in the order of LunarElp82Orbit: D, l′, l, F with all powers of time;
/// ζ; D, l′, l, F with their linear part only; Mercury to Neptune.
constexpr int ElpArguments = 17;
using ElpMultiples = std::array<int8_t, ElpArguments>;

/// C·cos(argument) + S·sin(argument), arguments without their constant parts.
struct ElpTerm {
    double c = 0, s = 0;
};

/// The terms of one accumulator (power of time × 3 + coordinate) by their multiples.
using ElpSeries = std::array<std::map<ElpMultiples, ElpTerm>, 9>;

/// The rows of published file `file` (1 to 36) out of libnova's src/lunar.c.
/// Throws when their number is not the one that stands there as ELPn_SIZE.
std::vector<std::vector<double>> ReadElpFile(const std::string& source, int file);

/// Adds one row of a published file, with the constant parts folded in.
void AddElpRow(int file, const std::vector<double>& row, ElpSeries& series);

/// The series in the form that LunarElp82Orbit reads.
struct ElpProgram {
    std::vector<uint8_t> instructions;
    std::vector<double> coefficients;
    std::array<double, 9> constants{};
    std::array<int, ElpArguments> highestMultiples{};
    int nodes = 0, depth = 0;
};
ElpProgram EncodeElp(const ElpSeries& series);

/// Reads all 36 files and checks the result against the known figures of the theory.
ElpProgram MakeElpProgram(const std::string& source);

}  // namespace Corvane::EphemerisTables
