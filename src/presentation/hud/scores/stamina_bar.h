#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace core {
class Tween;
}

namespace ui {
class Bar;
class Image;
class RectTransform;
}  // namespace ui

namespace presentation {

// How much stamina a player has left: green, then yellow, then red with a warning glow. Stamina that a buff
// adds shows in gold. Stamina that an energy drink restored shows in turquoise, at the end.
class GameplayStaminaBarView : public core::Behaviour {
 public:
  static constexpr float Width = 420, Height = 28;
  static GameplayStaminaBarView& Create(core::Transform& parent, bool fromRight);

  void Setup(float maxStamina, float buffMultiplier, float rallyStamina);
  void SetStamina(float stamina, float energyDrinkStamina);
  void SetRegularEffect();
  void SetHandicappedEffect();
  void SetFreezeEffect(bool shouldPlay, bool isActive);

  float MaxWithoutBuf() const { return _maxStamina / _buffMultiplier; }
  float BuffValue() const { return _maxStamina - MaxWithoutBuf(); }

 protected:
  void Update() override;

 private:
  ui::RectTransform& CreateLayer(std::string name);  // as large as the bar
  void PlayRefill();
  void Throb(bool isWanted);

  core::Ref<ui::Bar> _bar, _buff;
  core::Ref<ui::Image> _glow, _drink, _shine, _frost, _icon;
  core::Ref<core::SceneObject> _drops;
  core::Ref<core::Tween> _throbbing;
  bool _fromRight = false;
  float _maxStamina = 1, _rallyStamina = 1, _buffMultiplier = 1;
  float _own = 1;  // share of the bar without an energy drink's stamina
  enum class Warning : uint8_t { None, Medium, Low } _warning = Warning::None;
  float _warningStrength = 0, _exhaustion = 0;  // how much of the glow shows, and how red it is
  bool _awaitsRefill = false;
  float _refilled = 1;  // how much of the last drink's stamina shows already, from 0 to 1
};

}  // namespace presentation
