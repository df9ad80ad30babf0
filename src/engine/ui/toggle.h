#pragma once

#include "engine/ui/control.h"

namespace ui {

// On or off.
class Toggle : public Control {
 public:
  CLONEABLE(Toggle)

  core::Ref<Graphic> mark;  // shows while it is on
  core::Event<bool> Changed;

  bool IsOn() const { return _isOn; }
  void SetOn(bool on);
  void OnClick(const Pointer&) override;

 protected:
  void OnEnable() override { ShowState(); }
  void OnCloned(const core::Copies& copies) override { copies.Follow(mark); }
  virtual void ShowState();

 private:
  bool _isOn = false;
};

// Of the toggles below its object only one is on.
class ToggleGroup : public core::Behaviour {
 public:
  CLONEABLE(ToggleGroup)
  bool allowsNone = false;  // a click on the one that is on switches it off
};

}  // namespace ui
