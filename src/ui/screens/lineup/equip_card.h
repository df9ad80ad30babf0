#pragma once

#include "match/model/item_type.h"
#include "ui/cards/item_card_view.h"
#include "ui/framework/client_services.h"
#include "ui/kit/screen_view.h"

namespace assets {
struct Look;
}
namespace metagame {
class Deck;
class ItemConfig;
}  // namespace metagame

namespace ui {

class EquipViewCamera;
class IWalletViewController;
class ScrollView;
class UpgradeCardViewController;

// Options for a grid of cards. Those left out have no effect.
struct EquipCardOptions {
  std::vector<const metagame::ItemConfig*> Items;
  std::shared_ptr<const metagame::Deck> Deck;  // for which the cards are shown; null: the active deck
  std::string Selected;                        // the deck's current card of this type; empty: none
  std::optional<int32_t> LevelCap = {};        // the level cap chosen for the lineup
  std::string_view CategoryNameKey = {};       // empty: the name of the cards' type
  bool OwnedFirst = false;
  std::function<void(const std::string& itemId)> OnSelect = nullptr;
};

class EquipCardView : public ScreenView {
 public:
  static EquipCardView& Create();

  core::Event<> LevelCapInfoClicked;

  void SetupCardsCategory(const LocalizedString& name, int32_t owned, int32_t total);
  void ShowItem(const assets::Look& look, match::ItemType item);  // above the cards
  void SetupLevelCapMessage(std::optional<LocalizedString> message);
  ItemCardView& AddCard();
  void ShowCard(const ItemCardView& card);  // scrolls to it
  void PlayCardsPopUpAnimation(float initialDelay);

 private:
  core::Ref<Text> _categoryCompletionLabel, _levelCapMessage;
  core::Ref<RectTransform> _stage, _cardsHolder;
  core::Ref<EquipViewCamera> _camera;
  core::Ref<ScrollView> _scroll;
};

// All cards of one type. The player's own can be equipped and upgraded, the others say when they become
// available. Each champion has a deck of their own, so a touch on a champion opens the champion's page.
class EquipCardViewController : public ScreenViewController<EquipCardView> {
 public:
  EquipCardViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                          EquipCardOptions options);

  core::Event<const std::shared_ptr<UpgradeCardViewController>&> CardInfoPresented;
  core::Event<> CardInfoClosed;

  ItemCardView* GetOwnedCardCell(const std::string& itemId) const;  // null if the player lacks the card

 protected:
  void Present() override;

 private:
  const metagame::Deck& CurrentDeck() const;
  bool IsItemEquipped(const std::string& itemId) const;
  void SetupAllCards();
  void SetupOwnedCard(ItemCardView& view, const metagame::ItemConfig& item);
  void ShowItem(const std::string& itemId);
  void OnCardClicked(const metagame::ItemConfig& item);
  void OpenChampion(const metagame::ItemConfig& champion);
  void OnDismissed(ViewController& screen);
  void OnEquipped(const std::string& itemId);
  void OnLevelCapInfo();

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  EquipCardOptions _options;
  std::weak_ptr<ViewController> _championPage;
  std::map<std::string, core::Ref<ItemCardView>> _itemIdToCell;
};

std::shared_ptr<EquipCardViewController> CreateEquipCardViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, EquipCardOptions options);

}  // namespace ui
