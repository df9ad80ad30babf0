/*
 * Wraps OpenSSL's digests, HMAC and random bytes, and converts bytes to and from hexadecimal and
 * Base64 text. The functions share no state of their own. Digests come back as raw bytes, which
 * ToHex can turn into text.
 */
#include "foundation/security/crypto.h"

#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include "engine/core/error.h"

namespace foundation {

namespace {
const unsigned char* Data(std::string_view bytes) {
  return reinterpret_cast<const unsigned char*>(bytes.data());
}
}  // namespace

std::array<uint8_t, 16> Md5(std::string_view bytes) {
  std::array<uint8_t, 16> digest;
  EVP_Digest(bytes.data(), bytes.size(), digest.data(), nullptr, EVP_md5(), nullptr);
  return digest;
}

std::array<uint8_t, 20> Sha1(std::string_view bytes) {
  std::array<uint8_t, 20> digest;
  SHA1(Data(bytes), bytes.size(), digest.data());
  return digest;
}

std::array<uint8_t, 32> Sha256(std::string_view bytes) {
  std::array<uint8_t, 32> digest;
  SHA256(Data(bytes), bytes.size(), digest.data());
  return digest;
}

std::array<uint8_t, 32> HmacSha256(std::string_view key, std::string_view bytes) {
  std::array<uint8_t, 32> digest;
  HMAC(EVP_sha256(), key.data(), static_cast<int>(key.size()), Data(bytes), bytes.size(), digest.data(),
       nullptr);
  return digest;
}

void FillRandom(std::span<uint8_t> bytes) {
  // RAND_bytes returns 1 only on success; otherwise the span must not be used as random, hence the
  // exception, which RandomHex passes on.
  if (RAND_bytes(bytes.data(), static_cast<int>(bytes.size())) != 1)
    throw core::InvalidOperation("the system has no random bytes to give");
}

std::string RandomHex(size_t bytes) {
  std::vector<uint8_t> random(bytes);
  FillRandom(random);
  return ToHex(random);
}

std::string ToHex(std::span<const uint8_t> bytes) {
  std::string text;
  text.reserve(bytes.size() * 2);
  for (const uint8_t byte : bytes) {
    // The high four bits come first: 0xAF gives "AF".
    text += "0123456789ABCDEF"[byte >> 4];
    text += "0123456789ABCDEF"[byte & 15];
  }
  return text;
}

std::string ToBase64(std::string_view bytes) {
  // Five bytes need (5 + 2) / 3 * 4 = 8 characters, plus one for the zero. The encoder returns 8,
  // and resize drops the zero.
  std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // the encoder ends with a zero
  text.resize(EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), Data(bytes),
                              static_cast<int>(bytes.size())));
  return text;
}

std::string FromBase64(std::string_view text) {
  // At most two padding characters are set aside, so any other '=' fails the check of the digits
  // below.
  const size_t digits = text.ends_with("==")  ? text.size() - 2
                        : text.ends_with('=') ? text.size() - 1
                                              : text.size();
  const auto isDigit = [](char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '+' || c == '/';
  };
  if (text.size() % 4 != 0) throw core::Format("Base64 text needs a length that four divides");
  if (!std::ranges::all_of(text.substr(0, digits), isDigit)) throw core::Format("this is no Base64 text");
  std::string bytes(text.size() / 4 * 3, '\0');
  EVP_DecodeBlock(reinterpret_cast<unsigned char*>(bytes.data()), Data(text), static_cast<int>(text.size()));
  // The decoder yields three bytes for every four characters, with zeros for the padding. "TQ=="
  // gives 3, of which 3 - 2 = 1 is kept.
  bytes.resize(bytes.size() - (text.size() - digits));
  return bytes;
}

}  // namespace foundation
