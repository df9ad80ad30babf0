/*
 * Works out how a player's spin changes the ball's bounces. A spin waits as a pending component on
 * the player until a stroke uses it up, and its two factors scale the restitution.
 */
#include "match/simulation/ball/stroke_trajectory_factory.h"

#include "match/model/components/pending_character_spin_buff_component.h"
#include "match/model/game_entity.h"
#include "match/model/spin_type.h"

namespace match::StrokeTrajectoryFactory {

Vector3 ApplySpinRestitution(Vector3 restitution, float bounceHeightFactor, float bounceSpeedFactor) {
  // Height is the y axis, so x and z take the speed factor: {0.8, 0.7, 0.8} with height 1.5 and
  // speed 0.5 gives {0.4, 1.05, 0.4}.
  return core::Scale(restitution, {bounceSpeedFactor, bounceHeightFactor, bounceSpeedFactor});
}

Vector3 ApplyPendingModifiers(const GameEntity& player, Vector3 restitution) {
  if (!player.hasPendingCharacterSpinBuff()) return restitution;
  const PendingCharacterSpinBuffComponent& spin = player.pendingCharacterSpinBuff();
  return ApplySpinRestitution(restitution, spin.BounceHeightFactor, spin.BounceSpeedFactor);
}

Vector3 ConsumePendingForStroke(GameEntity& player, Vector3 restitution) {
  if (!player.hasPendingCharacterSpinBuff()) return restitution;
  // A copy, not a reference: the component is removed on the next line, but its values are needed
  // after that.
  const PendingCharacterSpinBuffComponent spin = player.pendingCharacterSpinBuff();
  player.RemovePendingCharacterSpinBuff();
  if (spin.Type == SpinType::None) return restitution;
  player.ReplaceCharacterSpinBuff(spin.Type, spin.BounceHeightFactor, spin.BounceSpeedFactor,
                                  spin.CriticalMultiplier);
  return ApplySpinRestitution(restitution, spin.BounceHeightFactor, spin.BounceSpeedFactor);
}

}  // namespace match::StrokeTrajectoryFactory
