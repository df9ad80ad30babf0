#pragma once

#include "ui/cards/consumable_card_view.h"

namespace ui {

class AnimatedButton;

// What the player has of a string or a booster, and a button that leads to more: on the shop's shelves, and where
// wildcards pay. A touch on the card counts, too.
class ShopConsumableViewCell : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{270, 470};
  static ShopConsumableViewCell& Create(theme::Parent parent, std::string_view buttonKey = "button_buy");

  core::Event<> Clicked;

  void SetupCell(ConsumableCardKind kind, ConsumableCardInfo card);
  void SetLocked(const LocalizedString& tourLabel);  // it can still be clicked, and says why

 private:
  core::Ref<ConsumableCardView> _card;
  core::Ref<AnimatedButton> _button;
};

}  // namespace ui
