#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/leagues/league_info.h"
#include "ui/framework/client_services.h"
#include "ui/theme/widgets.h"

namespace ui {

// A line in a list of places: above it stand those who go up, or below it those who go down.
RectTransform& CreateLeagueLine(theme::Parent parent);
void ShowLeagueLine(core::Transform& line, bool isPromotion);

class Group;
class LeagueRankingViewCell;
class PinnedList;

// The places of a league, with a line below those who go up and one above those who go down.
struct LeagueRows {
  metagame::LeagueRanking Ranking;

  int Players() const { return int(Ranking.Entries.size()); }
  int Count() const { return Players() + HasPromotion() + HasDemotion(); }
  // Of a few players most go up, and nobody goes both ways.
  int Promoted() const { return std::min(Ranking.Promotion, Players()); }
  int Demoted() const { return std::min(Ranking.Demotion, Players() - Promoted()); }
  bool HasPromotion() const { return Promoted() > 0; }
  bool HasDemotion() const { return Demoted() > 0; }
  int PromotionRow() const { return HasPromotion() ? Promoted() : -1; }
  int DemotionRow() const { return HasDemotion() ? Players() + HasPromotion() - Demoted() : -1; }
  const metagame::LeaguePlayerEntry* At(int row) const;  // null: one of the lines
  std::optional<int> PlayerRow() const;
};

// Them as a list: who stands where with how many points, and the bag for each place. The player's own row always
// stays in sight.
class LeagueRankingScrollView : public core::Behaviour, public ListDelegate {
 public:
  static LeagueRankingScrollView& Create(theme::Parent parent);  // all over it

  core::Event<const metagame::LeaguePlayerEntry&, const core::Transform&> CellClicked;  // and where he is
  core::Event<const metagame::LeagueRewardInfo&> ChestClicked;

  void KeepPlayerAt(float place);  // from 0, the top, to 1; the middle unless told otherwise
  void SetRankingInfo(const Services& services, metagame::LeagueRanking ranking, std::string_view leagueType);
  void JumpToPlayer();
  Group& Rows() const { return *_touches; }  // to switch them off, or all touches

  // While the player climbs: his row has other points, or has passed some of those above it.
  void UpdatePlayer(const metagame::LeaguePlayerEntry& entry);
  void MovePlayer(const metagame::LeagueRanking& ranking, float seconds);

  int GetNumberOfCells(RecyclingList&) override { return _rows.Count(); }
  float GetCellViewSize(RecyclingList&, int row) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  friend class LeagueRankingViewCell;
  const metagame::LeagueRewardInfo* RewardAt(int row) const;  // null: there is no bag
  void Show(LeagueRankingViewCell& cell, int row) const;
  void OnCell(const LeagueRankingViewCell& cell);
  void OnChest(int row) { ChestClicked(*RewardAt(row)); }

  Services _services;
  LeagueRows _rows;
  metagame::LeagueRewardsInfo _rewardsInfo;
  core::Ref<PinnedList> _list;
  core::Ref<Group> _touches;
  core::Ref<LeagueRankingViewCell> _cell, _staticCell;  // to copy; the player's own at the edge
  core::Ref<ListCell> _separator;                       // to copy
};

}  // namespace ui
