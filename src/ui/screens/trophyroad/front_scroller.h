#pragma once

#include "ui/screens/trophyroad/banner.h"
#include "ui/screens/trophyroad/friends_on_road.h"
#include "ui/screens/trophyroad/road_cells.h"

namespace assets {
class TrophyRoadAssetsFactory;
}

namespace ui {

// The list of a road's markers and banners.
class TrophyRoadMainViewFrontScrollController : public core::Object, public ListDelegate {
 public:
  TrophyRoadMainViewFrontScrollController(const Services& services, RecyclingList& list,
                                          const std::vector<TrophyRoadTour>& tours,
                                          const metagame::TrophyRoadProgress& progress,
                                          const RoadMeasures& measures);

  core::Event<const TrophyRoadButtonView::Marker&> MarkerClicked;
  core::Event<> GrandTourInfoClicked, FriendsPressed;
  std::function<core::Task<>(const TrophyRoadTour&, core::CancelToken)> CelebrateUnlock;

  TrophyRoadPresentation Presentation;  // set by TrophyRoadMotionPresenter

  const TrophyRoadFront& Layout() const { return _front; }
  void Jump(int32_t cell) { _list->Jump(cell, {}); }
  core::Task<> MoveToCellAsync(int32_t cell, float seconds, core::CancelToken cancel);
  std::vector<core::Ref<TrophyRoadBaseMarkerView>> GetVisibleCells() const;  // ordered by trophies
  TrophyRoadBaseMarkerView* GetTargetCell() const;                           // null if not visible

  void ShowFriends(SocialBubbles friends);  // beside the markers
  void RefreshMarkers();                    // call when markers' states may have changed
  void SetExpandedTourView(bool expand, int32_t tourIndex);

  int GetNumberOfCells(RecyclingList&) override { return int(_front.Cells.size()); }
  float GetCellViewSize(RecyclingList&, int row) override { return _front.Cells[size_t(row)].Size; }
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  TrophyRoadBaseMarkerView* CreateView(core::Transform& cell, const TrophyRoadFrontCell& row);
  TrophyRoadBannerView& CreateBanner(core::Transform& cell, const TrophyRoadTour& tour);
  void StackCell(ListCell& cell);
  void AddFriends(size_t row);
  void OnFriends() { FriendsPressed(); }

  const Services _services;
  const core::Ref<RecyclingList> _list;
  const std::vector<TrophyRoadTour>& _tours;
  const metagame::TrophyRange _presented;  // what the player saw last
  const TrophyRoadFront _front;
  TrophyRoadCells _cells;
  std::vector<core::Ref<TrophyRoadBaseMarkerView>> _views;  // by row; null for rows without animations
  SocialBubbles _friends;
  bool _isExpanded = false;
  core::Connection _customization;
};

}  // namespace ui
