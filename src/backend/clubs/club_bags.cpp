#include "backend/clubs/club_bags.h"

#include "backend/events/player_league.h"
#include "backend/wallet.h"
#include "metagame/model/leagues/league_info.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/rewards/pack_reward.h"

namespace backend {

// Keys in a player's document: the last league week whose result the player saw, and the last slam week whose
// bag they got.
constexpr const char *kLeagueSeen = "clubLeagueSeen", *kSlamClaimed = "clubSlamClaimed";

static bool IsNewTo(const Player& player, const char* lastWeek, int64_t week) {
  const json::Value& last = player.data[lastWeek];
  return !last.IsNumber() || last.Int() < week;
}

static void GiveBags(const core::OrderedMap<std::string, int32_t>& bags, const std::string& tourId,
                     Player& player, Services& services) {
  metagame::PackReward reward;
  reward.Chests = bags;
  reward.ChestsTour = tourId;
  Wallet(player).Grant(services, reward, "clubLeague");
}

int64_t LastEntry(int64_t week, const Services& services) {
  const auto threshold = std::chrono::duration_cast<std::chrono::seconds>(
      services.documents.Configs().ClubSlamConfig->CycleRewardsJoinedAtThreshold);
  return week + ContestWeek::kSeconds - threshold.count();
}

bool IsEligible(const Player& player, int64_t week, const Services& services) {
  const json::Value& joined = player.data["clubJoinedAt"];
  return joined.IsNumber() && joined.Int() <= LastEntry(week, services);
}

bool HasTakenPart(const Player& player, const ClubContest::Result& result) {
  const json::Value& joined = player.data["clubJoinedAt"];
  return joined.IsNumber() && joined.Int() < result.week + ContestWeek::kSeconds;
}

const ClubContest::Result* LeagueNewsOf(const ClubContest& contest, const Player& player) {
  const auto& result = contest.LastResult();
  const bool isNews = result && IsNewTo(player, kLeagueSeen, result->week) && HasTakenPart(player, *result);
  return isNews ? &*result : nullptr;
}

void ClaimLeagueResult(const ClubContest::Result& result, Player& player, Services& services) {
  player.data.Set(kLeagueSeen, result.week);
  const metagame::ClubLeagueDivisionSpec& division =
      services.documents.Configs().ClubLeagueConfig->GetClubLeagueDivisionSpec(result.division);
  const auto* const won = division.Rewards.GetPositionsReward(result.rank);
  if (!won || !IsEligible(player, result.week, services)) return;
  // If the player's own league is lower than the club's, the bag has the contents that the player's league
  // gives. The club league's table shows these, too.
  const PlayerLeague league(player, services);
  const auto* const capped = league.Info().Difficulty < division.Order
                                 ? league.Info().RewardInfos.GetPositionsReward(result.rank)
                                 : nullptr;
  GiveBags(won->Chests, (capped ? capped : won)->ChestTourId, player, services);
}

SlamBag SlamBagAt(int32_t rank, const std::string& division, const Services& services) {
  const json::Value bags = services.documents.Content("economy").At("clubSlam").At("bags");
  const auto* const league = services.documents.Configs()
                                 .ClubLeagueConfig->GetClubLeagueDivisionSpec(division)
                                 .Rewards.GetPositionsReward(1);
  return {bags[std::min(static_cast<size_t>(rank), bags.Size()) - 1].Text(),
          league ? league->ChestTourId : "Tour1"};
}

bool HasTakenSlamBag(const Player& player, const ClubContest::Result& result) {
  return !IsNewTo(player, kSlamClaimed, result.week);
}

std::optional<SlamBag> TakeSlamBag(const ClubContest& contest, Player& player, const Services& services) {
  const auto& result = contest.LastResult();
  if (!result || !IsEligible(player, result->week, services) || HasTakenSlamBag(player, *result))
    return std::nullopt;
  player.data.Set(kSlamClaimed, result->week);
  SlamBag bag = SlamBagAt(result->rank, result->division, services);
  const metagame::TourConfig& own = Wallet(player).HighestTour(services);
  if (own < services.documents.Configs().TourConfig->GetTourById(bag.tourId)) bag.tourId = own.TourId;
  return bag;
}

void GiveLastBag(ContestKind kind, const metagame::Club& club, Player& player, Services& services) {
  const Documents::Reading reading(services.documents, DocumentsVersionOf(player));
  const ClubContest contest(services, kind, club);
  if (kind == ContestKind::League) {
    if (const auto* const news = LeagueNewsOf(contest, player)) ClaimLeagueResult(*news, player, services);
  } else if (const auto bag = TakeSlamBag(contest, player, services)) {
    GiveBags({{bag->type, 1}}, bag->tourId, player, services);
  }
}

}  // namespace backend
