#pragma once

#include "ui/cards/item_card_view.h"

namespace ui {

class AnimatedButton;

// Opens over a champion's card that was touched: a copy of the card, with buttons for what can be done with
// the champion. A touch beside it closes the menu.
class SelectChampionContextMenuView : public core::Behaviour {
 public:
  static SelectChampionContextMenuView& Create(theme::Parent screen);  // hidden

  core::Event<const std::string&> SelectClicked, EquipClicked;  // the champion's id
  core::Event<> Closed;

  void Setup(std::string itemId, ItemCardInfo card, const ItemCardView& clicked, bool isSelected);
  void Show() { GetObject().SetActive(true); }
  void Hide() { GetObject().SetActive(false); }

 private:
  void OnSelect() { SelectClicked(_itemId); }
  void OnEquip() { EquipClicked(_itemId); }

  core::Ref<RectTransform> _menu;
  core::Ref<ItemCardView> _cloneCard;
  core::Ref<AnimatedButton> _selectButton;
  std::string _itemId;
};

}  // namespace ui
