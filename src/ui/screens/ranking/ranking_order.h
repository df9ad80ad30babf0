#pragma once

#include "metagame/model/leagues/ranking_entry.h"

namespace ui {

// Players are ranked by trophies, then by matches won in a row. Equal players share a rank, and the next rank
// counts all of them: 1, 2, 2, 4.
struct RankingComparer {
  using Entries = std::vector<metagame::RankingEntry>;

  static std::strong_ordering Compare(const metagame::RankingEntry& x, const metagame::RankingEntry& y);
  static Entries SortRanking(Entries entries);  // the best entry gets the rank that the first one had
  static void UpdateRankingPositions(Entries& entries, int32_t firstPlace);
};

// The rows of a ranking: the best players and, after a gap, those around the player.
struct RankingRows {
  std::vector<metagame::RankingEntry> Entries;
  int32_t Gap = 0;              // difference in rank between the rows before and after the gap
  int32_t LastGlobalIndex = 0;  // index of the last of the best players

  bool HasSkipRow() const { return Gap > 1; }
  int Count() const { return int(Entries.size()) + HasSkipRow(); }
  const metagame::RankingEntry* At(int row) const;  // null: the row that tells how many are left out
  std::optional<int> PlayerRow() const;

  // Players in both lists are shown once.
  static RankingRows Join(RankingComparer::Entries top, RankingComparer::Entries around);
};

}  // namespace ui
