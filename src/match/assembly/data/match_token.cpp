/*
 * Derives a match's token as the hex form of an HMAC-SHA256 of access token and match id, and
 * checks a shown token by computing it again, so none has to be stored.
 */
#include "match/assembly/data/match_token.h"

#include "foundation/security/crypto.h"

namespace match {

std::string MatchToken(std::string_view accessToken, std::string_view matchId) {
  return foundation::ToHex(foundation::HmacSha256(accessToken, matchId));
}

bool IsTokenOf(std::string_view accessToken, std::string_view matchId, std::string_view shown) {
  // Without the check for an empty access token, an empty `shown` would equal it and pass.
  return !accessToken.empty() && (shown == accessToken || shown == MatchToken(accessToken, matchId));
}

}  // namespace match
