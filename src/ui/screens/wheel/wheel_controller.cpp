/*
 * Leads the player from the wheel's popup out of the hub, through the spin and home again, and
 * carries out the wheel module's two requests, the spin and the ticket purchase. ShowWheel waits
 * for the popup and then for PlayWheel, which loads what the screen needs, leaves the hub and
 * waits for the gameplay screen to finish. The hub is given a task that ends when _wayHome is
 * completed, so _wayHome holds a value for as long as the player is away. Failed requests are
 * turned into the module's own error types.
 */
#include "ui/screens/wheel/wheel_controller.h"

#include "assets/factories/item_assets_factory.h"
#include "assets/factories/tour_assets.h"
#include "configuration/volatile_preferences.h"
#include "engine/core/delay.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/wheel_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/rewards/player_rewarder.h"
#include "net/metagame/metagame_async_client.h"
#include "presentation/assembly/match_art.h"
#include "presentation/effects/arena.h"
#include "ui/framework/loading_request.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/common/tour_loader.h"
#include "ui/screens/mainhub/i_hub_matches.h"
#include "ui/screens/offers/offer_words.h"
#include "ui/screens/offers/purchase_handler.h"
#include "ui/screens/wheel/wheel_face.h"
#include "ui/screens/wheel/wheel_gameplay.h"
#include "ui/screens/wheel/wheel_popups.h"
#include "ui/screens/wheel/wheel_reports.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

using foundation::StoreOutcome;
using liveops::WheelMetadata;
using liveops::WheelPurchaseError;
using liveops::WheelPurchaseErrorType;
using liveops::WheelSpinData;
using liveops::WheelSpinError;
using liveops::WheelSpinErrorType;

namespace {

constexpr const char* kWheelTour = "WheelFree";
constexpr const char* kLoading = "wheel_loading";

// Returns errors to the popup that sells the ticket, which shows them.
class WheelTicketPurchase final : public BasicPurchaseHandler {
 public:
  using BasicPurchaseHandler::BasicPurchaseHandler;

  // Gives the result of the purchase as a value. When there is no purchase, the answer is what
  // ShowFailure recorded, or Cancelled if it was not called.
  core::Task<StoreOutcome> Buy() {
    // Keeps this handler alive while the purchase is awaited, even if the caller lets go of it.
    const auto self = shared_from_this();
    const std::optional<Purchase> purchase = co_await BuyForMoney();
    co_return purchase ? StoreOutcome::Bought : _outcome;
  }

 private:
  void ShowFailure(StoreOutcome outcome) override { _outcome = outcome; }

  StoreOutcome _outcome = StoreOutcome::Cancelled;
};

}  // namespace

void ShowWheelArena(const Services& services) {
  presentation::MatchArt& art = *services->MatchArt;
  // Must come first: the two calls below work on the arena that this one loads.
  art.Arenas.Load(art.Tours->GetArenaAssetsById(kWheelTour), match::TerrainType::Hard);
  presentation::TurnArena(art.Arenas.Arena(), match::HalfCourtSide::Negative);
  presentation::ResetVisuals(art.Arenas.Arena(), /*inMenu=*/true);
}

// To the wheel and back to the hub

core::Task<bool> WheelController::ShowWheel(std::shared_ptr<const WheelMetadata> wheel) {
  // Without a ticket a free wheel is passed over with no popup. The answer is the same as after a
  // free spin that has a premium wheel to follow.
  if (wheel->IsFree() && !wheel->HasTicketAvailable()) co_return true;
  std::shared_ptr<WheelPopupViewController> popup;
  if (wheel->IsFree())
    popup = core::Make<WheelFreePopupViewController>(_services, wheel);
  else
    popup = core::Make<WheelPremiumPopupViewController>(_services, wheel);
  const core::Task<> closed =
      PresentUntilClosed(_services->Wireframe->CurrentNonLoadingViewController(), popup);
  co_await closed;
  // The player closed the popup without playing. A premium popup may have followed a free spin,
  // with the player still out of the hub, so the way home is taken here too; at home it does
  // nothing.
  if (!popup->Plays()) {
    GoToMainMenu();
    co_return wheel->IsPremium();
  }

  const core::Task<bool> playing = PlayWheel(wheel);
  // Waits without throwing. If loading fails or is cancelled, this counts as not having spun, and
  // the player still gets home.
  co_await playing.Ended();
  playing.Forget();
  const bool hasSpun = playing.HasSucceeded() && playing.Get();
  // The player stays out of the hub because the premium wheel comes next. _wayHome keeps its
  // value, so the next LeaveHub returns at once.
  if (hasSpun && wheel->IsFree() && _services->Caches->WheelCache->GetPremiumWheel()) co_return true;
  if (hasSpun && wheel->IsPremium())
    ReportWheel(_services, *wheel, &analytics::RudaraAnalytics::WheelLeaveToMainHubAfterPremium);
  GoToMainMenu();
  co_return hasSpun && wheel->IsPremium();
}

core::Task<bool> WheelController::PlayWheel(std::shared_ptr<const WheelMetadata> wheel) {
  const Services services = _services;
  std::shared_ptr<WheelGameplayViewController> screen;
  {
    // Lives to the end of this block, so the loading screen covers the change of arena until the
    // gameplay screen has been presented.
    LoadingRequest loading(services->Wireframe, kLoading);
    const auto looking = LoadWheelLook(services, wheel->IsFree());
    const auto look = co_await looking;
    const metagame::Deck& deck = services->Caches->PlayerInventoryCache->ActiveDeck();
    const auto dressing = services->ItemAssets->LoadLook(deck.ItemIds(), deck.Skin);
    const assets::Look server = co_await dressing;
    const core::Task<bool> arena =
        LoadTour(nullptr, services, *services->MatchArt->Tours, kWheelTour, TourDownloadReason::Match);
    co_await arena.Ended();  // if the download fails, another arena stands in
    // The hub is left after both looks have loaded. If either fails, the exception leaves a player
    // who was in the hub where they were.
    const core::Task<> leaving = LeaveHub();
    co_await leaving;
    ShowWheelArena(services);
    services->MetagameAudio->SetMusicState(MusicState::None);
    screen = core::Make<WheelGameplayViewController>(services, wheel, *look, server);
    services->Wireframe->PresentViewController(screen);
  }
  const core::Task<bool> finished = screen->Finished();
  screen = nullptr;  // or this task would keep the screen alive after the session
  const bool hasSpun = co_await finished;
  co_await core::RealDelay(0);  // lets the popup that completed the task finish first
  co_return hasSpun;
}

core::Task<> WheelController::LeaveHub() {
  // Already away, as when a premium wheel follows a free one.
  if (_wayHome) co_return;
  // Filled before Play is called, because the function passed to it takes this source's task.
  _wayHome.emplace();
  core::Task<> left;
  {
    // If the player has already left the hub, Play drops this function, and `source` with it. That cancels
    // `left`.
    const core::CompletionSource<> source;
    // `source` goes at the end of this block, which leaves the copy in the lambda as the last one.
    // Declared further out, it would keep `left` from being cancelled.
    left = source.GetTask();
    _services->Matches
        ->Play([source, home = _wayHome->GetTask()] {
          source.Complete();
          // For the hub, the visit to the wheel lasts until this task completes in GoToMainMenu.
          return home;
        })
        .Forget();
  }
  co_await left.Ended();
  // The player never left through here, so the mark is taken back. If it stayed, the next LeaveHub
  // would take the player for being away and return at once.
  if (left.IsCancelled()) _wayHome.reset();
  // Passes a cancellation or failure on to PlayWheel, which then does not show the wheel.
  left.Get();
}

void WheelController::GoToMainMenu() {
  // _wayHome is emptied before the task completes, so whatever runs in response finds the player
  // at home. A second call does nothing.
  if (const auto home = std::exchange(_wayHome, std::nullopt)) home->Complete();
}

// Called by the wheels' module

core::Task<WheelSpinData> WheelController::RequestMetagameToSpin(std::string groupedWheelId,
                                                                 std::string wheelId, std::string wheelTicket,
                                                                 std::string traceId) {
  metagame::MetagameWheelClient client(_services->ClientQueue, _services->RewardClaimer);
  const auto spinning = client.SpinWheel(groupedWheelId, wheelId, wheelTicket, traceId);
  // Waits without throwing, so that the error can be logged first and then replaced by the one
  // type the wheel module gets for a failed spin.
  co_await spinning.Ended();
  if (spinning.HasFailed()) {
    spinning.Forget();  // logs the error
    throw WheelSpinError(WheelSpinErrorType::Other, "Error on wheel spin call on backend");
  }
  co_return spinning.Get();
}

core::Task<> WheelController::BuyPremiumTicket(std::string sku, std::string wheelId, std::string wheelTicket,
                                               std::string traceId, core::CancelToken) {
  // Checked before anything is ordered, so a second purchase is not started while the store's
  // answer to another is awaited.
  if (configuration::VolatilePreferences::Current().WaitingForIapResponse())
    throw WheelPurchaseError(WheelPurchaseErrorType::IAPPending, "Another IAP is already in progress");
  // The wheel, its ticket and the trace travel inside the product's pack type, which ties the
  // purchase to this ticket.
  const metagame::WheelTicketOrder order{wheelId, wheelTicket, traceId};
  const auto purchase = std::make_shared<WheelTicketPurchase>(
      _services, BasicPurchaseHandler::Product{sku, "", order.ToPackType()},
      analytics::PurchaseAnalyticsDTO::FromPopup(sku, PriceOf(_services, {.Sku = sku}),
                                                 "WheelBuyTicketButton", metagame::ProductKind::LiveOpsTool));
  const auto buying = purchase->Buy();
  const StoreOutcome outcome = co_await buying;
  // A normal return means the ticket was bought. Every other outcome becomes an exception, with a
  // pending purchase given the same type as one already in progress above.
  switch (outcome) {
    case StoreOutcome::Bought: co_return;
    case StoreOutcome::Cancelled:
      throw WheelPurchaseError(WheelPurchaseErrorType::IAPCancel, "IAP cancelled");
    case StoreOutcome::Failed:
      throw WheelPurchaseError(WheelPurchaseErrorType::IAPFail, "IAP failed exception");
    case StoreOutcome::Pending: throw WheelPurchaseError(WheelPurchaseErrorType::IAPPending, "IAP pending");
    case StoreOutcome::AlreadyOwned:
      throw WheelPurchaseError(WheelPurchaseErrorType::UndefinedError, "Product already owned");
  }
}

}  // namespace ui
