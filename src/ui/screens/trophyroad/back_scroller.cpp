/*
 * Fills the list behind a road's markers and keeps it in step with the list in front. The
 * constructor lays out the cells, becomes the list's delegate and gives the intervals of the cells
 * to a StickyScroll that targets the front list. A tour's page is made when the list first asks
 * for its cell, and kept in _views; changes of glow, lock and expansion reach the pages that exist
 * by then.
 */
#include "ui/screens/trophyroad/back_scroller.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/sticky_scroll.h"
#include "ui/screens/trophyroad/front_scroller.h"

namespace ui {

TrophyRoadMainViewBackScrollController::TrophyRoadMainViewBackScrollController(
    const Services& services, RecyclingList& list, RecyclingList& front,
    const TrophyRoadMainViewFrontScrollController& markers, const std::vector<TrophyRoadTour>& tours,
    const metagame::TrophyRoadProgress& progress, const RoadMeasures& measures)
    : _services(services),
      _front(&front),
      _markers(&markers),
      _tours(tours),
      _progress(progress),
      _back(LayOutBack(tours, measures)),
      _views(tours.size()) {
  // The list may ask for its cells during Reload, so _back and _views are filled before it, by the
  // initializers.
  list.SetDelegate(this);
  list.Reload();
  auto& sticky = list.GetObject().Add<StickyScroll>();
  sticky.TargetScroller = &front;
  sticky.Intervals.clear();
  for (const TrophyRoadBackCell& cell : _back) sticky.Intervals.push_back(cell.Interval);
}

ListCell* TrophyRoadMainViewBackScrollController::GetCellView(RecyclingList& list, int row, int) {
  const auto [cell, isNew] = _cells.Take(list, row);
  const TrophyRoadBackCell& its = _back[size_t(row)];
  // A cell that is not new already holds its page, and a cell of another type gets none.
  if (isNew && its.Type == TrophyRoadBackCell::CellType::Tour)
    _views[size_t(its.TourIndex)] = &CreateView(cell.GetTransform(), its.TourIndex);
  return &cell;
}

TrophyRoadTourView& TrophyRoadMainViewBackScrollController::CreateView(core::Transform& cell,
                                                                       int32_t tourIndex) {
  const TrophyRoadTour& tour = _tours[size_t(tourIndex)];
  const metagame::TrophyRoadCache& road = *_services->Caches->TrophyRoadCache;
  const int32_t number = _services->Configs->TourConfig->GetTourById(tour.TourId).TourNumber;
  const auto season = tour.IsGrandTour ? road.CurrentGrandTourSeason() : std::nullopt;
  // A regular tour's number has at least two digits, so tour 7 reads 07.
  TrophyRoadTourView::Info info{.Number = tour.IsGrandTour
                                              ? Localizer::Localize("grand_label_tour")
                                              : LocalizedString(core::FormatPositional("{0:00}", {number})),
                                .IsLocked = !road.IsTourUnlocked(tour.TourId),
                                .Progress = _progress,
                                .Season = road.RegularToursIncludeGrandTour() ? season : std::nullopt};
  TrophyRoadTourView& view = TrophyRoadTourView::Create(cell, _services, tour, std::move(info), *_front);
  // Looks the target cell up on each call, since it can change or be missing; without one the
  // result is null.
  view.BubbleOverBar = [markers = _markers]() -> const RectTransform* {
    const TrophyRoadBaseMarkerView* const cell = markers ? markers->GetTargetCell() : nullptr;
    return cell ? cell->BubbleOverBar() : nullptr;
  };
  view.Own(
      view.ExpandClicked.Add([self = core::Ref<TrophyRoadMainViewBackScrollController>(this), tourIndex] {
        if (self) self->ExpandClicked(tourIndex);
      }));
  // A page made after SetExpandedTourView has to catch up.
  if (_isExpanded) view.HandleTourViewContraction(true);
  if (tour.IsGrandTour)
    _customization =
        FollowSeasonLook(_services, [view = core::Ref<TrophyRoadTourView>(&view)](const TourLook& look) {
          if (view) view->SetLook(look);
        });
  return view;
}

void TrophyRoadMainViewBackScrollController::SetGlow(TrophyRoadGlow glow) const {
  for (const auto& view : _views)
    if (view) view->SetGlow(glow);
}

// A tour opens at its first trophy count: with a start of 500 it is locked at 499 and open at 500.
// Pages made later take their lock from the cache in CreateView.
void TrophyRoadMainViewBackScrollController::SetUnlockedTrophies(int32_t trophyCount) const {
  for (size_t i = 0; i < _views.size(); ++i)
    if (_views[i]) _views[i]->SetLocked(trophyCount < _tours[i].TrophiesStart);
}

void TrophyRoadMainViewBackScrollController::SetExpandedTourView(bool expand) {
  _isExpanded = expand;
  for (const auto& view : _views)
    if (view) view->HandleTourViewContraction(expand);
}

}  // namespace ui
