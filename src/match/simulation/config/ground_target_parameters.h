#pragma once

#include "engine/core/color.h"
#include "engine/core/rect.h"
#include "match/model/ground_target_type.h"

namespace match {

enum class GroundBorder : uint8_t { None = 0, Left = 1, Bottom = 2, Right = 4, Top = 8, All = 15 };
constexpr GroundBorder operator|(GroundBorder a, GroundBorder b) {
  return GroundBorder(uint8_t(a) | uint8_t(b));
}

ENUM(PointsSizeCategory, int32_t, Hidden, SmallSize, MidSize, BigSize, BiggerSize)

// A target painted on the far half of the court, in practice and tutorials.
struct GroundTargetParameters {
  struct ColorScheme {
    core::Color BorderColor, NormalColor, HitColor, HitBorderColor, TextColor, ShadowColor, OutlineColor;
    bool EnableShadow = false, EnableOutline = false;
    std::vector<core::Color> NormalColorCycle, HitColorCycle;
  };

  // Positions are shares of the singles court: x from side to side, y from the net to the baseline.
  GroundTargetParameters(int32_t points, core::Vector2 minPosition, core::Vector2 maxPosition,
                         GroundBorder borderMask, ColorScheme colors, PointsSizeCategory pointsSizeCategory,
                         GroundTargetType target, bool fadeInOnSetup);

  ColorScheme Colors;
  core::Rect TargetAreaRect;
  core::Vector3 Position;  // its centre, just above the ground
  int32_t Points;
  core::Vector2 Scale;     // width and depth
  core::Color BorderMask;  // 1 for each border that shows: left, bottom, right, top
  float PointsScale;       // of the text
  GroundTargetType Target;
  bool FadeInOnSetup;
};

}  // namespace match
