#pragma once

#include "engine/core/json.h"
#include "foundation/values/generators.h"

namespace foundation {

// Reads what a login token claims, to decide whether it is worth sending. Checks no signature: the server
// does. Faults are logged, never the token itself.
class JWTHelper {
 public:
  explicit JWTHelper(std::shared_ptr<const IDateGenerator> dates = std::make_shared<DateGenerator>())
      : _dates(std::move(dates)) {}

  std::optional<json::Value> DecodePayload(std::string_view jwt) const;  // an object
  bool IsJWTToken(std::string_view jwt) const { return DecodePayload(jwt).has_value(); }
  bool IsTokenExpired(std::string_view jwt) const;  // false if it has no expiry time

 private:
  std::shared_ptr<const IDateGenerator> _dates;
};

}  // namespace foundation
