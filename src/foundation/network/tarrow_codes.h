/*
 * Names the result codes as text, "DOZ-" and three digits. They are views of literals, so they
 * stay valid for the whole run and can be compared without allocating.
 */
#pragma once

namespace foundation {

// Result codes in the answers of clients, match servers and the back end.
struct TarrowCodes {
  using Code = std::string_view;
  static constexpr Code Unknown = "DOZ-000";
  static constexpr Code OK = "DOZ-200";
  static constexpr Code Created = "DOZ-200";
  // Many numbers match the HTTP status of the same meaning, such as 404 or 429, but not this one:
  // HTTP's 205 means "Reset Content".
  static constexpr Code ResyncGame = "DOZ-205";
  static constexpr Code NotModified = "DOZ-304";
  static constexpr Code TemporaryRedirect = "DOZ-307";
  static constexpr Code BadRequest = "DOZ-400";
  static constexpr Code Unauthorized = "DOZ-401";
  static constexpr Code Forbidden = "DOZ-403";
  static constexpr Code NotFound = "DOZ-404";
  static constexpr Code Conflict = "DOZ-409";
  static constexpr Code UnprocessableEntity = "DOZ-422";
  static constexpr Code UpgradeRequired = "DOZ-426";
  static constexpr Code AlreadyClaimed = "DOZ-427";
  static constexpr Code TooManyRequests = "DOZ-429";
  // The codes from 432 to 444 have no registered HTTP status behind them, so their meaning is
  // defined by these services alone.
  static constexpr Code InvalidText = "DOZ-432";
  static constexpr Code NameTaken = "DOZ-433";
  static constexpr Code PreexistingCheerUpRequest = "DOZ-434";
  static constexpr Code ExpiredCheerUpRequest = "DOZ-435";
  static constexpr Code ConflictFriendRequest = "DOZ-436";
  static constexpr Code AssetBundleUrlRequest = "DOZ-437";
  static constexpr Code URInvalidToken = "DOZ-444";
  static constexpr Code Internal = "DOZ-500";
  static constexpr Code Maintenance = "DOZ-503";
  static constexpr Code InvalidOperation = "DOZ-518";
};

}  // namespace foundation
