#pragma once

#include "engine/core/vector.h"
#include "match/model/position_percentage.h"
#include "match/simulation/config/court_sides.h"

namespace match {

class RudaraCourtProperties;

// Minigames place things relative to the area where strokes from one half must land: −1 to 1 on each axis.
namespace MiniGameHelpers {

std::vector<core::Vector2> ConvertPercentageToPositions(std::span<const PositionPercentage> percentages,
                                                        const RudaraCourtProperties& court,
                                                        HalfCourtSide half);
PositionPercentage ConvertPositionToPercentage(core::Vector2 position, const RudaraCourtProperties& court,
                                               HalfCourtSide half);

}  // namespace MiniGameHelpers

}  // namespace match
