#pragma once

#include "engine/core/json.h"
#include "foundation/security/jwt_helper.h"

namespace backend {

// Whether a login provider's token is this user's. Providers are only imitated here, so nobody signs their
// tokens, but a token names its owner.
inline bool IsTokenOf(const std::string& userId, const std::string& token) {
  if (userId.empty()) return false;
  if (token == "test:" + userId) return true;
  const auto claims = foundation::JWTHelper().DecodePayload(token);
  return claims && (*claims)["sub"] == json::Value(userId);
}

}  // namespace backend
