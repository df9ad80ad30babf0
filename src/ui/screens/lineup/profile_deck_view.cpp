/*
 * Shows a deck as a grid in which the string has two possible forms: a whole card, or a tile
 * stacked with a second tile for a booster or wildcards. Create makes both forms, and
 * SetupBoosterConfig decides which is active. That choice has to be made before the deck is
 * filled, because the setup methods write only to the form in use. Clicks on either form end in
 * the same CardClicked event, and the accessors for badge and transform follow the same choice.
 */
#include "ui/screens/lineup/profile_deck_view.h"

#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/core/scene_object.h"
#include "engine/ui/layout.h"
#include "metagame/model/items/deck.h"
#include "metagame/model/items/deck_orders.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localizer.h"
#include "ui/screens/cards/player_cards.h"

namespace ui {

using core::Vector2;
using core::Vector3;
using metagame::ItemType;
using theme::Tone;

namespace {

// Four cards and three gaps make 4 * 246 + 3 * 20.3 = 1044.9, and two rows make 2 * 336 + 20 =
// 692, which is ProfileDeckView::Size. Change them together.
constexpr Vector2 kCard{246, 336}, kTile{246, 158}, kSpacing{20.3f, 20};

}  // namespace

DeckTileView& DeckTileView::Create(theme::Parent parent, std::string name, const Tone& tone) {
  Image& tile = theme::CreatePanel(
      parent, kTile, Surface(tone.Fill(), 24).Border(5).Shadow(8, 6, theme::Shade.WithAlpha(0.4f)));
  tile.GetObject().name = std::move(name);
  auto& view = tile.GetObject().Add<DeckTileView>();
  tile.GetObject().Add<AnimatedButton>().Clicked.Add<&DeckTileView::Clicked>(&view);
  view._icon = &theme::CreateIcon(tile, "", 112);
  theme::Lettering amount = theme::Caption(Tone::Player, 46).At(Align::Right);
  amount.style.leastScale = 0.5f;
  view._amount = &theme::CreateText(tile, "", amount);
  // Leaves 246 - 128 - 20 = 98 for the amount, beside the icon; longer numbers shrink, down to
  // half size.
  view._amount->GetRect().Fill(128, 0, 20, 0);
  view._badge = &CardBadge::Create(tile);
  return view;
}

void DeckTileView::Setup(const ConsumableCardInfo& card, bool isInUse) {
  // Unlimited wins over the quantity: such a card is never used up, even at 0. A limited one shows
  // "X12" for 12, and "-" in grey for 0 or less.
  const bool isUsedUp = !card.Unlimited && card.Quantity <= 0;
  theme::Place(*_icon, {card.ShowQuantity ? -47.f : 0.f, 0}, {112, 112});
  _icon->color = isUsedUp || !isInUse ? core::Color(0.45f, 0.48f, 0.55f) : core::Color::White;
  // Drops a load still under way for the previous card, whose sprite could otherwise arrive late
  // and replace the new one. If the card has no sprite, the icon keeps its last one.
  _loading = {};
  if (card.Sprite)
    _loading = card.Sprite->ApplyToCallback([icon = _icon](const std::shared_ptr<Sprite>& loaded) {
      if (icon) icon->sprite = loaded;
    });
  _amount->GetObject().SetActive(card.ShowQuantity);
  Localizer::ApplyLocalization(_amount.Get(),
                               LocalizedString(card.Unlimited ? "<sprite name=\"infinity\">"
                                               : isUsedUp     ? "-"
                                                          : "X" + core::FormatNumber(card.Quantity, "N0")));
}

void DeckTileView::SetupIcon(std::string_view icon) {
  // A card's sprite that is still loading would later overwrite this icon.
  _loading = {};
  _icon->sprite = Sprites::Find(icon);
  _icon->color = core::Color::White;
  theme::Place(*_icon, {}, {124, 124});
  _amount->GetObject().SetActive(false);
}

ProfileDeckView& ProfileDeckView::Create(theme::Parent parent) {
  RectTransform& rect = RectTransform::Create("ProfileDeckView", &parent.transform);
  rect.SetSize(Size);
  rect.GetObject().Add<Grid>(GridStyle{.columns = 4, .cell = kCard, .spacing = kSpacing});
  auto& view = rect.GetObject().Add<ProfileDeckView>();
  for (const ItemType type : metagame::DeckLegacyOrder) {
    // The string isn't in _cards, so GetItemCardByType throws for it; its card and tile are made
    // below.
    if (type == ItemType::STRING) continue;
    ItemCardView& card = ItemCardView::Create(rect, kCard);
    card.GetObject().name = core::Name(type);
    view._cards[type] = &card;
  }
  view._stringCard = &ConsumableCardView::Create(rect, kCard);
  view._stringCard->GetObject().name = core::Name(ItemType::STRING);

  view._tiles = &RectTransform::Create("Tiles", &rect);
  // The gap is 336 - 2 * 158 = 20, so that two tiles are exactly as high as a card.
  view._tiles->GetObject().Add<Column>(StackStyle{.spacing = kCard.y - 2 * kTile.y});
  view._stringTile =
      &DeckTileView::Create(*view._tiles, std::string(core::Name(ItemType::STRING)), Tone::Blue);
  view._stringTile->Own(view._stringTile->Clicked.Add([&view] { view.CardClicked(ItemType::STRING); }));
  view._boosterTile = &DeckTileView::Create(*view._tiles, "Booster", Tone::Epic);
  view._boosterTile->Own(view._boosterTile->Clicked.Add([&view] {
    // Checked at the time of the click, so a later SetupBoosterConfig changes what the tile does
    // without connecting it again.
    if (view._useInventoryTile) return view.InventoryClicked();
    view.BoosterClicked(view._boosterType);
  }));
  view.SetupBoosterConfig(false, false);
  return view;
}

void ProfileDeckView::SetupBoosterConfig(bool boostersEnabled, bool useInventoryTile) {
  _useInventoryTile = useInventoryTile;
  // The inventory tile needs the tiles as well, so it turns them on even when boosters are
  // disabled. From here on, _boostersEnabled means that tiles replace the string's card.
  _boostersEnabled = boostersEnabled || useInventoryTile;
  _tiles->GetObject().SetActive(_boostersEnabled);
  _stringCard->GetObject().SetActive(!_boostersEnabled);
}

void ProfileDeckView::SetupAsPlayersOwn(const configuration::RemoteConfiguration& remote) {
  SetupShowConsumableCardAttributes(remote.ShowStringSkillsInConsumableCard);
  SetupBoosterConfig(remote.BoostersConfiguration.Enabled, /*useInventoryTile=*/true);
  SetDeckOrder(remote.BoostersConfiguration.StringsToLeft ? std::span(metagame::DeckNewOrder)
                                                          : std::span(metagame::DeckLegacyOrder));
}

// Moves each listed card to the end in turn, which leaves them in the listed order. Types missing
// from the list would end up in front, so it should name each one.
void ProfileDeckView::SetDeckOrder(std::span<const ItemType> deckOrder) {
  for (const ItemType type : deckOrder) {
    if (type != ItemType::STRING) {
      GetItemCardByType(type).GetTransform().SetAsLast();
      continue;
    }
    // Both forms of the string move together, so the order holds whichever is active.
    _tiles->SetAsLast();
    _stringCard->GetTransform().SetAsLast();
  }
}

void ProfileDeckView::Setup(const Services& services, const metagame::Deck& deck, ItemCardKind kind) {
  const ConsumableCardKind stringKind = kind == ItemCardKind::Profile    ? ConsumableCardKind::Profile
                                        : kind == ItemCardKind::MatchLog ? ConsumableCardKind::MatchLog
                                                                         : ConsumableCardKind::DeckHome;
  for (const auto& [type, owned] : deck.Items) {
    // A type without an item is skipped, and its card keeps what it showed before.
    if (!deck.HasItemEquipped(type)) continue;
    if (type == ItemType::STRING)
      SetupConsumableCard(stringKind, StringOf(services, *owned));
    else
      SetupCard(type, kind, DeckCard(services, deck, type));
  }
}

void ProfileDeckView::SetupCard(ItemType type, ItemCardKind kind, ItemCardInfo card) {
  ItemCardView& view = GetItemCardByType(type);
  view.Setup(kind, std::move(card));
  view.SetupClickCallback([this, type] { CardClicked(type); });
}

void ProfileDeckView::SetupConsumableCard(ConsumableCardKind kind, ConsumableCardInfo card) {
  // The tile has no kinds, and its click was connected in Create, so neither `kind` nor a callback
  // is needed.
  if (_boostersEnabled) return _stringTile->Setup(card);
  _stringCard->Setup(_showStringAttributes ? ConsumableCardKind::Attributes : kind, std::move(card));
  _stringCard->SetupClickCallback([this] { CardClicked(ItemType::STRING); });
}

void ProfileDeckView::SetupBoosterCard(match::BoosterType type, const ConsumableCardInfo& card) {
  // Wildcards use the same tile, so a booster mustn't overwrite them. SetupInventoryTile has the
  // opposite check.
  if (_useInventoryTile) return;
  _boosterType = type;
  _boosterTile->Setup(card, card.IsEquipped);
}

void ProfileDeckView::SetupInventoryTile(int32_t wildcardCount) {
  if (!_useInventoryTile) return;
  _boosterTile->SetupIcon("wildcard");
  if (wildcardCount >= 1)
    _boosterTile->Badge().ActivateBadge(CardBadgeType::NewCard, "!");
  else
    _boosterTile->Badge().DeactivateBadge();
}

void ProfileDeckView::ApplyDeckCap(std::optional<int32_t> levelCap) {
  // Leaves out the string, which isn't in _cards.
  for (const auto& [type, card] : _cards) card->SetupCardCap(levelCap);
}

void ProfileDeckView::PlayPopUpAnimation(float delay) {
  for (size_t place = 0; core::Transform & card : GetTransform().Children()) {
    // Of the string's two forms, the hidden one must not count as a place, or the cards after it
    // would start too late.
    if (!card.GetObject().IsActiveSelf()) continue;
    core::Tween::KillAll(card);
    card.SetLocalScale(Vector3::Zero);
    // The delay grows along the diagonal: place 5 is in row 1, column 1 and waits 0.06 s, while
    // place 7, in column 3, waits 0.12 s and is done 0.34 s after `delay`.
    const float row = float(place / 4), column = float(place % 4);
    core::TweenLocalScale(card, Vector3::One, 0.22f)
        .Delayed(delay + 0.03f * (row + column))
        .Eased(core::Ease::OutBack);
    ++place;
  }
}

CardBadge& ProfileDeckView::StringBadge() const {
  return _boostersEnabled ? _stringTile->Badge() : _stringCard->Badge();
}

// For a string, the result depends on the form in use now; fetch it again after
// SetupBoosterConfig.
RectTransform& ProfileDeckView::GetCardTransform(ItemType type) const {
  if (type != ItemType::STRING) return theme::RectOf(GetItemCardByType(type));
  return _boostersEnabled ? theme::RectOf(*_stringTile) : theme::RectOf(*_stringCard);
}

}  // namespace ui
