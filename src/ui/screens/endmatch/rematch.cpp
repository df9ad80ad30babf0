#include "ui/screens/endmatch/rematch.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "match/netcode/messages/join_messages.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/matchmaking/matchmaking_client.h"
#include "metagame/model/matches/after_match.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/session_clients.h"
#include "metagame/shop/metagame_purchase_broker.h"
#include "metagame/shop/metagame_shop_client.h"
#include "net/metagame/failure.h"
#include "net/metagame/metagame_async_client.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/endmatch/end_match.h"
#include "ui/screens/endmatch/rematch_button.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/matchmaking/match_strings.h"
#include "ui/screens/shop/buy_coins_popup.h"

namespace ui {

using match::PlayerGameplayProfile;

void RematchUiRequestDispatcher::SetCanRequest() {
  _canRequest = true;
  for (const bool isOpponent : {false, true}) Show(isOpponent);
}

// A new request replaces the same player's earlier refusal or departure.
void RematchUiRequestDispatcher::RequestAccepted(bool isOpponent) {
  _states[isOpponent] = {};
  Change(isOpponent, &State::Accepted);
}

void RematchUiRequestDispatcher::Change(bool isOpponent, bool State::*what) {
  if (!std::exchange(_states[isOpponent].*what, true) && _canRequest) Show(isOpponent);
}

// The player's own balloon never shows a refusal.
void RematchUiRequestDispatcher::Show(bool isOpponent) const {
  const State& state = _states[isOpponent];
  const bool refuses =
      isOpponent && (state.Cancelled || (state.DisconnectedFromGameplayServer && !state.Accepted));
  if (refuses || state.Accepted)
    _view.ShowMessageBalloon(
        isOpponent, Localizer::Localize(refuses ? "end_match_rematch_deny" : "end_match_rematch_request"));
}

static metagame::MetagamePurchaseBroker BrokerOf(const Services& services) {
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  return {caches.PlayerCache, caches.PlayerShopCache, caches.PlayerTokensCache};
}

EndMatchRematch::EndMatchRematch(const Services& services, const EndedMatch& match,
                                 const match::EndMatchPlayerResult& player,
                                 const match::EndMatchPlayerResult& opponent, ViewController& screen,
                                 EndMatchView& view, Terms terms)
    : _services(services),
      _match(match),
      _screen(screen),
      _view(view),
      _terms(terms),
      _matchmakingClient(std::make_shared<metagame::MatchmakingClient>(metagame::MatchmakingMode::Default,
                                                                       services->Clients->Matchmaking)),
      _dispatcher(view),
      _wasWon(player.WonAgainst(opponent)),
      _score{player.Score, opponent.Score},
      _hasSomebodyForfeited(player.Forfeited || opponent.Forfeited),
      _canRematch(CanRematch()) {
  _view.RematchButton().Clicked.Add<&EndMatchRematch::Press>(this);
  _view.RematchButton().TimerFinished.Add<&EndMatchRematch::OnRematchTimerFinished>(this);
  ShowButton();
  if (_canRematch) _view.RematchButton().SetupTimer(RematchTimerLimit);
  Listen();
  if (_match.Opponent.PlayerId == PlayerGameplayProfile::BotId) OnOpponentLeft();
}

EndMatchRematch::~EndMatchRematch() {
  _matchmakingClient->UnsubscribeFromOpponentRematch();
  _matchmakingClient->UnsubscribeFromOpponentRematchCancel();
  if (_match.Client) _match.Client->ResetLeftMatchHandler();
}

const metagame::TourConfig* EndMatchRematch::Tour() const {
  const metagame::MetagameTourConfigs& tours = *_services->Configs->TourConfig;
  return tours.TourExists(_match.TourId) ? &tours.GetTourById(_match.TourId) : nullptr;
}

bool EndMatchRematch::CanRematch() const {
  const metagame::TourConfig* tour = Tour();
  if (!tour || _terms.IsBetweenFriends) return tour != nullptr;
  return !ReasonAgainst() && BrokerOf(_services).CanBuyOrCompleteWithHardCurrency(tour->EntryFee);
}

const char* EndMatchRematch::ReasonAgainst() const {
  if (!_terms.IsBetweenFriends) {
    if (_hasSomebodyForfeited) return "cant_rematch_forfeited_match";
    if (_match.RematchCount >= metagame::kMaxRematches) return "end_match_maximum_number_of_rematches";
    if (!_services->Caches->PlayerInventoryCache->HasStringsToPlay()) return "out_of_strings_title";
  }
  return _wish == Wish::Asking ? "overlay_waiting_rematch_response" : nullptr;
}

// Called as soon as the match has ended: the opponent may ask while the winner still celebrates.
void EndMatchRematch::Listen() {
  const core::Ref<EndMatchRematch> self(this);
  _matchmakingClient->SubscribeToOpponentRematch([self] {
    if (self) self->OnOpponentAsks();
  });
  _matchmakingClient->SubscribeToOpponentRematchCancel([self](const std::string&) {
    if (!self) return;
    self->HideButton();
    self->_dispatcher.RequestCancel(true);
  });
  if (_match.Client)
    _match.Client->OnLeftMatch([self](const match::LeftMatchMessage& message) {
      if (self && message.PublicId == self->_match.Opponent.PlayerId) self->OnOpponentLeft();
    });
}

void EndMatchRematch::OnOpponentLeft() {
  _opponentLeft = true;
  HideButton();
  _dispatcher.RequestDisconnectedFromGameplayServer(true);
}

// An opponent who was disconnected may ask late, and must still get an answer.
void EndMatchRematch::OnOpponentAsks() {
  _opponentLeft = false;
  _dispatcher.RequestAccepted(true);
  if (!std::exchange(_isButtonHidden, false) || !_canRematch) return;
  if (_wish == Wish::Asking || _wish == Wish::Withdrawing)
    _matchmakingClient->UnsubscribeFromMatchFoundRoute();  // the player's earlier request has ended
  _wish = Wish::Free;
  _view.RematchButton().Return();
  ShowButton();
  if (_dispatcher.CanRequest()) _view.RematchButton().StartCountdown();
}

void EndMatchRematch::HideButton() {
  _isButtonHidden = true;
  if (_coinsOffer) _coinsOffer->Close();
  _view.RematchButton().Hide();
}

void EndMatchRematch::ShowButton() const {
  _view.RematchButton().SetActive(_canRematch && _wish == Wish::Free,
                                  /*saysWhyNot=*/Tour() && (_wish == Wish::Free || _wish == Wish::Asking));
}

void EndMatchRematch::Open() {
  _dispatcher.SetCanRequest();
  if (_canRematch && !_opponentLeft) _view.RematchButton().StartCountdown();
}

void EndMatchRematch::OnRematchTimerFinished() {
  Cancel();
  _dispatcher.RequestCancel(false);
  HideButton();
}

// The request

void EndMatchRematch::Press() {
  _services->Analytics->ClickedRematch(_match.TourId, _wasWon, _score[0], _score[1]);
  if (const char* const reason = ReasonAgainst()) return ShowToast(_services, reason);
  if (_terms.IsBetweenFriends) return Request();
  BrokerOf(_services).ShopPurchaseWithSoftCurrency(
      Tour()->EntryFee, [this] { Request(); },
      [this](const metagame::MetagamePurchaseBroker::CurrencyValues& lacking) {
        if (lacking.MissingGems > 0) return ShowToast(_services, "end_match_rematch_not_enough_gold");
        const auto popup = CreateBuyCoinsPopUpViewController(lacking.MissingCoins, lacking.GemsCost,
                                                             std::make_shared<NullWalletViewController>());
        popup->Answered.Add<&EndMatchRematch::OnCoinsAnswered>(this);
        _coinsOffer = popup.get();
        _screen.PresentViewController(popup);
      });
}

// The server takes the fee as the match begins: the coins must be there by then.
void EndMatchRematch::OnCoinsAnswered(bool wantsThem) {
  if (!wantsThem) {
    Cancel();
    _dispatcher.RequestCancel(false);
    return;
  }
  if (!CanStillAsk()) return;  // the time has ended or the opponent has left just now
  const int32_t fee = Tour()->EntryFee;
  const auto lacking = BrokerOf(_services).CalculateCurrencyValues(fee);
  CreateShopClient(_services)->ConvertGemsToPayCoins(fee).Then(
      this, [this, fee, lacking](const core::Task<>& bought) {
        if (!bought.HasSucceeded()) return;
        _services->Analytics->ConvertedGemsToCoins(fee, lacking.MissingCoins, lacking.GemsCost, "Rematch");
        Request();
      });
}

void EndMatchRematch::Request() {
  // The time may have ended, or the opponent left, while gems were being exchanged for coins.
  if (!CanStillAsk()) return;
  if (!_terms.IsBetweenFriends) PrepareStringForMatch(_services, "End Match auto-equip");
  _wish = Wish::Asking;
  ShowButton();
  _dispatcher.RequestAccepted(false);
  _matchmakingClient->RequestRematch(_match.TourId, _terms.LevelCap)
      .Then(this, [this](const core::Task<metagame::FoundMatch>& search) {
        if (search.HasSucceeded()) {
          _view.RematchButton().Hide();
          return Found(search.Get());
        }
        // The player or a lost connection may also have cancelled the search.
        if (!search.IsCancelled()) logging::Error("There is no rematch");
        if (_wish == Wish::Asking) _wish = Wish::Free;
        if (_wish == Wish::Withdrawing) _wish = Wish::Declined;
        ShowButton();
      });
}

// Once the match is being created, the back end refuses to cancel it, and the player has to play.
void EndMatchRematch::Cancel(std::function<void()> exit) {
  if (_wish == Wish::Free || _wish == Wish::Declined) {
    _wish = Wish::Declined;
    ShowButton();
    if (!_opponentLeft) _matchmakingClient->CancelRematch().Forget();
    if (exit) exit();
    return;
  }
  if (exit) _exit = std::move(exit);
  if (std::exchange(_wish, Wish::Withdrawing) == Wish::Withdrawing) return;  // the answer is on its way
  ShowButton();
  _matchmakingClient->CancelRematch().Then(this, [this](const core::Task<>& cancelled) {
    const std::function<void()> leave = std::exchange(_exit, nullptr);
    if (_wish == Wish::Withdrawing) {  // otherwise a lost connection or the opponent's request ended this one
      const bool hasBegun = net::IsRefusal(net::CodeOf(cancelled));
      _wish = hasBegun ? Wish::Asking : Wish::Declined;
      if (hasBegun) return;
      _matchmakingClient->UnsubscribeFromMatchFoundRoute();
    }
    if (leave) leave();
  });
}

}  // namespace ui
