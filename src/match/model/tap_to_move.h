#pragma once

namespace match {

class GameEntity;

// Hides the hint about tapping to move, and schedules it to be shown again later.
void ScheduleTapToMove(GameEntity& hint);

}  // namespace match
