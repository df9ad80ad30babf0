#pragma once

#include "metagame/progress/trophy_road_cache.h"

namespace assets {
struct TrophyRoadTourAssets;
}
namespace metagame {
struct MetagameConfigCollection;
}

namespace ui {

// A tour on a road, with its markers by their trophies.
struct TrophyRoadTour {
  std::string TourId;
  bool IsGrandTour = false;
  bool IsGrandTourSeparateAndLocked = false;  // on a road of its own, which hasn't begun for the player
  int32_t TrophiesStart = 0, TrophiesEnd = 0;
  std::shared_ptr<const assets::TrophyRoadTourAssets> Assets;
  metagame::TrophyRoadCache::Markers OrderedMarkers;

  float Share(int32_t trophies) const;  // of the way through it, from 0 to 1
};

// The regular tours, or the grand tour alone when it has its own road. Looks are still to be added.
std::vector<TrophyRoadTour> GetTrophyRoadTours(const metagame::TrophyRoadCache& cache,
                                               const metagame::MetagameConfigCollection& configs,
                                               bool ofSeparateGrandTour);

// A road is two lists, one over the other: in front the markers, which players scroll, behind them a page for each
// tour. Both begin with the last tour. What follows tells what is in them; nothing here knows of views.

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
  // How much of the way to the next marker is done: now, when the road was shown last, and the same for the most
  // trophies that the player ever had. −1: there is no next one.
  float Completion = 0, LastCompletion = 0, LifetimeCompletion = 0, LastLifetimeCompletion = 0;
  bool TargetCell = false;  // the player stands on that way
};

struct TrophyRoadFront {
  std::vector<TrophyRoadFrontCell> Cells;
  // By tour: where the list stands while nothing else than its markers shows.
  std::vector<std::pair<float, float>> TourScrollRanges;

  // Just above the player's trophies, and above his best. −1: he has none.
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
  float Interval = 0;  // for the StickyScroll: until where in front it moves along
};

std::vector<TrophyRoadBackCell> LayOutBack(std::span<const TrophyRoadTour> tours,
                                           const RoadMeasures& measures);

}  // namespace ui
