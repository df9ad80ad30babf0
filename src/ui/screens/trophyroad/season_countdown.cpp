/*
 * Drives a DateCountdown on the same object from a stored season: Setup takes the season and
 * refreshes at once, then Update polls the seconds left and touches the widget only when they
 * change.
 */
#include "ui/screens/trophyroad/season_countdown.h"

#include "ui/kit/date_countdown.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

GrandTourSeasonCountdownView& GrandTourSeasonCountdownView::Create(theme::Parent parent, float size) {
  auto& countdown = DateCountdown::Create(parent.transform, size);
  auto& view = countdown.GetObject().Add<GrandTourSeasonCountdownView>();
  view._countdown = &countdown;
  return view;
}

void GrandTourSeasonCountdownView::Setup(std::optional<metagame::PlayerGrandTourSeason> season,
                                         std::string_view labelKey) {
  _currentGrandTourSeason = std::move(season);
  // Update clamps the time to 0 or more, so -1 can't match and forces a refresh, even for a season
  // that has already ended.
  _shownSeconds = -1;
  if (!labelKey.empty()) _countdown->SetLabel(Localizer::Localize(labelKey));
  Update();
}

void GrandTourSeasonCountdownView::SetForegroundColor(core::Color color) {
  _countdown->SetForegroundColor(color);
}

void GrandTourSeasonCountdownView::Update() {
  // No season counts as 0 seconds, the same as an ended one.
  const int64_t left =
      _currentGrandTourSeason ? std::max<int64_t>(_currentGrandTourSeason->RemainingSeasonTime(), 0) : 0;
  if (std::exchange(_shownSeconds, left) == left) return;
  _countdown->SetTimerActive(left > 0);
  if (left > 0) return showsHours ? _countdown->SetRemainingTime(left) : _countdown->SetRemainingDays(left);
  _countdown->SetLabel(Localizer::Localize("season_ended"));
}

}  // namespace ui
