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

// As large as the card's rectangle allows, for a body laid out in a size of its own.
void FitBody(core::Transform& body, core::Vector2 size, const core::Behaviour& card);

// The foot of a card: copies owned of those that the next level takes, or a few words.
class CardProgressBar : public core::Behaviour {
 public:
  CLONEABLE(CardProgressBar)
  static CardProgressBar& Create(Bar& bar);  // with a text on it

  void Setup(int32_t copiesOwned, int32_t copiesNeeded, bool isMaxLevel, bool isGemUpgrade);
  void SetFillAmount(float copies, int32_t copiesNeeded);  // alone, while copies are being counted
  void SetLabel(const LocalizedString& text);              // on an empty bar
  void SetTone(const theme::Tone& tone);                   // all over it

  float FillAmount() const { return GetBar().value; }
  core::Vector3 LinkPosition() const;  // in the world: where the filling ends

 private:
  Bar& GetBar() const;
};

ENUM(CardBadgeType, int32_t, None, Upgrade, NewCard, PurchaseWithGems)

// On a card's upper right corner.
class CardBadge : public core::Behaviour {
 public:
  CLONEABLE(CardBadge)
  static CardBadge& Create(theme::Parent card);

  void ActivateBadge(CardBadgeType type, std::string_view text = "");
  void DeactivateBadge();
  CardBadgeType Type() const { return _type; }  // the last one, if it is hidden

 private:
  CardBadgeType _type = CardBadgeType::None;
};

// The level of a signature move, beside a bolt.
class SignatureMoveIconView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{150, 52};
  static SignatureMoveIconView& Create(theme::Parent parent);
  // As players count them; without one it hides. In grey the move doesn't do all that it could.
  void ShowSignatureMove(std::optional<int32_t> level, bool isColored = true);
  void ShowNoSignatureMove();  // beside somebody who has one

 private:
  void ShowBolt(float alpha, bool isColored);
};

// A ribbon that comes in from the card's right edge: "NEW". One at a time.
class CardTag : public core::Behaviour {
 public:
  CLONEABLE(CardTag)
  static CardTag& Create(theme::Parent card, float below);  // the card's upper edge

  void Show(const LocalizedString& text, const theme::Tone& tone);
  void Show(std::string_view key, const theme::Tone& tone);
  void Hide();
};

// Small lights that fly out from behind a card's picture.
class CardParticles : public core::Behaviour {
 public:
  CLONEABLE(CardParticles)
  static CardParticles& Create(const Image& picture);  // as large as what that lies on

 protected:
  void Update() override;
};

// How much cheaper this is, and whether it is the best choice of all. The group is the offer's colour.
class CardDiscountView : public core::Behaviour {
 public:
  CLONEABLE(CardDiscountView)
  static CardDiscountView& Create(theme::Parent card);

  void SetupDiscount(int32_t discountValue, bool isBestValue, int32_t cardDiscountGroup);
  void DisableAll() { SetupDiscount(0, false, 0); }
};

}  // namespace ui
