/*
 * Resets the hint entity whatever state it was in: switches off its visual object if there is one,
 * refills both tick counters and marks the hint as scheduled instead of showing.
 */
#include "match/model/tap_to_move.h"

#include "engine/core/scene_object.h"
#include "match/model/components/tap_to_move_visual_component.h"
#include "match/model/game_entity.h"

namespace match {

void ScheduleTapToMove(GameEntity& hint) {
  constexpr int32_t kDefaultDuration = 36000, kDefaultCooldown = 720;
  TapToMoveVisualComponent& visual = hint.tapToMoveVisual();
  if (visual.Visual) visual.Visual->SetActive(false);
  visual.TicksRemaining = kDefaultDuration;
  visual.TicksCooldown = kDefaultCooldown;
  hint.isShowing(false);
  hint.isScheduled(true);
}

}  // namespace match
