#pragma once

#include "engine/core/tween.h"
#include "presentation/audio/gameplay_audio_collection.h"
#include "presentation/hud/skills/energy_drink_button.h"
#include "ui/framework/view_controller.h"

namespace match {
struct BoosterConfig;
struct PlayerBooster;
}  // namespace match
namespace ui {
class Image;
class Text;
}  // namespace ui

namespace presentation {

// The button to drink an energy drink. It shows how many are left, shakes when one is ready, and counts down
// to the next one.
class GameplayEnergyDrinkButtonView : public ui::RegularView {
 public:
  static GameplayEnergyDrinkButtonView& Create(core::Transform& parent);

  void Setup(bool left, std::function<void()> onPressed);
  // `progress` is the share of the cooldown that is still to come.
  void SetCooldown(float progress, float seconds, int32_t amount);
  void SetAmount(int32_t amount);
  void OnClick();

 protected:
  void Update() override;

 private:
  void ShowCooling(bool cooling);
  void Flash();
  void PlayReady();
  void Shake();
  void StopShaking();

  const GameplayAudioCollection _audioCollection;
  std::function<void()> _energyDrinkCallback;
  core::Ref<ui::Image> _base, _can, _energyDrinkGrayImage, _energyDrinkBorder, _shine, _borderBurst;
  core::Ref<ui::Text> _energyDrinkAmount, _cooldownText;
  core::Ref<core::Tween> _clickAnimation, _shaking;
  bool _inCooldown = false, _showsCooling = false, _canShake = true;
  float _localLock = 0;  // seconds during which presses are ignored
  int32_t _amount = -1, _shownSeconds = -1;
};

class GameplayEnergyDrinkButtonViewController final
    : public ui::ViewControllerImplementation<GameplayEnergyDrinkButtonView>,
      public IGameplayEnergyDrinkButtonViewController {
 public:
  GameplayEnergyDrinkButtonViewController(GameplayEnergyDrinkButtonView& view, core::Transform& screen,
                                          const match::BoosterConfig& drink);
  void Setup(const match::PlayerBooster& energyDrink, std::function<void()> consume);

  void UpdateEnergyDrinkState(float cooldownSeconds, int32_t currentAmount) override;
  void DisplayEnergyDrink() override { SetShown(true); }
  void HideEnergyDrink() override { SetShown(false); }

 private:
  void SetShown(bool shown);
  const float _cooldownSeconds;
};

}  // namespace presentation
