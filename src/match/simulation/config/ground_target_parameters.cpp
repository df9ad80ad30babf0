/*
 * Turns the description of a practice target into the values needed to show it. The corners, given
 * as shares of the court, become a rectangle in metres, from which the centre and size follow.
 * TargetAreaRect must therefore stay declared before Position and Scale.
 */
#include "match/simulation/config/ground_target_parameters.h"

namespace match {
namespace {

// In metres: the width of the singles court and the distance from the net to the baseline.
constexpr core::Vector2 kStrokeArea{8.23f, 11.89f};

// Moves x so that 0 is the middle of the court. The share {0, 1} becomes {-4.115, 11.89}, a corner
// at the baseline.
core::Vector2 OnCourt(core::Vector2 share) {
  return core::Scale(share - core::Vector2{0.5f, 0}, kStrokeArea);
}

float GetPointsTextScale(PointsSizeCategory category) {
  switch (category) {
    case PointsSizeCategory::Hidden: return 0;
    case PointsSizeCategory::MidSize: return 1.2f;
    case PointsSizeCategory::BigSize: return 1.5f;
    case PointsSizeCategory::BiggerSize: return 2;
    default: return 1;
  }
}

}  // namespace

GroundTargetParameters::GroundTargetParameters(int32_t points, core::Vector2 minPosition,
                                               core::Vector2 maxPosition, GroundBorder borderMask,
                                               ColorScheme colors, PointsSizeCategory pointsSizeCategory,
                                               GroundTargetType target, bool fadeInOnSetup)
    : Colors(std::move(colors)),
      TargetAreaRect(core::Rect::MinMax(OnCourt(minPosition), OnCourt(maxPosition))),
      Position{TargetAreaRect.Center().x, 0.001f, TargetAreaRect.Center().y},
      Points(points),
      Scale(TargetAreaRect.Size()),
      PointsScale(GetPointsTextScale(pointsSizeCategory)),
      Target(target),
      FadeInOnSetup(fadeInOnSetup) {
  // Tests one bit of the mask: Left | Top is 9, which gives {1, 0, 0, 1} below.
  const auto shows = [borderMask](GroundBorder side) {
    return (uint8_t(borderMask) & uint8_t(side)) != 0 ? 1.f : 0.f;
  };
  BorderMask = {shows(GroundBorder::Left), shows(GroundBorder::Bottom), shows(GroundBorder::Right),
                shows(GroundBorder::Top)};
}

}  // namespace match
