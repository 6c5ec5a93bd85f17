#pragma once

#include <istream>
#include <memory>
#include <ostream>
#include <string>
#include <string_view>

#include "foundation/texts/IStringReader.h"

enum class StringHelperStatusCode {
    Success,
    UnexpectedEoF,
    UnexpectedNewLine,
    UnknownEscapedChar,
    TooShortEscapedChar,
    TooLongEscapedChar
};

/// Pieces of a reader and writer for quoted texts. Each reading function starts at the character
/// after the current one.
namespace StringHelper {

constexpr std::u16string_view HexDigits = u"0123456789abcdefABCDEF";
/// What `GetSecureString` writes as an escape.
constexpr std::string_view UnsecureChars = "\"\\\b\t\r\n\f";

std::unique_ptr<IStringReader> CreateReader(std::string_view text);
std::unique_ptr<IStringReader> CreateReader(std::istream& reader);

/// Leaves the first character that isn't white space current.
StringHelperStatusCode ReadWhiteChars(IStringReader& reader);
StringHelperStatusCode ReadWhiteChars(IStringReader& reader, int& count);

/// Reads up to the closing quotation mark, with the opening one current, and resolves escapes.
/// `escapedUnicodeNumberBuffer` holds the digits when one of them fails. The last two get the place
/// before the character that was read last.
StringHelperStatusCode ReadStringChars(IStringReader& reader, std::u16string& output,
                                       std::u16string& escapedUnicodeNumberBuffer,
                                       bool errorOnNewLine, int& lastLine, int& lastOffset);
/// One character of a four-digit escape.
StringHelperStatusCode ReadStringUnicodeCharacter(char16_t currentChar, std::u16string& output,
                                                  std::u16string& number,
                                                  bool& continueEscapedUnicodeChar);
StringHelperStatusCode AddUnicodeChar(std::u16string& output, std::u16string& number,
                                      bool clearNumber);

/// To the end of a line or of a block, with the second character of its opening current.
StringHelperStatusCode ReadCommentChars(IStringReader& reader, bool multiline);

/// These leave the first other character current.
StringHelperStatusCode ReadDecimalNumberChars(IStringReader& reader, std::u16string& output);
StringHelperStatusCode ReadIntegerNumberChars(IStringReader& reader, std::u16string& output);
StringHelperStatusCode ReadKeywordChars(IStringReader& reader, std::u16string& output);

/// Removes white space at both ends.
void Trim(std::u16string& builder);

/// With escapes, ready to stand between quotation marks.
std::string GetSecureString(std::string_view value);
void WriteSecureString(std::ostream& output, std::string_view value);

}  // namespace StringHelper
