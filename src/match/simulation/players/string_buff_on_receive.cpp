#include "match/model/components/consumable_critical_low_stamina_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/players/buff_on_receive.h"
#include "match/simulation/players/receive_skills.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

// Applies the skills of a player's string when the player is about to receive the opponent's ball.
class StringBuffOnReceive : public BuffOnReceive {
 public:
  using BuffOnReceive::BuffOnReceive;

 private:
  void Act(GameEntity& player, StrokeType against) const override {
    GiveCatches(player);
    GiveCounters(player, against);
    GiveCriticalBonus(player);
  }

  // A quick or long catch overrides the ball score of the player's return.
  void GiveCatches(GameEntity& player) const {
    SkillsAttributes& skills = player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes();
    ReceiveSkills::GiveQuickCatch(player, skills.QuickCatch, skills.QuickCatch.GetUnableToSwingMultiplier(),
                                  _config->Parameters);
    ReceiveSkills::GiveLongCatch(player, skills.LongCatch, _config->Parameters);
  }

  void GiveCounters(GameEntity& player, StrokeType against) const {
    for (const CounterStrokeAttributes& counter :
         player.gameplayAttributes().CharacterAttributes->StringSkillsAttributes().Counters) {
      const bool succeeds = ReceiveSkills::RollCounter(player, counter, _contexts.game.seed().Seed);
      // After a catch, counters have no effect.
      if (succeeds && counter.HasCounterAgainstStroke(against) && !ReceiveSkills::HasCatch(player))
        player.ReplaceScoreBuff(counter.ErrorRadiusMultiplier);
    }
  }

  static void GiveCriticalBonus(GameEntity& player) {
    if (!player.hasConsumableCriticalLowStamina()) return;
    const float bonus = ReceiveSkills::RollCritical(player, player.consumableCriticalLowStamina());
    if (bonus > 1) player.ReplacePowerBuff(bonus);
  }
};

}  // namespace

void RegisterStringBuffOnReceive(SystemRegistry& registry) { AddSystem<StringBuffOnReceive>(registry); }

}  // namespace match
