#pragma once

#include "metagame/model/leagues/league_info.h"
#include "ui/kit/row_tooltip.h"
#include "ui/screens/ranking/league_hub.h"
#include "ui/theme/widgets.h"

namespace ui {

class DateCountdown;
class LeagueHeadView;
class LeagueRankingScrollView;
class LoadingNotice;

class LeagueRankingView : public RegularView {
 public:
  static LeagueRankingView& Create();

  core::Event<> Updated;  // every frame
  core::Event<> ViewDivisionsClicked;

  LeagueRankingScrollView& Ranking() const { return *_ranking; }
  void Setup(const metagame::PlayerLeagueInfo& league);
  void SetRankingInfo(const Services& services, const metagame::LeagueRanking& ranking,
                      std::string_view leagueType);
  void SetRemainingTime(int64_t secondsLeft);
  void ShowLoading();
  void ShowError();
  // Opens a tooltip beside `row`, with a button for each of `choices`. A second call with the same `about`
  // closes it.
  void Offer(const core::Transform& row, const std::string& about,
             std::span<const TooltipView::Choice> choices) {
    _tooltip.Offer(*this, row, about, choices);
  }

 protected:
  void Update() override { Updated(); }

 private:
  core::Ref<LeagueHeadView> _head;
  core::Ref<DateCountdown> _time;
  core::Ref<LeagueRankingScrollView> _ranking;
  core::Ref<LoadingNotice> _notice;
  RowTooltip _tooltip;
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
  void DisplayDivisionsView();
  void CellClicked(const metagame::LeaguePlayerEntry& entry, const core::Transform& row);
  void RankingBagClicked(const metagame::LeagueRewardInfo& reward);

  const Services _services;
};

}  // namespace ui
