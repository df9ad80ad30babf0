#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/enumeration.h"
#include "metagame/model/items/metagame_item_info.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

// What cards of items, champions, strings and boosters have in common.
namespace ui {

const theme::Tone& RarityTone(metagame::ItemRarity rarity);
extern const Fill LegendFill;  // behind legendary champions

// Scales a body that is laid out at `size`, so that it is as large as the card's rectangle allows.
void FitBody(core::Transform& body, core::Vector2 size, const core::Behaviour& card);

// The foot of a card: the copies owned out of those that the next level takes, or a short text.
class CardProgressBar : public core::Behaviour {
 public:
  CLONEABLE(CardProgressBar)
  static CardProgressBar& Create(Bar& bar);  // `bar` must have a text on it

  void Setup(int32_t copiesOwned, int32_t copiesNeeded, bool isMaxLevel, bool isGemUpgrade);
  void SetFillAmount(float copies, int32_t copiesNeeded);  // only moves the filling while copies are counted
  void SetLabel(const LocalizedString& text);              // shows a text on an empty bar
  void SetTone(const theme::Tone& tone);                   // fills the whole bar with this colour

  float FillAmount() const { return GetBar().value; }
  core::Vector3 LinkPosition() const;  // where the filling ends, in world space

 private:
  Bar& GetBar() const;
};

ENUM(CardBadgeType, int32_t, None, Upgrade, NewCard, PurchaseWithGems)

// A badge on a card's upper right corner.
class CardBadge : public core::Behaviour {
 public:
  CLONEABLE(CardBadge)
  static CardBadge& Create(theme::Parent card);

  void ActivateBadge(CardBadgeType type, std::string_view text = "");
  void DeactivateBadge();
  CardBadgeType Type() const { return _type; }  // the type last shown, even if the badge is hidden now

 private:
  CardBadgeType _type = CardBadgeType::None;
};

// The level of a signature move, beside a bolt.
class SignatureMoveIconView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{150, 52};
  static SignatureMoveIconView& Create(theme::Parent parent);
  // Shows a level, counted as players see it, or hides if there is none. Without `isColored` the icon is
  // grey: the move doesn't have its full effect.
  void ShowSignatureMove(std::optional<int32_t> level, bool isColored = true);
  void ShowNoSignatureMove();  // shows a dash, for comparison with somebody who has a move

 private:
  void ShowBolt(float alpha, bool isColored);
};

// A ribbon at the card's right edge, such as "NEW". A card has one at a time.
class CardTag : public core::Behaviour {
 public:
  CLONEABLE(CardTag)
  static CardTag& Create(theme::Parent card, float below);  // `below`: distance from the card's upper edge

  void Show(const LocalizedString& text, const theme::Tone& tone);
  void Show(std::string_view key, const theme::Tone& tone);
  void Hide();
};

// Small lights that fly out from behind a card's picture.
class CardParticles : public core::Behaviour {
 public:
  CLONEABLE(CardParticles)
  static CardParticles& Create(const Image& picture);  // on the picture's parent, behind the picture

 protected:
  void Update() override;
};

// Shows an offer's discount, and whether it is the best value of all. `cardDiscountGroup` sets the colour.
class CardDiscountView : public core::Behaviour {
 public:
  CLONEABLE(CardDiscountView)
  static CardDiscountView& Create(theme::Parent card);

  void SetupDiscount(int32_t discountValue, bool isBestValue, int32_t cardDiscountGroup);
  void DisableAll() { SetupDiscount(0, false, 0); }
};

}  // namespace ui
