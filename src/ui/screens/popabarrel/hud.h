/*
 * Declares the bar of a match against barrels and the controller that drives it. The match talks
 * to the controller through `IPopABarrelHUD` for time and points, while stamina goes to the view
 * itself through `IStaminaView`.
 */
#pragma once

#include "modes/pop_a_barrel/pop_a_barrel_interfaces.h"
#include "presentation/hud/gameplay_interfaces.h"
#include "ui/framework/view_controller.h"

namespace assets {
struct StringsItemAsset;
}
namespace presentation {
class GameplayEquipmentView;
class GameplayStaminaBarView;
}  // namespace presentation

namespace ui {

class Text;

// The bar on top of a match against barrels: the player's name, string, stamina and points, and the time
// left.
class PopABarrelGameplayHUDView : public RegularView, public presentation::IStaminaView {
 public:
  static PopABarrelGameplayHUDView& Create(core::Transform& parent);

  void SetupName(const std::string& playerName);
  void SetupString(const assets::StringsItemAsset& string);
  // Expects the time already split, with `seconds` below 60, as the controller does.
  void SetupTime(int32_t minutes, int32_t seconds);
  void HideStringName();  // called once the first ball comes
  void UpdateScoreXp(int32_t xp);

  void SetupHome(float maxStamina, float buffMultiplier, float rallyStamina) override;
  void SetHomeStamina(float homeStamina, float energyDrinkStamina) override;
  void SetHomeHandicap() override {}
  void SetupHomeFreeze(bool shouldPlay, bool isActive) override;
  // There is no opponent with stamina in this mode, so the calls for the away side are accepted
  // and do nothing.
  void SetupAway(float, float, float) override {}
  void SetAwayStamina(float, float) override {}
  void SetAwayHandicap() override {}
  void SetupAwayFreeze(bool, bool) override {}

 private:
  // Set by `Create`, and used without a check by the setters, so make the view only through it.
  core::Ref<Text> _timeText, _nameText, _scoreText;
  core::Ref<presentation::GameplayStaminaBarView> _stamina;
  core::Ref<presentation::GameplayEquipmentView> _string;
};

class PopABarrelGameplayHUDViewController final
    : public ViewControllerImplementation<PopABarrelGameplayHUDView>,
      public modes::IPopABarrelHUD {
 public:
  explicit PopABarrelGameplayHUDViewController(core::Transform& screen);

  void SetupTime(float seconds) override;
  void UpdateScoreXp(int32_t xp) override;

 private:
  // What is on display now; -1 means nothing yet, which can't equal a clamped time.
  int32_t _shownSeconds = -1, _shownXp = -1;
};

}  // namespace ui
