#include "ui/screens/trophyroad/road_layout.h"

#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"

namespace ui {

using metagame::TrophyRoadMarkerType;
using FrontType = TrophyRoadFrontCell::CellType;

constexpr float kBottomPadding = 216, kBottomPaddingWithTabs = 190;

float TrophyRoadTour::Share(int32_t trophies) const {
  return core::Clamp(float(trophies - TrophiesStart) / float(std::max(1, TrophiesEnd - TrophiesStart)), 0, 1);
}

std::vector<TrophyRoadTour> GetTrophyRoadTours(const metagame::TrophyRoadCache& cache,
                                               const metagame::MetagameConfigCollection& configs,
                                               bool ofSeparateGrandTour) {
  std::vector<TrophyRoadTour> tours;
  for (const metagame::TourConfig& tour : configs.TourConfig->GetTours(/*includeGrandTour=*/true)) {
    const bool isSeparate = tour.IsGrandTour() && cache.IsGrandTourSeparate();
    if (isSeparate != ofSeparateGrandTour) continue;
    if (!tours.empty()) tours.back().TrophiesEnd = tour.MinTrophies;
    auto markers = cache.GetTourMarkers(tour.TourId);
    const int32_t start = isSeparate ? 0 : tour.MinTrophies;
    tours.push_back({.TourId = tour.TourId,
                     .IsGrandTour = tour.IsGrandTour(),
                     .IsGrandTourSeparateAndLocked = isSeparate && !cache.IsGrandTourUnlocked(),
                     .TrophiesStart = start,
                     .TrophiesEnd = markers.empty() ? start + 1 : markers.back()->TrophyCount,
                     .OrderedMarkers = std::move(markers)});
  }
  return tours;
}

// Returns which share of the way from a marker to the next one `trophies` cover, or −1 if no marker follows.
// A `markerIndex` of −1 stands for the tour's start.
static float CompletionAt(std::span<const TrophyRoadTour> tours, int32_t tourIndex, int32_t markerIndex,
                          int32_t trophies) {
  const TrophyRoadTour& tour = tours[size_t(tourIndex)];
  const auto& markers = tour.OrderedMarkers;
  const bool isLast = markerIndex == int32_t(markers.size()) - 1;
  if (isLast && markerIndex >= 0 && &tour == &tours.back()) return -1;
  const int32_t start = markerIndex < 0 ? tour.TrophiesStart : markers[size_t(markerIndex)]->TrophyCount;
  const int32_t end = isLast ? tour.TrophiesEnd : markers[size_t(markerIndex + 1)]->TrophyCount;
  if (end <= start) return trophies < end ? 0 : 1;
  return core::Clamp(float(trophies - start) / float(end - start), 0, 1);
}

static FrontType TypeOf(const metagame::TrophyRoadMarker& marker) {
  if (marker.MarkerType == TrophyRoadMarkerType::Claim) return FrontType::ClaimMarker;
  if (marker.MarkerType == TrophyRoadMarkerType::Milestone) return FrontType::MilestoneMarker;
  throw core::Argument("the trophy road can't show the marker " + marker.UniqueID);
}

TrophyRoadFront LayOutFront(std::span<const TrophyRoadTour> tours,
                            const metagame::TrophyRoadProgress& progress, const RoadMeasures& measures) {
  // Nothing animates for players without trophies, so their bars begin with the current values.
  const metagame::TrophyRange former = progress.Trophies == 0
                                           ? metagame::TrophyRange{progress.Trophies, progress.MaxTrophies}
                                           : progress.PresentedTrophyRange;
  TrophyRoadFront front;
  front.TourScrollRanges.resize(tours.size());
  float end = 0;
  bool isTargetFound = false;
  for (int32_t tour = int32_t(tours.size()) - 1; tour >= 0; --tour) {
    const auto& markers = tours[size_t(tour)].OrderedMarkers;
    const float start = end;
    const float size = std::max(measures.Marker, measures.Height / float(markers.size() + 1));
    for (int32_t marker = int32_t(markers.size()) - 1; marker >= -1; --marker) {
      const auto at = [&](int32_t trophies) { return CompletionAt(tours, tour, marker, trophies); };
      const float completion = at(progress.Trophies);
      const bool isTarget = completion > 0 && !isTargetFound;
      isTargetFound |= isTarget;
      front.Cells.push_back({.Type = marker < 0 ? FrontType::Buffer : TypeOf(*markers[size_t(marker)]),
                             .Size = size,
                             .TourIndex = tour,
                             .MarkerIndex = marker,
                             .Completion = completion,
                             .LastCompletion = at(former.Current),
                             .LifetimeCompletion = at(progress.MaxTrophies),
                             .LastLifetimeCompletion = at(former.Max),
                             .TargetCell = isTarget});
      end += size;
    }
    front.TourScrollRanges[size_t(tour)] = {start, end - measures.Height};
    const float banner = measures.BannerOf(tours[size_t(tour)]);
    front.Cells.push_back({.Type = FrontType::Banner, .Size = banner, .TourIndex = tour, .MarkerIndex = -2});
    end += banner;
  }
  front.Cells.push_back(
      {.Type = FrontType::Padding, .Size = measures.HasTabs ? kBottomPaddingWithTabs : kBottomPadding});
  return front;
}

int32_t TrophyRoadFront::CellAbove(float TrophyRoadFrontCell::*completion) const {
  const auto found =
      std::ranges::find_if(Cells, [&](const TrophyRoadFrontCell& cell) { return cell.*completion > 0; });
  return found == Cells.end() ? -1 : std::max(0, int32_t(found - Cells.begin()) - 1);
}

std::vector<TrophyRoadBackCell> LayOutBack(std::span<const TrophyRoadTour> tours,
                                           const RoadMeasures& measures) {
  using enum TrophyRoadBackCell::CellType;
  std::vector<TrophyRoadBackCell> cells;
  float end = 0;
  for (int32_t index = int32_t(tours.size()) - 1; index >= 0; --index) {
    const TrophyRoadTour& tour = tours[size_t(index)];
    end += std::max(measures.Height, measures.Marker * float(tour.OrderedMarkers.size() + 1));
    cells.push_back({Tour, measures.Height, index, end});
    const float spacing = measures.BannerOf(tour) + (index == 0 ? kBottomPadding : 0);
    end += spacing;
    cells.push_back({Spacing, spacing, index, end});
  }
  return cells;
}

}  // namespace ui
