/*
 * Turns a character's skills into buff components on a player who is due to receive. Act runs
 * catches, counters, critical and spin in that order, and each step checks for itself whether the
 * skill exists and applies. Counters look at whether the player has a catch, so the catches must
 * come first. A spin is only left pending here; CharacterSpinAimGateSystem settles its kind from
 * the aim.
 */
#include "match/model/components/character_critical_skill_component.h"
#include "match/model/components/character_spin_skill_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/random_spin_count_component.h"
#include "match/model/components/seed_component.h"
#include "match/model/components/stroke_contact_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/spin_type.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/config/gameplay_config.h"
#include "match/simulation/players/buff_on_receive.h"
#include "match/simulation/players/receive_skills.h"
#include "match/simulation/systems/add_system.h"

namespace match {

namespace {

CharacterSkillsAttributes& SkillsOf(const GameEntity& player) {
  return player.gameplayAttributes().CharacterAttributes->CharacterSkillsAttributes();
}

// Only ground strokes can be critical or have spin.
bool PlansGroundStroke(const GameEntity& player) {
  const StrokeType type = player.strokeContact().StrokeType;
  return IsForehandGroundStroke(type) || IsBackhandGroundStroke(type);
}

// Applies a character's skills when the player is about to receive the opponent's ball. The string's skills
// have been applied by then.
class CharacterSkillsBuffOnReceive : public BuffOnReceive {
 public:
  using BuffOnReceive::BuffOnReceive;

 private:
  void Act(GameEntity& player, StrokeType against) const override {
    GiveCatches(player);
    GiveCounters(player, against);
    GiveCriticalBonus(player);
    GiveSpin(player);
  }

  void GiveCatches(GameEntity& player) const {
    const GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;
    const QuickCatchAttributes& string = attributes.StringSkillsAttributes().QuickCatch;
    CharacterSkillsAttributes& skills = attributes.CharacterSkillsAttributes();
    // A quick catch that is already there, such as the string's, is kept and not overwritten. The
    // string's attributes still matter otherwise, as they supply the multiplier passed along with
    // the character's catch.
    if (!player.hasQuickCatch())
      ReceiveSkills::GiveQuickCatch(player, skills.QuickCatch, string.GetUnableToSwingMultiplier(),
                                    _config->Parameters);
    if (!player.isLongCatchBoost())
      ReceiveSkills::GiveLongCatch(player, skills.LongCatch, _config->Parameters);
  }

  void GiveCounters(GameEntity& player, StrokeType against) const {
    for (const CounterStrokeAttributes& counter : SkillsOf(player).Counters) {
      // Rolled before the checks, so a counter that the stroke or a catch then rules out has been
      // rolled all the same.
      const bool succeeds = ReceiveSkills::RollCounter(player, counter, _contexts.game.seed().Seed);
      // Only a HUD counter that is not suppressed by a catch can be held along with one. A counter
      // without HudCounter is withheld from a player with a catch, whatever its SuppressedByCatch
      // says.
      const bool besidesCatch = counter.HudCounter && !counter.SuppressedByCatch;
      if (!succeeds || !counter.HasCounterAgainstStroke(against)) continue;
      if (!besidesCatch && ReceiveSkills::HasCatch(player)) continue;
      // The two kinds go into separate components, so a player can hold one of each. Within a kind
      // the last counter to succeed replaces the ones before it.
      if (counter.HudCounter)
        player.ReplaceCharacterCounterBuff(counter.ErrorRadiusMultiplier, counter.Mask);
      else
        player.ReplaceCharacterScoreBuff(counter.ErrorRadiusMultiplier);
    }
  }

  static void GiveCriticalBonus(GameEntity& player) {
    const bool hasSkill = player.hasCharacterCriticalSkill() && SkillsOf(player).CriticalBuff.Displayable();
    if (!hasSkill || !PlansGroundStroke(player)) return;
    const float bonus = ReceiveSkills::RollCritical(player, player.characterCriticalSkill());
    // A bonus of 1 or less adds no component, which matches the HUD's own test for a value above
    // 1.
    if (bonus > 1) player.ReplaceCharacterCriticalBuff(bonus);
  }

  static void GiveSpin(GameEntity& player) {
    const bool hasSkill = player.hasCharacterSpinSkill() && SkillsOf(player).Spin.Displayable();
    if (!hasSkill || !player.hasRandomSpinCount() || !PlansGroundStroke(player)) return;
    const CharacterSpinSkillComponent& skill = player.characterSpinSkill();
    const int32_t rolls = player.randomSpinCount().TopSpinCount;
    // Counted before the outcome is known, so failed rolls use up a number too: with a count of 3,
    // the roll below uses 3 and the next stroke's uses 4. Without this, a failed roll would be
    // repeated with the same number.
    player.ReplaceRandomSpinCount(rolls + 1, 0);
    // The spin starts out as topspin whatever the aim is. CharacterSpinAimGateSystem overwrites
    // the type and all factors once it has a target.
    if (skill.RollSpin(rolls) && ReceiveSkills::NoPowerDump(player))
      player.ReplacePendingCharacterSpinBuff(SpinType::Topspin, skill.TopspinBounceHeightFactor,
                                             skill.TopspinBounceSpeedFactor, skill.TopspinCriticalMultiplier);
  }
};

}  // namespace

void RegisterCharacterSkillsBuffOnReceive(SystemRegistry& registry) {
  AddSystem<CharacterSkillsBuffOnReceive>(registry);
}

}  // namespace match
