/*
 * Takes skill buffs away from players at two moments: when a receive input names them as its
 * owner, and when a rally starts or a serve is retried. Both systems go through
 * RemoveCharacterBuffs, so they agree on what counts as a character's buff.
 */
#include "match/rules/skills/character_buff_reset_systems.h"

#include "match/ecs/remove_present.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"
#include "match/simulation/systems/add_system.h"

namespace match {

void RemoveCharacterBuffs(GameEntity& player) {
  using M = GameMatcher;
  // A further buff that should end with the stroke has to join this list, or it would outlast both
  // resets. The pending spin is listed beside the final one, so a spin not yet turned into a buff
  // ends too.
  ecs::RemoveIfPresent(player, {M::CharacterScoreBuff, M::CharacterCounterBuff, M::CharacterCriticalBuff,
                                M::CharacterSpinBuff, M::PendingCharacterSpinBuff});
}

CharacterBuffResetOnReceive::CharacterBuffResetOnReceive(Contexts& contexts)
    : OccasionalSystem(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)),
      _contexts(contexts),
      _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)) {}

void CharacterBuffResetOnReceive::Execute() {
  for (const InputEntity& input : _receiveInputs)
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.receiveBallInput().OwnerId))
      RemoveCharacterBuffs(player);
}

BuffResetOnRallyBoundary::BuffResetOnRallyBoundary(Contexts& contexts)
    : _players(contexts.game.GetGroup(GameMatcher::Player)),
      _boundaries(contexts.gameState.GetGroup(
          GameStateMatcher::AnyOf(GameStateMatcher::StartRally, GameStateMatcher::RetryServe))) {}

void BuffResetOnRallyBoundary::Execute() {
  // The boundary entities are a mere signal: their content is not read, and several at once still
  // clear each player once.
  if (_boundaries.IsEmpty()) return;
  for (GameEntity& player : _players) {
    RemoveCharacterBuffs(player);
    // Not part of the shared list, so a receive leaves the score buff in place and, of these two
    // systems, only this one ends it.
    if (player.hasScoreBuff()) player.RemoveScoreBuff();
  }
}

void RegisterCharacterBuffResetSystems(SystemRegistry& registry) {
  AddSystems<CharacterBuffResetOnReceive, BuffResetOnRallyBoundary>(registry);
}

}  // namespace match
