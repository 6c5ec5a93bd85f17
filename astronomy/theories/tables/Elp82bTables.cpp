#include "astronomy/theories/tables/Elp82bTables.h"

// Lunar theory ELP 2000-82B. Authors: M. Chapront-Touzé and J. Chapront, Bureau des Longitudes.
// Figures taken from the Debian source package libnova 0.16-5 (LGPL 2), src/lunar.c, and encoded by
// tools/ephemerides/make_tables. The assembler puts both files into the library as they are.
asm(R"(
    .section .rodata
    .balign 8
elp82b_coefficients:
    .incbin "elp82b_coefficients.bin"
elp82b_coefficients_end:
elp82b_instructions:
    .incbin "elp82b_instructions.bin"
elp82b_instructions_end:
    .text
)");

extern "C" {
extern const double elp82b_coefficients[] __attribute__((visibility("hidden")));
extern const double elp82b_coefficients_end[] __attribute__((visibility("hidden")));
extern const uint8_t elp82b_instructions[] __attribute__((visibility("hidden")));
extern const uint8_t elp82b_instructions_end[] __attribute__((visibility("hidden")));
}

namespace Corvane::Astronomy::Planets::Theories {

std::span<const uint8_t> Elp82bInstructions() {
    return {elp82b_instructions, elp82b_instructions_end};
}

std::span<const double> Elp82bCoefficients() {
    return {elp82b_coefficients, elp82b_coefficients_end};
}

}  // namespace Corvane::Astronomy::Planets::Theories
