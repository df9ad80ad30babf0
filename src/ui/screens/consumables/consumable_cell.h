#pragma once

#include "ui/cards/consumable_card_view.h"

namespace ui {

class AnimatedButton;

// A string or a booster, with the player's quantity and a button to get more. Used in the shop, and where
// wildcards are exchanged. A touch on the card counts like one on the button.
class ShopConsumableViewCell : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{270, 470};
  static ShopConsumableViewCell& Create(theme::Parent parent, std::string_view buttonKey = "button_buy");

  core::Event<> Clicked;

  void SetupCell(ConsumableCardKind kind, ConsumableCardInfo card);
  void SetLocked(const LocalizedString& tourLabel);  // still clickable, to tell the player why

 private:
  core::Ref<ConsumableCardView> _card;
  core::Ref<AnimatedButton> _button;
};

}  // namespace ui
