#pragma once

#include "ui/cards/card_view.h"
#include "ui/cards/item_attribute_data.h"

namespace ui {

// Where the card of a string or booster is shown. This decides which parts it has.
enum class ConsumableCardKind : uint8_t {
  DeckInternal,  // in a grid
  Attributes,    // in a grid, with the card's attributes
  Booster,
  DeckPopup,
  DeckPopupInfo,
  DeckHome,
  DeckHomeSmall,  // a slot of a deck; grey if it is empty or its item is used up
  BagOpening,
  Summary,
  TowerOfFortuneSummary,
  Profile,
  MatchLog,
  MatchMaking,
  Shop,
  ShopInner,
  TournamentBag,
};

struct ConsumableCardInfo {
  std::string Id;
  assets::SpritePromise Sprite;
  LocalizedString Name;
  ItemAttributes Attributes;
  const theme::Tone* Background = nullptr;  // null: the usual one

  int32_t Quantity = 0, QuantityCap = 0;  // 0: no cap
  bool IsConsumable = true;               // false: never used up once it is owned
  bool Unlimited = false;                 // made unlimited by operators, so it isn't used up
  bool IsEquipped = false, IsNew = false, Recommended = false;
  bool ShowQuantity = true, ShowQuantityPrefix = true;
  bool HasParticles = false;   // behind its picture
  LocalizedString AmountText;  // shown only by TowerOfFortuneSummary
};

// The card of a string or a booster, wherever one is shown.
class ConsumableCardView : public CardView {
 public:
  CLONEABLE(ConsumableCardView)
  static ConsumableCardView& Create(theme::Parent parent, core::Vector2 size = Size) {
    return CreateCard<ConsumableCardView>(parent, "ConsumableCardView", size);
  }

  void Setup(ConsumableCardKind kind, ConsumableCardInfo card);
  void SetupLockedCard(const LocalizedString& tourLabel);
  void SetupDiscount(int32_t discountValue, bool isBestValue, int32_t discountGroup) {
    _discount->SetupDiscount(discountValue, isBestValue, discountGroup);
  }
  void UpdateEquippedStatus(bool isEquipped);
  void SetAsNotNew();
  void SetAsRecommendedForOpponent();
  void TransitionEnter(float delay);
  void UpdateQuantity(int32_t quantity);

  const std::string& Id() const { return _card.Id; }

 protected:
  void Build() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  void ShowTag();
  void ShowState();
  void ShowSlot();
  void ShowAttributes();

  ConsumableCardInfo _card;
  core::Ref<CardDiscountView> _discount;
  core::Ref<Image> _attributes;
  core::Ref<Text> _noAttributes;  // shown in place of attributes
  core::Ref<CardParticles> _particles;
};

}  // namespace ui
