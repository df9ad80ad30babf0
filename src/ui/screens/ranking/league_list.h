#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/leagues/league_info.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

// A line in a ranking: above it are the players who go up, or below it those who go down.
RectTransform& CreateLeagueLine(theme::Parent parent);
void ShowLeagueLine(core::Transform& line, bool isPromotion);

class Group;
class LeagueRankingViewCell;
class PinnedList;

// The rows of a league's ranking, with a line below the players who go up and one above those who go down.
struct LeagueRows {
  metagame::LeagueRanking Ranking;

  int Players() const { return int(Ranking.Entries.size()); }
  int Count() const { return Players() + HasPromotion() + HasDemotion(); }
  // With few players, those who go up are counted first, so that nobody goes both ways.
  int Promoted() const { return std::min(Ranking.Promotion, Players()); }
  int Demoted() const { return std::min(Ranking.Demotion, Players() - Promoted()); }
  bool HasPromotion() const { return Promoted() > 0; }
  bool HasDemotion() const { return Demoted() > 0; }
  int PromotionRow() const { return HasPromotion() ? Promoted() : -1; }
  int DemotionRow() const { return HasDemotion() ? Players() + HasPromotion() - Demoted() : -1; }
  const metagame::LeaguePlayerEntry* At(int row) const;  // null: one of the lines
  std::optional<int> PlayerRow() const;
};

// A league's ranking as a list, with each player's points and the bag for each place. The player's own row
// always stays in sight.
class LeagueRankingScrollView : public core::Behaviour, public ListDelegate {
 public:
  static LeagueRankingScrollView& Create(theme::Parent parent);  // fills the parent

  core::Event<const metagame::LeaguePlayerEntry&, const core::Transform&> CellClicked;  // with the row
  core::Event<const metagame::LeagueRewardInfo&> ChestClicked;

  void KeepPlayerAt(float place);  // from 0 (top) to 1 (bottom); by default the middle
  void SetRankingInfo(const Services& services, metagame::LeagueRanking ranking, std::string_view leagueType);
  void JumpToPlayer();
  Group& Rows() const { return *_touches; }  // for disabling the rows' buttons, or all touches

  // For the player's climb: their row gets other points, or passes some of the rows above it.
  void UpdatePlayer(const metagame::LeaguePlayerEntry& entry);
  void MovePlayer(const metagame::LeagueRanking& ranking, float seconds);

  int GetNumberOfCells(RecyclingList&) override { return _rows.Count(); }
  float GetCellViewSize(RecyclingList&, int row) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  friend class LeagueRankingViewCell;
  const metagame::LeagueRewardInfo* RewardAt(int row) const;  // null: no bag
  void Show(LeagueRankingViewCell& cell, int row) const;
  void OnCell(const LeagueRankingViewCell& cell);
  void OnChest(int row) { ChestClicked(*RewardAt(row)); }

  Services _services;
  LeagueRows _rows;
  metagame::LeagueRewardsInfo _rewardsInfo;
  core::Ref<PinnedList> _list;
  core::Ref<Group> _touches;
  // _cell is copied for each row. _staticCell is the player's own row, which always stays in sight.
  core::Ref<LeagueRankingViewCell> _cell, _staticCell;
  core::Ref<ListCell> _separator;  // copied for each line
};

}  // namespace ui
