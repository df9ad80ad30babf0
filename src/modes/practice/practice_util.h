#pragma once

#include "engine/core/color.h"
#include "match/model/stroke_strength.h"

namespace ui {
struct LocalizedString;
}

// How hard a stroke was, and what that is worth in drills.
namespace modes::PracticeUtil {

match::StrokeStrength GetStrokeStrength(float normalizedStrokeSpeed);
constexpr int32_t GetPointsMultiplier(match::StrokeStrength strength) {
  return static_cast<int32_t>(strength);
}
constexpr bool IsStrongShot(match::StrokeStrength strength) {
  return strength == match::StrokeStrength::Strong;
}
ui::LocalizedString GetStrokeSpeedMessage(match::StrokeStrength strength);
core::Color GetMessageColor(match::StrokeStrength strength);

}  // namespace modes::PracticeUtil
