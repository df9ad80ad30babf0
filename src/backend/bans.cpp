#include "backend/bans.h"

#include "backend/refusal.h"
#include "backend/services.h"
#include "engine/core/date_time.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/metagame_player_config.h"

namespace backend {

bool IsBanned(const Player& player, const Clock& clock) {
  const json::Value& ban = player.data["ban"];
  if (!ban.IsObject()) return false;
  const auto end = core::DateTime::Parse(json::ToText(ban["until"]));
  return !end || end->UnixSeconds() > clock.Now();
}

void RequireNotBanned(const Player& player, const Services& services) {
  if (!IsBanned(player, services.clock)) return;
  const json::Value& ban = player.data["ban"];
  const std::string until = json::ToText(ban["until"]);
  const metagame::AppealsConfiguration& appeals =
      services.documents.Configs().PlayerConfig->AppealsConfiguration;
  throw Refusal(
      foundation::TarrowCodes::Forbidden, "banned",
      json::Object({{"bannedUntilDate", core::DateTime::Parse(until) ? until : "9999-12-31T00:00:00Z"},
                    {"reason", json::ToText(ban["reason"])},
                    {"appealURL", appeals.GetPlayerAppealURL(player.id)},
                    {"time", services.clock.NowInMilliseconds()}}));
}

}  // namespace backend
