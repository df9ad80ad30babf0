#include "engine/core/folders.h"
#include "engine/core/json.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/shop/metagame_player_shop_cache.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/consumables/out_of_strings.h"
#include "ui/screens/screen_list.h"

namespace ui {

namespace {

ViewController::Pointer MakeOutOfStrings(const Services& services) {
  const json::Value store = json::ParseFile(core::Folders::Content() / "metagame/store.json");
  services->Caches->PlayerShopCache->UpdateCache(
      json::Object({{"consumablePacks", store["consumablePacks"]}}));
  metagame::PlayerInventoryCache& inventory = *services->Caches->PlayerInventoryCache;
  const auto strings = inventory.GetStrings();
  for (const auto& string : strings) inventory.UpdateItemAmount(string->ItemId, string == strings.back());
  inventory.EquipItem(strings.at(2)->ItemId);
  return CreateOutOfStringsPopupViewController(services, std::make_shared<NullWalletViewController>(),
                                               "Blitz", inventory.GetDecks().at(inventory.ActiveDeckId()));
}

ViewController::Pointer MakeAllStrings(const Services& services) {
  const auto popup = std::static_pointer_cast<OutOfStringsPopupViewController>(MakeOutOfStrings(services));
  popup->TView().ShowAll(true);
  return popup;
}

constexpr ListedScreen kScreens[] = {
    {"OutOfStringsPopupView", MakeOutOfStrings},
    {"OutOfStringsAll", MakeAllStrings},
};

}  // namespace

constinit const ScreenFolder ConsumableScreens{"consumables", kScreens};

}  // namespace ui
