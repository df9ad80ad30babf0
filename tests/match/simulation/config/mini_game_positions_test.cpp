#include "match/simulation/config/mini_game_positions.h"

#include "match/simulation/match_world.h"

namespace match {
namespace {

TEST(MiniGamePositions, AreSharesOfWhereStrokesFromAHalfLand) {
  const RudaraCourtProperties& court = *testing::Content()->Court;
  for (const HalfCourtSide half : {HalfCourtSide::Positive, HalfCourtSide::Negative}) {
    const core::Rect& area = court.GetRallyInboundsRect(half);
    const std::array shares{PositionPercentage{0, 0}, PositionPercentage{-1, 1},
                            PositionPercentage{0.5f, -0.2f}};
    const auto positions = MiniGameHelpers::ConvertPercentageToPositions(shares, court, half);
    EXPECT_EQ(positions[0], area.Center());
    EXPECT_EQ(positions[1], (core::Vector2{area.x, area.YMax()}));
    const PositionPercentage back = MiniGameHelpers::ConvertPositionToPercentage(positions[2], court, half);
    EXPECT_NEAR(back.X, 0.5f, 1e-5f);
    EXPECT_NEAR(back.Y, -0.2f, 1e-5f);
    EXPECT_EQ(positions[0].y > 0, half == HalfCourtSide::Negative) << "the other half";
  }
}

}  // namespace
}  // namespace match
