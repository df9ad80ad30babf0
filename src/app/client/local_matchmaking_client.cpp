#include "app/client/local_matchmaking_client.h"

#include "backend/matches/found_match_message.h"
#include "engine/core/delay.h"
#include "foundation/values/string_extensions.h"
#include "metagame/model/items/metagame_boosters_config.h"
#include "protos/create_match_response.pb.h"
#include "server/remote/local_gameplay_match_remote.h"

namespace app {

protos::CreateMatchArg LocalMatchmakingClient::TestMatch() {
  constexpr const char* cards[] = {
      "53172691-7421-4652-81ea-b91be4bd8fe5", "37f7510d-42fc-473c-b90d-60f4cf59480b",
      "291dfd81-73e7-4a1a-964a-3c664fb196da", "ced469b0-0361-4a11-8bf7-8dda88d436f6",
      "531a64c0-1890-4063-bdbb-2782d5f40271", "62a070aa-ec70-417b-a97c-9a024ce2d09b",
      "1d15278b-5da0-4a3c-b7a2-9cf44a65af43", "33cdfa58-11a7-472b-a409-c3ce53375b81"};
  const auto setUp = [&](protos::TeamPlayer& player, std::string_view id, const char* name,
                         const char* botSkill) {
    player.set_publicid(std::string(id));
    player.set_name(name);
    player.set_botskill(botSkill);
    player.set_tourid("Tour1");
    player.set_skinid(std::string(foundation::kEmptyUuid));
    player.set_mu(1000);
    player.set_sigma(333);
    for (const char* card : cards) player.add_items()->set_id(card);
    protos::TeamPlayerBooster& drinks = *player.add_boosters();
    drinks.set_id(std::string(metagame::MetagameBoostersConfig::kEnergyDrinkBoosterId));
    drinks.set_amountavailable(10);
  };
  protos::CreateMatchArg match;
  match.set_matchid("c39c75dc-628a-4b0d-9d00-99401b90dc06");
  match.set_tourid("Tour1");
  match.set_slowdownfactor(1);
  match.set_roomindex(1);
  setUp(*match.add_teama(), "26833054-04cf-4c1d-8d8d-673fcf285eaa", "guest25748", "");
  setUp(*match.add_teamb(), foundation::kEmptyUuid, "opponent", "easy");
  return match;
}

core::Task<metagame::FoundMatch> LocalMatchmakingClient::RequestMatch(
    std::string tourId, json::Value modeKeys, std::function<void(double)> afterRequest) {
  if (afterRequest) afterRequest(0);
  protos::CreateMatchArg match = _settings.Match;
  if (match.teama().empty() || match.teamb().empty())
    throw core::Argument("a match needs a player on either side");
  const bool isTeamA = match.teama(0).publicid() == _playerId;
  protos::TeamPlayer &self = isTeamA ? *match.mutable_teama(0) : *match.mutable_teamb(0),
                     &other = isTeamA ? *match.mutable_teamb(0) : *match.mutable_teama(0);
  self.set_accesstoken(_settings.AccessToken);
  if (modeKeys["paymentMethod"].IsText()) self.set_paymentmethod(modeKeys["paymentMethod"].Text());
  other.set_accesstoken(std::string(foundation::kEmptyUuid));
  other.set_paymentmethod("SoftCurrency");

  const auto remote = _remote;
  const auto factory = _factory;
  const uint16_t port = _settings.Port;
  _search = core::CancelSource();
  co_await core::Delay(_settings.MatchmakingTime, _search.Token());
  const auto created = remote->ForceCreateMatch(match);
  if (!created) throw core::InvalidOperation("the match server doesn't run yet");
  const json::Value message = backend::FoundMatchMessage(match, *created, {"127.0.0.1", port, "default"});
  co_return metagame::FoundMatch::Read(message, tourId, *factory);
}

core::Task<metagame::FoundMatch> LocalMatchmakingClient::RequestRematch(std::string, int32_t) {
  return core::CompletionSource<metagame::FoundMatch>().GetTask();  // cancelled: there are no rematches
}

}  // namespace app
