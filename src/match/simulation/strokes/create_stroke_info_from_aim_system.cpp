/*
 * Turns the aim of each aiming player into a StrokeInfo once a touch has ended or that player's
 * stroke input has timed out. Only direction, swipe length and swipe speed are carried over; the
 * other fields start out zero or empty, and ComputeTargetPositionSystem later writes the target.
 */
#include "match/simulation/strokes/create_stroke_info_from_aim_system.h"

#include "match/model/components/aim_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

CreateStrokeInfoFromAimSystem::CreateStrokeInfoFromAimSystem(Contexts& contexts)
    : _aiming(contexts.game.GetGroup(GameMatcher::AllOf(GameMatcher::Player, GameMatcher::Aim))),
      _touchEnded(contexts.input.GetGroup(InputMatcher::TouchEnded)) {}

void CreateStrokeInfoFromAimSystem::Execute() {
  for (GameEntity& player : _aiming) {
    // The end of a touch releases the strokes of all aiming players, a timeout only that player's
    // own.
    if (_touchEnded.IsEmpty() && !player.isStrokeInputTimeout()) continue;
    const AimComponent& aim = player.aim();
    player.ReplaceStrokeInfo(aim.AimDirection, aim.SwipeLength, aim.SwipeSpeed, 0, {}, 0, 0, 0, {}, {});
  }
}

void RegisterCreateStrokeInfoFromAimSystem(SystemRegistry& registry) {
  AddSystem<CreateStrokeInfoFromAimSystem>(registry, [](MatchBuild& build) {
    return std::make_shared<CreateStrokeInfoFromAimSystem>(build.Contexts);
  });
}

}  // namespace match
