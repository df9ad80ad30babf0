#pragma once

#include "ui/kit/popup/popup.h"
#include "ui/screens/consumables/string_list.h"

namespace ui {

using StringChoice = MatchmakingConsumableCardView::ViewData;
using StringAction = MatchmakingConsumableCardView::CardClickAction;

// A short description of a string, and a button for what the player can do with it.
class StringChoiceView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{410, 236};
  static StringChoiceView& Create(theme::Parent parent);

  core::Event<const std::string&, StringAction> Clicked;  // the item's id

  void Setup(const StringChoice& string, bool isForThisOpponent);

 private:
  void OnClicked() { Clicked(std::string(_itemId), _action); }

  core::Ref<Image> _icon, _inUse, _mark;
  core::Ref<Text> _name, _skill;
  core::Ref<AnimatedButton> _button;
  core::Connection _picture;
  std::string _itemId;
  StringAction _action = StringAction::None;
};

// The string that suits the opponent, the one in use, and a button that leads to all others.
class MatchStringsView : public core::Behaviour {
 public:
  static MatchStringsView& Create(theme::Parent place);

  core::Event<const std::string&, StringAction> CardClicked;
  core::Event<> AllClicked;

  void Setup(const std::optional<StringChoice>& recommended, bool isForThisOpponent,
             const std::optional<StringChoice>& equipped);

 private:
  core::Ref<StringChoiceView> _recommended, _equipped;
};

// All strings that the player has or can buy.
class EquipStringPopupView : public PopupView {
 public:
  static EquipStringPopupView& Create();

  MatchmakingEquipConsumableView& Strings() const { return *_strings; }
  void TimerUpdate(float secondsLeft, float share);  // until the match starts

 private:
  core::Ref<MatchmakingEquipConsumableView> _strings;
  core::Ref<Bar> _timer;
  core::Ref<Text> _labelMessage;
};

}  // namespace ui
