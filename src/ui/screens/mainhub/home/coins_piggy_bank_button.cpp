/*
 * Shows the coins in the piggy bank on a home tile that opens the bank's popup, and lets the bank
 * cache's observer decide when the tile is visible.
 */
#include "ui/screens/mainhub/home/coins_piggy_bank_button.h"

#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "ui/screens/mainhub/home/home_tile.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/offers/coins_piggy_bank_popup.h"

namespace ui {

CoinsPiggyBankButton::CoinsPiggyBankButton(const HubRef& hub, MainMenuView& home)
    : HomePart(hub), _tile(&HomeTile::Create(home.Place(HomePlace::ChampionBadge), "CoinsPiggyBank")) {
  _tile->Clicked.Add<&CoinsPiggyBankButton::Open>(this);
  _tile->SetVisible(false);
}

void CoinsPiggyBankButton::Present() {
  // The tile shares its place with ChampionBadgeButton, which gives way under the same switch.
  // When the switch is off, nothing is observed and the tile stays hidden.
  if (!_hub->Services->Configuration->RemoteConfiguration().CoinsPiggyBank.Enabled) return;
  metagame::CoinsPiggyBankCache& bank = *_hub->Services->Caches->CoinsPiggyBankCache;
  Observe(bank.AddCacheObserverCallback([this](const auto& changed) { SetupCoinsPiggyBank(changed); }));
  // Requested after the observer is in place, so the observer hears of the result, and nothing
  // here waits for it.
  bank.Get().Forget();  // the login may not have loaded the bank
}

void CoinsPiggyBankButton::SetupCoinsPiggyBank(const metagame::CoinsPiggyBankCache& bank) {
  // A bank that is maxed out is hidden like a missing one. The value is read only when the bank is
  // available.
  const bool isThere = bank.IsAvailable() && !bank.IsMaxedOut();
  _tile->SetVisible(isThere);
  if (isThere)
    _tile->Show(Sprites::Find("coin_chest"), LocalizedString(std::to_string(bank.Value()->SoftCurrency)),
                theme::PaleGold);
}

void CoinsPiggyBankButton::Open() {
  _hub->Hub->PresentViewController(CreateCoinsPiggyBankPopupViewController(_hub->Services, _hub->Wallet));
}

}  // namespace ui
