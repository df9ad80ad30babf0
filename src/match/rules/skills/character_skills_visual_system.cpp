/*
 * Copies the state of the players' skills to the HUD on each run, without changing the players.
 * Execute goes through every HUD entity and player and picks the home or the opponent's
 * controller, and ShowSkill finds the skill to show. Skills with a component of their own are
 * tested first, then those found only in the character's attributes. The setters are called with
 * false as well as true, so a marker goes out once its buff has been removed.
 */
#include "match/rules/skills/character_skills_visual_system.h"

#include "match/model/components/character_counter_buff_component.h"
#include "match/model/components/character_critical_buff_component.h"
#include "match/model/components/character_lucky_visual_component.h"
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_skills_hud_view_controller_component.h"
#include "match/model/components/character_speed_handicap_component.h"
#include "match/model/components/character_spin_buff_component.h"
#include "match/model/components/character_stamina_freeze_visual_component.h"
#include "match/model/components/character_starting_strokes_skill_component.h"
#include "match/model/components/gameplay_attributes_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/model/game_matcher.h"
#include "match/model/spin_type.h"
#include "match/rules/skills/gameplay_character_skills_hud_view_controller.h"
#include "match/simulation/config/gameplay_attributes.h"
#include "match/simulation/systems/add_system.h"

namespace match {

using M = GameMatcher;

namespace {

void ShowSpin(const GameEntity& player, presentation::IGameplayCharacterSkillsHUDViewController& hud) {
  // Without a buff the type is None, so both markers are switched off; with one, at most one of
  // them is on.
  const SpinType spin = player.hasCharacterSpinBuff() ? player.characterSpinBuff().Type : SpinType::None;
  hud.SetTopspinActive(spin == SpinType::Topspin);
  hud.SetBackspinActive(spin == SpinType::Backspin);
}

void ShowCounter(const GameEntity& player, presentation::IGameplayCharacterSkillsHUDViewController& hud) {
  const bool isOn = player.hasCharacterCounterBuff() && player.characterCounterBuff().Value > 0;
  // A missing buff or a value of 0 gives the mask None. The three setters run regardless, so
  // markers of an earlier counter do not stay lit.
  const StrokeType mask = isOn ? player.characterCounterBuff().CounterMask : StrokeType::None;
  hud.SetForehandCounterActive(IsForehand(mask));
  hud.SetBackhandCounterActive(IsBackhand(mask));
  hud.SetServeCounterActive(IsService(mask));
}

void ShowSkill(const GameEntity& player, presentation::IGameplayCharacterSkillsHUDViewController& hud) {
  // The order of these tests sets the priority, since each branch returns: a character with a
  // random buff and a stamina freeze shows the random buff. While no stats have been drawn, this
  // branch is skipped and the later skills get their turn.
  if (player.hasCharacterRandomBuffSkill() && player.characterRandomBuffSkill().selectedRandomBuffStats) {
    const CharacterRandomBuffSkillComponent& skill = player.characterRandomBuffSkill();
    return hud.ActivateRandom(*skill.selectedRandomBuffStats, skill.lastOfficialRallyChecked);
  }
  // The handicap shows at or below the threshold: with ActiveSince at 0.3, a stamina ratio of 0.25
  // turns it on and 0.5 turns it off.
  if (player.hasStamina() && player.hasCharacterSpeedHandicap())
    return hud.SetSpeedHandicapActive(player.stamina().GetCurrentRatio() <=
                                      player.characterSpeedHandicap().attributes->ActiveSince);
  if (player.hasCharacterStartingStrokesSkill())
    return hud.SetStartingStrokesActive(player.characterStartingStrokesSkill().triggered);
  if (player.hasCharacterStaminaFreezeVisual())
    return hud.SetStaminaFreezeActive(player.characterStaminaFreezeVisual().Active);
  // The first component tells that the character has the skill, the second whether it is at work.
  // A missing visual component therefore means off, and no later skill is tried.
  if (player.hasCharacterLucky())
    return hud.SetLuckyActive(player.hasCharacterLuckyVisual() && player.characterLuckyVisual().Active);
  if (player.hasCharacterSpinSkill()) return ShowSpin(player, hud);
  // The buff is given when the player is due to receive, before the stroke, so the marker also
  // waits for the stroke itself.
  if (player.hasCharacterCriticalSkill())
    return hud.SetCriticalActive(player.hasStroking() && player.hasCharacterCriticalBuff() &&
                                 player.characterCriticalBuff().Value > 1);

  // Counters and catches are read from the attributes, so a player without these shows nothing
  // further.
  if (!player.hasGameplayAttributes()) return;
  const CharacterSkillsAttributes& skills =
      player.gameplayAttributes().CharacterAttributes->CharacterSkillsAttributes();
  // One counter with HudCounter is enough to take this branch, and the catches below are then not
  // shown.
  if (std::ranges::any_of(skills.Counters, &CounterStrokeAttributes::HudCounter))
    return ShowCounter(player, hud);
  // These two do not return, so a character with both catches can show both. Like the critical
  // marker, they wait for the stroke although the catch is given earlier.
  if (skills.Catch.LongCatch) hud.SetLongCatchActive(player.isLongCatchBoost() && player.hasStroking());
  if (skills.Catch.QuickCatch) hud.SetQuickCatchActive(player.hasQuickCatch() && player.hasStroking());
}

}  // namespace

CharacterSkillsVisualSystem::CharacterSkillsVisualSystem(Contexts& contexts)
    : _huds(contexts.game.GetGroup(M::CharacterSkillsHUDViewController)),
      _players(contexts.game.GetGroup(M::AllOf(M::Player, M::Team))) {}

void CharacterSkillsVisualSystem::Execute() {
  // Where no entity carries the HUD controllers, nothing is done.
  for (const GameEntity& entity : _huds) {
    const CharacterSkillsHUDViewControllerComponent& huds = entity.characterSkillsHUDViewController();
    for (const GameEntity& player : _players)
      ShowSkill(player, player.isHomeTeam() ? *huds.CharacterSkillsHUDViewControllerPlayer
                                            : *huds.CharacterSkillsHUDViewControllerOpponent);
  }
}

void RegisterCharacterSkillsVisualSystem(SystemRegistry& registry) {
  AddSystem<CharacterSkillsVisualSystem>(registry);
}

}  // namespace match
