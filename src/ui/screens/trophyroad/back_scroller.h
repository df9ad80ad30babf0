/*
 * Declares a list delegate that answers for the number, the sizes and the views of the cells
 * behind a road from a layout fixed at construction, and passes later changes on to the pages made
 * so far.
 */
#pragma once

#include "ui/screens/trophyroad/road_cells.h"
#include "ui/screens/trophyroad/tour_view.h"

namespace ui {

class TrophyRoadMainViewFrontScrollController;

// The list behind a road's markers, with one page for each tour. It follows the markers' list.
class TrophyRoadMainViewBackScrollController : public core::Object, public ListDelegate {
 public:
  TrophyRoadMainViewBackScrollController(const Services& services, RecyclingList& list, RecyclingList& front,
                                         const TrophyRoadMainViewFrontScrollController& markers,
                                         const std::vector<TrophyRoadTour>& tours,
                                         const metagame::TrophyRoadProgress& progress,
                                         const RoadMeasures& measures);

  core::Event<int32_t> ExpandClicked;  // the tour's index

  void SetGlow(TrophyRoadGlow glow) const;
  void SetExpandedTourView(bool expand);
  void SetUnlockedTrophies(int32_t trophyCount) const;

  int GetNumberOfCells(RecyclingList&) override { return int(_back.size()); }
  float GetCellViewSize(RecyclingList&, int row) override { return _back[size_t(row)].Size; }
  ListCell* GetCellView(RecyclingList& list, int row, int) override;

 private:
  TrophyRoadTourView& CreateView(core::Transform& cell, int32_t tourIndex);

  const Services _services;
  const core::Ref<RecyclingList> _front;
  const core::Ref<const TrophyRoadMainViewFrontScrollController> _markers;
  // Only a reference: the vector has to outlive the controller and keep its order, because _views
  // and the cells' TourIndex count by it.
  const std::vector<TrophyRoadTour>& _tours;
  const metagame::TrophyRoadProgress _progress;
  const std::vector<TrophyRoadBackCell> _back;
  TrophyRoadCells _cells;
  // Null until the list has asked for the tour's cell.
  std::vector<core::Ref<TrophyRoadTourView>> _views;  // indexed by tour
  // Remembered for pages that are made later.
  bool _isExpanded = false;
  // Keeps the grand tour's page following the season's look.
  core::Connection _customization;
};

}  // namespace ui
