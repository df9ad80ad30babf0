#pragma once

#include "ui/framework/client_services.h"
#include "ui/kit/popup/popup.h"
#include "ui/screens/consumables/string_list.h"

namespace metagame {
class Deck;
}

namespace ui {

class IWalletViewController;

class OutOfStringsPopupView : public PopupView {
 public:
  using Card = MatchmakingConsumableCardView;
  static OutOfStringsPopupView& Create();

  core::Event<const std::string&, Card::CardClickAction> CardClicked;

  // Shows the string that ran out, and one to use instead. Either may be missing.
  void ShowChoice(const std::optional<Card::ViewData>& equipped,
                  const std::optional<Card::ViewData>& recommended);
  void SetupAll(std::span<const Card::ViewData> strings);  // can be called again if the strings have changed
  void ShowAll(bool isShown);
  void SetLoadingModal(bool isActive);

 private:
  Card& AddCard(theme::Parent parent);
  void OnShowAll() { ShowAll(true); }
  void OnCloseAll() { ShowAll(false); }

  core::Ref<Card> _equippedCard, _recommendedCard;
  core::Ref<RectTransform> _choice, _all;
  core::Ref<AnimatedButton> _showAllButton;
  core::Ref<MatchmakingEquipConsumableView> _strings;
};

// Shown before a match if the player has no strings left, to equip others or to buy some.
class OutOfStringsPopupViewController : public PopupViewController<OutOfStringsPopupView> {
 public:
  OutOfStringsPopupViewController(const Services& services, std::shared_ptr<IWalletViewController> wallet,
                                  std::string location, std::shared_ptr<const metagame::Deck> deck);

  bool HasBought() const { return _hasBought; }  // true if strings were bought and equipped

 protected:
  void Dismiss() override;

 private:
  using Card = MatchmakingConsumableCardView;
  Card::ViewData GetConsumableViewData(const std::string& itemId) const;
  std::string EquippedStringId() const;  // empty if it is the recommended one, or has no picture
  void Refresh();
  void OnCardClicked(const std::string& itemId, Card::CardClickAction action);
  core::Task<> Buy(std::string itemId);

  const Services _services;
  const std::shared_ptr<IWalletViewController> _wallet;
  const std::string _location;  // for reports
  const std::shared_ptr<const metagame::Deck> _deck;
  const std::string _recommended;
  std::string _ranOut, _confirming;
  bool _hasBought = false;
};

// Returns the string that the player would probably buy: the dearest that they can pay, or one that they
// have. Returns an empty text if none is for sale.
std::string GetRecommendedStringId(const Services& services);

std::shared_ptr<OutOfStringsPopupViewController> CreateOutOfStringsPopupViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, std::string location,
    std::shared_ptr<const metagame::Deck> deck);

}  // namespace ui
