#pragma once

#include "engine/core/json.h"
#include "engine/ui/pointers.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/cards/upgrade_buttons.h"

namespace metagame {
class Deck;
class ItemConfig;
}  // namespace metagame

namespace ui {

class HoldButton;
class IWalletViewController;
class UpgradeableAttributeView;

// What a card's popup shows. `Card` has the attributes of the card's current level.
struct UpgradeCardInfo {
  ItemCardInfo Card;
  int32_t MaxLevel = 1;
  ItemAttributes Upgraded, Maxed;
  std::optional<ItemAttributes> CappedByCharacter;  // at the champion's level cap, if the card exceeds it
  std::optional<ItemAttributes> Capped;  // at the chosen level cap, if that is below the card's level
  int32_t AvailableUpgrades = 0;         // upgrades that a recommended lineup assumes; 0: not shown
};

class UpgradeCardView : public PopupView {
 public:
  static UpgradeCardView& Create();

  core::Event<> EquipClicked;

  void SetupCard(const UpgradeCardInfo& info, float slowdownFactor);
  // Shows a card without any buttons. `maxed` are its attributes at the highest level.
  void SetupInfoOnlyCard(const ItemCardInfo& card, int32_t maxLevel, const ItemAttributes& maxed);
  UpgradeButtons& Buttons() const { return *_buttons; }
  ItemCardView& Card() const { return *_cardCellView; }
  AnimatedButton& EquipButton() const { return *_equipButton; }  // hidden if the card is equipped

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

// One of the player's cards. The player can equip it, upgrade it, or buy missing copies.
class UpgradeCardViewController : public PopupViewController<UpgradeCardView> {
 public:
  struct Options {
    std::string ItemId;
    std::shared_ptr<const metagame::Deck> Deck;  // the deck for which the card is shown
    std::optional<int32_t> LevelCap;             // the level cap chosen for that deck
    int32_t RecommendedLevel = 0;                // that a recommended lineup assumes; 0: none
    std::string_view Location = "Inventory";     // Location and More are only reported
    json::Value More = json::Object();
  };
  UpgradeCardViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                            Options options);

  const std::string& ItemId() const { return _options.ItemId; }

  core::Event<> Equipped;  // the popup then closes
  core::Event<> Changed;   // the card's level or copies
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
// Shows a card without any buttons, such as another player's.
std::shared_ptr<PopupViewController<UpgradeCardView>> CreateCardInfoViewController(
    const Services& services, const ItemCardInfo& card, const metagame::ItemConfig& item);

}  // namespace ui
