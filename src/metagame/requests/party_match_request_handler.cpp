/*
 * Keeps a single party match request as text in the preferences, such as ab-12|duel, so a newer
 * request replaces an older one.
 */
#include "metagame/requests/party_match_request_handler.h"

#include "engine/core/preferences.h"
#include "engine/core/text.h"

namespace metagame {

using core::Preferences;

void PartyMatchRequestHandler::SetPartyMatchRequest(const PartyMatchInfo& info) {
  Preferences::SetText(partyMatchInfoKey, info.MatchCode + "|" + info.ConfigName);
}

std::optional<PartyMatchInfo> PartyMatchRequestHandler::ConsumePartyMatchInfo() {
  const std::string stored = Preferences::GetText(partyMatchInfoKey);
  // Clearing before the checks means that a malformed entry is removed too.
  Clear();
  const auto parts = core::Split(stored, '|');
  if (parts.size() < 2) return std::nullopt;
  // The config stays null, so IsValid() is false until the caller looks it up.
  return PartyMatchInfo{std::string(parts[0]), std::string(parts[1]), nullptr};
}

bool PartyMatchRequestHandler::HasPendingPartyMatch() const { return Preferences::Has(partyMatchInfoKey); }
void PartyMatchRequestHandler::Clear() { Preferences::Delete(partyMatchInfoKey); }

}  // namespace metagame
