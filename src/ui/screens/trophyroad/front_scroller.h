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
  std::function<core::Task<>(const TrophyRoadTour&, core::CancelToken)> CelebrateUnlock;  // of a tour

  TrophyRoadPresentation Presentation;  // told by who shows the road's opening

  const TrophyRoadFront& Layout() const { return _front; }
  void Jump(int32_t cell) { _list->Jump(cell, {}); }
  core::Task<> MoveToCellAsync(int32_t cell, float seconds, core::CancelToken cancel);
  std::vector<core::Ref<TrophyRoadBaseMarkerView>> GetVisibleCells() const;  // by trophies
  TrophyRoadBaseMarkerView* GetTargetCell() const;                           // null: it doesn't show

  void ShowFriends(SocialBubbles friends);  // beside the markers
  void FollowMarkers();                     // their states may have changed
  void SetExpandedTourView(bool expand, int32_t tourIndex);

  int GetNumberOfCells(RecyclingList&) override { return int(_front.Cells.size()); }
  float GetCellViewSize(RecyclingList&, int row) override { return _front.Cells[size_t(row)].Size; }
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  TrophyRoadBaseMarkerView* CreateView(core::Transform& cell, const TrophyRoadFrontCell& row);
  TrophyRoadBannerView& CreateBanner(core::Transform& cell, const TrophyRoadTour& tour);
  void LayOver(ListCell& cell);
  void AddFriends(size_t row);
  void OnFriends() { FriendsPressed(); }

  const Services _services;
  const core::Ref<RecyclingList> _list;
  const std::vector<TrophyRoadTour>& _tours;
  const metagame::TrophyRange _presented;  // before this opening
  const TrophyRoadFront _front;
  TrophyRoadCells _cells;
  std::vector<core::Ref<TrophyRoadBaseMarkerView>> _views;  // by row; null: there is nothing that moves
  SocialBubbles _friends;
  bool _isExpanded = false;
  core::Connection _customization;
};

}  // namespace ui
