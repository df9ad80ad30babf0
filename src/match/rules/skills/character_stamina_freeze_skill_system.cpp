/*
 * Sets the tick until which a buffed player's stamina is frozen after a receive, and keeps a
 * separate flag for showing it. Each step runs three passes in a fixed order: receive inputs set
 * the freeze and arm the visual, strokes of non-local players arm the visual too, and the last
 * pass turns the armed tick into Active. Because arming comes first, a freeze can show in the same
 * step.
 */
#include "match/ecs/group.h"
#include "match/ecs/system.h"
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
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

using M = GameMatcher;

// Keeps the later tick, so a shorter freeze can't cut a running one short: 130 stays when 120
// comes in.
void ArmVisual(GameEntity& player, int32_t until) {
  if (!player.hasCharacterStaminaFreezeVisual()) return;
  int32_t& shownUntil = player.characterStaminaFreezeVisual().FreezeUntilTick;
  shownUntil = std::max(shownUntil, until);
}

// Players with this skill who are about to strike with extra power spend no stamina for a while.
class CharacterStaminaFreezeSkillSystem : public ecs::IExecuteSystem {
 public:
  explicit CharacterStaminaFreezeSkillSystem(Contexts& contexts)
      : _contexts(contexts),
        _receiveInputs(contexts.input.GetGroup(InputMatcher::ReceiveBallInput)),
        _remoteStrokers(contexts.game.GetGroup(
            M::AllOf(M::Player, M::Stroking, M::Stamina, M::CharacterStaminaFreezeVisual).NoneOf(M::Local))),
        _visualOwners(
            contexts.game.GetGroup(M::AllOf(M::Player, M::Clock, M::CharacterStaminaFreezeVisual))) {}

  void Execute() override {
    FreezeOnReceive();
    ArmRemoteOnStroke();
    UpdateVisuals();
  }

 private:
  void FreezeOnReceive() const {
    for (const InputEntity& input : _receiveInputs) {
      for (GameEntity& player : _contexts.game.GetEntitiesWithPlayer(input.receiveBallInput().OwnerId)) {
        if (!TriggersStaminaFreeze(player)) continue;
        const int32_t until = player.clock().Tick + GetFreezeStaminaTicks(player);
        player.stamina().FreezeUntil = std::max(player.stamina().FreezeUntil, until);
        ArmVisual(player, until);
      }
    }
  }

  // A client may learn only from the opponent's stroke that the opponent has received the ball.
  void ArmRemoteOnStroke() const {
    // The lesser tick keeps this pass from showing more than the stamina freeze. With FreezeUntil
    // 130, a stroke from tick 110 and 30 ticks of freeze, it arms 130, not 140.
    for (GameEntity& player : _remoteStrokers)
      if (TriggersStaminaFreeze(player))
        ArmVisual(player, std::min(player.stamina().FreezeUntil,
                                   player.stroking().StartTick + GetFreezeStaminaTicks(player)));
  }

  // The freeze is shown from the stroke on, not from the receive.
  void UpdateVisuals() const {
    for (GameEntity& player : _visualOwners) {
      CharacterStaminaFreezeVisualComponent& visual = player.characterStaminaFreezeVisual();
      // The end tick itself is no longer frozen. Once on, Active holds without a stroke until
      // then: armed to 130, with a stroke from 110 to 115, it shows from 110 through 129.
      const bool isFrozen = player.clock().Tick < visual.FreezeUntilTick;
      visual.Active = isFrozen && (visual.Active || player.hasStroking());
    }
  }

  bool TriggersStaminaFreeze(const GameEntity& player) const {
    return (player.hasPowerBuff() || player.hasCharacterCriticalBuff()) &&
           player.hasCharacterStaminaFreezeSkill() && player.characterStaminaFreezeSkill().Duration > 0;
  }

  // Call this only after TriggersStaminaFreeze, which makes sure that the skill component exists.
  // Part steps are dropped: a Duration of 1.3 at a step of 0.5 gives 2 ticks.
  int32_t GetFreezeStaminaTicks(const GameEntity& player) const {
    return core::FloorToInt32(player.characterStaminaFreezeSkill().Duration / _contexts.time.FixedStep);
  }

  Contexts& _contexts;
  const ecs::Group<InputEntity> _receiveInputs;
  const ecs::Group<GameEntity> _remoteStrokers, _visualOwners;
};

}  // namespace

void RegisterCharacterStaminaFreezeSkillSystem(SystemRegistry& registry) {
  AddSystem<CharacterStaminaFreezeSkillSystem>(registry);
}

}  // namespace match
