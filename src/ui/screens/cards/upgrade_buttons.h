#pragma once

#include "engine/core/behaviour.h"
#include "ui/cards/wildcards.h"
#include "ui/screens/cards/card_purchases.h"

namespace ui {

class AnimatedButton;
class BuyCardsToolTipView;

// What can be done for a card's next level: the button of the upgrade, and one that completes its copies. They do
// all of that by themselves, and say why when nothing can be done.
class UpgradeButtons : public core::Behaviour {
 public:
  // A row, with room for others between the two. What can be done about missing copies opens over the holder.
  static UpgradeButtons& Create(theme::Parent parent, theme::Parent tooltipHolder, core::Vector2 tooltipAt);

  core::Event<> Upgraded, BuyWithWildcardPresented, BuyCardsTooltipOpened;

  void Setup(const Services& services, CardPurchase purchase);
  void SetUpgradeVisible(bool visible);
  AnimatedButton& Upgrade() const { return *_upgradeButton; }
  void OpenWildcards();  // as a touch on their button does

  // Guides explain what wildcards are for, even where gems can't be used.
  void SetForceWildcardsTooltip(bool force) { _forceWildcardsTooltip = force; }
  bool IsTooltipOpen() const;
  RectTransform& WildcardTray() const;
  RectTransform& UseWildcardsButton() const;  // in the tooltip

 private:
  void Show();
  void OnUpgrade();
  void OnWildcards();
  void OnGems();

  core::Ref<WildcardButtonView> _wildcardButton;
  core::Ref<AnimatedButton> _upgradeButton;
  core::Ref<Text> _upgradePrice;
  core::Ref<BuyCardsToolTipView> _buyCardsToolTipView;
  Services _services;
  CardPurchase _purchase;
  core::Connection _inventoryChanged;
  UpgradeCurrencyViewData _currency;
  bool _canUseGems = false, _forceWildcardsTooltip = false, _isUpgrading = false;
  enum class UpgradeState : uint8_t { Possible, LacksCopies, MaxLevel } _state{};
};

}  // namespace ui
