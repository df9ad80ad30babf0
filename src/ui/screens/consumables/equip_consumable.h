#pragma once

#include "ui/framework/client_services.h"
#include "ui/screens/consumables/equip_consumable_view.h"

namespace match {
struct BoosterConfig;
}
namespace metagame {
class Deck;
class ItemConfig;
}  // namespace metagame

namespace ui {

class IWalletViewController;

// What the screen offers when it is opened.
struct EquipConsumableOptions {
  std::vector<const metagame::ItemConfig*> Items;  // the racket strings to choose from
  std::shared_ptr<const metagame::Deck> Deck;      // for cards from wildcard lists; null: the active deck
  std::string Selected;                            // id of the one in the slot to fill; empty: none
  bool HasBoosters = false, HasWildcards = false;
  bool HasSlamPoints = true;          // shows the booster for slam points
  bool StartsAtStrings = true;        // scrolls to the strings when opened
  bool SkipDescriptionPopup = false;  // a touch chooses a string at once
  std::function<void(const std::string& itemId)> OnSelect = nullptr;
};

// The player's strings, boosters and wildcards: to equip them, to get more, and to spend wildcards.
class EquipConsumableViewController : public ScreenViewController<EquipConsumableView> {
 public:
  EquipConsumableViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                EquipConsumableOptions options);

 protected:
  void Present() override;

 private:
  using Card = EquipConsumableView::Card;
  void Refresh();
  std::vector<Card> Wildcards();
  std::vector<Card> Boosters();
  std::vector<Card> Strings();
  bool ShouldDisplayString(const metagame::ItemConfig& string) const;
  std::vector<const metagame::ItemConfig*> StringsForWildcards() const;

  void OnStringClicked(const std::string& itemId);
  void OnSelected(std::string itemId);
  void OnDrinkClicked();
  void OnLockedClicked(const match::BoosterConfig& booster);
  void OnWildcardClicked(const std::string& boosterId);
  void OnWildcardCapInfo();
  void OpenExchange();
  void OpenUpgradeListing(std::vector<const metagame::ItemConfig*> cards, std::string_view rarityNameKey);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  EquipConsumableOptions _options;
  std::vector<core::Connection> _observing;
};

std::shared_ptr<EquipConsumableViewController> CreateEquipConsumableViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, EquipConsumableOptions options);

}  // namespace ui
