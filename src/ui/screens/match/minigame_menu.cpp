#include "ui/screens/match/minigame_menu.h"

#include "engine/core/delay.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/minigame_cache.h"
#include "ui/kit/date_countdown.h"
#include "ui/kit/purchase_loading_modal.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/gacha/buy_tickets.h"
#include "ui/screens/rewards/reward_handler.h"
#include "ui/theme/widgets.h"

namespace ui {

void MinigameMenuView::SetTimer(int64_t seconds) {
  _countdown->SetRemainingTime(std::max<int64_t>(seconds, 0));
}
void MinigameMenuView::SetTicketsOnSale(bool areOnSale) {
  _ticketsButton->SetInteractable(areOnSale);
  _plus->SetActive(areOnSale);
}
void MinigameMenuView::SetPlayerTokenCount(int32_t tickets) {
  _tickets->SetText("x" + std::to_string(tickets));
}
void MinigameMenuView::SetTokenCost(int32_t tickets) { _cost->SetText(std::to_string(tickets)); }
void MinigameMenuView::ShowLoading() { _loadingModal->ShowLoading(); }
void MinigameMenuView::HideLoading() { _loadingModal->HideLoading(); }

MinigameMenuViewController::MinigameMenuViewController(MinigameMenuView& view, const Services& services,
                                                       std::shared_ptr<IWalletViewController> wallet,
                                                       std::shared_ptr<metagame::MetagameMinigameCache> event,
                                                       const TicketSales& ticketSales)
    : ScreenViewController(view),
      _services(services),
      _wallet(std::move(wallet)),
      _rewards(core::Make<RewardHandler>(services)),
      _event(std::move(event)),
      _ticketSales(ticketSales) {
  view.TicketsClicked.Add<&MinigameMenuViewController::OpenBuyTickets>(this);
  _rewards->Bind(*this, _wallet);
}

void MinigameMenuViewController::Present() {
  _wallet->AddStaticOnView(TView());
  _observing.clear();
  _observing.push_back(
      _services->Caches->PlayerTokensCache->AddCacheObserverCallback([this](const auto&) { ShowTickets(); }));
  _observing.push_back(_event->AddCacheObserverCallback([this](const auto&) { ShowTickets(); }));
  if (std::exchange(_hasEntered, true)) return;
  const bool returnsToMatch = IsMatchRunning();
  Enter(returnsToMatch);
  UpdateEventTimerAsync().Forget();
  if (!returnsToMatch) return;
  TView().ShowLoading();
  Rejoin().Forget();
}

void MinigameMenuViewController::Destroy() {
  _closing.Cancel();
  _observing.clear();
  ScreenViewController::Destroy();
}

void MinigameMenuViewController::ShowTickets() {
  TView().SetPlayerTokenCount(_services->Caches->PlayerTokensCache->GetAmountOf(_event->TokenKind()));
  TView().SetTokenCost(_event->Instance()->GetEntryTokenCostForCurrentLevel());
}

// Also reloads the tickets at midnight (UTC), when players get new ones.
core::Task<> MinigameMenuViewController::UpdateEventTimerAsync() {
  constexpr int64_t day = 86400;
  int64_t asked = -1;
  while (View()) {
    TView().SetTimer(_event->SecondsToEnd());
    const int64_t today = _services->Clock->Now() / day;
    if (std::exchange(asked, today) != today) _services->Caches->PlayerTokensCache->UpdateData().Forget();
    co_await core::Delay(0, _closing.Token());
  }
}

bool MinigameMenuViewController::CanPlay(std::string_view missingTicketsKey) const {
  const bool isOpen = _event->IsAvailable();
  const bool canPlay = isOpen && _event->PlayerHasEnoughTicketsToPlay(*_services->Caches->PlayerTokensCache);
  if (!canPlay) ShowToast(_services, isOpen ? missingTicketsKey : "event_ended");
  return canPlay;
}

core::Task<> MinigameMenuViewController::Play(Minigame minigame) {
  if (_closing.IsCancelled() || std::exchange(_isBusy, true)) co_return;
  TView().ShowLoading();
  const core::Task<> playing = minigame(this, _services);
  co_await playing.Ended();  // reached only if no match came about: otherwise this screen is gone
  _isBusy = false;
  TView().HideLoading();
}

void MinigameMenuViewController::OpenBuyTickets() {
  if (AreTicketsOnSale(_services, _ticketSales))
    return PresentViewController(CreateGachaBuyTicketsPopupViewController(_services, _ticketSales));
  ShowToast(_services, "not_available_label");
}

}  // namespace ui
