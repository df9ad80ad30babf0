#include "ui/screens/trophyroad/motion_presenter.h"

#include "engine/core/delay.h"
#include "ui/screens/trophyroad/back_scroller.h"
#include "ui/screens/trophyroad/front_scroller.h"

namespace ui {

constexpr float kScrollDuration = 1.8f, kStartDelay = 0.25f;  // seconds

TrophyRoadMotionPresenter::TrophyRoadMotionPresenter(
    std::shared_ptr<metagame::TrophyRoadCache> cache, const metagame::TrophyRoadProgress& progress,
    TrophyRoadAnimationSpeed speed, std::shared_ptr<TrophyRoadMainViewFrontScrollController> front,
    std::shared_ptr<TrophyRoadMainViewBackScrollController> back)
    : _trophyRoadCache(std::move(cache)),
      _progress(progress),
      _animationSpeed(speed),
      _roadScroller(std::move(front)),
      _backScroller(std::move(back)) {}

core::Task<> TrophyRoadMotionPresenter::PresentAsync(Transition transition, core::CancelToken cancel) {
  const metagame::TrophyRange now{_progress.Trophies, _progress.MaxTrophies};
  const bool isNews = _progress.PresentationDirty || _progress.PresentedTrophyRange != now;
  const int32_t lowest = int32_t(_roadScroller->Layout().Cells.size()) - 1;
  TrophyRoadPresentation& shown = _roadScroller->Presentation;
  if (now.Current > 0 && !isNews) {
    shown.LastProgressPresented = shown.LastLifetimeProgressPresented = true;
    _roadScroller->Jump(_roadScroller->Layout().GetCurrentProgressCellIndex());
  } else {
    _roadScroller->Jump(lowest);
  }
  co_await transition(cancel);
  if (now.Current > 0) {
    if (isNews) co_await PresentChangesAsync(cancel);
    if (TrophyRoadBaseMarkerView* target = _roadScroller->GetTargetCell())
      target->AnimateTrophyTooltip(now.Current);
  }
  shown.MotionPresented = true;
  _trophyRoadCache->CleanPresentation(_progress);
  _progress.PresentedTrophyRange = now;
  _progress.PresentationDirty = false;
  _roadScroller->RefreshMarkers();
}

core::Task<> TrophyRoadMotionPresenter::PresentChangesAsync(core::CancelToken cancel) {
  const TrophyRoadFront& road = _roadScroller->Layout();
  TrophyRoadPresentation& shown = _roadScroller->Presentation;
  const float seconds = _animationSpeed.Scale(kScrollDuration);
  int32_t at = int32_t(road.Cells.size()) - 1;
  co_await core::Delay(kStartDelay, cancel);
  if (_progress.MaxTrophies != _progress.PresentedTrophyRange.Max) {
    _audio.PlayBarNewRecordFill();
    at = road.GetTopProgressCellIndex();
    co_await _roadScroller->MoveToCellAsync(at, seconds, cancel);
    co_await PresentLifetimeProgressionAsync(cancel);
    _audio.StopBarNewRecordFill();
  }
  shown.LastLifetimeProgressPresented = true;
  if (const int32_t current = road.GetCurrentProgressCellIndex(); current != at)
    co_await _roadScroller->MoveToCellAsync(current, seconds, cancel);
  if (_progress.Trophies != _progress.PresentedTrophyRange.Current) co_await PresentProgressionAsync(cancel);
  shown.LastProgressPresented = true;
}

core::Task<> TrophyRoadMotionPresenter::PresentLifetimeProgressionAsync(core::CancelToken cancel) {
  _backScroller->SetGlow(TrophyRoadGlow::Record);
  const auto cells = _roadScroller->GetVisibleCells();
  for (const auto& cell : cells)
    if (cell) co_await cell->AnimateLifetimeProgressAsync(_animationSpeed, cancel);
  _backScroller->SetGlow(TrophyRoadGlow::None);
}

// Won trophies fill the way upwards, lost ones drain it.
core::Task<> TrophyRoadMotionPresenter::PresentProgressionAsync(core::CancelToken cancel) {
  const bool hasWon = _progress.PresentedTrophyRange.Current < _progress.Trophies;
  _backScroller->SetGlow(hasWon ? TrophyRoadGlow::Positive : TrophyRoadGlow::Negative);
  auto cells = _roadScroller->GetVisibleCells();
  if (!hasWon) std::ranges::reverse(cells);
  _audio.PlayBarNormalFill();
  for (const auto& cell : cells) {
    if (!cell || !cell->HasProgressToShow()) continue;
    co_await cell->AnimateProgressAsync(_animationSpeed, cancel);
    _audio.PlayMilestoneReached();
  }
  _audio.StopBarNormalFill();
  _backScroller->SetGlow(TrophyRoadGlow::None);
}

}  // namespace ui
