#pragma once

#include <optional>
#include <string>

/// Characters one after the other, in UTF-16 units, with their place in the text.
class IStringReader {
public:
    virtual ~IStringReader() = default;

    /// 0 once the end is reached.
    virtual char16_t ReadNext() = 0;
    /// What is left of the line, without its end; none at the end of the text.
    virtual std::optional<std::u16string> ReadLine() = 0;
    /// The character that was read last.
    virtual char16_t CurrentChar() const = 0;
    /// The text has no characters at all.
    virtual bool IsEmpty() const = 0;
    /// A read has gone past the last character.
    virtual bool IsEof() const = 0;
    /// Line and column of the current character, both from 0.
    virtual int Line() const = 0;
    virtual int LineOffset() const = 0;
};
