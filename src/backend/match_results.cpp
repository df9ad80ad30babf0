/*
 * Settles a finished match. RecordMatch ends it and runs Record inside services.Change; Record
 * calls Reward for the winners, then for the losers, and hands the complete response to
 * RememberMatch. Reward tells apart bots and unknown players, matches among friends, club slam
 * courts and ordinary tours. In the last two, a claim on the player's wallet under the match's id
 * keeps repeated reports from paying twice. Changes go to the player's document, while the
 * response collects the differences and the new balances.
 */
#include "backend/match_results.h"

#include "backend/bags.h"
#include "backend/club_contest.h"
#include "backend/club_slam_day.h"
#include "backend/daily_quests.h"
#include "backend/inventory.h"
#include "backend/match_history.h"
#include "backend/piggy_banks.h"
#include "backend/player_league.h"
#include "backend/refusal.h"
#include "backend/season_track.h"
#include "backend/store.h"
#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "protos/match_ended.pb.h"

namespace backend {

using protos::MatchEndedArg;
using protos::MatchEndedTeamPlayer;

// Writes to the player's document directly. A win ends the losing streak and a loss the winning
// streak, while the longest winning streak stays.
static void CountMatch(json::Value& player, bool hasWon, int32_t earned) {
  const auto add = [&](const char* key, int64_t amount) {
    const int64_t sum = player.At(key).Int() + amount;
    player.Set(key, sum);
    return sum;
  };
  add("totalEarned", earned);
  if (!hasWon) {
    add("numberOfLosses", 1);
    player.Set("winStreak", 0);
    add("lossStreak", 1);
    return;
  }
  player.Set("lossStreak", 0);
  add("numberOfWins", 1);
  // `add` returns the new streak, so a fifth win in a row with a record of 4 sets both to 5.
  player.Set("maxWinStreak", std::max(add("winStreak", 1), player.At("maxWinStreak").Int()));
}

// Boosters that he drank, and the string that he played with.
static void Consume(Services& services, Player& player, const MatchEndedTeamPlayer& reported,
                    protos::MatchEndedPlayer& result) {
  // The inventory is a copy, and the changes last only through Save at the end. Another Inventory
  // of this player mustn't be saved in between, or its changes would be overwritten.
  Inventory inventory(player, services);
  for (const protos::MatchEndedBooster& booster : reported.boosters()) {
    const auto held = inventory.boosters.find(booster.id());
    if (held == inventory.boosters.end() || booster.amountconsumed() < 1) continue;
    // The stock stops at 0: with 3 held and 5 reported, none is left. The result repeats the
    // reported entry.
    held->second.Quantity = std::max(held->second.Quantity - booster.amountconsumed(), 0);
    *result.add_boosters() = booster;
  }
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  for (const protos::MatchEndedTeamPlayerItem& item : reported.items()) {
    const auto held = inventory.items.find(item.id());
    if (held == inventory.items.end() || !cards.HasItem(item.id()) ||
        !cards.GetItemConfig(item.id()).IsConsumable())
      continue;
    const bool isUnlimited =
        item.id() == metagame::ItemConfigCollection::ROOKIE_STRING_ID &&
        services.documents.Configuration()->RemoteConfiguration().UnlimitedNylonStringsConfiguration.Enabled;
    // A match costs one copy for each reported string. An unlimited one costs nothing but is still
    // listed with its quantity.
    if (!isUnlimited) held->second.CopiesOwned = std::max(held->second.CopiesOwned - 1, 0);
    protos::MatchEndedPlayerItem& left = *result.add_items();
    left.set_id(item.id());
    left.set_quantity(held->second.CopiesOwned);
  }
  inventory.Save();
}

// What a match is worth in leagues.
static int64_t LeaguePoints(const Services& services, const std::string& tourId, bool hasWon) {
  const json::Value tours = services.documents.Content("economy").At("leaguePoints").At("tour");
  for (const json::Value& tour : tours.Items())
    if (tour.At("matchDescriptor").Text() == tourId) return tour.At(hasWon ? "winner" : "loser").Int();
  // A tour that the document doesn't list is worth nothing.
  return 0;
}

static void RewardClubSlamMatch(Services& services, Player& player, const std::string& tourId, bool hasWon,
                                protos::MatchEndedPlayer& result) {
  auto club = Clubs(services).Of(player);
  // Without a club, or when no slam is on at the time of the report, the match pays nothing.
  // Reward has claimed it by then, so a later report doesn't pay either.
  if (!club || ContestWeek::At(services.clock.Now()).kind != ContestKind::Slam) return;
  const auto reward = ClubSlamDay(services, player)
                          .Play(metagame::ClubSlamCourtExtensions::GetCourtFromTourId(tourId), hasWon);
  result.set_softcurrencydelta(static_cast<int32_t>(Wallet(player).Add("softCurrency", reward.coins)));
  // Gems are what the match costs, so they are subtracted, while coins are added.
  Wallet(player).Add("hardCurrency", -reward.gems);
  // The club is moved into the contest and mustn't be used after this.
  ClubContest contest(services, ContestKind::Slam, std::move(*club));
  contest.Add(player.id, reward.points);
  result.set_slampointsdelta(reward.points);
  // Asked after Add, so the total includes this match.
  result.set_slampoints(contest.PointsOf(player.id));
}

static protos::MatchEndedPlayer Reward(Services& services, const MatchEndedArg& match,
                                       const MatchEndedTeamPlayer& reported, bool hasWon,
                                       bool isAmongFriends) {
  protos::MatchEndedPlayer result;
  result.set_tourid(reported.tourid());
  // The reported count stands for bots and unknown players; for others, withBalances replaces it.
  result.set_trophies(reported.trophies());
  const auto& forfeiters = match.forfeiterpublicids();
  result.set_forfeited(std::ranges::find(forfeiters, reported.publicid()) != forfeiters.end());
  Player* player = services.players.Find(reported.publicid());
  if (!player || !reported.botskill().empty()) return result;

  Wallet wallet(*player);
  // Reads the wallet when it is called, so at the end it gives the balances after the rewards.
  // When a match was reported before, it gives the present ones with no differences.
  const auto withBalances = [&] {
    result.set_trophies(static_cast<int32_t>(wallet.Balance("trophies")));
    result.set_softcurrency(wallet.Balance("softCurrency"));
    result.set_hardcurrency(static_cast<int32_t>(wallet.Balance("hardCurrency")));
    return result;
  };
  if (isAmongFriends) return withBalances();
  if (metagame::ClubSlamCourtExtensions::IsClubSlamCourt(reported.tourid())) {
    // Asked before claiming, because a second claim is refused by an exception, which is caught
    // only in the part for ordinary tours.
    if (!wallet.HasClaimed("match/" + match.matchid())) {
      wallet.Claim("match/" + match.matchid());
      RewardClubSlamMatch(services, *player, reported.tourid(), hasWon, result);
      Consume(services, *player, reported, result);
    }
    return withBalances();
  }
  // Whoever reports it: nobody plays for more than in the highest tour that he has reached.
  const metagame::MetagameTourConfigs& tours = *services.documents.Configs().TourConfig;
  const auto maxTrophies = static_cast<int32_t>(wallet.Balance("maxTrophies"));
  // From here on rewards go by `tour`, not by the reported one: a report of the fifth tour from a
  // player who has reached the third is settled as the third.
  const metagame::TourConfig& tour =
      std::min(tours.GetTourById(reported.tourid()), tours.GetHighestTourFromTrophies(maxTrophies, true));
  try {
    // Comes before the changes: if the claim is refused, none of the steps below runs.
    wallet.Claim("match/" + match.matchid());
    // Who has outgrown a tour wins no more trophies there.
    const int64_t room = std::max<int64_t>(tour.WinTrophiesLimit - wallet.Balance("trophies"), 0);
    // With a limit of 1000, a player at 990 who would win 30 gets 10. At 1100, room is 0 rather
    // than negative, so winning doesn't cost trophies. The limit plays no part in a defeat.
    const int64_t trophies = hasWon ? std::min<int64_t>(tour.WinTrophies, room) : tour.LossTrophies;
    result.set_trophiesdelta(static_cast<int32_t>(wallet.Add("trophies", trophies)));
    // Both sides pay the entry fee: with a prize of 200 and a fee of 100, the winner gains 100 and
    // the loser loses 100. The count of earnings below takes the whole prize.
    const int32_t coins = (hasWon ? tour.Prize : 0) - tour.EntryFee;
    result.set_softcurrencydelta(static_cast<int32_t>(wallet.Add("softCurrency", coins)));
    CountMatch(player->data, hasWon, hasWon ? tour.Prize : 0);
    Consume(services, *player, reported, result);
    constexpr int32_t most = 30;  // whoever reports it
    // A reported 45 becomes 30 and a negative number 0. Victory points, piggy bank and season
    // track all use this limited value.
    const int32_t points = std::clamp(hasWon ? match.winnerpoints() : match.loserpoints(), 0, most);
    AddVictoryPoints(*player, services, tour.TourId, points);
    const int64_t leaguePoints = LeaguePoints(services, tour.TourId, hasWon);
    result.set_leaguepoints(static_cast<int32_t>(PlayerLeague(*player, services).AddPoints(leaguePoints)));
    // The club's contest gets the match's points too, in addition to the player's own league.
    if (auto club = Clubs(services).Of(*player))
      ClubContest(services, ContestKind::League, std::move(*club)).Add(player->id, leaguePoints);
    // Only winners can get a bag, and the response has a chest only if one was added.
    if (const auto bag = hasWon ? AddWonBag(*player, services, tour.TourId) : std::nullopt) {
      result.mutable_matchchest()->set_subtype(bag->Type);
      result.mutable_matchchest()->set_tourid(bag->TourId);
      result.mutable_matchchest()->set_position(bag->BagIndex);
    }
    FillCoinsPiggyBank(services, *player, tour.TourId, points);
    // Offers are for losers; an empty pack id means that there is none.
    if (const auto offer = hasWon ? protos::PurchasePack() : OfferAfterDefeat(services, *player, tour.TourId);
        !offer.packid().empty())
      *result.mutable_doubledefeatpack() = offer;
    if (hasWon) DailyQuests(*player, services).CountWin();
    // Unlike the daily quests, the season track also counts defeats, by the points that were
    // scored.
    SeasonTrack(*player, services)
        .AddPoints(services.documents.Configs().RewardTrackConfig->GetMatchPoints(points));
  } catch (const Refusal&) {
    // Reported before.
  }
  return withBalances();
}

static protos::MatchEndedResponse Record(Services& services, const MatchEndedArg& match,
                                         bool isAmongFriends) {
  protos::MatchEndedResponse response;
  response.set_code(std::string(foundation::TarrowCodes::OK));
  auto& payload = *response.mutable_payload();
  // Players are entered by public id, so that each client can find its own result; goals are
  // listed only for those who scored.
  const auto add = [&](const auto& team, bool hasWon) {
    for (const MatchEndedTeamPlayer& player : team) {
      (*payload.mutable_players())[player.publicid()] =
          Reward(services, match, player, hasWon, isAmongFriends);
      if (player.footballgoals().goals() > 0)
        (*payload.mutable_footballgoals())[player.publicid()] = player.footballgoals();
    }
  };
  add(match.winnerteam(), true);
  add(match.loserteam(), false);
  // Has to follow both teams, as the response is complete only then.
  RememberMatch(services, match, response);
  return response;
}

protos::MatchEndedResponse RecordMatch(Services& services, const MatchEndedArg& match, bool isAmongFriends) {
  services.matches.End(match.matchid());
  // The rewards of both teams and the history are written within one Change.
  return services.Change([&] { return Record(services, match, isAmongFriends); });
}

}  // namespace backend
