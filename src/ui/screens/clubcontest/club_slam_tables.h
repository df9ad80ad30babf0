#pragma once

#include "ui/screens/clubcontest/club_league_hub.h"

namespace ui {

class DateCountdown;

// The best clubs of the whole slam, and those ranked around the club on display.
class ClubSlamRankingsTabViewController final : public ClubTableViewController {
 public:
  ClubSlamRankingsTabViewController(const Services& services, ClubInfo info);
  LocalizedString GetName() const override;

 protected:
  void Present() override;

 private:
  core::Task<> Load();

  bool _hasLoaded = false;
};

// The progress of the slam, with a mark for each of its days.
class ClubSlamProgressBarView : public core::Behaviour {
 public:
  static constexpr float Height = 92;
  static ClubSlamProgressBarView& Create(theme::Parent parent);  // along the parent's lower edge

  void Setup(int32_t days, const theme::Tone& tone);
  void SetProgress(float share);

 private:
  core::Ref<Bar> _bar;
  core::Ref<RectTransform> _days;
};

// The clubs of one group, listed by what would become of them if the slam ended now.
class ClubSlamSummaryTabViewController final : public ClubTableViewController {
 public:
  ClubSlamSummaryTabViewController(const Services& services, ClubInfo info);
  LocalizedString GetName() const override;

 protected:
  void Present() override;
  void OnClub(const ClubRankingRow& row) override;

 private:
  void UpdateTime();

  core::Ref<DateCountdown> _time;
  core::Ref<ClubSlamProgressBarView> _progress;
};

}  // namespace ui
