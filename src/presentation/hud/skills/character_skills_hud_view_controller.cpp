/*
 * Turns a player's skill attributes into icons on the view, and later passes on when those icons
 * light up or go dark. Setup sorts skills into ones that work and ones that are shown as inactive;
 * SetActive then leaves the inactive ones alone. The random buff takes its own path, since it is
 * replaced from rally to rally, with _lastOfficialRally as its only memory.
 */
#include "presentation/hud/skills/character_skills_hud_view_controller.h"

#include "match/model/random_buff_stats.h"
#include "match/simulation/config/attributes_wrapper.h"

namespace presentation {

void GameplayCharacterSkillsHUDViewController::Setup(const match::AttributesWrapper& attributes) {
  // Both the character's and the string's skills are needed, because some character skills only
  // work with a matching string. With either missing, no icon is set up.
  if (!attributes.CharacterSkills || !attributes.StringSkills) return;
  const match::CharacterSkillsAttributes& character = *attributes.CharacterSkills;
  const match::SkillsAttributes& string = *attributes.StringSkills;
  if (character.RandomBuff.Displayable()) _view->SetupRandomBuff();
  if (character.SpeedHandicapCurve.Displayable()) Setup({Type::Agility}, true);
  if (character.StartingStrokes.Displayable()) Setup({Type::Serve, Type::Forehand}, true);
  if (character.Lucky.Displayable()) Setup({Type::Lucky}, true);
  // One spin skill can give two icons, one for each direction that is configured.
  if (character.Spin.Displayable() && character.Spin.TopspinConfigured()) Setup({Type::Topspin}, true);
  if (character.Spin.Displayable() && character.Spin.BackspinConfigured()) Setup({Type::Backspin}, true);
  const bool isCritical = character.CriticalBuff.Displayable();
  if (isCritical) Setup({Type::Critical}, true);
  // The freeze icon counts as working only if the character or the string has a critical buff to
  // go with it.
  if (character.StaminaFreeze.Displayable())
    Setup({Type::StaminaFreeze}, isCritical || string.CriticalBuff.Displayable());
  if (character.Catch.LongCatch) Setup({Type::LongCatch}, string.LongCatch.Displayable());
  if (character.Catch.QuickCatch) Setup({Type::QuickCatch}, string.QuickCatch.Displayable());
  for (const match::CounterStrokeAttributes& counter : character.Counters) {
    // Counters without a HUD flag get no icon, whatever their type.
    if (!counter.HudCounter) continue;
    switch (counter.IdentifierType()) {
      using enum match::AttributeIdentifierType;
      case SCORE_BUFF_SERVE: Setup({Type::ServeCounter}, true); break;
      case SCORE_BUFF_FOREHAND: Setup({Type::ForehandCounter}, true); break;
      case SCORE_BUFF_BACKHAND: Setup({Type::BackhandCounter}, true); break;
      default: break;
    }
  }
}

void GameplayCharacterSkillsHUDViewController::Setup(Types types, bool works) {
  works ? _view->SetupSkillBuffs(types) : _view->SetupInactiveSkillBuffs(types);
}

void GameplayCharacterSkillsHUDViewController::SetActive(bool active, float delay, Types types) {
  if (!_view) return;
  // The first type speaks for the whole group, so the list must not be empty and its icons must
  // change together.
  const Type first = *types.begin();
  if (_view->IsSkillBuffInactive(first) || active == _view->IsSkillBuffActive(first)) return;
  active ? _view->ActivateSkillBuff(delay, types) : _view->ResetSkillBuff(types);
}

void GameplayCharacterSkillsHUDViewController::SetStartingStrokesActive(bool active) {
  constexpr float delay = 1;
  SetActive(active, delay, {Type::Serve, Type::Forehand});
}

void GameplayCharacterSkillsHUDViewController::ActivateRandom(const match::RandomBuffStats& stats,
                                                              int32_t officialRally) {
  // Rally 0 passes at first, as 0 > -1, and has nothing to reset. A second call for rally 0 stops
  // here, and rally 1 resets the old buff before showing its own.
  if (!_view || officialRally <= _lastOfficialRally) return;
  if (_lastOfficialRally >= 0) _view->ResetRandomBuff();
  _view->ActivateRandomBuff(stats.MainAttributeType());
  _lastOfficialRally = officialRally;
}

}  // namespace presentation
