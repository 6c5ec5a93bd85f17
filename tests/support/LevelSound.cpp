/*
 * Builds the whole file in memory: a 44-byte header, then the samples, with numbers written lowest
 * byte first.
 */
#include "tests/support/LevelSound.h"

#include <cstdint>

namespace {

constexpr uint32_t Rate = 44100;

void Put(std::string& bytes, uint32_t value, int count) {
    for (int i = 0; i < count; ++i)
        bytes += static_cast<char>(value >> (8 * i));
}

}  // namespace

std::string LevelSound(double seconds, double level) {
    const auto count = static_cast<uint32_t>(seconds * Rate);
    std::string bytes = "RIFF";
    // The size leaves out these first 8 bytes: 36 remain of the header, and each sample takes 2.
    Put(bytes, 36 + 2 * count, 4);
    bytes += "WAVEfmt ";
    Put(bytes, 16, 4);
    Put(bytes, 1, 2);  // plain samples
    Put(bytes, 1, 2);  // channels
    Put(bytes, Rate, 4);
    Put(bytes, 2 * Rate, 4);
    Put(bytes, 2, 2);
    Put(bytes, 16, 2);
    bytes += "data";
    Put(bytes, 2 * count, 4);
    // Level 0.5 gives 16383.
    for (uint32_t i = 0; i < count; ++i)
        Put(bytes, static_cast<uint32_t>(level * 32767), 2);
    return bytes;
}
