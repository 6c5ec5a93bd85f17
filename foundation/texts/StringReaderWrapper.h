#pragma once

#include <string>
#include <string_view>

#include "foundation/texts/PlacedReader.h"

/// Reads a text that is in memory.
class StringReaderWrapper : public PlacedReader {
public:
    explicit StringReaderWrapper(std::string_view text);
    bool IsEmpty() const override { return text_.empty(); }

protected:
    int Take() override { return next_ < text_.size() ? text_[next_++] : End; }
    int Peek() override { return next_ < text_.size() ? text_[next_] : End; }
    bool CountsCarriageReturns() const override { return false; }

private:
    std::u16string text_;
    size_t next_ = 0;
};
