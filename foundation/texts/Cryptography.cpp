/*
 * Hashes text with OpenSSL and writes the digest in hexadecimal. MD5Hash first reduces its input
 * to ASCII, while Sha256Hash takes the bytes as they come.
 */
#include "foundation/texts/Cryptography.h"

#include <fmt/format.h>
#include <openssl/evp.h>

#include <array>

#include "engine/core/Text.h"

namespace Corvane::MathLib::Cryptography {

namespace {

std::string HexDigest(const EVP_MD* algorithm, std::string_view bytes) {
    std::array<unsigned char, EVP_MAX_MD_SIZE> digest;
    unsigned int length = 0;
    EVP_Digest(bytes.data(), bytes.size(), digest.data(), &length, algorithm, nullptr);
    std::string text;
    // Two digits for each byte, with a leading zero: 10 becomes 0a.
    for (unsigned int i = 0; i < length; ++i)
        text += fmt::format("{:02x}", digest[i]);
    return text;
}

}  // namespace

std::string MD5Hash(std::string_view input) {
    std::string ascii;
    // Goes by UTF-16 units, so é gives one question mark and an emoji beyond 0xFFFF gives two.
    for (const char16_t character : Engine::Text::ToUtf16(input))
        ascii += character < 128 ? static_cast<char>(character) : '?';
    return HexDigest(EVP_md5(), ascii);
}

std::string Sha256Hash(std::string_view input) {
    return HexDigest(EVP_sha256(), input);
}

}  // namespace Corvane::MathLib::Cryptography
