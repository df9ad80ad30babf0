#include "backend/bans.h"

#include "backend/refusal.h"
#include "backend/services.h"
#include "engine/core/date_time.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/metagame_player_config.h"

namespace backend {

void RequireNotBanned(const Player& player, const Services& services) {
  const json::Value& ban = player.data["ban"];
  if (!ban.IsObject()) return;
  const std::string until = json::ToText(ban["until"]);
  const auto end = core::DateTime::Parse(until);
  if (end && end->UnixSeconds() <= services.clock.Now()) return;
  const metagame::AppealsConfiguration& appeals =
      services.documents.Configs().PlayerConfig->AppealsConfiguration;
  throw Refusal(foundation::TarrowCodes::Forbidden, "banned",
                json::Object({{"bannedUntilDate", end ? until : "9999-12-31T00:00:00Z"},
                              {"reason", json::ToText(ban["reason"])},
                              {"appealURL", appeals.GetPlayerAppealURL(player.id)},
                              {"time", services.clock.NowInMilliseconds()}}));
}

}  // namespace backend
