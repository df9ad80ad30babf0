#include "ui/screens/ranking/ranking_order.h"

namespace ui {

using metagame::RankingEntry;

std::strong_ordering RankingComparer::Compare(const RankingEntry& x, const RankingEntry& y) {
  return std::pair(x.Trophies, x.WinStreak) <=> std::pair(y.Trophies, y.WinStreak);
}

RankingComparer::Entries RankingComparer::SortRanking(Entries entries) {
  if (entries.empty()) return entries;
  const int32_t firstPlace = entries.front().Rank;
  std::ranges::stable_sort(entries,
                           [](const RankingEntry& x, const RankingEntry& y) { return Compare(x, y) > 0; });
  UpdateRankingPositions(entries, firstPlace);
  return entries;
}

void RankingComparer::UpdateRankingPositions(Entries& entries, int32_t firstPlace) {
  for (size_t i = 0; i < entries.size(); ++i)
    entries[i].Rank =
        i > 0 && Compare(entries[i], entries[i - 1]) == 0 ? entries[i - 1].Rank : firstPlace + int32_t(i);
}

const RankingEntry* RankingRows::At(int row) const {
  if (HasSkipRow() && row == LastGlobalIndex + 1) return nullptr;
  return &Entries.at(size_t(row - (HasSkipRow() && row > LastGlobalIndex)));
}

std::optional<int> RankingRows::PlayerRow() const {
  const auto player = std::ranges::find_if(Entries, &RankingEntry::IsPlayer);
  if (player == Entries.end()) return std::nullopt;
  const int index = int(player - Entries.begin());
  return index + (HasSkipRow() && index > LastGlobalIndex);
}

RankingRows RankingRows::Join(RankingComparer::Entries top, RankingComparer::Entries around) {
  if (top.empty()) return {};
  const int32_t lastRank = top.back().Rank;
  RankingRows rows{.LastGlobalIndex = int32_t(top.size()) - 1};
  if (!around.empty()) {
    rows.Gap = around.front().Rank - lastRank;
    std::erase_if(around, [&](const RankingEntry& entry) { return entry.Rank <= lastRank; });
  }
  rows.Entries = RankingComparer::SortRanking(std::move(top));
  std::ranges::move(RankingComparer::SortRanking(std::move(around)), std::back_inserter(rows.Entries));
  return rows;
}

}  // namespace ui
