/*
 * Reads the claims in a JSON Web Token and tells whether its expiration has passed. DecodePayload
 * takes the middle of the three parts through Base64 and JSON, and logs the reason whenever it
 * gives nothing. IsTokenExpired builds on it and compares the claim "exp" with the clock in
 * _dates.
 */
#include "foundation/security/jwt_helper.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "foundation/security/crypto.h"

namespace foundation {

std::optional<json::Value> JWTHelper::DecodePayload(std::string_view jwt) const {
  if (jwt.empty()) {
    logging::Error("[JWTHelper] JWT token is null or empty");
    return std::nullopt;
  }
  const auto parts = core::Split(jwt, '.');
  if (parts.size() != 3) {
    logging::Error("[JWTHelper] Invalid JWT structure. Expected 3 parts, got {count}", {parts.size()});
    return std::nullopt;
  }
  if (parts[1].empty()) {
    logging::Error("[JWTHelper] JWT payload part is empty");
    return std::nullopt;
  }

  std::string payload(parts[1]);
  // Tokens use the URL variant of Base64, whose '-' and '_' FromBase64 would refuse.
  std::ranges::replace(payload, '-', '+');
  std::ranges::replace(payload, '_', '/');
  // Tokens omit the padding that FromBase64 demands: 6 characters grow to 8 with two '='. A length
  // of 5 would get three, which FromBase64 rejects.
  payload.resize((payload.size() + 3) / 4 * 4, '=');
  try {
    payload = FromBase64(payload);
  } catch (const core::Format& error) {
    logging::Error("[JWTHelper] The payload is not valid Base64: {error}", {error.what()});
    return std::nullopt;
  }
  try {
    json::Value claims = json::Parse(payload, "JWT payload");
    if (claims.IsObject()) return claims;
    if (claims.IsNull()) {
      logging::Error("[JWTHelper] Deserialized payload is null");
      return std::nullopt;
    }
    logging::Error("[JWTHelper] The payload is not valid JSON: {kind} in place of an object",
                   {json::Name(claims.GetKind())});
  } catch (const core::Error& error) {
    logging::Error("[JWTHelper] The payload is not valid JSON: {error}", {error.what()});
  }
  return std::nullopt;
}

bool JWTHelper::IsTokenExpired(std::string_view jwt) const {
  const auto claims = DecodePayload(jwt);
  const json::Value* const claim = claims ? claims->Find("exp") : nullptr;
  // An unreadable token and one without the claim also give false, so false doesn't prove that the
  // token is still valid.
  if (!claim) return false;
  if (!claim->IsNumber()) {
    logging::Error("[JWTHelper] Expected the expiration to be a numeric value, {kind} {value}",
                   {json::Name(claim->GetKind()), json::ToText(*claim)});
    return false;
  }
  const double seconds = std::floor(claim->Real());
  // Written as a negation so that NaN is caught too.
  if (!(seconds >= 1)) {
    logging::Error("[JWTHelper] Invalid expiration timestamp range: {seconds}", {seconds});
    return false;
  }
  constexpr int64_t Latest = core::DateTime::Max.UnixSeconds();
  // Checked before the cast below, because converting a double that int64_t can't hold is
  // undefined.
  if (seconds > static_cast<double>(Latest)) {
    logging::Error("[JWTHelper] The expiration is beyond every date: {seconds}", {seconds});
    return false;
  }
  // At the exact second of expiration the token doesn't count as expired yet.
  return _dates->Now() > core::DateTime::FromUnixSeconds(static_cast<int64_t>(seconds));
}

}  // namespace foundation
