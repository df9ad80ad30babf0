#pragma once

namespace match {

class GameEntity;

// Hides the hint that taps move the player, and lets it wait again for the time to be shown.
void ScheduleTapToMove(GameEntity& hint);

}  // namespace match
