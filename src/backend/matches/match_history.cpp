#include "backend/matches/match_history.h"

#include "backend/characters.h"
#include "backend/events/tournaments.h"
#include "metagame/model/metagame_config_collection.h"
#include "protos/match_ended.pb.h"

namespace backend {

Player* AccountOf(Services& services, const protos::MatchEndedTeamPlayer& player) {
  return player.botskill().empty() ? services.players.Find(player.publicid()) : nullptr;
}

static bool IsStar(Services& services, Player& account, const protos::MatchEndedTeamPlayer& player) {
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  return !player.items().empty() && Characters(account).IsStar(cards.ResolvePrimary(player.items(0).id()));
}

static json::Value Describe(Services& services, const protos::MatchEndedTeamPlayer& player,
                            EndedMatchKind kind, const protos::MatchEndedResponse& result) {
  json::Value items = json::Array(), boosters = json::Array();
  for (const auto& item : player.items())
    items.Add(json::Object({{"id", item.id()}, {"level", item.level()}}));
  for (const auto& booster : player.boosters())
    boosters.Add(json::Object({{"id", booster.id()},
                               {"amountAvailable", booster.amountavailable()},
                               {"amountConsumed", booster.amountconsumed()}}));
  Player* const account = AccountOf(services, player);
  const auto reward = result.payload().players().find(player.publicid());
  const bool hasReward = reward != result.payload().players().end();
  json::Value member = json::Object(
      {{"publicId", player.publicid()},
       {"name", player.name()},
       {"tourId", player.tourid()},
       {"vipTier", account ? ShownVipTier(*account) : 0},
       {"trophies", player.trophies()},
       {"isGrandTourMatch",
        kind == EndedMatchKind::Tour &&
            services.documents.Configs().TourConfig->GetTourById(player.tourid()).IsGrandTour()},
       {"isStarChampion", account && IsStar(services, *account, player)},
       {"items", items},
       {"boosters", boosters},
       {"signatureMove",
        json::Object({{"id", player.signaturemove().id()}, {"level", player.signaturemove().level()}})},
       {"reward", json::Object({{"softCurrency", hasReward ? reward->second.softcurrencydelta() : 0},
                                {"trophies", hasReward ? reward->second.trophiesdelta() : 0}})}});
  if (!player.club().name().empty())
    member.Set("club", json::Object({{"name", player.club().name()}, {"badge", player.club().badge()}}));
  return member;
}

void RememberMatch(Services& services, const protos::MatchEndedArg& match, EndedMatchKind kind,
                   const protos::MatchEndedResponse& result) {
  constexpr size_t most = 25;
  if (match.winnerteam().empty() || match.loserteam().empty()) return;
  const protos::MatchEndedTeamPlayer &winner = match.winnerteam(0), &loser = match.loserteam(0);
  json::Value forfeiters = json::Array();
  for (const std::string& id : match.forfeiterpublicids()) forfeiters.Add(id);
  const bool isOfTournament = kind == EndedMatchKind::Tournament;
  const auto team = [&](const protos::MatchEndedTeamPlayer& player) {
    return json::Array({Describe(services, player, kind, result)});
  };
  json::Value entry =
      json::Object({{"matchId", match.matchid()},
                    {"createdAt", services.clock.TimestampIn(0)},
                    {"replayUrl", match.replayurl()},
                    {"winnerPoints", match.winnerpoints()},
                    {"loserPoints", match.loserpoints()},
                    {"forfeiters", forfeiters},
                    {"tournamentId", isOfTournament ? FindEvent(services, "tournament").id : ""},
                    {"isBossMode", kind == EndedMatchKind::BossMode},
                    {"isAmongFriends", kind == EndedMatchKind::AmongFriends},  // missing in older entries
                    {"winnerTeam", team(winner)},
                    {"loserTeam", team(loser)}});
  if (isOfTournament)
    entry.Set("tournamentMetadata", Tournaments::Metadata(services, FindEvent(services, "tournament")));
  for (const protos::MatchEndedTeamPlayer* member : {&winner, &loser}) {
    Player* const player = AccountOf(services, *member);
    if (!player) continue;
    const json::Value before =
        player->data["matchHistory"].IsArray() ? player->data["matchHistory"] : json::Array();
    const bool isKnown = std::ranges::any_of(
        before.Items(), [&](const json::Value& match) { return match["matchId"] == entry["matchId"]; });
    if (isKnown) continue;  // reported and rewarded before
    json::Value history = json::Array({entry});
    for (const json::Value& match : before.Items().first(std::min(before.Size(), most - 1)))
      history.Add(match);
    player->data.Set("matchHistory", history);
  }
}

}  // namespace backend
