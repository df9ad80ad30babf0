/*
 * Describes the character skill part of a snapshot. Most skills are plain field lists, and the two
 * spin buffs share one template. The random buff skill needs more: its chosen stats are optional,
 * and its options aren't part of the snapshot, so its row names functions of its own for reading
 * and for taking over, which carry the options across. SkillRows hands the table out.
 */
#include "match/model/components/character_counter_buff_component.h"
#include "match/model/components/character_critical_buff_component.h"
#include "match/model/components/character_lucky_component.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_spin_buff_component.h"
#include "match/model/components/character_stamina_buff_component.h"
#include "match/model/components/character_stamina_consumption_component.h"
#include "match/model/components/character_stamina_freeze_skill_component.h"
#include "match/model/components/character_starting_strokes_skill_component.h"
#include "match/model/components/pending_character_spin_buff_component.h"
#include "match/model/components/random_spin_count_component.h"
#include "match/model/random_buff_stats.h"
#include "match/model/spin_type.h"
#include "match/model/stroke_type.h"
#include "match/serializer/sync_row_macros.h"

namespace match {

namespace {

FIELDS_OF(CharacterCriticalBuff, c.Value)

template <class SpinBuff>
void SpinFields(SpinBuff& c, SnapshotFields& f) {
  // Passed to f directly, an enum would travel in 32 bits; the detour through this variable makes
  // it 16.
  int16_t type = static_cast<int16_t>(c.Type);
  f.Short(type);
  // Runs in every mode, but only a reader has changed the number; otherwise the same type is
  // stored again.
  c.Type = static_cast<SpinType>(type);
  f(c.BounceHeightFactor, c.BounceSpeedFactor, c.CriticalMultiplier);
}
void CharacterSpinBuffFields(CharacterSpinBuffComponent& c, SnapshotFields& f) { SpinFields(c, f); }

void PendingCharacterSpinBuffFields(PendingCharacterSpinBuffComponent& c, SnapshotFields& f) {
  SpinFields(c, f);
}

FIELDS_OF(CharacterStaminaBuff, c.Multiplier)
FIELDS_OF(CharacterStaminaConsumption, c.K, c.RelaxedK, c.ReceiveK, c.S, c.M)
FIELDS_OF(CharacterStaminaFreezeSkill, c.Duration)

void CharacterStartingStrokesSkillFields(CharacterStartingStrokesSkillComponent& c, SnapshotFields& f) {
  f(c.forehandPowerBuff, c.servePowerBuff, c.numberOfStrokesActive, c.chanceActivate, c.randomCount,
    c.remainingNumberOfStrokes);
  f.Untested(c.lastCheckedOwner);  // a client hears of the opponent's strokes later
  f(c.triggered, c.lastOfficialRallyChecked, c.lastUnofficialRallyChecked);
}

void CharacterRandomBuffSkillFields(CharacterRandomBuffSkillComponent& c, SnapshotFields& f) {
  bool hasStats = c.selectedRandomBuffStats != nullptr;
  // hasStats goes last because it announces whether the ten stats follow. When reading, this call
  // replaces its value with the one from the snapshot.
  f(c.randomCount, c.lastOfficialRallyChecked, hasStats);
  // Tests the pointer and not hasStats, which a reader may just have turned to true while the
  // pointer is still null.
  RandomBuffStats s = c.selectedRandomBuffStats ? *c.selectedRandomBuffStats : RandomBuffStats();
  if (hasStats)
    f(s.servePower, s.serveAccuracy, s.forehandPower, s.forehandAccuracy, s.backhandPower, s.backhandAccuracy,
      s.volleyPower, s.volleyAccuracy, s.stamina, s.speed);
  // Stores a new object, so others that share the old stats keep them unchanged. Without stats in
  // the snapshot the pointer becomes null.
  if (f.IsReading()) c.selectedRandomBuffStats = hasStats ? std::make_shared<RandomBuffStats>(s) : nullptr;
}

// Returns a shared pointer, so the options outlive the component when it is replaced. Null means
// that the entity has no such component or that the component has no options.
std::shared_ptr<const RandomBuffAttributes> OptionsOf(const ecs::Entity& entity, uint16_t component) {
  if (!entity.Has(component)) return nullptr;
  return static_cast<CharacterRandomBuffSkillComponent*>(entity.Instance(component))->randomBuffAttributes;
}

// The skill's options never travel: whoever has them keeps them.
void ReadRandomBuffSkill(ecs::Entity& entity, uint16_t component, SnapshotFields& fields) {
  // The values are read into a spare while the entity's own component stays in place. OptionsOf
  // can therefore still fetch the options from it, which must happen before Replace. If reading
  // throws, Replace isn't reached.
  ecs::Spare<CharacterRandomBuffSkillComponent> spare(entity, component);
  *spare = {};
  CharacterRandomBuffSkillFields(*spare, fields);
  spare->randomBuffAttributes = OptionsOf(entity, component);
  spare.Replace();
}
void TakeOverRandomBuffSkill(ecs::Entity& target, uint16_t component, const ecs::Entity& source,
                             uint16_t sourceComponent) {
  // Must come before the copy, which overwrites the target's component. If the target has no
  // options, it keeps what the copy brought.
  auto options = OptionsOf(target, component);
  target.CopyComponent(component, source, sourceComponent);
  if (options)
    static_cast<CharacterRandomBuffSkillComponent*>(target.Instance(component))->randomBuffAttributes =
        options;
}

FIELDS_OF(CharacterLucky, c.Probability, c.Triggered, c.RandomCount)
FIELDS_OF(RandomSpinCount, c.TopSpinCount, c.BackSpinCount)
FIELDS_OF(CharacterCounterBuff, c.Value, c.CounterMask)

}  // namespace

std::span<const SyncRow> SkillRows() {
  // The random buff skill's row is written out because it also replaces the function for reading.
  static constexpr SyncRow rows[] = {
      ROW(CharacterCriticalBuff),
      ROW(CharacterSpinBuff),
      ROW(PendingCharacterSpinBuff),
      ROW(CharacterStaminaBuff),
      ROW(CharacterStaminaConsumption),
      ROW(CharacterStaminaFreezeSkill),
      ROW(CharacterStartingStrokesSkill),
      {SYNC_NUMBERS(CharacterRandomBuffSkill),
       &sync::Visit<CharacterRandomBuffSkillComponent, CharacterRandomBuffSkillFields>, &ReadRandomBuffSkill,
       &TakeOverRandomBuffSkill},
      ROW(CharacterLucky),
      ROW(RandomSpinCount),
      ROW(CharacterCounterBuff),
  };
  return rows;
}

}  // namespace match
