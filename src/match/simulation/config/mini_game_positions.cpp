/*
 * Converts between positions on the court and shares of the rally area of one half, where -1 and 1
 * are the edges and 0 is the middle. The two functions are inverses of each other, apart from
 * rounding.
 */
#include "match/simulation/config/mini_game_positions.h"

#include "match/simulation/config/rudara_court_properties.h"

namespace match::MiniGameHelpers {

// Keeps the order and doesn't clamp, so shares beyond 1 end up outside the area. With x = -4 and
// width 8, a share of 0.5 gives -4 + 8 * 1.5 / 2 = 2.
std::vector<core::Vector2> ConvertPercentageToPositions(std::span<const PositionPercentage> percentages,
                                                        const RudaraCourtProperties& court,
                                                        HalfCourtSide half) {
  const core::Rect& area = court.GetRallyInboundsRect(half);
  std::vector<core::Vector2> positions;
  for (const PositionPercentage& share : percentages)
    positions.push_back({area.x + area.width * (share.X + 1) / 2, area.y + area.height * (share.Y + 1) / 2});
  return positions;
}

// With the same area, position 2 gives 2 * 6 / 8 - 1 = 0.5 again. The area's width and height must
// not be zero.
PositionPercentage ConvertPositionToPercentage(core::Vector2 position, const RudaraCourtProperties& court,
                                               HalfCourtSide half) {
  const core::Rect& area = court.GetRallyInboundsRect(half);
  return {2 * (position.x - area.x) / area.width - 1, 2 * (position.y - area.y) / area.height - 1};
}

}  // namespace match::MiniGameHelpers
