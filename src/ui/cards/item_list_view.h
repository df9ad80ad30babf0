#pragma once

#include "ui/cards/item_card_view.h"
#include "ui/kit/collection_view.h"

namespace ui {

class AnimatedButton;

// A card in an inventory. A button unfolds over the card's lower edge. It opens the card's details, and may
// show the price of the next level.
class ItemViewCell : public core::Behaviour {
 public:
  CLONEABLE(ItemViewCell)
  static constexpr core::Vector2 Size{247.5f, 363};
  static ItemViewCell& Create(theme::Parent parent);

  core::Event<const std::string&, ItemViewCell&> ItemClicked;  // raised for equipped cards in a deck
  core::Event<const std::string&> InfoClicked;  // raised for other cards, and for the button that unfolds

  void SetupUnlocked(std::string itemId, ItemCardInfo card, bool isDeck);
  // For a card that is locked until the player reaches its tour.
  void SetupInventoryLocked(std::string itemId, ItemCardInfo card);
  void ShowUpgradeButton(int32_t softCurrencyCost, bool hasEnoughSoftCurrency);
  void HideUpgradeButton();  // shows the info button instead

  void UnfoldButtons();
  void FoldButtons();
  bool IsExpanded() const { return _isExpanded; }

 protected:
  void OnCloned(const core::Copies& copies) override;

 private:
  void Setup(ItemCardKind kind, std::string itemId, ItemCardInfo card);
  void Fold(float height, float seconds);
  void OnInfo() { InfoClicked(std::string(_itemId)); }

  std::string _itemId;
  bool _isExpanded = false;
  core::Ref<ItemCardView> _card;
  core::Ref<RectTransform> _buttons;
  core::Ref<AnimatedButton> _infoButton, _upgradeButton;
};

// Cards of one kind, under a heading that says how many of them the player has.
class ItemListView : public core::Behaviour, public ICollectionViewDelegate {
 public:
  static ItemListView& Create(theme::Parent parent);

  using CellForItemAtIndex = std::function<void(ItemViewCell& cell, int index)>;
  void Setup(const LocalizedString& name, int32_t itemsOwned, int32_t itemsCount,
             CellForItemAtIndex setupCell);

 private:
  int GetNumberOfItems(CollectionView&) override { return _itemsCount; }
  void SetupCell(CollectionView&, core::SceneObject& cell, int index) override;

  core::Ref<Text> _name, _quantity;
  core::Ref<CollectionView> _scroller;
  int32_t _itemsCount = 0;
  CellForItemAtIndex _setupCell;
};

}  // namespace ui
