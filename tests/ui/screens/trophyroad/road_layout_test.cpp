#include "ui/screens/trophyroad/road_layout.h"

#include <gtest/gtest.h>

namespace ui {
namespace {

using FrontType = TrophyRoadFrontCell::CellType;

TrophyRoadTour Tour(int32_t start, int32_t end, std::initializer_list<int32_t> markers) {
  TrophyRoadTour tour{.TrophiesStart = start, .TrophiesEnd = end};
  for (const int32_t trophies : markers) {
    auto marker = std::make_shared<metagame::TrophyRoadMarker>();
    marker->TrophyCount = trophies;
    marker->MarkerType = metagame::TrophyRoadMarkerType::Claim;
    tour.OrderedMarkers.push_back(std::move(marker));
  }
  return tour;
}

TEST(RoadLayoutTest, TheWayToTheNextMarkerFillsWithTrophies) {
  const TrophyRoadTour tours[] = {Tour(0, 100, {50}), Tour(100, 200, {140, 200})};
  const RoadMeasures measures{.Height = 1000, .Marker = 200, .Banner = 300};
  const struct {
    int32_t trophies;
    std::array<float, 5> completions;  // of the cells after 200, 140, 100, 50 and 0 trophies
    int32_t current;                   // the cell above the player
  } cases[] = {{0, {-1, 0, 0, 0, 0}, -1},
               {25, {-1, 0, 0, 0, 0.5f}, 4},
               {50, {-1, 0, 0, 0, 1}, 4},
               {120, {-1, 0, 0.5f, 1, 1}, 1},
               {999, {-1, 1, 1, 1, 1}, 0}};
  for (const auto& [trophies, completions, current] : cases) {
    const TrophyRoadFront front = LayOutFront(tours, {.Trophies = trophies}, measures);
    ASSERT_EQ(front.Cells.size(), 8u);
    size_t next = 0;
    int targets = 0;
    for (const TrophyRoadFrontCell& cell : front.Cells) {
      targets += cell.TargetCell;
      if (cell.Type == FrontType::Banner || cell.Type == FrontType::Padding) continue;
      EXPECT_FLOAT_EQ(cell.Completion, completions[next++]) << trophies;
    }
    EXPECT_EQ(front.GetCurrentProgressCellIndex(), current) << trophies;
    EXPECT_EQ(targets, trophies > 0);
  }
}

TEST(RoadLayoutTest, PlayersWhoHaveLostAllTrophiesSeeEmptyBars) {
  const TrophyRoadTour tours[] = {Tour(0, 100, {50, 100})};
  const RoadMeasures measures{.Height = 1000, .Marker = 200, .Banner = 300};
  const auto begin = [&](int32_t trophies) {
    return LayOutFront(tours, {.Trophies = trophies, .MaxTrophies = 80, .PresentedTrophyRange = {10, 60}},
                       measures);
  };
  for (const TrophyRoadFrontCell& cell : begin(0).Cells) {
    EXPECT_LE(cell.LastCompletion, 0);
    EXPECT_EQ(cell.LastLifetimeCompletion, cell.LifetimeCompletion);
  }
  EXPECT_GT(std::ranges::max(begin(5).Cells, {}, &TrophyRoadFrontCell::LastCompletion).LastCompletion, 0)
      << "drains while the player looks on";
}

TEST(RoadLayoutTest, BothListsAreAsLongAndTheirToursMeet) {
  const TrophyRoadTour tours[] = {Tour(0, 100, {30, 60}),
                                  Tour(100, 200, {110, 120, 130, 140, 150, 160, 170, 180, 190})};
  const RoadMeasures measures{.Height = 1000, .Marker = 200, .Banner = 300};
  const auto back = LayOutBack(tours, measures);
  const std::pair<float, float> expected[] = {{1000, 2000}, {300, 2300}, {1000, 3300}, {516, 3816}};
  ASSERT_EQ(back.size(), std::size(expected));
  for (size_t i = 0; i < back.size(); ++i)
    EXPECT_EQ(std::pair(back[i].Size, back[i].Interval), expected[i]) << i;

  const TrophyRoadFront front = LayOutFront(tours, {}, measures);
  float length = 0;
  for (const TrophyRoadFrontCell& cell : front.Cells) length += cell.Size;
  EXPECT_NEAR(length, back.back().Interval, 0.01f);
  EXPECT_EQ(front.TourScrollRanges[1], std::pair(0.f, 1000.f));
  EXPECT_NEAR(front.TourScrollRanges[0].second, 2300, 0.01f) << "a short tour just fills the screen";
}

}  // namespace
}  // namespace ui
