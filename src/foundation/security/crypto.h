#pragma once

namespace foundation {

std::array<uint8_t, 16> Md5(std::string_view bytes);  // not secure: only for comparing contents
std::array<uint8_t, 20> Sha1(std::string_view bytes);
std::array<uint8_t, 32> Sha256(std::string_view bytes);

std::array<uint8_t, 32> HmacSha256(std::string_view key, std::string_view bytes);

// Fills the span with cryptographically secure random bytes.
void FillRandom(std::span<uint8_t> bytes);
std::string RandomHex(size_t bytes);  // `bytes` random bytes as text

std::string ToHex(std::span<const uint8_t> bytes);  // upper case

std::string ToBase64(std::string_view bytes);
// Strict: throws core::Format for a wrong character, length or padding.
std::string FromBase64(std::string_view text);

}  // namespace foundation
