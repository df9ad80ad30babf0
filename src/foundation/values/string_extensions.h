#pragma once

namespace foundation {

std::string Reversed(std::string_view text);

inline constexpr std::string_view kEmptyUuid = "00000000-0000-0000-0000-000000000000";
constexpr bool IsEmptyUuid(std::string_view id) { return id == kEmptyUuid; }
constexpr bool IsMissingId(std::string_view id) { return id.empty() || IsEmptyUuid(id); }

// The part of a player's id that players see.
constexpr std::string_view GetShortId(std::string_view playerId) {
  return playerId.substr(0, playerId.find('-'));
}

// A date without a zone counts as UTC, an empty text as year 1. Raises core::Format for anything but a date.
int64_t ToUnixTimeSeconds(std::string_view dateTime);

std::string GetHashString(std::string_view text);  // SHA-256 as 64 hexadecimal digits in upper case

}  // namespace foundation
