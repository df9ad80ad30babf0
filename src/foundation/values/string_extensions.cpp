/*
 * Reverses text, turns dates into Unix time and hashes text.
 */
#include "foundation/values/string_extensions.h"

#include "engine/core/date_time.h"
#include "engine/core/error.h"
#include "engine/core/utf8.h"
#include "foundation/security/crypto.h"

namespace foundation {

std::string Reversed(std::string_view text) {
  // Works on whole characters, because reversed bytes would break those that take more than one.
  std::u32string characters = core::utf8::Characters(text);
  std::ranges::reverse(characters);
  return core::utf8::Text(characters);
}

int64_t ToUnixTimeSeconds(std::string_view text) {
  const auto time = text.empty() ? core::DateTime::Min : core::DateTime::Parse(text);
  if (!time) throw core::Format("This is no date and time: " + std::string(text));
  // Rounds down, also before 1970: half a second before the epoch gives -1, not 0.
  return std::chrono::floor<std::chrono::seconds>(*time - core::DateTime::UnixEpoch).count();
}

std::string GetHashString(std::string_view text) { return ToHex(Sha256(text)); }

}  // namespace foundation
