#pragma once

#include <istream>
#include <string>

#include "foundation/texts/PlacedReader.h"

/// Reads a stream of UTF-8, one character after the other.
class TextReaderWrapper : public PlacedReader {
public:
    explicit TextReaderWrapper(std::istream& reader);
    bool IsEmpty() const override { return isEmpty_; }

protected:
    int Take() override;
    int Peek() override;
    bool CountsCarriageReturns() const override { return true; }

private:
    std::istream& reader_;
    std::u16string pending_;  // Characters beyond 16 bits come as two units.
    size_t taken_ = 0;
    bool isEmpty_;
};
