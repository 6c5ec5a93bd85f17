/*
 * Keeps line and column for the characters that Take and Peek supply. A line feed still belongs to
 * the line it ends: it sets a flag, and the next read moves on.
 */
#include "foundation/texts/PlacedReader.h"

char16_t PlacedReader::ReadNext() {
    MoveToNextLine();
    const int next = Take();
    eof_ = next == End;
    if (eof_)
        return currentChar_ = 0;
    ++lineOffset_;
    currentChar_ = static_cast<char16_t>(next);
    detectedNextLine_ = currentChar_ == u'\n';
    return currentChar_;
}

std::optional<std::u16string> PlacedReader::ReadLine() {
    if (Peek() == End) {
        // Peek left the end in place; this read makes IsEof true.
        ReadNext();
        return std::nullopt;
    }
    std::u16string line;
    while (Peek() != End) {
        const char16_t character = ReadNext();
        // The line feed that follows ends the line on the next turn.
        if (character == u'\r' && Peek() == u'\n')
            continue;
        if (character == u'\r')
            detectedNextLine_ = CountsCarriageReturns();
        if (character == u'\n' || character == u'\r')
            break;
        line += character;
    }
    return line;
}

void PlacedReader::MoveToNextLine() {
    if (!detectedNextLine_)
        return;
    detectedNextLine_ = false;
    ++line_;
    // ReadNext adds one before it returns a character, so the first gets column 0.
    lineOffset_ = -1;
}
