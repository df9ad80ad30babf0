/*
 * Builds the consumable screens on demand, from a table that pairs a name with a function. Such a
 * function takes the services, brings the player's caches into a state that gives the screen
 * something to show, and returns a controller for it. The amounts have to be written before the
 * controller is created where the screen reads them while it is being built. The changes are made
 * in the caches of the services that were passed in, and nothing here puts the former amounts
 * back, so one screen can see what another has set.
 */
#include "engine/core/error.h"
#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/cards/player_cards.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/booster_unlocked.h"
#include "ui/screens/consumables/consumable_info.h"
#include "ui/screens/consumables/energy_drink_info.h"
#include "ui/screens/consumables/equip_consumable.h"
#include "ui/screens/consumables/out_of_strings.h"
#include "ui/screens/consumables/string_exchange.h"
#include "ui/screens/consumables/wildcard_popups.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

// Puts the player into the state that the popup is for. The packs come from the content folder's
// store.json, and only the consumablePacks part of it goes to the shop cache. Throws if the player
// has fewer than three strings, as the third one gets equipped.
ViewController::Pointer MakeOutOfStrings(const Services& services) {
  const json::Value store = json::ParseFile(core::Folders::Content() / "metagame/store.json");
  services->Caches->PlayerShopCache->UpdateCache(
      json::Object({{"consumablePacks", store["consumablePacks"]}}));
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const auto strings = inventory.GetStrings();
  if (strings.size() < 3) throw core::InvalidOperation("this player has too few strings");
  // The comparison serves as the amount: the last string gets 1, the others get 0. With five
  // strings the amounts become 0, 0, 0, 0, 1, so the equipped one at index 2 has run out while one
  // other is left.
  for (const auto& string : strings) inventory.UpdateItemAmount(string->ItemId, string == strings.back());
  inventory.EquipItem(strings.at(2)->ItemId);
  return CreateOutOfStringsPopupViewController(services, std::make_shared<NullWalletViewController>(),
                                               "Blitz", inventory.GetDecks().at(inventory.ActiveDeckId()));
}

ViewController::Pointer MakeAllStrings(const Services& services) {
  const auto popup = std::static_pointer_cast<OutOfStringsPopupViewController>(MakeOutOfStrings(services));
  // The cast above holds because MakeOutOfStrings returns what
  // CreateOutOfStringsPopupViewController made. It has to change along with that function.
  popup->TView().ShowAll(true);
  return popup;
}

using Boosters = metagame::MetagameBoostersConfig;

// Gives the player wildcards of all kinds, and energy drinks.
void FillBoosters(const Services& services) {
  // Matched by index with kWildcardInventoryIds, so the first id gets 64 and the sixth 35. The
  // order of the ids decides which kind gets which amount, and there must be at least six of them.
  constexpr std::array amounts{64, 23, 7, 3, 12, 35};
  metagame::PlayerBoosterInventoryCache& boosters = *services->Caches->PlayerBoosterInventoryCache;
  for (size_t i = 0; i < amounts.size(); ++i)
    boosters.SetBoosterAmount(std::string(Boosters::kWildcardInventoryIds[i]), amounts[i]);
  boosters.SetBoosterAmount(std::string(Boosters::kEnergyDrinkBoosterId), 4);
}

// The index counts through the strings of the items config, not those that the player owns. Throws
// if the config has too few strings.
std::string StringId(const Services& services, size_t index) {
  return services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING).at(index)->Id;
}

// Boosters are filled in first, because the screen is opened with boosters and wildcards on and
// doesn't start at the strings.
ViewController::Pointer MakeEquip(const Services& services) {
  FillBoosters(services);
  return CreateEquipConsumableViewController(
      services, std::make_shared<NullWalletViewController>(),
      {.Items = services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING),
       .Selected = StringId(services, 1),
       .HasBoosters = true,
       .HasWildcards = true,
       .StartsAtStrings = false});
}
// The item shown and the one in the slot are different strings, indexes 1 and 0, so the popup is
// about replacing one with another.
ViewController::Pointer MakeStringInfo(const Services& services) {
  return CreateConsumableInfoViewController(services, std::make_shared<NullWalletViewController>(),
                                            {.ItemId = StringId(services, 1), .Slot = StringId(services, 0)});
}
ViewController::Pointer MakeSimpleInfo(const Services& services) {
  return CreateConsumableSimpleInfoViewController(services, StringId(services, 2));
}
// Needs at least five strings in the config, as indexes 1 to 4 are offered. The controller reads
// the number of wildcards in its constructor, so the boosters have to be filled before it is made.
ViewController::Pointer MakeExchange(const Services& services) {
  FillBoosters(services);
  return CreateWildcardsConsumableViewController(
      services, {StringId(services, 1), StringId(services, 2), StringId(services, 3), StringId(services, 4)});
}
ViewController::Pointer MakeEnergyDrink(const Services& services) {
  FillBoosters(services);
  return CreateEnergyDrinkInfoPopupViewController(services, std::make_shared<NullWalletViewController>());
}
// The flag is a template argument because the table holds plain functions that take only the
// services. Each value gives a function of its own with that signature.
template <bool skipUnlockAnimation>
ViewController::Pointer MakeUnlocked(const Services& services) {
  const auto* drink = services->Configs->BoostersConfig->GetBoosterConfig(Boosters::kEnergyDrinkBoosterId);
  return CreateBoosterUnlockedPopupViewController(services, BoosterCardContent::Of(*drink),
                                                  skipUnlockAnimation);
}
// The content is a reference as a template argument, so it has to be an object with static
// storage, such as BoosterCardContent::Strings.
template <const BoosterCardContent& content>
ViewController::Pointer MakeExplanation(const Services& services) {
  return CreateBoosterUnlockedPopupViewController(services, content);
}
// UpgradeListing is one of the two kinds for which the popup's button offers to use the wildcard,
// not just to close.
ViewController::Pointer MakeWildcardDetail(const Services& services) {
  FillBoosters(services);
  return CreateWildcardDetailPopupViewController(services, std::string(Boosters::kWildcardRareId),
                                                 WildcardCtaKind::UpgradeListing);
}
// The popup reads the amount once, while it is created, so the 10 has to be set before.
ViewController::Pointer MakeUseWildcards(const Services& services) {
  const std::string epic(Boosters::kWildcardEpicId);
  services->Caches->PlayerBoosterInventoryCache->SetBoosterAmount(epic, 10);
  return CreateUseWildcardsPopupViewController(services, epic);
}

// The list is only a part of other popups, so a bare popup is made here to hold it. The place
// gives it a fixed size, which the list then fills.
ViewController::Pointer MakeStringList(const Services& services) {
  auto& view = PopupView::Create("StringList", "card_string");
  RectTransform& place = RectTransform::Create("Place", &view.Panel());
  place.SetSize({870, 1510});
  std::vector<MatchmakingConsumableCardView::ViewData> strings;
  for (const auto* string : services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::STRING))
    strings.push_back({.Card = PlayerString(services, string->Id), .ShowAttributes = true});
  auto& list = MatchmakingEquipConsumableView::Create(place);
  // Create leaves the filter bar off, so it is turned on here.
  list.SetFilterEnabled(true);
  list.SetupScrollerData(strings);
  return core::Make<PopupViewController<PopupView>>(view);
}

// The functions are listed under the name to show. The table must stay a constant expression,
// because the constinit folder below is built from it.
constexpr ListedScreen kScreens[] = {
    {"StringList", MakeStringList},
    {"EquipConsumableView", MakeEquip},
    {"ConsumableInfoView", MakeStringInfo},
    {"ConsumableSimpleInfoView", MakeSimpleInfo},
    {"WildcardsConsumableView", MakeExchange},
    {"EnergyDrinkInfoPopupView", MakeEnergyDrink},
    {"BoosterUnlockedPopupView", MakeUnlocked<false>},
    {"BoosterTutorial", MakeUnlocked<true>},
    {"StringsUnlocked", MakeExplanation<BoosterCardContent::Strings>},
    {"LockedBooster", MakeExplanation<BoosterCardContent::LockedBooster>},
    {"WildcardDetailPopupView", MakeWildcardDetail},
    {"UseWildcardsPopupView", MakeUseWildcards},
    {"OutOfStringsPopupView", MakeOutOfStrings},
    {"OutOfStringsAll", MakeAllStrings},
};

}  // namespace

// Initialized at compile time, so code that runs during static initialization elsewhere can
// already read it.
constinit const ScreenFolder ConsumableScreens{"consumables", kScreens};

}  // namespace ui
