/*
 * Reads the party match configurations by name; each update replaces the whole table.
 */
#include "metagame/model/matches/metagame_party_match_config.h"

#include "engine/core/fields.h"

using json::Optional;

FIELDS(metagame::PartyMatchConfig, {"levelCap", &R::LevelCap, Optional}, {"tourId", &R::TourId, Optional},
       {"allStrings", &R::AllowAllStrings, Optional})

namespace metagame {

void MetagamePartyMatchConfig::UpdateConfig(const json::Value& data) {
  _configs = json::Read<decltype(_configs)>(data["content"], json::Complete, "party_match");
}

// The pointer refers to an entry of the table, so look it up again after UpdateConfig instead of
// keeping it.
const PartyMatchConfig* MetagamePartyMatchConfig::GetConfig(std::string_view name) const {
  const auto found = _configs.find(name);
  return found == _configs.end() ? nullptr : &found->second;
}

}  // namespace metagame
