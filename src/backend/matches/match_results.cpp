#include "backend/matches/match_results.h"

#include "backend/bags.h"
#include "backend/clubs/club_contest.h"
#include "backend/clubs/club_slam_cycle.h"
#include "backend/clubs/club_slam_day.h"
#include "backend/events/blitz.h"
#include "backend/events/grand_tour.h"
#include "backend/events/player_league.h"
#include "backend/events/season_track.h"
#include "backend/events/tournaments.h"
#include "backend/inventory.h"
#include "backend/matches/match_deeds.h"
#include "backend/matches/match_history.h"
#include "backend/refusal.h"
#include "backend/shop/champion_badges.h"
#include "backend/shop/offers.h"
#include "backend/shop/piggy_banks.h"
#include "backend/shop/store.h"
#include "backend/wallet.h"
#include "metagame/model/leagues/metagame_leagues_config.h"
#include "protos/match_ended.pb.h"

namespace backend {

using protos::MatchEndedArg;
using protos::MatchEndedTeamPlayer;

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
  player.Set("maxWinStreak", std::max(add("winStreak", 1), player.At("maxWinStreak").Int()));
}

// Returns the week in which the player's slam match began.
static ContestWeek WeekOfSlamMatch(Services& services, Player& player) {
  return ContestWeek::At(ClubSlamDay(services, player).MatchDay());
}

// Uses up the boosters that the player drank, and the string that they played with. If the slam has ended
// during the match, the player keeps the booster that doubles its points.
static void Consume(Services& services, Player& player, const MatchEndedTeamPlayer& reported,
                    EndedMatchKind kind, protos::MatchEndedPlayer& result) {
  const bool isTooLate =
      kind == EndedMatchKind::ClubSlam && services.clock.Now() >= WeekOfSlamMatch(services, player).End();
  Inventory inventory(player, services);
  for (const protos::MatchEndedBooster& booster : reported.boosters())
    if (booster.amountconsumed() > 0 &&
        !(isTooLate && booster.id() == metagame::MetagameBoostersConfig::kDoubleSPBoosterId) &&
        inventory.UseUp(booster.id(), booster.amountconsumed()))
      *result.add_boosters() = booster;
  for (const protos::MatchEndedTeamPlayerItem& item : reported.items())
    if (const auto left = inventory.UseUp(item.id())) {
      protos::MatchEndedPlayerItem& string = *result.add_items();
      string.set_id(item.id());
      string.set_quantity(*left);
    }
  inventory.Save();
}

static void AddLeaguePoints(Services& services, Player& player, int64_t points,
                            protos::MatchEndedPlayer& result) {
  PlayerLeague(player, services).AddPoints(points);
  result.set_leaguepoints(static_cast<int32_t>(points));
  if (auto club = Clubs(services).Of(player))
    ClubContest(services, ContestKind::League, std::move(*club)).Add(player.id, points);
}

static void GiveBag(Services& services, Player& player, const std::string& tourId,
                    protos::MatchEndedPlayer& result) {
  const auto bag = AddWonBag(player, services, tourId);
  if (!bag) return;
  result.mutable_matchchest()->set_subtype(bag->Type);
  result.mutable_matchchest()->set_tourid(bag->TourId);
  result.mutable_matchchest()->set_position(bag->BagIndex);
}

// Returns the champion who played, even if the player has chosen another one since. Players who report a
// match themselves may name any champion, so only one that they own counts.
static std::string ChampionOf(const MatchEndedTeamPlayer& reported, Player& player,
                              const Services& services) {
  Inventory inventory(player, services);
  const metagame::ItemConfigCollection& cards = *services.documents.Configs().ItemsConfig;
  const std::string played = reported.items().empty() ? "" : reported.items(0).id();
  if (inventory.items.contains(played) && cards.HasItem(played) && cards.GetItemConfig(played).IsCharacter())
    return played;
  const metagame::DeckRecord* const active = inventory.ActiveDeck();
  return active ? active->character : "";
}

// The fee is taken here and nowhere else. Winners are told the whole prize, not what is left after the fee.
static void RewardTourMatch(Services& services, Player& player, const metagame::TourConfig& tour,
                            const std::string& champion, bool hasWon, protos::MatchEndedPlayer& result) {
  const auto followGrandTour = [&] {
    if (GrandTourSeason::IsOn(services)) GrandTour(player, services).UpdateTrophies();
  };
  followGrandTour();  // a season that is over ends before this match counts
  Wallet wallet(player);
  // Players who have outgrown a tour win no more trophies there.
  const int64_t room = std::max<int64_t>(tour.WinTrophiesLimit - wallet.Balance("trophies"), 0);
  const int64_t trophies = hasWon ? std::min<int64_t>(tour.WinTrophies, room) : tour.LossTrophies;
  result.set_trophiesdelta(static_cast<int32_t>(wallet.AddTrophies(trophies, services, champion)));
  followGrandTour();
  if (!GrandTourSeason::LetsPlayersChooseStar(services)) {
    Inventory inventory(player, services);
    inventory.SetStarIfBest(champion);
    inventory.Save();
  }
  const int64_t fee = wallet.Add("softCurrency", -tour.EntryFee);  // less if the player doesn't have so much
  if (!services.documents.Configs().TourConfig->IsPracticeTour(tour.TourId))
    wallet.AddDebt("softCurrency", tour.EntryFee + fee);  // the player could pay when the match began
  if (hasWon) wallet.Add("softCurrency", tour.Prize);
  result.set_softcurrencydelta(hasWon ? tour.Prize : static_cast<int32_t>(fee));
  if (hasWon) GiveBag(services, player, tour.TourId, result);
  if (const auto offer =
          hasWon ? protos::PurchasePack() : OfferAfterDefeat(services, player, ShopTour(services, player));
      !offer.packid().empty())
    *result.mutable_doubledefeatpack() = offer;
  AddLeaguePoints(services, player, LeaguePoints(services, "tour", tour.TourId, hasWon), result);
}

static void RewardClubSlamMatch(Services& services, Player& player, const std::string& tourId, bool hasWon,
                                protos::MatchEndedPlayer& result) {
  auto club = Clubs(services).Of(player);
  if (!club) return;
  const ContestWeek week = WeekOfSlamMatch(services, player);
  if (week.kind != ContestKind::Slam) return;
  auto reward = ClubSlamDay(services, player)
                    .Play(metagame::ClubSlamCourtExtensions::GetCourtFromTourId(tourId), hasWon);
  const bool isDoubled = std::ranges::any_of(result.boosters(), [](const auto& booster) {
    return booster.id() == metagame::MetagameBoostersConfig::kDoubleSPBoosterId;
  });
  if (isDoubled) reward.points *= 2;
  // Once the slam is over, its result may be settled: another try that can't count any more costs nothing.
  if (services.clock.Now() >= week.End()) reward.points = reward.gems = 0;
  if (!MayEarnSlamPoints(player, services)) reward.points = 0;  // as the client has told the player
  result.set_softcurrencydelta(static_cast<int32_t>(Wallet(player).Add("softCurrency", reward.coins)));
  result.set_hardcurrencydelta(static_cast<int32_t>(Wallet(player).Charge("hardCurrency", reward.gems)));
  AddLeaguePoints(services, player, LeaguePoints(services, "clubSlam", club->Division, hasWon), result);
  ClubContest contest(services, ContestKind::Slam, std::move(*club));
  contest.Add(player.id, reward.points);
  result.set_slampointsdelta(reward.points);
  result.set_slampoints(contest.PointsOf(player.id));
}

constexpr const char* kTerms = "matchTerms";

void KeepTerms(Player& player, const std::string& matchId, const json::Value& terms) {
  constexpr size_t most = 3;  // matches whose results may still come
  json::Value all = player.data[kTerms].IsObject() ? player.data[kTerms] : json::Object();
  while (all.Size() >= most) all.Remove(std::string(all.Members().front().key));
  all.Set(matchId, terms);
  player.data.Set(kTerms, all);
}

// Returns what KeepTerms has kept of the match, or null.
static json::Value TakeTerms(Player& player, const std::string& matchId) {
  json::Value all = player.data[kTerms];
  const json::Value terms = all[matchId];
  if (terms.IsNull()) return terms;
  all.Remove(matchId);
  player.data.Set(kTerms, all);
  return terms;
}

static metagame::MatchResultSimplified ResultOf(const MatchEndedArg& match, bool hasWon) {
  const auto player = [](const auto& team, int32_t points) {
    return metagame::MatchResultPlayerSimplified{team.empty() ? "" : team[0].name(), points};
  };
  const auto winner = player(match.winnerteam(), match.winnerpoints()),
             loser = player(match.loserteam(), match.loserpoints());
  return hasWon ? metagame::MatchResultSimplified{winner, loser}
                : metagame::MatchResultSimplified{loser, winner};
}

// The match counts in the standings of the tournament that the player has signed up for.
static void RewardTournamentMatch(Services& services, Player& player, const MatchEndedArg& match, bool hasWon,
                                  protos::MatchEndedPlayer& result) {
  std::string league = PlayerLeague(player, services).EventLeague();
  const json::Value terms = TakeTerms(player, match.matchid());
  if (Tournaments tournament(services, player); tournament.HasSignedUp() && tournament.Recall(terms)) {
    league = tournament.League();
    const int32_t gems = tournament.EndMatch(ResultOf(match, hasWon));
    Wallet wallet(player);
    const int64_t otherTry = wallet.Charge("hardCurrency", gems);
    const int64_t fee = wallet.Charge(tournament.Currency(), tournament.MatchFee());
    const int64_t reward = hasWon ? wallet.Add(tournament.Currency(), tournament.MatchReward()) : 0;
    const bool isForGems = tournament.Currency() == "hardCurrency";
    // Winners are told the whole reward, not what is left after the fee.
    if (!isForGems) result.set_softcurrencydelta(static_cast<int32_t>(reward > 0 ? reward : fee));
    result.set_hardcurrencydelta(static_cast<int32_t>(!isForGems   ? otherTry
                                                      : reward > 0 ? reward
                                                                   : otherTry + fee));
    if (hasWon) GiveBag(services, player, tournament.BagTour(), result);
  }
  AddLeaguePoints(services, player, LeaguePoints(services, "tournament", league, hasWon), result);
}

// Returns the tour or event league that decides what a match adds to the coins piggy bank. Empty: nothing.
static std::string CoinsRateOf(Services& services, Player& player, const metagame::TourConfig& tour,
                               EndedMatchKind kind) {
  if (kind == EndedMatchKind::Tour) return tour.TourId;
  if (kind == EndedMatchKind::Blitz) return Blitz(services, player).League();
  if (kind == EndedMatchKind::Tournament) {
    const Tournaments tournament(services, player);
    return tournament.HasSignedUp() ? tournament.League() : "";
  }
  return services.documents.Configs().TourConfig->GetReachedTour(Wallet(player).Trophies()).TourId;
}

constexpr std::pair<const char*, int32_t metagame::TourConfig::*> kAmounts[] = {
    {"fee", &metagame::TourConfig::EntryFee},
    {"prize", &metagame::TourConfig::Prize},
    {"trophies", &metagame::TourConfig::WinTrophies},
    {"trophiesLimit", &metagame::TourConfig::WinTrophiesLimit},
    {"trophiesForDefeat", &metagame::TourConfig::LossTrophies}};

json::Value TermsOf(const metagame::TourConfig& tour) {
  json::Value terms = json::Object({{"tour", tour.TourId}});
  for (const auto& [name, amount] : kAmounts) terms.Set(name, tour.*amount);
  return terms;
}

// Returns the tour with the terms that the player was promised. Without a promise, the tour is at most the
// highest one that the player has reached.
static metagame::TourConfig TourOf(const Services& services, Player& player, const std::string& matchId,
                                   const std::string& tourId) {
  metagame::TourConfig tour = services.documents.Configs().TourConfig->GetTourById(tourId);
  const json::Value terms = TakeTerms(player, matchId);
  if (terms["tour"] != json::Value(tour.TourId)) return std::min(tour, Wallet(player).HighestTour(services));
  for (const auto& [name, amount] : kAmounts) tour.*amount = static_cast<int32_t>(terms.At(name).Int());
  return tour;
}

static void Reward(Services& services, Player& player, const MatchEndedArg& match,
                   const MatchEndedTeamPlayer& reported, bool hasWon, EndedMatchKind kind,
                   protos::MatchEndedPlayer& result) {
  constexpr int32_t most = 30;  // limit for reported scores
  const int32_t score = std::clamp(hasWon ? match.winnerpoints() : match.loserpoints(), 0, most);
  const metagame::TourConfig tour = kind == EndedMatchKind::Tour
                                        ? TourOf(services, player, match.matchid(), reported.tourid())
                                        : Wallet(player).HighestTour(services);
  CountMatch(player.data, hasWon, hasWon && kind == EndedMatchKind::Tour ? tour.Prize : 0);
  Consume(services, player, reported, kind, result);
  if (const std::string rate = CoinsRateOf(services, player, tour, kind); !rate.empty())
    FillCoinsPiggyBank(services, player, rate, score);
  ChampionBadges(services, player)
      .Fill(score);  // before trophies change, as in clients: a new badge is for the tour reached so far
  switch (kind) {
    case EndedMatchKind::Tour:
      RewardTourMatch(services, player, tour, ChampionOf(reported, player, services), hasWon, result);
      break;
    case EndedMatchKind::ClubSlam:
      RewardClubSlamMatch(services, player, reported.tourid(), hasWon, result);
      break;
    case EndedMatchKind::Tournament: RewardTournamentMatch(services, player, match, hasWon, result); break;
    case EndedMatchKind::Blitz:
      AddLeaguePoints(
          services, player,
          LeaguePoints(services, "tournament", PlayerLeague(player, services).EventLeague(), hasWon) *
              Blitz(services, player).Reward(),
          result);
      break;
    case EndedMatchKind::AmongFriends:
    case EndedMatchKind::BossMode: break;
  }
  AddVictoryPoints(player, services, tour.TourId, score);
  SeasonTrack(player, services)
      .AddPoints(services.documents.Configs().RewardTrackConfig->GetMatchPoints(score));
}

static std::string ClaimOf(const std::string& matchId) { return "match/" + matchId; }

bool HasRecorded(Player& player, const std::string& matchId) {
  return Wallet(player).HasClaimed(ClaimOf(matchId));
}

// Settles the match for one player. Clients take their balances from the result, so it leaves nothing out.
// Bots have no account; what they win is only shown.
static protos::MatchEndedPlayer Settle(Services& services, const MatchEndedArg& match,
                                       const MatchEndedTeamPlayer& reported, bool hasWon,
                                       EndedMatchKind kind) {
  protos::MatchEndedPlayer result;
  result.set_tourid(reported.tourid());
  const auto& forfeiters = match.forfeiterpublicids();
  result.set_forfeited(std::ranges::find(forfeiters, reported.publicid()) != forfeiters.end());
  Player* const player = AccountOf(services, reported);
  if (!player) {
    if (kind == EndedMatchKind::Tour) {
      const metagame::TourConfig& tour =
          services.documents.Configs().TourConfig->GetTourById(reported.tourid());
      result.set_trophiesdelta(hasWon ? tour.WinTrophies : tour.LossTrophies);
      result.set_softcurrencydelta(hasWon ? tour.Prize : -tour.EntryFee);
    }
    result.set_trophies(std::max(reported.trophies() + result.trophiesdelta(), 0));
    return result;
  }
  const Documents::Reading reading(services.documents, DocumentsVersionOf(*player));
  Wallet wallet(*player);
  if (!HasRecorded(*player, match.matchid())) {
    constexpr size_t dayOfMatches = 800;  // a day's matches, as servers may report one again for that long
    wallet.Claim(ClaimOf(match.matchid()));
    wallet.ForgetClaims(ClaimOf(""), dayOfMatches);
    if (kind != EndedMatchKind::AmongFriends)
      Reward(services, *player, match, reported, hasWon, kind, result);
    const bool hasGivenUpAtOnce = result.forfeited() && !hasWon && match.loserpoints() == 0;
    if (!hasGivenUpAtOnce) DailyQuests(*player, services).Count(DeedsOf(reported, hasWon, kind, services));
  }
  result.set_trophies(static_cast<int32_t>(wallet.Balance("trophies")));
  result.set_softcurrency(wallet.Balance("softCurrency"));
  result.set_hardcurrency(static_cast<int32_t>(wallet.Balance("hardCurrency")));
  result.set_mu(player->data.At("mu").Real());
  result.set_sigma(player->data.At("sigma").Real());
  constexpr int32_t streak = 3;
  result.set_haswinstreak(player->data.At("winStreak").Int() >= streak);
  return result;
}

static protos::MatchEndedResponse Record(Services& services, const MatchEndedArg& match,
                                         EndedMatchKind kind) {
  protos::MatchEndedResponse response;
  response.set_code(std::string(foundation::TarrowCodes::OK));
  auto& payload = *response.mutable_payload();
  // Players may report an old match again. It must not become their latest one.
  const auto isNewFor = [&](const MatchEndedTeamPlayer& reported) {
    Player* const player = AccountOf(services, reported);
    return player && !HasRecorded(*player, match.matchid());
  };
  const bool isNew =
      std::ranges::any_of(match.winnerteam(), isNewFor) || std::ranges::any_of(match.loserteam(), isNewFor);
  const auto add = [&](const auto& team, bool hasWon) {
    for (const MatchEndedTeamPlayer& player : team) {
      (*payload.mutable_players())[player.publicid()] = Settle(services, match, player, hasWon, kind);
      if (player.footballgoals().goals() > 0)
        (*payload.mutable_footballgoals())[player.publicid()] = player.footballgoals();
    }
  };
  add(match.winnerteam(), true);
  add(match.loserteam(), false);
  if (isNew) RememberMatch(services, match, kind, response);
  return response;
}

// Tells clients of a result that the match's server can't tell them, because it comes late or they have left.
// They have loaded their data without it, and must load them again. Other clients know the result already:
// loading again would hide changes that home has yet to show, such as a rise in the league.
static void PushMissedResult(const Services& services, const MatchEndedArg& match, bool isLate) {
  const auto& forfeiters = match.forfeiterpublicids();
  const bool haveAllMissedIt = isLate || (match.isdisconnection() && forfeiters.empty());
  for (const auto* team : {&match.winnerteam(), &match.loserteam()})
    for (const MatchEndedTeamPlayer& player : *team)
      if (player.botskill().empty() &&
          (haveAllMissedIt || std::ranges::find(forfeiters, player.publicid()) != forfeiters.end()))
        services.push(player.publicid(), "metagame.onLateMatchResult", json::Object());
}

protos::MatchEndedResponse RecordMatch(Services& services, const MatchEndedArg& match, EndedMatchKind kind) {
  const bool isLate = match.isrepeated() || !services.matches.Runs(match.matchid());
  // If both have left, the winner was random. Friends who do this again and again gain as much as by giving
  // up, so it counts as a forfeit.
  const bool wasForfeited = match.forfeiterpublicids_size() > 0 || match.isdisconnection();
  const auto& winners = match.winnerteam();
  if (kind != EndedMatchKind::AmongFriends)
    services.matches.CountMeeting(match.matchid(),
                                  kind == EndedMatchKind::Tournament || kind == EndedMatchKind::ClubSlam,
                                  wasForfeited && !winners.empty() ? winners[0].publicid() : "");
  services.matches.End(match.matchid(), wasForfeited);
  return services.Change([&] {
    protos::MatchEndedResponse response = Record(services, match, kind);
    PushMissedResult(services, match, isLate);
    return response;
  });
}

core::Task<protos::MatchEndedResponse> RecordInBatch(Services& services, MatchEndedArg match,
                                                     EndedMatchKind kind) {
  core::Task<> saved;
  const auto record = [&] {
    const core::CompletionSource<> source;
    saved = source.GetTask();
    services.WhenSaved([source] { source.Complete(); },
                       [source] { source.Fail(core::InvalidOperation("nothing could be saved")); });
    return RecordMatch(services, match, kind);
  };
  const protos::MatchEndedResponse response = services.ChangeInBatch(record);
  co_await saved;
  co_return response;
}

}  // namespace backend
