#pragma once

#include "foundation/texts/IStringReader.h"

/// Keeps the place for readers of any source. Only a line feed ends a line.
class PlacedReader : public IStringReader {
public:
    char16_t ReadNext() final;
    std::optional<std::u16string> ReadLine() final;
    char16_t CurrentChar() const final { return currentChar_; }
    bool IsEof() const final { return eof_; }
    int Line() const final { return line_; }
    int LineOffset() const final { return lineOffset_; }

    /// After a line feed, goes to the start of the next line already.
    void MoveToNextLine();

protected:
    static constexpr int End = -1;

    /// The next character or `End`; `Peek` leaves it there.
    virtual int Take() = 0;
    virtual int Peek() = 0;
    /// Whether `ReadLine` counts a carriage return alone as the end of a line.
    virtual bool CountsCarriageReturns() const = 0;

private:
    char16_t currentChar_ = 0;
    bool eof_ = false;
    int line_ = 0;
    int lineOffset_ = -1;
    bool detectedNextLine_ = false;
};
