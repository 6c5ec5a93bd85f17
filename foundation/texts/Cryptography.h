#pragma once

#include <string>
#include <string_view>

/// Digests as lower-case hexadecimal digits. Any thread. To name things, not to keep secrets.
namespace Corvane::MathLib::Cryptography {

/// Each character outside ASCII counts as a question mark.
std::string MD5Hash(std::string_view input);
/// Of the text's UTF-8 bytes.
std::string Sha256Hash(std::string_view input);

}  // namespace Corvane::MathLib::Cryptography
