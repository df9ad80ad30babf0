#include "ui/screens/mainhub/home/coins_piggy_bank_button.h"

#include "configuration/runtime_configuration.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/shop/coins_piggy_bank.h"
#include "ui/kit/animated_button.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu_view.h"
#include "ui/screens/offers/coins_piggy_bank_popup.h"
#include "ui/theme/widgets.h"

namespace ui {

CoinsPiggyBankButton::CoinsPiggyBankButton(const HubRef& hub, MainMenuView& home) : HomePart(hub) {
  Image& tile = theme::CreatePanel(home.Place(HomePlace::ChampionBadge), {}, theme::DarkPanel);
  tile.GetRect().Fill();
  tile.GetObject().name = "CoinsPiggyBank";
  theme::Pin(theme::CreateIcon(tile, "coin_chest"), {0.5f, 1}, {0, -72}, {124, 124});
  _textCoins = &theme::Pin(theme::CreateText(tile, "", theme::Strong(theme::PaleGold, 34)), {0.5f, 0},
                           {0, 28}, {160, 46});
  _button = &tile.GetObject().Add<AnimatedButton>();
  _button->Clicked.Add<&CoinsPiggyBankButton::Open>(this);
  tile.GetObject().SetActive(false);
}

void CoinsPiggyBankButton::Present() {
  if (!_hub->Services->Configuration->RemoteConfiguration().CoinsPiggyBank.Enabled) return;
  Observe(_hub->Services->Caches->CoinsPiggyBankCache->AddCacheObserverCallback(
      [this](const auto&) { SetupCoinsPiggyBank().Forget(); }));
}

core::Task<> CoinsPiggyBankButton::SetupCoinsPiggyBank() {
  const auto bank = _hub->Services->Caches->CoinsPiggyBankCache;
  const core::Task<metagame::CoinsPiggyBankDTO> asking = bank->Get();
  co_await asking.Ended();
  const bool isThere = bank->IsAvailable() && !bank->IsMaxedOut();
  _button->GetObject().SetActive(isThere);
  if (isThere) _textCoins->SetText(std::to_string(bank->Value()->SoftCurrency));
}

void CoinsPiggyBankButton::Open() {
  _hub->Hub->PresentViewController(CreateCoinsPiggyBankPopupViewController(_hub->Services, _hub->Wallet));
}

}  // namespace ui
