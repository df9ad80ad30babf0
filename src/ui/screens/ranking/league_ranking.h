#pragma once

#include "engine/ui/recycling_list.h"
#include "metagame/model/leagues/league_info.h"
#include "ui/screens/ranking/league_hub.h"
#include "ui/theme/widgets.h"

namespace ui {

class DateCountdown;
class LoadingNotice;
class PinnedList;
class PlayerRowView;

// The places of a league, with a line below those who go up and one above those who go down.
struct LeagueRows {
  metagame::LeagueRanking Ranking;

  int Count() const { return int(Ranking.Entries.size()) + HasPromotion() + HasDemotion(); }
  bool HasPromotion() const { return Ranking.Promotion > 0; }
  bool HasDemotion() const { return Ranking.Demotion > 0; }
  int PromotionRow() const { return HasPromotion() ? Ranking.Promotion : -1; }
  int DemotionRow() const {
    return HasDemotion() ? int(Ranking.Entries.size()) + HasPromotion() - Ranking.Demotion : -1;
  }
  const metagame::LeaguePlayerEntry* At(int row) const;  // null: one of the lines
  std::optional<int> PlayerRow() const;
};

class LeagueRankingView : public RegularView, public ListDelegate {
 public:
  static LeagueRankingView& Create();

  core::Event<> Updated;  // every frame

  void Setup(const metagame::PlayerLeagueInfo& league);
  void SetRankingInfo(const Services& services, LeagueRows rows, metagame::LeagueRewardsInfo rewards);
  void SetRemainingTime(int64_t secondsLeft);
  void ShowLoading();
  void ShowError();

  int GetNumberOfCells(RecyclingList&) override { return _rows.Count(); }
  float GetCellViewSize(RecyclingList&, int row) override;
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 protected:
  void Update() override { Updated(); }

 private:
  void Show(core::Transform& cell, const metagame::LeaguePlayerEntry& entry) const;
  void JumpToPlayer();

  Services _services;
  LeagueRows _rows;
  metagame::LeagueRewardsInfo _rewardsInfo;
  core::Ref<Image> _leagueImage;
  core::Ref<Text> _leagueLabel;
  core::Ref<DateCountdown> _time;
  core::Ref<PinnedList> _list;
  core::Ref<ListCell> _cell, _separator;  // to copy
  core::Ref<LoadingNotice> _notice;
};

// The tab with the player's own league of this week.
class LeagueRankingViewController final : public LeagueHubTab<LeagueRankingView> {
 public:
  explicit LeagueRankingViewController(const Services& services);
  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  void UpdateRemainingTime();

  const Services _services;
};

}  // namespace ui
