#pragma once

#include "metagame/progress/trophy_road_cache.h"

namespace assets {
struct TrophyRoadTourAssets;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace ui {

// A tour on a road, with its markers in the order of their trophies.
struct TrophyRoadTour {
  std::string TourId;
  bool IsGrandTour = false;
  bool IsGrandTourSeparateAndLocked = false;  // has its own road, still locked for the player
  int32_t TrophiesStart = 0, TrophiesEnd = 0;
  std::shared_ptr<const assets::TrophyRoadTourAssets> Assets;
  metagame::TrophyRoadCache::Markers OrderedMarkers;

  float Share(int32_t trophies) const;  // how far along the tour, 0 to 1
};

// Returns the regular tours, or only the grand tour if it has its own road. The caller must set their Assets.
std::vector<TrophyRoadTour> GetTrophyRoadTours(const metagame::TrophyRoadCache& cache,
                                               const metagame::MetagameConfigCollection& configs,
                                               bool ofSeparateGrandTour);

// A road consists of two lists, one over the other: in front the markers, which players scroll, behind them
// one page for each tour. Both lists begin with the last tour. The code below only computes what they
// contain, and knows no views.

struct RoadMeasures {
  float Height = 0;  // of the screen
  float Marker = 440, Banner = 400, LockedBanner = 400;
  bool HasTabs = false;  // below the road

  float BannerOf(const TrophyRoadTour& tour) const {
    return tour.IsGrandTourSeparateAndLocked ? LockedBanner : Banner;
  }
};

struct TrophyRoadFrontCell {
  enum class CellType : int32_t { Undefined, Padding, Buffer, Banner, ClaimMarker, MilestoneMarker };

  CellType Type = CellType::Undefined;
  float Size = 0;
  int32_t TourIndex = 0, MarkerIndex = 0;
  // How much of the way to the next marker is done: now, when the road was last shown, and the same for the
  // most trophies that the player ever had. −1 if there is no next marker.
  float Completion = 0, LastCompletion = 0, LifetimeCompletion = 0, LastLifetimeCompletion = 0;
  bool TargetCell = false;  // the player's trophies lie in this cell
};

struct TrophyRoadFront {
  std::vector<TrophyRoadFrontCell> Cells;
  // For each tour, the scroll positions between which only its markers are visible.
  std::vector<std::pair<float, float>> TourScrollRanges;

  // The cell just above the player's trophies, and the one above their record. −1 if there are no trophies.
  int32_t GetCurrentProgressCellIndex() const { return CellAbove(&TrophyRoadFrontCell::Completion); }
  int32_t GetTopProgressCellIndex() const { return CellAbove(&TrophyRoadFrontCell::LifetimeCompletion); }

 private:
  int32_t CellAbove(float TrophyRoadFrontCell::*completion) const;
};

TrophyRoadFront LayOutFront(std::span<const TrophyRoadTour> tours,
                            const metagame::TrophyRoadProgress& progress, const RoadMeasures& measures);

struct TrophyRoadBackCell {
  enum class CellType : int32_t { Undefined, Spacing, Tour };

  CellType Type = CellType::Undefined;
  float Size = 0;
  int32_t TourIndex = 0;
  float Interval = 0;  // the front list's position at which this page has scrolled past (StickyScroll)
};

std::vector<TrophyRoadBackCell> LayOutBack(std::span<const TrophyRoadTour> tours,
                                           const RoadMeasures& measures);

}  // namespace ui
