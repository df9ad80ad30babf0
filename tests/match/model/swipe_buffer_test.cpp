/*
 * Checks the measurements taken from the points of a swipe: its path, time, speed and resampled
 * shape. Each point comes with the time since the one before, so the step of the first point
 * doesn't count.
 */
#include "match/model/swipe_buffer.h"

#include <gtest/gtest.h>

namespace match {
namespace {

using Points = std::vector<core::Vector2>;

// When steps are given, there must be at least as many as points.
SwipeBuffer Swipe(const Points& points, const std::vector<float>& steps = {}) {
  SwipeBuffer swipe;
  for (size_t i = 0; i < points.size(); ++i) swipe.AddPoint(points[i], steps.empty() ? 0.1f : steps[i]);
  return swipe;
}

TEST(SwipeBuffer, MeasuresThePath) {
  const SwipeBuffer straight = Swipe({{0, 0}, {3, 4}, {6, 8}});
  EXPECT_EQ(straight.GetSwipeVector(), (core::Vector2{6, 8}));
  EXPECT_FLOAT_EQ(straight.GetPathLength(), 10);
  EXPECT_FLOAT_EQ(straight.GetStraightness(), 1);
  EXPECT_FLOAT_EQ(straight.GetSwipeTime(), 0.2f);
  EXPECT_FLOAT_EQ(Swipe({{0, 0}, {3, 4}, {0, 0}}).GetStraightness(), 0);
}

TEST(SwipeBuffer, TakesTheSpeedOfItsLastFifthOfASecond) {
  const Points points = {{0, 0}, {10, 0}, {10, 0}, {20, 0}};
  // Going back from the end, 0.1 and 0.15 seconds together pass the 0.2 second window. The segment
  // that passes it counts in full, giving 10 units in 0.25 seconds.
  EXPECT_FLOAT_EQ(Swipe(points, {0, 0.05f, 0.15f, 0.1f}).GetInstantSpeed(), 10 / 0.25f);
  // These steps add up to less than the window, so the whole swipe counts.
  EXPECT_FLOAT_EQ(Swipe(points, {0, 0.05f, 0.05f, 0.05f}).GetInstantSpeed(), 20 / 0.15f);
}

TEST(SwipeBuffer, AnswersBeforeASecondPointHasCome) {
  const SwipeBuffer touch = Swipe({{5, 5}});
  EXPECT_EQ(touch.GetSwipeTime(), 10000);
  EXPECT_EQ(touch.GetInstantSpeed(), 10000);
  EXPECT_EQ(touch.GetStraightness(), 0);
  EXPECT_EQ(touch.GetResampledPositions(3), Points(3, {5, 5}));
  EXPECT_EQ(SwipeBuffer().GetResampledPositions(2), Points(2));
  EXPECT_THROW(SwipeBuffer().GetLastPoint(), std::out_of_range);
}

TEST(SwipeBuffer, ResamplesAtEqualDistances) {
  const SwipeBuffer corner = Swipe({{0, 0}, {10, 0}, {10, 10}});
  // The path is 20 long and five points leave four gaps, so they lie 5 apart, measured round the
  // corner.
  EXPECT_EQ(corner.GetResampledPositions(5), (Points{{0, 0}, {5, 0}, {10, 0}, {10, 5}, {10, 10}}));
  EXPECT_EQ(corner.GetResampledPositions(1), (Points{{0, 0}}));
  EXPECT_EQ(corner.GetResampledPositions(0), Points());
  // A resting finger causes segments without length.
  EXPECT_EQ(Swipe({{0, 0}, {0, 0}, {4, 0}, {4, 0}}).GetResampledPositions(3),
            (Points{{0, 0}, {2, 0}, {4, 0}}));
}

}  // namespace
}  // namespace match
