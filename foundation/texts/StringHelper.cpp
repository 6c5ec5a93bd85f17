#include "foundation/texts/StringHelper.h"

#include <unicode/uchar.h>

#include "foundation/texts/StringReaderWrapper.h"
#include "foundation/texts/TextReaderWrapper.h"

namespace StringHelper {

namespace {

using Status = StringHelperStatusCode;

/// 0 where the character after a backslash means nothing.
char16_t Unescape(char16_t character) {
    switch (character) {
        case u'"':
        case u'\'':
        case u'/':
        case u'\\':
            return character;
        case u'b':
            return u'\b';
        case u'f':
            return u'\f';
        case u'n':
            return u'\n';
        case u'r':
            return u'\r';
        case u't':
            return u'\t';
        default:
            return 0;
    }
}

template <class Belongs>
Status ReadWhile(IStringReader& reader, std::u16string& output, Belongs belongs) {
    while (belongs(reader.ReadNext()))
        output += reader.CurrentChar();
    return Status::Success;
}

}  // namespace

std::unique_ptr<IStringReader> CreateReader(std::string_view text) {
    return std::make_unique<StringReaderWrapper>(text);
}

std::unique_ptr<IStringReader> CreateReader(std::istream& reader) {
    return std::make_unique<TextReaderWrapper>(reader);
}

Status ReadWhiteChars(IStringReader& reader) {
    int count;
    return ReadWhiteChars(reader, count);
}

Status ReadWhiteChars(IStringReader& reader, int& count) {
    for (count = 0; u_isUWhiteSpace(reader.ReadNext()); ++count) {
    }
    return reader.IsEof() ? Status::UnexpectedEoF : Status::Success;
}

Status ReadStringChars(IStringReader& reader, std::u16string& output,
                       std::u16string& escapedUnicodeNumberBuffer, bool errorOnNewLine,
                       int& lastLine, int& lastOffset) {
    bool escaped = false, inNumber = false;
    while (true) {
        if (!inNumber) {
            lastLine = reader.Line();
            lastOffset = reader.LineOffset();
        }
        const char16_t character = reader.ReadNext();
        if (reader.IsEof())
            return Status::UnexpectedEoF;
        if (errorOnNewLine && (character == u'\r' || character == u'\n'))
            return Status::UnexpectedNewLine;
        if (inNumber) {
            const Status status =
                ReadStringUnicodeCharacter(character, output, escapedUnicodeNumberBuffer, inNumber);
            if (status != Status::Success)
                return status;
        } else if (escaped) {
            escaped = false;
            inNumber = character == u'u' || character == u'U';
            const char16_t meaning = Unescape(character);
            if (meaning != 0)
                output += meaning;
            else if (!inNumber)
                return Status::UnknownEscapedChar;
        } else if (character == u'\\') {
            escaped = true;
        } else if (character == u'"') {
            return Status::Success;
        } else {
            output += character;
        }
    }
}

Status ReadStringUnicodeCharacter(char16_t currentChar, std::u16string& output,
                                  std::u16string& number, bool& continueEscapedUnicodeChar) {
    const bool isDigit = HexDigits.find(currentChar) != std::u16string_view::npos;
    if (isDigit)
        number += currentChar;
    continueEscapedUnicodeChar = isDigit && number.size() < 4;
    return continueEscapedUnicodeChar ? Status::Success : AddUnicodeChar(output, number, true);
}

Status AddUnicodeChar(std::u16string& output, std::u16string& number, bool clearNumber) {
    if (number.size() < 4)
        return Status::TooShortEscapedChar;
    if (number.size() > 4)
        return Status::TooLongEscapedChar;
    unsigned value = 0;
    for (const char16_t digit : number) {
        const size_t index = HexDigits.find(digit);
        if (index == std::u16string_view::npos)
            return Status::UnknownEscapedChar;
        // The capital letters stand behind the small ones.
        value = value * 16 + static_cast<unsigned>(index < 16 ? index : index - 6);
    }
    output += static_cast<char16_t>(value);
    if (clearNumber)
        number.clear();
    return Status::Success;
}

Status ReadCommentChars(IStringReader& reader, bool multiline) {
    char16_t previous = 0;
    while (true) {
        const char16_t character = reader.ReadNext();
        if (reader.IsEof())
            return Status::UnexpectedEoF;
        if (multiline ? previous == u'*' && character == u'/'
                      : character == u'\r' || character == u'\n')
            return Status::Success;
        previous = character;
    }
}

Status ReadDecimalNumberChars(IStringReader& reader, std::u16string& output) {
    constexpr std::u16string_view Signs = u"+-.Ee";
    return ReadWhile(reader, output, [&](char16_t c) {
        return u_isdigit(c) || Signs.find(c) != std::u16string_view::npos;
    });
}

Status ReadIntegerNumberChars(IStringReader& reader, std::u16string& output) {
    return ReadWhile(reader, output,
                     [](char16_t c) { return u_isdigit(c) || c == u'-' || c == u'+'; });
}

Status ReadKeywordChars(IStringReader& reader, std::u16string& output) {
    return ReadWhile(reader, output, [](char16_t c) { return u_isalpha(c) != 0; });
}

void Trim(std::u16string& builder) {
    while (!builder.empty() && u_isUWhiteSpace(builder.back()))
        builder.pop_back();
    size_t white = 0;
    while (white < builder.size() && u_isUWhiteSpace(builder[white]))
        ++white;
    builder.erase(0, white);
}

std::string GetSecureString(std::string_view value) {
    constexpr std::string_view Letters = "\"\\btrnf";  // in the order of UnsecureChars
    std::string secure;
    secure.reserve(value.size());
    for (const char character : value) {
        const size_t escape = UnsecureChars.find(character);
        if (escape != std::string_view::npos)
            secure += {'\\', Letters[escape]};
        else
            secure += character;
    }
    return secure;
}

void WriteSecureString(std::ostream& output, std::string_view value) {
    output << GetSecureString(value);
}

}  // namespace StringHelper
