/*
 * Links the match's skill systems to the icons of one view. Setup reads the attributes and decides
 * which icons exist; the setters from the interface then switch them. Nearly all setters are
 * one-line calls to the private SetActive with a single type and no delay, so the rules on when a
 * switch is ignored live in one place.
 */
#pragma once

#include "match/rules/skills/gameplay_character_skills_hud_view_controller.h"
#include "presentation/hud/skills/character_skills_hud_view.h"

namespace match {
// A declaration is enough here, since the header only takes a reference.
struct AttributesWrapper;
}

namespace presentation {

// Decides which skill icons a player has, and when they light up.
class GameplayCharacterSkillsHUDViewController final : public core::Object,
                                                       public IGameplayCharacterSkillsHUDViewController {
 public:
  explicit GameplayCharacterSkillsHUDViewController(GameplayCharacterSkillsHUDView& view) : _view(&view) {}
  // Belongs before the setters, which act on icons that it has set up. The attributes are read
  // during the call and not kept.
  void Setup(const match::AttributesWrapper& attributes);

  // Only the first call for each rally counts.
  void ActivateRandom(const match::RandomBuffStats& stats, int32_t officialRally) override;
  void SetSpeedHandicapActive(bool active) override { SetActive(active, 0, {Type::Agility}); }
  void SetStartingStrokesActive(bool active) override;
  void SetLuckyActive(bool active) override { SetActive(active, 0, {Type::Lucky}); }
  void SetTopspinActive(bool active) override { SetActive(active, 0, {Type::Topspin}); }
  void SetBackspinActive(bool active) override { SetActive(active, 0, {Type::Backspin}); }
  void SetCriticalActive(bool active) override { SetActive(active, 0, {Type::Critical}); }
  void SetForehandCounterActive(bool active) override { SetActive(active, 0, {Type::ForehandCounter}); }
  void SetBackhandCounterActive(bool active) override { SetActive(active, 0, {Type::BackhandCounter}); }
  void SetServeCounterActive(bool active) override { SetActive(active, 0, {Type::ServeCounter}); }
  void SetStaminaFreezeActive(bool active) override { SetActive(active, 0, {Type::StaminaFreeze}); }
  void SetLongCatchActive(bool active) override { SetActive(active, 0, {Type::LongCatch}); }
  void SetQuickCatchActive(bool active) override { SetActive(active, 0, {Type::QuickCatch}); }

 private:
  using Type = CharacterSkillsHUDType;
  using Types = GameplayCharacterSkillsHUDView::Types;
  // With `works` false, the icons are set up as inactive and SetActive won't light them.
  void Setup(Types types, bool works);
  void SetActive(bool active, float delay, Types types);  // no-op if the first type is in that state already

  const core::Ref<GameplayCharacterSkillsHUDView> _view;
  // -1 stands for no rally yet, so that rally 0 still counts as new and no earlier buff is reset
  // for it.
  int32_t _lastOfficialRally = -1;
};

}  // namespace presentation
