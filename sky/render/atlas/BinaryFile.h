#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/core/Errors.h"

namespace Corvane::Sky {

/// Numbers in little-endian order, and texts with their length in front: seven bits a byte, the
/// lowest first, each but the last with its top bit set.
class BinaryWriter {
public:
    template <class Number>
    void Write(Number value) requires std::is_arithmetic_v<Number> {
        bytes_.append(reinterpret_cast<const char*>(&value), sizeof value);
    }
    void Write(std::string_view text) {
        for (size_t length = text.size();; length >>= 7) {
            const bool isLast = length < 128;
            bytes_ += char((length & 127) | (isLast ? 0 : 128));
            if (isLast)
                break;
        }
        bytes_ += text;
    }

    const std::string& Bytes() const { return bytes_; }

private:
    std::string bytes_;
};

/// Reads what a BinaryWriter wrote. Whatever goes beyond the end throws a FormatError.
class BinaryReader {
public:
    /// `bytes` must outlive the reader.
    explicit BinaryReader(std::string_view bytes) : rest_(bytes) {}

    template <class Number>
    Number Read() {
        Number value;
        std::memcpy(&value, Take(sizeof value).data(), sizeof value);
        return value;
    }
    std::string ReadText() {
        uint64_t length = 0;
        uint8_t byte = 128;
        for (int shift = 0; byte & 128; shift += 7) {
            if (shift > 28)
                throw Engine::FormatError("the length of a text has more than five bytes");
            byte = Read<uint8_t>();
            length |= uint64_t(byte & 127) << shift;
        }
        return std::string(Take(length));
    }
    /// Of records that have at least `smallest` bytes each. One of 0 or less counts as 0.
    int ReadCount(size_t smallest) {
        const auto count = Read<int32_t>();
        if (count > 0 && size_t(count) > rest_.size() / smallest)
            throw Engine::FormatError("expected " + std::to_string(count) + " records, got " +
                                      std::to_string(rest_.size()) + " bytes");
        return count > 0 ? count : 0;
    }

private:
    std::string_view Take(uint64_t count) {
        if (count > rest_.size())
            throw Engine::FormatError("expected " + std::to_string(count) + " more bytes, got " +
                                      std::to_string(rest_.size()));
        const std::string_view taken = rest_.substr(0, count);
        rest_.remove_prefix(count);
        return taken;
    }

    std::string_view rest_;
};

}  // namespace Corvane::Sky
