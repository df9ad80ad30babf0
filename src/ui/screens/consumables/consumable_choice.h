#pragma once

#include "engine/core/task.h"
#include "ui/cards/consumable_card_view.h"
#include "ui/framework/client_services.h"

namespace metagame {
class Deck;
struct PurchasePackData;
}  // namespace metagame

namespace ui {

class AnimatedButton;
class PurchaseLoadingModal;

// A string with a button for what the player can do with it: equip it, or buy some in two steps.
class MatchmakingConsumableCardView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{270, 470};  // with the button

  enum class CardClickAction : uint8_t {
    None,
    Equip,
    Buy,
    WildcardQuickBuy,
    WildcardQuickBuyConfirm,
    Confirm
  };
  struct ViewData {
    ConsumableCardInfo Card;
    bool ShowAttributes = false;
    int32_t BuyPrice = 0, BuyQuantity = 0;  // of the shop's pack; no quantity: not for sale
    bool WildcardQuickBuy = false;          // a wildcard pays for a single string
    bool Confirm = false;                   // the next click buys

    CardClickAction Action() const;
  };

  static MatchmakingConsumableCardView& Create(theme::Parent parent);

  core::Event<const std::string&, CardClickAction> Clicked;  // the item's id

  void Setup(const ViewData& data);
  void SetLoadingModal(bool isActive);

 private:
  void OnClicked();

  core::Ref<ConsumableCardView> _cardView;
  core::Ref<AnimatedButton> _actionButton;
  core::Ref<PurchaseLoadingModal> _loadingModal;
  std::string _itemId;
  CardClickAction _action = CardClickAction::None;
};

// Shows on a button what the player can do with a string.
void ShowAction(AnimatedButton& button, const MatchmakingConsumableCardView::ViewData& data);

// Returns what the player can do with a string before a match with `deck`.
MatchmakingConsumableCardView::ViewData ChoiceOfString(const Services& services, const metagame::Deck& deck,
                                                       const std::string& itemId);
// True if the player has the string or can buy it.
bool CanChooseString(const Services& services, const std::string& itemId);
// Returns all strings that the player can choose, in the shop's order.
std::vector<std::string> StringsToChoose(const Services& services);
// Returns null if the string isn't for sale.
std::shared_ptr<const metagame::PurchasePackData> PackOfString(const Services& services,
                                                               const std::string& itemId);

// Two touches buy a pack of strings: the first one asks, and `confirming` is the string that it asked about.
enum class StringTouch : uint8_t { Nothing, LacksGems, Asks, Buys };
StringTouch AdvanceStringPurchase(const Services& services, const std::string& itemId,
                                  std::string& confirming);

}  // namespace ui
