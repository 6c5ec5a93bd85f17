#pragma once

#include <string>

#include "engine/core/Object.h"

namespace Engine {

/// A file as it is: .txt .json .strings .csv .bytes .bin
class TextAsset : public Asset {
public:
    explicit TextAsset(std::string bytes) : bytes_(std::move(bytes)) {}

    const std::string& Bytes() const { return bytes_; }
    /// As UTF-8 without a byte-order mark; UTF-16 is recognised by its mark.
    std::string Text() const;

private:
    std::string bytes_;
};

}  // namespace Engine
