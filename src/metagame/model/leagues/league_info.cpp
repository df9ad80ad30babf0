#include "metagame/model/leagues/league_info.h"

#include "engine/core/numbers.h"

namespace metagame {

const LeagueRewardInfo* LeagueRewardsInfo::GetPositionsReward(int32_t position) const {
  const auto range = std::find_if(rbegin(), rend(), [&](const LeagueRewardInfo& reward) {
    return reward.Start <= position && position <= reward.End;
  });
  return range == rend() ? nullptr : &*range;
}

int32_t LeagueInfoHolder::RewardBonusPercentage() const {
  return core::RoundToInt32((RewardMultiplier - 1) * 100);
}

LeagueRankingAdapter::Adapted LeagueRankingAdapter::AdaptRankingPrePlayerMatch(
    std::vector<LeaguePlayerEntry> entries, int32_t lastMatchLeaguePoints) {
  Adapted adapted;
  if (const auto player = std::ranges::find(entries, true, &LeaguePlayerEntry::IsPlayer);
      player != entries.end()) {
    adapted.NewPosition = player->Rank;
    player->PreviousEarnings = player->Earnings - lastMatchLeaguePoints;
  }
  std::ranges::stable_sort(entries, std::greater(), [](const LeaguePlayerEntry& entry) {
    return entry.IsPlayer ? entry.PreviousEarnings : entry.Earnings;
  });
  int32_t rank = 0;
  for (LeaguePlayerEntry& entry : entries) {
    entry.Rank = ++rank;
    if (entry.IsPlayer) adapted.PreviousPosition = rank;
  }
  adapted.Entries = std::move(entries);
  return adapted;
}

void LeagueRankingAdapter::MovePlayerToRank(std::vector<LeaguePlayerEntry>& entries, int32_t fromRank,
                                            int32_t toRank) {
  toRank = std::min(toRank, static_cast<int32_t>(entries.size()));
  if (fromRank < 1) return;
  for (int32_t rank = fromRank; rank < toRank && entries[rank].Earnings == entries[rank - 1].PreviousEarnings;
       ++rank) {
    std::swap(entries[rank - 1], entries[rank]);
    std::swap(entries[rank - 1].Rank, entries[rank].Rank);
  }
}

}  // namespace metagame
