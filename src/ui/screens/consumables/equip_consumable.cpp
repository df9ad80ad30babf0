/*
 * Fills the screen with wildcard, booster and string cards and answers touches on them. Refresh
 * rebuilds all three sections from the player's caches and the options; the constructor calls it
 * first, and Present then subscribes it to changes in both inventories. Wildcards, Boosters and
 * Strings return cards that carry their own callbacks, so the view knows nothing of items. A
 * chosen string ends in OnSelected, which keeps it in _options.Selected before telling the caller.
 * A wildcard leads to a detail popup, and from there to a list of cards to upgrade or to the
 * exchange for strings.
 */
#include "ui/screens/consumables/equip_consumable.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_label.h"
#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/metagame_item_client.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/cards/wildcards.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/cards/upgrade_currency.h"
#include "ui/screens/common/info_popup.h"
#include "ui/screens/common/tour_lock.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/consumable_choice.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/consumables/energy_drink_info.h"
#include "ui/screens/consumables/string_exchange.h"
#include "ui/screens/consumables/wildcard_popups.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/lineup/equip_card.h"

namespace ui {

using match::BoosterConfig;
using match::BoosterType;
using metagame::ItemConfig;
using metagame::ItemRarity;
using metagame::MetagameBoostersConfig;
using Section = EquipConsumableView::Section;

static const metagame::PlayerInventoryCache& InventoryOf(const Services& services) {
  return *services->Caches->PlayerInventoryCache;
}
static const configuration::RemoteConfiguration& RemoteOf(const Services& services) {
  return services->Configuration->RemoteConfiguration();
}

// Special strings aren't sold in the shop. Only players who have some see them.
static bool IsSpecialString(const Services& services, const std::string& itemId) {
  return services->Caches->PlayerShopCache->GetConsumablePacks(itemId).empty();
}

// Puts favourites first, beginning with the latest.
static void SortStrings(const Services& services, std::vector<const ItemConfig*>& strings) {
  // Added to the order of special strings, so one with order 3 sorts as 103, behind an ordinary
  // one with order 99. This separates the two groups as long as ordinary orders stay below 100.
  constexpr int32_t behindOthers = 100;
  const bool hasFavorites = RemoteOf(services).EnableFavoriteStrings;
  // The sort is stable, so strings with equal keys stay in the order in which the caller listed
  // them.
  std::ranges::stable_sort(strings, {}, [&](const ItemConfig* string) {
    const auto* owned = InventoryOf(services).GetPlayerItemInfo(string->Id);
    const bool isFavorite = hasFavorites && owned && owned->FavoritedAt;
    const int32_t order = services->ItemAssets->GetStringOrder(string->Id);
    // Smaller keys come first. Favourites marked at ticks 500 and 900 get -500 and -900, so the
    // later one leads, and the 1 of all other strings puts them behind both. The second part
    // decides among strings that aren't favourites.
    return std::tuple(isFavorite ? -owned->FavoritedAt->ticks : int64_t{1},
                      IsSpecialString(services, string->Id) ? order + behindOthers : order);
  });
}

// Returns the cards that a wildcard of this rarity can complete.
static std::vector<const ItemConfig*> UpgradeListingItems(const Services& services, ItemRarity rarity) {
  // The pointers lead into the items config, which has to outlive the list.
  const metagame::ItemConfigCollection& items = *services->Configs->ItemsConfig;
  std::vector<const ItemConfig*> cards;
  for (const auto& [id, item] : items.GetConfigs()) {
    // UNIQUE stands for champions here: it takes characters that aren't secondary, whatever their
    // own rarity says. Other rarities take items that are neither characters nor strings and match
    // exactly, so a list holds either characters alone or none.
    const bool fits = rarity == ItemRarity::UNIQUE
                          ? item.IsCharacter() && !items.IsSecondary(id)
                          : !item.IsCharacter() && !item.IsString() && item.MetagameInfo.Rarity == rarity;
    // UNKNOWN gives an empty list, even if some items have that rarity. Items without an asset are
    // left out.
    if (fits && rarity != ItemRarity::UNKNOWN && !item.IsStarterItem() &&
        services->ItemAssets->Items().HasItemAsset(id))
      cards.push_back(&item);
  }
  return cards;
}

EquipConsumableViewController::EquipConsumableViewController(const Services& services,
                                                             std::shared_ptr<IWalletViewController> wallet,
                                                             EquipConsumableOptions options)
    : ScreenViewController(EquipConsumableView::Create()),
      _services(services),
      _wallet(std::move(wallet)),
      _options(std::move(options)) {
  TView().WildcardsClicked.Add<&EquipConsumableViewController::OpenExchange>(this);
  TView().WildcardCapInfoClicked.Add<&EquipConsumableViewController::OnWildcardCapInfo>(this);
  // Refresh has to run before SetupTabs, which looks at the sections that are showing to decide on
  // the tabs.
  Refresh();
  TView().SetupTabs();
}

void EquipConsumableViewController::Present() {
  _wallet->AddOnView(TView());
  // Present also runs on the way back from another screen. A filled _observing marks that case;
  // without this check the callbacks would be added twice, and the animation and the first scroll
  // would play again.
  if (!_observing.empty()) return;  // back from another screen
  const auto refresh = [this](const auto&) { Refresh(); };
  _observing.push_back(
      _services->Caches->PlayerInventoryCache->AddCacheObserverCallback(refresh, /*addOnly=*/true));
  _observing.push_back(
      _services->Caches->PlayerBoosterInventoryCache->AddCacheObserverCallback(refresh, /*addOnly=*/true));
  TView().PlayCardsPopUpAnimation(0.1f);
  if (_options.StartsAtStrings) TView().ScrollToSection(Section::Strings, /*animate=*/false);
}

// Safe to repeat at any time after construction: the view reuses its cards. It doesn't touch the
// tabs or the scroll position.
void EquipConsumableViewController::Refresh() {
  EquipConsumableView& view = TView();
  view.SetupSection(Section::Wildcards, Wildcards());
  view.SetupSection(Section::Boosters, Boosters());
  view.SetupSection(Section::Strings, Strings());
  view.SetupWildcard([this] {
    const UpgradeCurrencyViewData data = CreateUpgradeCurrencyViewDataForStrings(_services);
    CurrencyInfo wildcards = data.WildCardInfo;
    wildcards.IsVisible = data.IsVisible && !_options.HasWildcards;  // shown only without a wildcard section
    return wildcards;
  }());
}

std::vector<EquipConsumableViewController::Card> EquipConsumableViewController::Wildcards() {
  std::vector<Card> cards;
  if (!_options.HasWildcards) return cards;
  const metagame::PlayerBoosterInventoryCache& boosters = *_services->Caches->PlayerBoosterInventoryCache;
  // Set if at least one wildcard shown has a cap above zero. It decides whether the view shows the
  // button that explains caps.
  bool hasCap = false;
  for (const std::string_view kind : MetagameBoostersConfig::kWildcardInventoryIds) {
    const std::string id(kind);
    // Cards follow the order of kWildcardInventoryIds. A kind that the player's inventory has no
    // entry for gets no card, while an entry with quantity 0 still does.
    if (!boosters.PlayerBoosters().contains(id)) continue;
    const int32_t cap = GetWildcardInventoryCap(_services, id);
    hasCap |= cap > 0;
    cards.push_back({ConsumableCardKind::Booster,
                     {.Id = id,
                      .Sprite = _services->ItemAssets->GetBoosterSprite(id, false),
                      .Name = _services->ItemAssets->GetItemName(id),
                      .Background = &WildcardKind::Of(id).Tone,
                      .Quantity = boosters[id].Quantity,
                      .QuantityCap = cap,
                      .ShowQuantityPrefix = false},
                     [this, id] { OnWildcardClicked(id); }});
  }
  TView().SetupWildcardInventoryInfo(hasCap);
  return cards;
}

std::vector<EquipConsumableViewController::Card> EquipConsumableViewController::Boosters() {
  std::vector<Card> cards;
  if (!_options.HasBoosters || !RemoteOf(_services).BoostersConfiguration.Enabled) return cards;
  const MetagameBoostersConfig& configs = *_services->Configs->BoostersConfig;
  const metagame::PlayerBoosterInventoryCache& boosters = *_services->Caches->PlayerBoosterInventoryCache;
  for (const auto& [id, booster] : configs.GetAllBoosters()) {
    // The booster for slam points is judged by its own switch and the caller's option, since it
    // doesn't go through IsEquipable. Every other type has to be equipable.
    const bool isShown = booster.Type == BoosterType::DOUBLE_SLAM_POINTS
                             ? booster.Enabled && _options.HasSlamPoints
                             : configs.IsEquipable(id);
    if (!isShown || !boosters.PlayerBoosters().contains(id)) continue;
    Card card{ConsumableCardKind::Booster,
              {.Id = id,
               .Sprite = _services->ItemAssets->GetBoosterSprite(id, false),
               .Name = _services->ItemAssets->GetItemName(id),
               .Quantity = boosters[id].Quantity,
               .IsEquipped = boosters[id].IsEquipped && boosters[id].Quantity > 0},
              nullptr};
    // A lock goes before the type: a locked energy drink explains its tour and doesn't open the
    // drinks popup. An unlocked booster of another type keeps the null callback, so a touch has
    // nothing to run.
    if (const metagame::TourConfig* const tour = TourToUnlock(_services, booster.MinTour)) {
      card.Locked = assets::GetTourLabel(*tour);
      // The callback holds a reference to the config entry, so the entry must outlive the card.
      card.Clicked = [this, &booster] { OnLockedClicked(booster); };
    } else if (booster.Type == BoosterType::ENERGY_DRINK) {
      card.Clicked = [this] { OnDrinkClicked(); };
    }
    cards.push_back(std::move(card));
  }
  return cards;
}

bool EquipConsumableViewController::ShouldDisplayString(const ItemConfig& string) const {
  // The string in the slot stays listed even if it can't be chosen any more, for example after the
  // last copy is used, so that the player sees what is equipped. It still needs an asset.
  return CanChooseString(_services, string.Id) ||
         (string.Id == _options.Selected && _services->ItemAssets->Items().HasItemAsset(string.Id));
}

std::vector<EquipConsumableViewController::Card> EquipConsumableViewController::Strings() {
  std::vector<const ItemConfig*> strings;
  std::ranges::copy_if(_options.Items, std::back_inserter(strings),
                       [this](const ItemConfig* string) { return ShouldDisplayString(*string); });
  SortStrings(_services, strings);
  const ConsumableCardKind kind = RemoteOf(_services).ShowStringSkillsInConsumableCard
                                      ? ConsumableCardKind::Attributes
                                      : ConsumableCardKind::DeckInternal;
  std::vector<Card> cards;
  for (const ItemConfig* string : strings) {
    ConsumableCardInfo card = PlayerString(_services, string->Id);
    card.IsConsumable = string->IsConsumable();
    // The mark follows the slot that this screen fills, not what the inventory says is equipped.
    card.IsEquipped = string->Id == _options.Selected;
    cards.push_back({kind, std::move(card), [this, id = string->Id] { OnStringClicked(id); }});
  }
  return cards;
}

void EquipConsumableViewController::OnStringClicked(const std::string& itemId) {
  // This way skips the popup and also leaves the string's new mark as it is.
  if (_options.SkipDescriptionPopup) return OnSelected(itemId);
  const auto popup =
      CreateConsumableInfoViewController(_services, _wallet, {.ItemId = itemId, .Slot = _options.Selected});
  // The popup's view owns the connection, so it ends with the popup and not with this screen.
  popup->TView().Own(popup->Equipped.Add([this, itemId] { OnSelected(itemId); }));
  PresentViewController(popup);
  // Only a string that the player owns and hasn't seen yet is reported. Nothing waits for the
  // answer.
  if (const auto* owned = InventoryOf(_services).GetPlayerItemInfo(itemId); owned && owned->IsNew)
    CreateItemClient(_services)->MarkItemAsSeen(itemId).Forget();
}

// `OnSelect` may close the screen, so it is called last.
void EquipConsumableViewController::OnSelected(std::string itemId) {
  // The id is taken by value because Refresh gives the cards new callbacks, and the caller's
  // string may live inside one of the old ones.
  _options.Selected = itemId;
  Refresh();
  if (_options.OnSelect) _options.OnSelect(itemId);
}

void EquipConsumableViewController::OnDrinkClicked() {
  ShowEnergyDrinkInfo(*this, _services, _wallet, "EquipConsumable");
}

void EquipConsumableViewController::OnLockedClicked(const BoosterConfig& booster) {
  ShowTourToUnlock(_services, _services->Configs->TourConfig->GetTourById(booster.MinTour));
}

std::vector<const ItemConfig*> EquipConsumableViewController::StringsForWildcards() const {
  std::vector<const ItemConfig*> strings;
  // Unlike the list on the screen, this one doesn't ask whether a string can be chosen now: a
  // player without copies may want to get some. Strings with unlimited copies are left out, as
  // more of them would be of no use.
  std::ranges::copy_if(_options.Items, std::back_inserter(strings), [this](const ItemConfig* string) {
    return _services->ItemAssets->Items().HasItemAsset(string->Id) &&
           RemoteOf(_services).WildcardsConfiguration.IsAllowedString(string->Id) &&
           !InventoryOf(_services).IsUnlimited(string->Id);
  });
  SortStrings(_services, strings);
  return strings;
}

void EquipConsumableViewController::OnWildcardClicked(const std::string& boosterId) {
  const int32_t quantity = (*_services->Caches->PlayerBoosterInventoryCache)[boosterId].Quantity;
  std::vector<const ItemConfig*> listing = UpgradeListingItems(_services, WildcardKind::Of(boosterId).Rarity);
  const bool canExchange =
      CreateUpgradeCurrencyViewDataForStrings(_services).IsVisible && !StringsForWildcards().empty();
  // The number of cards to upgrade and the chance to exchange are settled before the popup opens,
  // and the popup and its callback share the same kind. The callback also keeps this very list, so
  // what opens is what was counted.
  const WildcardCtaKind kind = DecideWildcardCta(boosterId, quantity, int32_t(listing.size()), canExchange);
  const auto popup = CreateWildcardDetailPopupViewController(_services, boosterId, kind);
  // Kinds other than these two open nothing here.
  popup->TView().Own(popup->Used.Add([this, kind, boosterId, listing = std::move(listing)] {
    if (kind == WildcardCtaKind::UpgradeListing)
      OpenUpgradeListing(listing, WildcardKind::Of(boosterId).RarityKey);
    if (kind == WildcardCtaKind::StringExchange) OpenExchange();
  }));
  PresentViewController(popup);
}

void EquipConsumableViewController::OnWildcardCapInfo() {
  PresentViewController(CreateBasicInfoPopupViewController("WildcardCapInfoPopup_Equipment"));
}

void EquipConsumableViewController::OpenExchange() {
  // Reached from the button at the strings and from the wildcard popup. Without a wildcard the
  // player gets a message; with wildcards but no fitting string, nothing opens.
  if (CreateUpgradeCurrencyViewDataForStrings(_services).WildCardInfo.Amount < 1)
    return ShowToast(_services, "string_wildcards_none");
  std::vector<std::string> ids;
  for (const ItemConfig* string : StringsForWildcards()) ids.push_back(string->Id);
  if (!ids.empty()) PresentViewController(CreateWildcardsConsumableViewController(_services, std::move(ids)));
}

// A list of champions gets no deck: it marks the champion in use, not the one of this screen's deck.
void EquipConsumableViewController::OpenUpgradeListing(std::vector<const ItemConfig*> cards,
                                                       std::string_view rarityNameKey) {
  // The list must not be empty. Its first card speaks for all, because UpgradeListingItems doesn't
  // mix characters with other items. This is read before the list is moved away below.
  const auto deck = cards.front()->IsCharacter() ? nullptr : _options.Deck;
  PresentViewController(CreateEquipCardViewController(
      _services, _wallet,
      {.Items = std::move(cards),
       .Deck = deck,
       .CategoryNameKey = rarityNameKey,
       .OwnedFirst = true,
       .OnSelect = [services = _services, deck](const std::string& id) {
         // Captures the services and the deck but not this screen, so it doesn't depend on the
         // screen's lifetime. Without a deck no deck id is sent.
         CreateItemClient(services)
             ->EquipItem(id, "Wildcard Upgrade Listing", deck ? std::optional(deck->Id) : std::nullopt)
             .Forget();
       }}));
}

std::shared_ptr<EquipConsumableViewController> CreateEquipConsumableViewController(
    const Services& services, std::shared_ptr<IWalletViewController> wallet, EquipConsumableOptions options) {
  return core::Make<EquipConsumableViewController>(services, std::move(wallet), std::move(options));
}

}  // namespace ui
