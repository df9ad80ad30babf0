/*
 * Checks the plane and space geometry behind movement and ball interception: circles and lines
 * against rectangles, clamped movement, a ball's way through a player's reach, and a curve through
 * four points. Nearly all of it works on literal numbers, and only the opponent's strike time
 * needs a launched flight. In the two-dimensional cases the y of a vector is the court's z.
 */
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "flight.h"
#include "match/simulation/trajectory/cubic_polynomial_interpolation.h"
#include "match/simulation/trajectory/geometry_line_rect_clamp_util.h"
#include "match/simulation/trajectory/geometry_util.h"
#include "match/simulation/trajectory/int_extension.h"
#include "match/simulation/trajectory/math_util.h"

using namespace match;
using core::Rect;
using core::Vector2;
using core::Vector3;

TEST(GeometryUtil, CircleAndRectangle) {
  const Rect square{-2, -2, 4, 4};
  struct {
    const char* name;
    Vector2 center;
    float radius;
    size_t count;
  } const cases[] = {
      {"through two edges", {1.5f, 1}, 1.2f, 2},
      {"through two edges twice", {1.5f, 1.5f}, 0.6f, 4},
      {"around all", {0, 0}, 5, 0},
      {"within", {0, 0}, 1, 0},
      {"touches an edge", {0, 0}, 2, 4},
      {"touches an edge's line outside it", {5, 0}, 2, 0},
      {"through a corner, on both its edges", {2, 1}, 1, 3},
  };
  for (const auto& c : cases) {
    const auto points = GeometryUtil::RectCircleIntersection(c.center, c.radius, square);
    // The count is a separate function, so it must keep agreeing with the list, duplicates
    // included.
    EXPECT_EQ(GeometryUtil::RectCircleIntersectionCount(c.center, c.radius, square), points.size()) << c.name;
    for (size_t i = 0; i < points.size(); ++i) {
      EXPECT_NEAR(core::Distance(points[i].Point, c.center), c.radius, 1e-5) << c.name;
      // Angles start at 0 or above and never decrease, so the points come in order around the
      // circle.
      EXPECT_LE(i == 0 ? 0 : points[i - 1].Angle, points[i].Angle) << c.name;
    }
    EXPECT_EQ(points.size(), c.count) << c.name;
  }
}

TEST(GeometryUtil, Lines) {
  using namespace GeometryUtil;
  EXPECT_EQ(LineLineIntersection({0, 0}, {4, 4}, {0, 4}, {4, 0}), (Vector2{2, 2}));
  EXPECT_EQ(LineLineIntersection({0, 0}, {4, 0}, {4, 0}, {4, 9}), (Vector2{4, 0}));  // ends count
  // The lines would meet at (2, 2), but the first segment ends at (1, 1). The next pair is
  // parallel.
  EXPECT_EQ(LineLineIntersection({0, 0}, {1, 1}, {0, 4}, {4, 0}), std::nullopt);
  EXPECT_EQ(LineLineIntersection({0, 0}, {1, 1}, {1, 0}, {2, 1}), std::nullopt);
  EXPECT_EQ(InfinteLinesIntersection({0, 0}, {1, 1}, {0, 4}, {1, 3}), (Vector2{2, 2}));
  // Here the segment comes first and the last argument is a direction, whereas the call above
  // takes a second point of the line.
  EXPECT_EQ(InfiniteLineSegmentIntersection({0, 0}, {3, 3}, {0, 4}, {1, -1}), (Vector2{2, 2}));
  EXPECT_EQ(InfiniteLineSegmentIntersection({0, 0}, {1, 1}, {0, 4}, {1, -1}), std::nullopt);
}

TEST(GeometryLineRectClampUtil, MovesEndAtTheEdge) {
  const Rect area{-4, 1, 8, 10};
  struct {
    const char* name;
    Vector2 player, input;
    Vector3 result;
  } const cases[] = {
      {"inside", {0, 5}, {2, 6}, {2, 0, 6}},
      {"through an edge", {0, 5}, {8, 5}, {4, 0, 5}},
      {"from the edge outwards", {4, 5}, {8, 7}, {4, 0, 7}},
      {"from outside", {9, 9}, {9, 20}, {4, 0, 11}},
  };
  for (const auto& c : cases) {
    EXPECT_EQ(GeometryLineRectClampUtil::ClampPosition(area, c.player, c.input), c.result) << c.name;
  }
}

TEST(MathUtil, BallThroughAPlayersReach) {
  struct {
    Vector2 position, velocity;
    float side, x, z;  // the player's half; where the ball enters their reach
  } const cases[] = {
      {{0.5f, -3}, {0, 4}, 1, 0.5f, -std::sqrt(0.75f)},
      {{0.5f, 3}, {0, -4}, -1, 0.5f, std::sqrt(0.75f)},
      {{-3, -3}, {2, 2}, 1, -std::sqrt(0.5f), -std::sqrt(0.5f)},
      {{3, -3}, {-2, 2}, 1, std::sqrt(0.5f), -std::sqrt(0.5f)},
  };
  for (const auto& c : cases) {
    const auto crossing = MathUtil::GetIntersectionMedianPoint(c.side, c.position, c.velocity, 1);
    ASSERT_TRUE(crossing);
    EXPECT_LT(core::Distance(crossing->incomingIntersectionPoint, {c.x, c.z}), 1e-5);
    // The median point is equally far from entry and exit.
    EXPECT_NEAR(core::Distance(crossing->medianPoint, crossing->outgoingIntersectionPoint),
                core::Distance(crossing->medianPoint, crossing->incomingIntersectionPoint), 1e-5);
  }
  const logging::Capture log;
  // At x = 2 the ball misses the circle, which gives no result and a log entry. The capture has to
  // exist before this call to see it.
  EXPECT_FALSE(MathUtil::GetIntersectionMedianPoint(1, {2, -3}, {0, 4}, 1));
  EXPECT_TRUE(log.Contains("Should never get here"));
}

TEST(MathUtil, LinesAndPlanesInSpace) {
  using namespace MathUtil;
  // The foot of the perpendicular would be at x = 5; it is held at the segment's end, 3. The ray
  // in the next check is not held at its origin and reaches back to x = -5.
  EXPECT_EQ(ProjectPointLine({5, 2, 0}, {0, 0, 0}, {3, 0, 0}), (Vector3{3, 0, 0}));
  EXPECT_EQ(ClosestPointBetweenPointAndRay({{0, 0, 0}, {2, 0, 0}}, {-5, 2, 0}), (Vector3{-5, 0, 0}));
  EXPECT_EQ(LineLineIntersection({0, 1, 0}, {1, 0, 0}, {2, 0, 0}, {0, 1, 0}), (Vector3{2, 1, 0}));
  // One meter apart in z, the lines pass without meeting.
  EXPECT_EQ(LineLineIntersection({0, 1, 0}, {1, 0, 0}, {2, 0, 1}, {0, 1, 0}), std::nullopt);
  // Each plane is a normal and a point on it, here y = 2 and x = 3, so the shared line has both
  // values and any z.
  const auto line = PlanePlaneIntersection({0, 1, 0}, {9, 2, 9}, {1, 0, 0}, {3, 9, 9});
  ASSERT_TRUE(line);
  EXPECT_FLOAT_EQ(line->origin.x, 3);
  EXPECT_FLOAT_EQ(line->origin.y, 2);
  EXPECT_FALSE(PlanePlaneIntersection({0, 1, 0}, {}, {0, 1, 0}, {0, 1, 0}));
}

TEST(MathUtil, OpponentMeetsTheBallWhereItPasses) {
  const auto flight = match::testing::Launch({1, 2.7f, -12.2f}, {-3.25f, 2.18f, 18.65f});
  const float time = MathUtil::TimeToOpponentStrike(flight, 0.1f, {-3.2f, 0, 10});
  // The ball passes about 0.3 m beside the opponent, so only the depth is compared.
  EXPECT_NEAR(flight.PositionAtTime(time).z, 10, 0.1f);
}

TEST(CubicPolynomialInterpolation, PassesThroughItsPoints) {
  const Vector3 points[] = {{0, 1, 0}, {1, 3, 0}, {2, 0, 5}, {3, 1, 1}};
  CubicPolynomialInterpolation curve(0.3f, 0.8f, points[0], points[1], points[2], points[3]);
  const float times[] = {0, 0.3f, 0.8f, 1};
  for (int i = 0; i < 4; ++i) EXPECT_EQ(curve.Get(times[i]), points[i]);
  curve.ScalePositionsVerticalAxis(2);
  // Scaling changes the curve in place and only in height: 3 becomes 6, while x and z stay.
  EXPECT_EQ(curve.Get(0.3f), (Vector3{1, 6, 0}));
}

// Checked while compiling, so both functions must stay usable in constant expressions. -1 has all
// 32 bits set, and 0 has 32 bits that match false.
static_assert(IntExtension::SetBits(-1) == 32 && IntExtension::MatchingBits(0, false) == 32);
