#include "ui/screens/mainhub/match_entry.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/generic_popup.h"
#include "ui/screens/consumables/out_of_strings.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/shop/shop.h"

namespace ui {

bool ShowNegativeGems(const HubContext& hub, ViewController& screen) {
  if (hub.Services->Caches->PlayerCache->HardCurrency() >= 0) return false;
  const GenericPopupStyle style{Localizer::Localize("negative_gems_popup_title"),
                                Localizer::Localize("negative_gems_popup_description")};
  PopupUtil::PresentPopup(screen, style, Localizer::Localize("go_to_shop_button"), [hub = hub.Hub] {
    if (hub) ShowShop(*hub, ShopViewController::Section::Gems);
  });
  return true;
}

std::shared_ptr<OutOfStringsPopupViewController> OfferStrings(const HubContext& hub, ViewController& screen,
                                                              std::string location) {
  const metagame::PlayerInventoryCache& inventory = *hub.Services->Caches->PlayerInventoryCache;
  auto popup =
      CreateOutOfStringsPopupViewController(hub.Services, hub.Wallet, std::move(location),
                                            inventory.GetDecks().at(size_t(inventory.ActiveDeckId())));
  screen.PresentViewController(popup);
  return popup;
}

}  // namespace ui
