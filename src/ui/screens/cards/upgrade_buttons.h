#pragma once

#include "engine/core/behaviour.h"
#include "ui/cards/wildcards.h"
#include "ui/screens/cards/card_purchases.h"

namespace ui {

class AnimatedButton;
class BuyCardsToolTipView;

// The buttons for a card's next level: one upgrades the card, the other gets the copies that it still lacks.
// They do everything by themselves, and tell the player why if nothing can be done.
class UpgradeButtons : public core::Behaviour {
 public:
  // Creates a row with room for further buttons between the two. The tooltip about missing copies opens in
  // `tooltipHolder`.
  static UpgradeButtons& Create(theme::Parent parent, theme::Parent tooltipHolder, core::Vector2 tooltipAt);

  core::Event<> Upgraded, BuyWithWildcardPresented, BuyCardsTooltipOpened;

  void Setup(const Services& services, CardPurchase purchase);
  void SetUpgradeVisible(bool visible);
  AnimatedButton& Upgrade() const { return *_upgradeButton; }
  void OpenWildcards();  // like a touch on the wildcard button

  // Shows the tooltip even if gems can't be used, because tutorials explain wildcards in it.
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
