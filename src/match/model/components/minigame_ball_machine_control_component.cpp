/*
 * Returns the current shot position and moves the index one step along the list, in a direction
 * that flips at either end.
 */
#include "match/model/components/minigame_ball_machine_control_component.h"

namespace match {

core::Vector3 MinigameBallMachineControlComponent::GetControlShotPosition() {
  // Throws if the list is empty, before any state changes.
  const core::Vector2 position = BallMachineShotPositions.at(ControlIndex);
  // Three positions, going up from index 0, are used in the order 0, 1, 2, 2, 1, 0, 0, 1.
  const int32_t next = ControlIndex + (IncreaseControlIndex ? 1 : -1);
  if (next >= 0 && next < static_cast<int32_t>(BallMachineShotPositions.size())) {
    ControlIndex = next;
  } else {
    IncreaseControlIndex = next < 0;  // turns round, and repeats the current position
  }
  return {position.x, 0, position.y};
}

}  // namespace match
