#pragma once

#include "engine/core/json.h"
#include "engine/ui/pointers.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/cards/upgrade_buttons.h"

namespace metagame {
class Deck;
}

namespace ui {

class HoldButton;
class IWalletViewController;
class UpgradeableAttributeView;

// What the popup of a card shows. Attributes are those of its own level.
struct UpgradeCardInfo {
  ItemCardInfo Card;
  int32_t MaxLevel = 1;
  ItemAttributes Upgraded, Maxed;
  std::optional<ItemAttributes> CappedByCharacter;  // as it plays in its lineup
  std::optional<ItemAttributes> Capped;  // at the level that the player looks at, which is below its own
  int32_t AvailableUpgrades = 0;         // that a proposed deck counts on
};

class UpgradeCardView : public PopupView {
 public:
  static UpgradeCardView& Create();

  core::Event<> EquipClicked;

  void SetupCard(const UpgradeCardInfo& info, float slowdownFactor);
  void SetupInfoOnlyCard(const ItemCardInfo& card, int32_t maxLevel);  // nothing can be done with it
  UpgradeButtons& Buttons() const { return *_buttons; }
  ItemCardView& Card() const { return *_cardCellView; }
  AnimatedButton& EquipButton() const { return *_equipButton; }  // not there once it is equipped

 private:
  void SetupHeader(const ItemCardInfo& card, int32_t maxLevel);
  void SetupAttributes(const UpgradeCardInfo& info, float slowdownFactor);
  void ShowMaxStats(bool shown);
  UpgradeableAttributeView& AddAttribute();

  core::Ref<Text> _rarity, _availableUpgrades;
  core::Ref<ItemCardView> _cardCellView;
  core::Ref<RectTransform> _attributeHolder;
  core::Ref<HoldButton> _seeMaxStats;
  core::Ref<UpgradeButtons> _buttons;
  core::Ref<AnimatedButton> _equipButton;
  core::Ref<Text> _equipped;
  bool _isLarge = false;
};

// A card of the player's: he equips and upgrades it, or completes its copies.
class UpgradeCardViewController : public PopupViewController<UpgradeCardView> {
 public:
  struct Options {
    std::string ItemId;
    std::shared_ptr<const metagame::Deck> Deck;  // in which it plays, or would
    std::optional<int32_t> LevelCap;             // at which the player looks at that
    int32_t AvailableUpgrades = 0;
    std::string_view Location = "Inventory";  // for the reports, with more of their keys
    json::Value More = json::Object();
  };
  UpgradeCardViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                            Options options);

  const std::string& ItemId() const { return _options.ItemId; }

  core::Event<> Equipped;  // it closes then
  core::Event<> Changed;   // its level or its copies
  core::Event<> Upgraded, BuyWithWildcardPresented;

 protected:
  void Present() override;

 private:
  void Refresh();
  CardPurchase Purchase();
  void OnEquip();
  void OnTooltipOpened();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const Options _options;
};

std::shared_ptr<UpgradeCardViewController> CreateUpgradeCardViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet,
    UpgradeCardViewController::Options options);
// Somebody else's.
std::shared_ptr<PopupViewController<UpgradeCardView>> CreateCardInfoViewController(const ItemCardInfo& card,
                                                                                   int32_t maxLevel);

}  // namespace ui
