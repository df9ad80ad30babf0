/*
 * Removes short-lived state: input entities, swipes, and the aim, timeout and collision components
 * of game entities. Swipes and aims go only when a trigger is present in another group; the other
 * systems clear on each run. The triggers are removed here as well: ended touches and stroke
 * inputs by the input cleanup, the timeout mark by its own system. Systems that test a trigger
 * must therefore execute before the one that clears it.
 */
#include "match/rules/input/cleanup_systems.h"

#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

using G = GameMatcher;

SwipeCleanupSystem::SwipeCleanupSystem(Contexts& contexts)
    : _ends(
          contexts.input.GetGroup(InputMatcher::AnyOf(InputMatcher::TouchEnded, InputMatcher::StrokeInput))),
      _swipes(contexts.game.GetGroup(G::Swipe)) {}

void SwipeCleanupSystem::Execute() {
  // Swipes aren't matched to a touch, so one ended touch or one stroke input ends them all.
  if (_ends.IsEmpty()) return;
  for (GameEntity& swipe : _swipes) swipe.Destroy();
}

InputCleanupSystem::InputCleanupSystem(Contexts& contexts) : _contexts(contexts) {}

void InputCleanupSystem::Execute() {
  for (InputEntity& input : _contexts.input.GetEntities())
    if (!input.isWaiting()) input.Destroy();
}

AimCleanupSystem::AimCleanupSystem(Contexts& contexts)
    : _aiming(contexts.game.GetGroup(G::Aim)),
      _outOfTime(contexts.game.GetGroup(G::StrokeInputTimeout)),
      _touchEnded(contexts.input.GetGroup(InputMatcher::TouchEnded)) {}

void AimCleanupSystem::Execute() {
  // One trigger is enough, and it ends the aim of every aiming entity, not only of the one that
  // ran out of time.
  if (_touchEnded.IsEmpty() && _outOfTime.IsEmpty()) return;
  for (GameEntity& player : _aiming) {
    // The metadata is optional, hence the test. It goes together with the aim so that it can't
    // outlive it.
    if (player.hasAimTargetMetadata()) player.RemoveAimTargetMetadata();
    player.RemoveAim();
  }
}

StrokeInputTimeoutCleanupSystem::StrokeInputTimeoutCleanupSystem(Contexts& contexts)
    : _outOfTime(contexts.game.GetGroup(G::StrokeInputTimeout)) {}

void StrokeInputTimeoutCleanupSystem::Execute() {
  for (GameEntity& player : _outOfTime) player.isStrokeInputTimeout(false);
}

StrokeCollisionHolderCleanupSystem::StrokeCollisionHolderCleanupSystem(Contexts& contexts)
    : _collisions(contexts.game.GetGroup(G::StrokeCollisionHolder)) {}

void StrokeCollisionHolderCleanupSystem::Execute() {
  for (GameEntity& entity : _collisions) entity.RemoveStrokeCollisionHolder();
}

void RegisterCleanupSystems(SystemRegistry& registry) {
  AddSystems<AimCleanupSystem, StrokeInputTimeoutCleanupSystem, StrokeCollisionHolderCleanupSystem,
             SwipeCleanupSystem, InputCleanupSystem>(registry);
}

}  // namespace match
