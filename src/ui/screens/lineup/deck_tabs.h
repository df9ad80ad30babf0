#pragma once

#include "engine/core/event.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

// A tab for each of a champion's decks, with the deck's number. One is selected; some may still be locked.
class DeckTabBar : public core::Behaviour {
 public:
  static DeckTabBar& Create(theme::Parent parent);

  core::Event<int32_t> Clicked;  // the index of another deck
  core::Event<> LockedClicked;

  void Setup(int32_t unlocked, int32_t locked, int32_t selected);

 private:
  void OnClick(int32_t index);

  std::vector<core::Ref<Image>> _tabs;
  int32_t _unlocked = 0, _selected = 0;
};

// A golden button with a deck's power. A touch shows the details.
class DeckPowerButton : public AnimatedButton {
 public:
  static constexpr core::Vector2 Size{300, 96};
  static DeckPowerButton& Create(theme::Parent parent);

  void SetPower(int32_t power, std::optional<int32_t> cappedPower = {});

 private:
  core::Ref<Text> _power;
  core::Ref<Image> _chart;
};

// Switches between the two forms of a champion. Call Setup again once the form has changed.
class FormToggleView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{341, 88};
  static FormToggleView& Create(theme::Parent parent);

  core::Event<> Toggled;  // the player touched the other form

  void Setup(const LocalizedString& primary, const LocalizedString& secondary, bool secondaryActive);
  void SetInteractable(bool interactable);

 private:
  void OnSide(bool secondary);
  void ShowState(bool animated);

  core::Ref<Image> _knob;
  std::array<core::Ref<Text>, 2> _labels;
  bool _secondaryActive = false, _initialized = false;
};

}  // namespace ui
