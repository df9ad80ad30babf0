/*
 * Turns the documents of the club league and the club slam into sorted lists of divisions, and
 * looks divisions up in them. Each UpdateConfig reads its document into a private type first,
 * since the JSON keys divisions by name while the model keeps them in a vector. The slam also
 * merges in level caps from its matchmaking section and checks the orders, because its lookups of
 * neighbours use an order as an index. The references and pointers that the lookups return lead
 * into these vectors, so they shouldn't be kept across an update.
 */
#include "metagame/model/clubs/club_competition_configs.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

struct ClubLeague {
  core::TimeSpan duration{};
  core::OrderedMap<std::string, ClubLeagueDivisionSpec> divisions;
};

struct MatchGroup {
  int32_t levelCap = 0;
  // A missing list ends the walk in LevelCapsOf, whereas an empty one merely adds no caps.
  std::optional<std::vector<std::string>> divisions;
};
struct Matchmaking {
  core::OrderedMap<std::string, MatchGroup> matchGroups;
};
// Inherits the public settings, so that they are read straight into place; the fields here still
// need converting.
struct ClubSlam : MetagameClubSlamConfig {
  int32_t cycleRefreshTimeInMinutes = 10;
  core::OrderedMap<std::string, ClubSlamDivisionInfo> divisions;
  Matchmaking matchmaking;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::ClubLeagueDivisionSpec, {"nameKey", &R::NameKey}, {"bucketSize", &R::BucketSize},
       {"promoteRegion", &R::PromoteRegion}, {"demoteRegion", &R::DemoteRegion}, {"order", &R::Order},
       {"rewards", &R::Rewards})
FIELDS(metagame::ClubLeague, {"duration", &R::duration}, {"divisions", &R::divisions})
FIELDS(metagame::ClubSlamDivisionInfo, {"internalName", &R::internalName},
       {"localizationKey", &R::localizationKey, Optional}, {"order", &R::order, Optional})
FIELDS(metagame::MatchGroup, {"levelCap", &R::levelCap, Optional}, {"divisions", &R::divisions, Optional})
FIELDS(metagame::Matchmaking, {"matchGroups", &R::matchGroups, Optional})
FIELDS(metagame::ClubSlam, {"cycleRefreshTimeInMinutes", &R::cycleRefreshTimeInMinutes, Optional},
       {"cycleRewardsJoinedAtThreshold", &R::CycleRewardsJoinedAtThreshold}, {"divisions", &R::divisions},
       {"matchmaking", &R::matchmaking},
       {"enableSoftCurrencyMatchReward", &R::SoftCurrencyMatchRewardEnabled, Optional},
       {"enableScoreOptimization", &R::EnableScoreOptimization, Optional},
       {"enableDoubleSPBooster", &R::DoubleSPBoosterEnabled, Optional})

namespace metagame {

void MetagameClubLeagueConfig::UpdateConfig(const json::Value& data) {
  auto league = json::Read<ClubLeague>(data.At("content"), json::Complete, "club_league");
  Duration = league.duration;
  OrderedLeagues.clear();
  for (auto& [name, division] : league.divisions) {
    // The name is only the key in the document, so it is copied into the division before the map
    // is given up.
    division.Division = name;
    OrderedLeagues.push_back(std::move(division));
  }
  // Divisions with equal orders keep the sequence they had in the map.
  std::ranges::stable_sort(OrderedLeagues, {}, &ClubLeagueDivisionSpec::Order);
}

const ClubLeagueDivisionSpec& MetagameClubLeagueConfig::GetClubLeagueDivisionSpec(
    std::string_view division) const {
  const auto found = std::ranges::find(OrderedLeagues, division, &ClubLeagueDivisionSpec::Division);
  if (found != OrderedLeagues.end()) return *found;
  throw core::OutOfRange("the club league has no division " + std::string(division));
}

// Returns the level cap of each division. Stops at the first group that has no cap or no divisions.
static core::OrderedMap<std::string, int32_t> LevelCapsOf(const Matchmaking& matchmaking) {
  core::OrderedMap<std::string, int32_t> caps;
  for (const auto& [name, group] : matchmaking.matchGroups) {
    // The order of the groups matters. If the first has cap 5 for A and B, the second has no cap
    // and the third has cap 9 for C, then A and B get 5 and C gets none.
    if (group.levelCap < 1 || !group.divisions) break;
    for (const std::string& division : *group.divisions) caps.Add(division, group.levelCap);
  }
  return caps;
}

// Works on a local object until the last line, so a document that is rejected with an exception
// leaves the current config as it was.
void MetagameClubSlamConfig::UpdateConfig(const json::Value& data) {
  auto slam = json::Read<ClubSlam>(data.At("content"), json::Complete, "club_slam");
  slam.CycleRefreshTime = std::chrono::minutes(slam.cycleRefreshTimeInMinutes);
  const auto caps = LevelCapsOf(slam.matchmaking);
  std::vector<ClubSlamDivisionInfo> divisions;
  for (auto& [name, division] : slam.divisions) {
    // Caps are matched by the division's key in the document, not by its internalName. A division
    // without a cap keeps 0.
    if (const auto cap = caps.find(name); cap != caps.end()) division.levelCap = cap->second;
    divisions.push_back(std::move(division));
  }
  std::ranges::stable_sort(divisions, {}, &ClubSlamDivisionInfo::order);
  int32_t next = 0;
  // After sorting, each order must equal its index, as At relies on it. Orders 0, 1, 1 fail at the
  // third division, where 2 is expected; a gap such as 0, 2 fails too.
  for (const ClubSlamDivisionInfo& division : divisions)
    if (division.order != next++)
      throw core::Format("club_slam/divisions: the orders must be 0, 1, 2 and so on");
  // GetFirstDivision, GetLastDivision and the fallback of GetDivisionInfo need at least one
  // division.
  if (divisions.empty()) throw core::Format("club_slam/divisions: there are none");
  slam._divisions = std::move(divisions);
  *this = std::move(slam);
}

const ClubSlamDivisionInfo& MetagameClubSlamConfig::GetDivisionInfo(std::string_view internalName) const {
  const auto found = std::ranges::find(_divisions, internalName, &ClubSlamDivisionInfo::internalName);
  return found == _divisions.end() ? _divisions.front() : *found;
}

// Gives null outside the list, which is how the neighbours of the first and last divisions come
// out. With three divisions, the one after order 2 would be At(3), so null.
const ClubSlamDivisionInfo* MetagameClubSlamConfig::At(int32_t order) const {
  return order < 0 || order >= std::ssize(_divisions) ? nullptr : &_divisions[order];
}
const ClubSlamDivisionInfo* MetagameClubSlamConfig::GetNextDivision(const ClubSlamDivisionInfo& d) const {
  return At(d.order + 1);
}
const ClubSlamDivisionInfo* MetagameClubSlamConfig::GetPreviousDivision(const ClubSlamDivisionInfo& d) const {
  return At(d.order - 1);
}

}  // namespace metagame
