/*
 * Feeds the trophy road to a recycling list, row by row, and keeps the view made for each row.
 * LayOutFront fixes the rows once in the constructor; GetCellView then makes or reuses a row's
 * view whenever the list asks and applies progress, expansion and friends. The laid-out cells and
 * the views share the list's row index, so they must stay equally long. Other methods act on the
 * views in sight, while rows that appear later pick up the stored state in GetCellView.
 */
#include "ui/screens/trophyroad/front_scroller.h"

#include "assets/factories/tour_assets.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/metagame_config_collection.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using CellType = TrophyRoadFrontCell::CellType;

TrophyRoadMainViewFrontScrollController::TrophyRoadMainViewFrontScrollController(
    const Services& services, RecyclingList& list, const std::vector<TrophyRoadTour>& tours,
    const metagame::TrophyRoadProgress& progress, const RoadMeasures& measures)
    : Presentation{.Trophies = progress.Trophies},
      _services(services),
      _list(&list),
      _tours(tours),
      _presented(progress.PresentedTrophyRange),
      _front(LayOutFront(tours, progress, measures)),
      _views(_front.Cells.size()) {
  // The subscription and the delegate are set before Reload, so that both are in place when the
  // list asks for its first cells.
  list.CellShown.Add<&TrophyRoadMainViewFrontScrollController::StackCell>(this);
  list.SetDelegate(this);
  list.Reload();
}

// Creates a view only for a new cell and otherwise updates the one stored for the row. Padding
// rows have no view, so their bare cell is returned. Friends are added only to new views, as
// ShowFriends covers those that already exist.
ListCell* TrophyRoadMainViewFrontScrollController::GetCellView(RecyclingList& list, int row, int) {
  const auto [cell, isNew] = _cells.Take(list, row);
  core::Ref<TrophyRoadBaseMarkerView>& view = _views[size_t(row)];
  if (isNew) view = CreateView(cell.GetTransform(), _front.Cells[size_t(row)]);
  if (!view) return &cell;
  if (isNew && _tours.front().IsGrandTour) view->ShowCrown();  // the grand tour's own road
  view->SetProgressState(_front.Cells[size_t(row)], Presentation);
  view->Present();
  view->SetExpandOffset(_isExpanded);
  if (isNew) AddFriends(size_t(row));
  return &cell;
}

// Can be called after the list is filled: existing views get their friends now, and later ones
// when GetCellView creates them.
void TrophyRoadMainViewFrontScrollController::ShowFriends(SocialBubbles friends) {
  _friends = std::move(friends);
  for (size_t row = 0; row < _views.size(); ++row)
    if (_views[row]) AddFriends(row);
}

void TrophyRoadMainViewFrontScrollController::AddFriends(size_t row) {
  const TrophyRoadFrontCell& cell = _front.Cells[row];
  // Only these two kinds of row stand for a marker, so the check has to come before the marker
  // index is used.
  if (cell.Type != CellType::ClaimMarker && cell.Type != CellType::MilestoneMarker) return;
  const auto& marker = _tours[size_t(cell.TourIndex)].OrderedMarkers[size_t(cell.MarkerIndex)];
  if (const auto its = _friends.find(marker->UniqueID); its != _friends.end())
    _views[row]->SetFriendBubbles(_services, its->second);
}

TrophyRoadBaseMarkerView* TrophyRoadMainViewFrontScrollController::CreateView(
    core::Transform& cell, const TrophyRoadFrontCell& row) {
  // Padding is handled before the tour is looked up, because such a row needs neither a tour nor a
  // view.
  if (row.Type == CellType::Padding) return nullptr;
  const TrophyRoadTour& tour = _tours[size_t(row.TourIndex)];
  if (row.Type == CellType::Banner) return &CreateBanner(cell, tour);
  if (row.Type == CellType::Buffer) return &TrophyRoadBufferView::Create(cell, tour.TrophiesStart);
  const auto& marker = tour.OrderedMarkers[size_t(row.MarkerIndex)];
  TrophyRoadButtonView& view =
      row.Type == CellType::ClaimMarker
          ? static_cast<TrophyRoadButtonView&>(TrophyRoadClaimButtonView::Create(cell, marker, _services))
          : TrophyRoadMilestoneButtonView::Create(cell, marker);
  // Claim and milestone buttons are treated alike from here on; the cast above gives both branches
  // a common type.
  view.FriendsPressed.Add<&TrophyRoadMainViewFrontScrollController::OnFriends>(this);
  view.Own(view.Clicked.Add(
      [self = core::Ref<TrophyRoadMainViewFrontScrollController>(this)](const auto& clicked) {
        if (self) self->MarkerClicked(clicked);
      }));
  return &view;
}

TrophyRoadBannerView& TrophyRoadMainViewFrontScrollController::CreateBanner(core::Transform& cell,
                                                                            const TrophyRoadTour& tour) {
  const metagame::TrophyRoadCache& road = *_services->Caches->TrophyRoadCache;
  const bool isUnlocked = road.IsTourUnlocked(tour.TourId),
             isSeparate = tour.IsGrandTour && road.IsGrandTourSeparate();
  const auto season = tour.IsGrandTour ? road.CurrentGrandTourSeason() : std::nullopt;
  TrophyRoadBannerView::Info info{
      .Name = Localizer::Localize(_services->TourAssets->GetTourAssetsById(tour.TourId)->LocalizationKey),
      .Number = TourNumberLabel(_services->Configs->TourConfig->GetTourById(tour.TourId)),
      .IsLocked = !isUnlocked,
      .ShouldUnlock = isUnlocked && !isSeparate && _presented.Max < tour.TrophiesStart,
      .HasInfo = isSeparate && isUnlocked,
      .HasPreview = !tour.IsGrandTour && road.GetCurrentTour().TourId == tour.TourId};
  const metagame::GrandTourSeasonAssets* its =
      season && season->GrandTourSeasonAssets ? &*season->GrandTourSeasonAssets : nullptr;
  // A season with a name of its own overrides the tour's name.
  if (its && !its->IsLocalizationEmpty()) info.Name = Localizer::Localize(its->localizationKey);
  if (tour.IsGrandTourSeparateAndLocked && season) info.TrophiesOfOneCharacter = season->MinTrophiesToReset;

  TrophyRoadBannerView& banner = TrophyRoadBannerView::Create(cell, tour, info);
  // Serves both the unlocking and the preview button. With no handler set it returns a completed
  // task, so a waiting banner can go on. The tour is captured by reference and must stay in place
  // as long as the banner may call this.
  const auto celebrate = [self = core::Ref<TrophyRoadMainViewFrontScrollController>(this),
                          &tour](core::CancelToken cancel) {
    return self && self->CelebrateUnlock ? self->CelebrateUnlock(tour, cancel) : core::Task<>::Completed();
  };
  banner.CelebrateUnlock = celebrate;
  banner.Own(banner.PreviewClicked.Add([celebrate] { celebrate({}).Forget(); }));
  banner.Own(banner.InfoClicked.Add([self = core::Ref<TrophyRoadMainViewFrontScrollController>(this)] {
    if (self) self->GrandTourInfoClicked();
  }));
  // Keeps the banner in the season's colours. The callback checks its reference, as the banner may
  // be gone when a new look arrives.
  if (tour.IsGrandTour && isUnlocked)
    _customization =
        FollowSeasonLook(_services, [seen = core::Ref<TrophyRoadBannerView>(&banner)](const TourLook& look) {
          if (seen) seen->SetTone(ToneOf(look));
        });
  return banner;
}

// A marker's disc must cover the end of the way that leads up to it, which belongs to the next cell.
void TrophyRoadMainViewFrontScrollController::StackCell(ListCell& cell) {
  // If the row above is in the list, this cell goes behind the others, otherwise in front. Row 8
  // appearing under row 7 goes behind it, and row 6 appearing over row 7 goes before it, so lower
  // rows never cover higher ones.
  const int above = cell.DataIndex() - 1;
  if (above >= 0 && _list->CellAt(above))
    cell.GetTransform().SetAsFirst();
  else
    cell.GetTransform().SetAsLast();
}

core::Task<> TrophyRoadMainViewFrontScrollController::MoveToCellAsync(int32_t cell, float seconds,
                                                                      core::CancelToken cancel) {
  core::CompletionSource<> source;
  source.CancelWith(cancel);
  // The task is taken before the source moves into the callback, which completes it when the jump
  // ends.
  const core::Task<> arrived = source.GetTask();
  const RecyclingList::JumpOptions way{.ease = core::Ease::InOutQuad, .seconds = seconds};
  _list->Jump(cell, way, [source = std::move(source)] { source.Complete(); });
  co_await arrived;
}

// Returns the views in sight by ascending trophies, without padding rows. For equal counts the row
// further down the list comes first, because the loop runs backwards and the sort is stable.
std::vector<core::Ref<TrophyRoadBaseMarkerView>> TrophyRoadMainViewFrontScrollController::GetVisibleCells()
    const {
  std::vector<core::Ref<TrophyRoadBaseMarkerView>> visible;
  for (int row = _list->LastVisible(); row >= std::max(0, _list->FirstVisible()); --row)
    if (const auto& view = _views[size_t(row)]) visible.push_back(view);
  std::ranges::stable_sort(visible, {}, [](const auto& view) { return view->TrophyCount(); });
  return visible;
}

// Looks only at rows in sight, so null can also mean that the target is scrolled away.
TrophyRoadBaseMarkerView* TrophyRoadMainViewFrontScrollController::GetTargetCell() const {
  for (const auto& view : GetVisibleCells())
    if (view->IsTargetCell()) return view.Get();
  return nullptr;
}

void TrophyRoadMainViewFrontScrollController::RefreshMarkers() {
  // The cast skips banners and buffers, which aren't buttons.
  for (const auto& view : GetVisibleCells())
    if (auto* button = dynamic_cast<TrophyRoadButtonView*>(view.Get())) button->Follow();
}

// Expanding limits the position to the tour's scroll range: with a range of 1200 to 1800, a
// position of 2000 becomes 1800. The list is stopped first so that a running movement doesn't
// carry it out again. The tour index isn't read when collapsing.
void TrophyRoadMainViewFrontScrollController::SetExpandedTourView(bool expand, int32_t tourIndex) {
  _isExpanded = expand;
  if (expand) {
    const auto [first, last] = _front.TourScrollRanges[size_t(tourIndex)];
    _list->Stop();
    _list->SetPositionAlong(core::Clamp(_list->PositionAlong(), first, last));
  }
  for (const auto& view : GetVisibleCells()) view->SetExpandOffset(expand);
}

}  // namespace ui
