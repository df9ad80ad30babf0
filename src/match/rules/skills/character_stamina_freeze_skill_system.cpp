#include "match/rules/skills/character_stamina_freeze_skill_system.h"

#include "match/model/components/character_stamina_freeze_skill_component.h"
#include "match/model/components/character_stamina_freeze_visual_component.h"
#include "match/model/components/clock_component.h"
#include "match/model/components/receive_ball_input_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/input_context.h"
#include "match/model/input_matcher.h"

namespace match {

using M = GameMatcher;

namespace {

void ArmVisual(GameEntity& player, int32_t until) {
  if (!player.hasCharacterStaminaFreezeVisual()) return;
  int32_t& shownUntil = player.characterStaminaFreezeVisual().FreezeUntilTick;
  shownUntil = std::max(shownUntil, until);
}

}  // namespace

CharacterStaminaFreezeSkillSystem::CharacterStaminaFreezeSkillSystem(Contexts& contexts)
    : _contexts(contexts),
      _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)),
      _remoteStrokers(contexts.game.GetGroup(
          M::AllOf(M::Player, M::Stroking, M::Stamina, M::CharacterStaminaFreezeVisual).NoneOf(M::Local))),
      _visualOwners(contexts.game.GetGroup(M::AllOf(M::Player, M::Clock, M::CharacterStaminaFreezeVisual))) {}

void CharacterStaminaFreezeSkillSystem::Execute() {
  FreezeOnReceive();
  ArmRemoteOnStroke();
  UpdateVisuals();
}

void CharacterStaminaFreezeSkillSystem::FreezeOnReceive() const {
  for (const InputEntity& input : _receiveInputs) {
    for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.receiveBallInput().OwnerId)) {
      if (!TriggersStaminaFreeze(player)) continue;
      const int32_t until = player.clock().Tick + GetFreezeStaminaTicks(player);
      player.stamina().FreezeUntil = std::max(player.stamina().FreezeUntil, until);
      ArmVisual(player, until);
    }
  }
}

void CharacterStaminaFreezeSkillSystem::ArmRemoteOnStroke() const {
  for (GameEntity& player : _remoteStrokers)
    if (TriggersStaminaFreeze(player))
      ArmVisual(player, std::min(player.stamina().FreezeUntil,
                                 player.stroking().StartTick + GetFreezeStaminaTicks(player)));
}

// It shows from the stroke on, not from the receive.
void CharacterStaminaFreezeSkillSystem::UpdateVisuals() const {
  for (GameEntity& player : _visualOwners) {
    CharacterStaminaFreezeVisualComponent& visual = player.characterStaminaFreezeVisual();
    const bool isFrozen = player.clock().Tick < visual.FreezeUntilTick;
    visual.Active = isFrozen && (visual.Active || player.hasStroking());
  }
}

bool CharacterStaminaFreezeSkillSystem::TriggersStaminaFreeze(const GameEntity& player) const {
  return (player.hasPowerBuff() || player.hasCharacterCriticalBuff()) &&
         player.hasCharacterStaminaFreezeSkill() && player.characterStaminaFreezeSkill().Duration > 0;
}

int32_t CharacterStaminaFreezeSkillSystem::GetFreezeStaminaTicks(const GameEntity& player) const {
  return core::FloorToInt32(player.characterStaminaFreezeSkill().Duration / _contexts.time.FixedStep);
}

}  // namespace match
