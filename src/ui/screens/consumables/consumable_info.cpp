/*
 * Shows a popup about one string: a racket strung with it, its attributes, the player's stock, and
 * ways to equip it, mark it as a favourite or buy more. The view starts with its optional parts
 * hidden, and the controller brings up those that apply to this player and string. The inventory
 * cache is the source of truth: handlers read it again after a change, refresh the view and raise
 * Changed. Equipping works differently, as the popup closes first and then raises Equipped.
 */
#include "ui/screens/consumables/consumable_info.h"

#include "assets/factories/item_assets_factory.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/format.h"
#include "engine/ui/layout.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "ui/cards/attribute_views.h"
#include "ui/cards/item_attribute_factory.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/localized_widgets.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/character_picture.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_packs.h"
#include "ui/screens/feature_clients.h"

namespace ui {

using metagame::ItemType;
using metagame::PlayerInventoryCache;

static const PlayerInventoryCache& InventoryIn(const Services& services) {
  return *services->Caches->PlayerInventoryCache;
}

// Puts the given string together with the grip and racket of the active deck, so the player sees
// it on their own racket. A part that the deck lacks is left out.
assets::Look RacketWith(const Services& services, const std::string& stringId) {
  std::vector<std::string> parts{stringId};
  for (const ItemType type : {ItemType::GRIP, ItemType::RACKET})
    if (const auto* part = InventoryIn(services).ActiveDeck().TryGetItemInfo(type))
      parts.push_back(part->ItemId);
  return services->ItemAssets->GetLook(parts, "");
}

void AddAttributeRows(RectTransform& place, const Services& services, const std::string& stringId,
                      const View& holder) {
  for (const ItemAttributeData& attribute : services->ItemAttributeFactory->GetConsumableRelevantAttributes(
           services->Configs->ItemsConfig->GetItemConfig(stringId))) {
    auto& row = ConsumableAttributeView::Create(place);
    row.SetupAttribute(attribute, /*displayTier=*/true, /*displayDescription=*/true);
    row.SetupTooltip(holder.GetTransform());
  }
  // The place disappears if it has no rows, so that it takes no room in the layout. Children that
  // were there before count too, so callers should pass an empty one.
  place.GetObject().SetActive(place.Children().Count() > 0);
}

ConsumableInfoView& ConsumableInfoView::Create(const Services& services, const std::string& itemId) {
  auto& view = PopupView::Create<ConsumableInfoView>("ConsumableInfoView", "");
  view.SetTitle(services->ItemAssets->GetItemName(itemId));

  Image& stage = theme::CreateStage(view.Panel(), {873, 400}, theme::CardSurface(theme::Tone::Common));
  theme::Place(theme::CreateIcon(stage, "glow"), {}, {600, 600});
  view._racket = &UIRacketBuilder::Create(stage, {860, 390});
  view._racket->Setup(RacketWith(services, itemId));
  view._quantity = &theme::Pin(theme::CreateLabel(stage, "string", ""), {0, 0}, {140, 60}, {220, 84});
  view._quantity->GetObject().name = "Quantity";
  view._favoriteButton =
      &theme::Pin(theme::CreateIconButton<AnimatedButton>(stage, "star"), {1, 1}, {-78, -78}, {112, 112});
  view._favoriteButton->GetObject().name = "Favorite";
  view._favoriteButton->Clicked.Add<&ConsumableInfoView::FavoriteClicked>(&view);

  RectTransform& attributes = RectTransform::Create("Attributes", &view.Panel());
  attributes.SetHints({.flexible = {1, -1}});
  attributes.GetObject().Add<Column>(StackStyle{.spacing = 14, .stretch = true});
  AddAttributeRows(attributes, services, itemId, view);

  view._equipButton = &view.AddButton("Equip", "button_equip", view.EquipClicked, theme::ButtonStyle::Green);
  view._equipped = &view.AddText("equipped_label", theme::Strong(theme::GainInk, 50));
  view._equipped->GetObject().name = "Equipped";
  // The packs are given the caption of the quantity label, so the label has to be created before
  // them.
  view._packs = &ConsumablePacksView::Create(view.Panel(), theme::CaptionOf(*view._quantity));
  // Parts that depend on the player start hidden. SetupQuantity(), SetupEquipButton() and
  // SetFavorite() bring up theirs, so a popup for which nobody calls these shows just the string
  // itself.
  for (const core::Behaviour* part : std::initializer_list<const core::Behaviour*>{
           view._quantity.Get(), view._favoriteButton.Get(), view._equipButton.Get(), view._equipped.Get(),
           view._packs.Get()})
    part->GetObject().SetActive(false);
  return view;
}

// An unlimited string shows the infinity sign whatever its number of copies. Otherwise 12 copies
// give a white "x12", and 0 copies a red "x0".
void ConsumableInfoView::SetupQuantity(int32_t copies, bool isUnlimited) {
  _quantity->GetObject().SetActive(true);
  Text& text = theme::CaptionOf(*_quantity);
  text.look.fill = isUnlimited || copies > 0 ? core::Color::White : theme::Tone::Red.light;
  Localizer::ApplyLocalization(&text, LocalizedString(isUnlimited ? "<sprite name=\"infinity\">"
                                                                  : "x" + core::FormatNumber(copies, "N0")));
}

// Shows either the label or the button, not both. An equipped string that has run out keeps its
// label, but in red; one that isn't equipped and has run out gets a grey button that can't be
// clicked.
void ConsumableInfoView::SetupEquipButton(bool isEquipped, bool hasAny) {
  _equipped->GetObject().SetActive(isEquipped);
  _equipped->look.fill = hasAny ? theme::GainInk : theme::Tone::Red.dark;
  _equipButton->GetObject().SetActive(!isEquipped);
  _equipButton->SetInteractable(hasAny);
  theme::Dress(*_equipButton, hasAny ? theme::ButtonStyle::Green : theme::ButtonStyle::Grey);
}

// A mark can be removed even after the last copy is gone, but setting one takes at least one copy
// or an unlimited string.
void ConsumableInfoView::SetFavorite(bool isFavorite, bool hasAny) {
  _favoriteButton->GetObject().SetActive(true);
  _favoriteButton->SetInteractable(isFavorite || hasAny);
  theme::IconOf(*_favoriteButton).color.a = isFavorite || hasAny ? 1 : 0.35f;
  theme::Dress(*_favoriteButton, isFavorite ? theme::ButtonStyle::Orange : theme::ButtonStyle::Grey);
}

void ConsumableInfoView::AnimateRacket() { _racket->Animate(); }

// The base class is initialised before the members, so the view reads the item's id before
// `options` is moved into `_options`. `wallet` must not be null; a screen without one can pass a
// NullWalletViewController.
ConsumableInfoViewController::ConsumableInfoViewController(const Services& services,
                                                           std::shared_ptr<IWalletViewController> wallet,
                                                           ConsumableInfoOptions options)
    : PopupViewController(ConsumableInfoView::Create(services, options.ItemId)),
      _services(services),
      _wallet(std::move(wallet)),
      _options(std::move(options)) {
  ConsumableInfoView& view = TView();
  view.EquipClicked.Add<&ConsumableInfoViewController::OnEquip>(this);
  view.FavoriteClicked.Add<&ConsumableInfoViewController::OnFavorite>(this);
  view.Packs().Clicked.Add<&ConsumableInfoViewController::OnPack>(this);
  // Strings that are never used up aren't sold.
  const bool isConsumable = _services->Configs->ItemsConfig->GetItemConfig(_options.ItemId).IsConsumable();
  // A string that is normally used up can still be unlimited for this player, and then there are
  // no packs either.
  if (isConsumable && !InventoryIn(_services).IsUnlimited(_options.ItemId))
    view.Packs().Setup(GetConsumablesInfo(_services, _options.ItemId), CopiesOwned());
  ShowCopies(CopiesOwned());
}

void ConsumableInfoViewController::Present() {
  _wallet->AddOnView(TView());
  PopupViewController::Present();
}

int32_t ConsumableInfoViewController::CopiesOwned() const {
  return InventoryIn(_services).GetCopiesOwned(_options.ItemId);
}

// The player has no entry for an item that they don't own, and such an item isn't a favourite.
bool ConsumableInfoViewController::IsFavorite() const {
  const auto* owned = InventoryIn(_services).GetPlayerItemInfo(_options.ItemId);
  return owned && owned->IsFavorite();
}

// A string that isn't used up counts as unlimited from its first copy on. For a consumable one, 5
// copies remain 5 copies unless the inventory says that it is unlimited.
bool ConsumableInfoViewController::IsUnlimited() const {
  const bool isConsumable = _services->Configs->ItemsConfig->GetItemConfig(_options.ItemId).IsConsumable();
  return (!isConsumable && CopiesOwned() > 0) || InventoryIn(_services).IsUnlimited(_options.ItemId);
}

// The count is a parameter because the animation after a purchase passes in the numbers that it
// shows on the way. Everything else comes from the inventory.
void ConsumableInfoViewController::ShowCopies(int32_t copies) {
  const bool isUnlimited = IsUnlimited();
  TView().SetupQuantity(copies, isUnlimited);
  const bool hasAny = isUnlimited || copies > 0;
  const auto* const active = InventoryIn(_services).ActiveDeck().TryGetItemInfo(ItemType::STRING);
  const bool isEquipped =
      _options.Slot ? *_options.Slot == _options.ItemId : active && active->ItemId == _options.ItemId;
  // With a slot, its string decides what is equipped, and the player can equip another one.
  // Without a slot this runs just for the string of the active deck, so the label can appear but
  // the button can't.
  if (_options.Slot || isEquipped) TView().SetupEquipButton(isEquipped, hasAny);
  // The star stays hidden if favourites are switched off or the player doesn't have the item.
  if (_services->Configuration->RemoteConfiguration().EnableFavoriteStrings &&
      InventoryIn(_services).HasItem(_options.ItemId))
    TView().SetFavorite(IsFavorite(), hasAny);
}

// The event waits until the popup has closed. The controller may be gone by then, so the callback
// holds a Ref and checks it.
void ConsumableInfoViewController::OnEquip() {
  Close([self = core::Ref<ConsumableInfoViewController>(this)] {
    if (self) self->Equipped();
  });
}

void ConsumableInfoViewController::OnFavorite() {
  // The list is taken before the change and its items are asked again afterwards: one that was in
  // it and is no longer a favourite has lost its place. The request isn't awaited, so the
  // inventory is read right after the call.
  const auto before = InventoryIn(_services).GetFavorites();
  const auto client = CreateItemClient(_services);
  (IsFavorite() ? client->UnmarkItemFavorite(_options.ItemId) : client->MarkItemFavorite(_options.ItemId))
      .Forget();
  // Tells the player which older favourites had to make room for the new one.
  for (const auto& item : before)
    if (item->ItemId != _options.ItemId && !item->IsFavorite())
      ShowToast(_services, "string_swap_favorite", {_services->ItemAssets->GetItemName(item->ItemId)});
  TView().SetFavorite(IsFavorite(), IsUnlimited() || CopiesOwned() > 0);
  Changed();
}

// The callback captures `pack` by value, since the reference may no longer be valid when the
// purchase completes. It reads the new number of copies then and lets PlayBought() bring the
// display up to it through ShowCopies().
void ConsumableInfoViewController::OnPack(const ShopConsumableInfo& pack) {
  BuyConsumable(this, _services, _wallet, _options.ItemId, pack, std::string(_options.Location),
                [this, pack] {
                  TView().AnimateRacket();
                  TView().Packs().PlayBought(pack, CopiesOwned(),
                                             [this](int32_t shown) { ShowCopies(shown); });
                  Changed();
                })
      .Forget();
}

std::shared_ptr<ConsumableInfoViewController> CreateConsumableInfoViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, ConsumableInfoOptions options) {
  return core::Make<ConsumableInfoViewController>(services, std::move(wallet), std::move(options));
}

// Uses the plain popup controller, so nothing fills in the stock, the star, the equip button or
// the packs. What remains is the name, the racket and the attributes, and no wallet is needed.
std::shared_ptr<PopupViewController<ConsumableInfoView>> CreateConsumableSimpleInfoViewController(
    const Services& services, const std::string& itemId) {
  return core::Make<PopupViewController<ConsumableInfoView>>(ConsumableInfoView::Create(services, itemId));
}

}  // namespace ui
