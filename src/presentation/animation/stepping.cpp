/*
 * Works out from a player's state which way the character turns, how that way lies to the net and
 * whether the run is short. The net lies at z = 0, and `toNet`, set first, is what the direction
 * is measured against.
 */
#include "presentation/animation/stepping.h"

#include "match/model/components/character_visual_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/position_component.h"
#include "match/model/game_entity.h"
#include "match/simulation/config/visual_parameters.h"
#include "presentation/characters/character_gameplay_visual.h"

namespace presentation {

using core::Vector2;

Stepping SteppingOf(const match::GameEntity& player, const match::PlayerMovementVisualParameters& limits) {
  Stepping step;
  step.toNet = core::Vector3{0, 0, -player.position().Position.z}.Normalized();
  // Without a movement the first test already holds, so `Direction()` below is read only when
  // there is one.
  const bool facesNet = !player.hasMovement() || player.isJogging() ||
                        (player.hasServer() && !player.isStroker()) || player.hasStroking() ||
                        player.characterVisual().Visual->GetPrepare();
  step.way = facesNet ? step.toNet : player.movement().Direction();

  // The dot product of two unit vectors is the cosine of the angle between them: 1 straight to the
  // net, 0 along it, -1 away from it. The side threshold must therefore be the larger of the two.
  const float ahead = Dot(Vector2{step.way.x, step.way.z}.Normalized(), Vector2{step.toNet.x, step.toNet.z});
  step.direction = ahead > limits.SideAngleThresholdCos       ? StepDirection::Forward
                   : ahead > limits.BackwardAngleThresholdCos ? StepDirection::Sideway
                                                              : StepDirection::Backward;
  const float most = step.direction == StepDirection::Backward ? limits.BackwardShortDistanceThreshold
                                                               : limits.SideShortDistanceThreshold;
  // The whole run counts, from its start to its target, not what is left of it.
  step.isShort = player.hasMovement() && Distance(player.movement().ParametricInitialPosition,
                                                  player.movement().TargetPosition) <= most;
  return step;
}

}  // namespace presentation
