/*
 * Creates matches between two easy bots through the same handler that takes real matches, until
 * the server holds the maximum or refuses one. Each round picks a room, builds the request as the
 * back end would send it, and turns it into matchmaking data with the factory.
 */
#include "server/remote/bot_match_flooder.h"

#include "engine/core/log.h"
#include "foundation/network/tarrow_codes.h"
#include "foundation/security/unique_id.h"
#include "foundation/values/string_extensions.h"
#include "match/model/match_type.h"
#include "protos/create_match.pb.h"
#include "protos/create_match_response.pb.h"
#include "server/host/gameplay_match_map_state.h"

namespace server {

namespace {

constexpr int32_t kPointsToWin = 7;

// The public id serves as access token, too, so the two bots of a match differ only in the id
// given here.
protos::TeamPlayer MakeBot(std::string_view publicId) {
  protos::TeamPlayer bot;
  bot.set_publicid(std::string(publicId));
  bot.set_accesstoken(std::string(publicId));
  bot.set_name("opponent");
  bot.set_tourid("Tour1");
  bot.set_botskill("easy");
  for (const char* item : {"33cdfa58-11a7-472b-a409-c3ce53375b81", "53172691-7421-4652-81ea-b91be4bd8fe5",
                           "37f7510d-42fc-473c-b90d-60f4cf59480b", "291dfd81-73e7-4a1a-964a-3c664fb196da",
                           "ced469b0-0361-4a11-8bf7-8dda88d436f6", "531a64c0-1890-4063-bdbb-2782d5f40271",
                           "62a070aa-ec70-417b-a97c-9a024ce2d09b", "1d15278b-5da0-4a3c-b7a2-9cf44a65af43"})
    bot.add_items()->set_id(item);
  return bot;
}

}  // namespace

void BotMatchFlooder::StartFlooding() {
  // The count is read again each time, so matches that already run use up part of the maximum, and
  // a maximum of 0 creates none.
  while (_remoteHandler->GetMatchesCount() < _max && CreateMatch()) {
  }
}

// Returns the index of a free room, or of a new one if none is free.
int32_t BotMatchFlooder::FreeRoom() const {
  const std::vector<int32_t> free = _mapState->GetFreeIndexes();
  if (!free.empty()) return free.front();
  const json::Value known = _mapState->GetMapState();
  // Takes the lowest number that isn't a key of the map: with rooms 0, 1 and 3 known, the result
  // is 2.
  int32_t room = 0;
  while (known.Contains(std::to_string(room))) ++room;
  return room;
}

bool BotMatchFlooder::CreateMatch() {
  protos::CreateMatchArg arg;
  arg.set_matchid(foundation::UniqueId::Generate().ToString());
  // FreeRoom reserves nothing, so the index must be asked for anew for each match.
  arg.set_roomindex(FreeRoom());
  arg.set_slowdownfactor(1);
  *arg.add_teama() = MakeBot("00000000-0000-0000-0000-000000000001");
  *arg.add_teamb() = MakeBot(foundation::kEmptyUuid);
  const auto matchmaking =
      _gameplayMatchFactory.CreateMatchmakingData(arg, kPointsToWin, match::MatchType::MatchTypeBot);
  const protos::CreateMatchResponse response = _remoteHandler->ReceivedCreateMatch(matchmaking);
  if (response.code() == foundation::TarrowCodes::OK) return true;
  // A refusal is logged and ends StartFlooding; otherwise its loop would repeat the request
  // without end, as the count wouldn't grow.
  logging::Error("The server takes no more matches of bots: {code} {reason}",
                 {response.code(), response.msg()});
  return false;
}

}  // namespace server
