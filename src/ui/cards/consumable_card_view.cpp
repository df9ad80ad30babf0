/*
 * Fills one card according to where it is shown. Setup looks up the parts for its kind in a table,
 * keeps the card's data in _card, resets the picture and then shows the name, tag, attributes and
 * foot that the kind has. Calls such as UpdateQuantity and UpdateEquippedStatus change _card and
 * redraw one part from it, so they belong after Setup. Setup also clears the discount, so
 * SetupDiscount must follow it.
 */
#include "ui/cards/consumable_card_view.h"

#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/core/tween.h"
#include "engine/ui/layout.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/wildcards.h"
#include "ui/kit/localization/localizer.h"

namespace ui {

using theme::Tone;

namespace {

// What the card's foot shows. State: the quantity, or infinity for items that aren't used up.
enum class ConsumableFoot : uint8_t { None, State, Slot, Quantity, Earned, Amount };

struct ConsumableParts {
  ConsumableCardKind kind;
  bool name, tags, attributes;
  ConsumableFoot foot;
};
// Finds the row by its kind, not by its position, so the order of rows is free. The result of the
// search is dereferenced unchecked: a new ConsumableCardKind needs a row here. The table is static
// because the function returns a reference into it.
const ConsumableParts& PartsOf(ConsumableCardKind kind) {
  using enum ConsumableCardKind;
  using Foot = ConsumableFoot;
  constexpr bool yes = true, no = false;
  static constexpr ConsumableParts kinds[] = {
      // name, tags, attributes
      {DeckInternal, yes, yes, no, Foot::State}, {Attributes, yes, yes, yes, Foot::State},
      {Booster, yes, yes, no, Foot::Quantity},   {DeckPopup, no, yes, no, Foot::State},
      {DeckPopupInfo, no, no, no, Foot::None},   {DeckHome, yes, no, no, Foot::State},
      {DeckHomeSmall, no, no, no, Foot::Slot},   {BagOpening, no, no, no, Foot::None},
      {Summary, yes, no, no, Foot::Earned},      {TowerOfFortuneSummary, no, no, no, Foot::Amount},
      {Profile, yes, no, no, Foot::None},        {MatchLog, no, no, no, Foot::None},
      {MatchMaking, yes, yes, no, Foot::State},  {Shop, yes, no, no, Foot::Quantity},
      {ShopInner, no, no, no, Foot::None},       {TournamentBag, yes, no, no, Foot::Quantity},
  };
  return *std::ranges::find(kinds, kind, &ConsumableParts::kind);
}

}  // namespace

// The base class builds first, because Tag, Frame and Picture are used as parents here. The final
// Reset leaves a blank card until Setup is called.
void ConsumableCardView::Build() {
  CardView::Build();
  theme::RectOf(Tag()).SetOffset({8, 20});  // on the card's edge, so that the tag doesn't cover the picture
  _attributes = &theme::CreatePanel(Frame(), {}, Surface(theme::Night.WithAlpha(0.45f)));
  _attributes->takesTouches = false;
  _attributes->GetObject().Add<Row>(StackStyle{.spacing = 12});
  for (int i = 0; i < 4; ++i) CreateAttributeIcon(*_attributes, 56);
  _noAttributes = &theme::CreateText(*_attributes, "", theme::Strong(core::Color::White, 36));
  _particles = &CardParticles::Create(Picture());
  _discount = &CardDiscountView::Create(Frame());
  Reset(nullptr, Tone::Common.Fill());
}

// A Ref set in Build points at a child of the card it was built for. A new Ref of that sort needs
// a line here, so that a copy works with its own children.
void ConsumableCardView::OnCloned(const core::Copies& copies) {
  CardView::OnCloned(copies);
  copies.Follow(_discount);
  copies.Follow(_attributes);
  copies.Follow(_noAttributes);
  copies.Follow(_particles);
}

void ConsumableCardView::Setup(ConsumableCardKind kind, ConsumableCardInfo card) {
  using enum ConsumableCardKind;
  const ConsumableParts& parts = PartsOf(kind);
  _card = std::move(card);
  // A background given with the card wins over the one for its kind. Without it, DeckHome gets
  // Stamina, Booster gets Epic and the other kinds get Common.
  Reset(_card.Sprite, (_card.Background   ? *_card.Background
                       : kind == DeckHome ? Tone::Stamina
                       : kind == Booster  ? Tone::Epic
                                          : Tone::Common)
                          .Fill());
  // A card can be set up again for another item, so parts left from the previous one are hidden
  // before the new ones are shown.
  _discount->DisableAll();
  _attributes->GetObject().SetActive(false);
  _particles->GetObject().SetActive(_card.HasParticles);
  if (parts.name) ShowName(_card.Name);
  if (parts.tags) ShowTag();
  if (parts.attributes && _card.IsConsumable) ShowAttributes();
  switch (parts.foot) {
    case ConsumableFoot::None: break;
    case ConsumableFoot::State: ShowState(); break;
    case ConsumableFoot::Slot: ShowSlot(); break;
    case ConsumableFoot::Quantity: UpdateQuantity(_card.Quantity); break;
    case ConsumableFoot::Earned:
      ShowFoot(
          LocalizedString((_card.ShowQuantityPrefix ? "+" : "") + core::FormatNumber(_card.Quantity, "N0")));
      break;
    case ConsumableFoot::Amount: ShowFoot(_card.AmountText); break;
  }
  Arrange(_attributes.Get(), 70);
}

// One tag fits, so the order of the checks is the priority: equipped, then recommended, then new.
// An equipped consumable with quantity 0 gets the red tag, unless it is unlimited.
void ConsumableCardView::ShowTag() {
  if (_card.IsEquipped) {
    const bool isUsedUp = _card.IsConsumable && !_card.Unlimited && _card.Quantity < 1;
    return Tag().Show("card_equipped_tag", isUsedUp ? Tone::Red : Tone::Green);
  }
  if (_card.Recommended) return Tag().Show("label_recommended_string", Tone::Orange);
  if (_card.IsNew) return Tag().Show("card_new_tag", Tone::Red);
  Tag().Hide();
}

// An equipped item with quantity 5 shows "X5". With quantity 0 it is grey and shows "-", while an
// unlimited one stays in colour and shows infinity. The greying comes before the ShowQuantity
// check, so it also applies to slots without a foot.
void ConsumableCardView::ShowSlot() {
  if (!_card.IsEquipped || (!_card.Unlimited && _card.Quantity <= 0)) GreyOut();
  if (!_card.ShowQuantity) return;
  if (_card.Unlimited) return ShowState();
  ShowFoot(LocalizedString(_card.Quantity > 0 ? "X" + core::FormatNumber(_card.Quantity, "N0") : "-"));
}

void ConsumableCardView::ShowState() {
  // An item that isn't consumable shows infinity once at least one is owned. With quantity 0 it
  // falls through to the plain quantity below. The gold tone is kept for unlimited items.
  if (_card.Unlimited || (!_card.IsConsumable && _card.Quantity >= 1)) {
    ShowFoot(LocalizedString("<sprite name=\"infinity\">"));
    if (_card.Unlimited) Progress().SetTone(Tone::Gold);
    return;
  }
  UpdateQuantity(_card.Quantity);
  if (_card.IsEquipped && _card.Quantity < 1) Progress().SetTone(Tone::Red);
}

// Stores the quantity too, so that a later ShowTag judges a used-up item by the new number. A
// negative quantity gets no "X".
void ConsumableCardView::UpdateQuantity(int32_t quantity) {
  _card.Quantity = quantity;
  const bool hasPrefix = _card.ShowQuantityPrefix && quantity >= 0;
  ShowFoot(LocalizedString(FormatWildcardCap(quantity, _card.QuantityCap, hasPrefix ? "X" : "")));
}

void ConsumableCardView::ShowAttributes() {
  // The panel also holds the text for "no attributes", which has no Image. It is skipped without
  // advancing `i`, so icon and attribute indices stay in step. With two attributes, icons 0 and 1
  // are shown and 2 and 3 are hidden. Build makes four icons, which is the most that can appear.
  for (size_t i = 0; core::Transform & child : _attributes->GetTransform().Children()) {
    Image* const icon = child.GetObject().Get<Image>();
    if (!icon) continue;
    const bool shown = i < _card.Attributes.size();
    child.GetObject().SetActive(shown);
    if (shown) ShowAttribute(*icon, _card.Attributes[i]);
    ++i;
  }
  Localizer::ApplyLocalization(_noAttributes.Get(), "no_buff_label");
  _noAttributes->GetObject().SetActive(_card.Attributes.empty());
  _attributes->GetObject().SetActive(true);
}

// Replaces the foot chosen by Setup with the label, then arranges the card again because its foot
// has changed.
void ConsumableCardView::SetupLockedCard(const LocalizedString& tourLabel) {
  ShowLocked();
  ShowFoot(tourLabel);
  Arrange(_attributes.Get(), 70);
}

void ConsumableCardView::UpdateEquippedStatus(bool isEquipped) {
  _card.IsEquipped = isEquipped;
  ShowTag();
}
void ConsumableCardView::SetAsNotNew() {
  _card.IsNew = false;
  ShowTag();
}
// Sets the tag directly and leaves _card alone, so the next ShowTag, for instance from
// UpdateEquippedStatus, replaces it.
void ConsumableCardView::SetAsRecommendedForOpponent() {
  Tag().Show("recommended_based_on_opponent", Tone::Orange);
}

// Tweens still running are stopped first, or they would compete for the scale. The scale is set to
// zero at once, which keeps the card invisible during the delay. OutBack grows it slightly past
// full size before it settles.
void ConsumableCardView::TransitionEnter(float delay) {
  core::Tween::KillAll(GetTransform());
  GetTransform().SetLocalScale(core::Vector3::Zero);
  core::TweenLocalScale(GetTransform(), core::Vector3::One, 0.22f).Delayed(delay).Eased(core::Ease::OutBack);
}

}  // namespace ui
