/*
 * Shows the player's match bags on the home screen and leads from a touch to the opened bag. The
 * bag cache drives the cells: each notification sets them up again from the state of the bags. A
 * touch on a finished bag goes to Open, and one on a locked bag presents a popup from which it can
 * be opened at once. Both routes check the price in OpenAvailableMatchBag, then hand a collecting
 * function to the hub's bag opening, which requests the prize and reports it. The first bag of the
 * tutorial takes its own request and extra reports.
 */
#include "ui/screens/mainhub/home/match_bags.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "assets/factories/bag_assets_repository.h"
#include "assets/factories/tour_label.h"
#include "configuration/runtime_configuration.h"
#include "foundation/client/game_monitor.h"
#include "foundation/time/clock.h"
#include "liveops/api/rudara_ads.h"
#include "metagame/caches/inventory_cache.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/metagame_bags_client.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/matches/metagame_tour_configs.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/progress/gameplay_tutorial_client.h"
#include "metagame/shop/premium.h"
#include "ui/kit/tell_player.h"
#include "ui/screens/common/gems_promotion.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/home/bag_view_cell.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/main_menu.h"
#include "ui/screens/mainhub/popups/popup_sequence.h"
#include "ui/screens/rewards/bag_content_view.h"
#include "ui/screens/rewards/bag_open_screen.h"

namespace ui {

using metagame::MetagameBagState;

// The lesson to which a new player's first bag belongs.
static constexpr auto kLesson = metagame::Tutorials::V2MetagameUpgradeTutorial;
// Holds for the first step of this lesson alone. The answer can change once the bag has been
// opened, so code that needs it afterwards must ask beforehand, as Collect() does.
static bool IsFirstBag(const Services& services) {
  const metagame::PlayerTutorialCache& tutorials = *services->Caches->TutorialCache;
  return tutorials.GetCurrentOnboardingTutorial() == kLesson && tutorials.GetTutorialStep(kLesson) == 0;
}

MatchBags::MatchBags(const HubRef& hub, MainMenuView& home) : HomePart(hub) {
  for (int32_t index = 0; index < MainMenuView::BagCount; ++index) {
    BagViewCell& cell = BagViewCell::Create(home.BagPlace(index));
    // The cell owns this subscription. The lambda is needed because the handler must know the
    // index of its cell.
    cell.Own(cell.Clicked.Add([this, index] { Click(index); }));
    // Sets up all cells and not just the expired one, because the hints on locked bags depend on
    // whether another bag is opening.
    cell.Expired.Add<&MatchBags::SetupMatchBags>(this);
    _cells.emplace_back(&cell);
  }
}

void MatchBags::Present() {
  Observe(
      _hub->Services->Caches->BagCache->AddCacheObserverCallback([this](const auto&) { SetupMatchBags(); }));
}

// Throws std::out_of_range for an index without a bag. The result refers to data of the cache, so
// values that are needed after a wait should be copied, as OpenedMatchBag does.
const metagame::MetagameMatchBag& MatchBags::Bag(int32_t index) const {
  return _hub->Services->Caches->BagCache->MatchBags().at(size_t(index));
}

void MatchBags::SetupMatchBags() {
  const size_t bags = _hub->Services->Caches->BagCache->MatchBags().size();
  const bool isVisible = _hub->Services->Configuration->FeatureToggle.IsBagsVisible;
  for (size_t index = 0; index < _cells.size(); ++index) {
    // With 3 bags, cells 0 to 2 are shown and any further ones hidden. Hidden cells aren't set up,
    // since Bag() would throw for an index beyond the bags.
    _cells[index]->GetObject().SetActive(isVisible && index < bags);
    if (isVisible && index < bags) SetupMatchBag(int32_t(index));
  }
}

void MatchBags::SetupMatchBag(int32_t index) {
  using Widget = BagViewCell::LockedWidgetVisibility;
  const Services& services = _hub->Services;
  const auto bags = services->Caches->BagCache;
  const metagame::MetagameMatchBag& bag = Bag(index);
  BagViewCell& cell = *_cells[size_t(index)];
  // Ends here because an empty bag has no type or tour to look up below.
  if (bag.IsEmpty) return cell.SetupEmptyLayout();

  const auto clock = services->Clock;
  const BagViewCell::Bag shown{
      services->BagAssets->GetBagSpritePromise(services->BagAssets->GetBagAssetsByType(bag.Type)),
      assets::GetTourLabel(services->Configs->TourConfig->GetTourById(bag.TourId))};
  const int64_t whole = services->Configs->BagsConfig->GetTotalSecondsToOpen(bag.Type);
  // The offer to queue comes first, as it requires that another bag is opening. Without that
  // offer, an opening bag means no hint, and if none is opening the player is invited to unlock
  // this one.
  const Widget widget = ShowAddBagToQueue()        ? Widget::ShowAddToQueue
                        : bags->HasAnyBagOpening() ? Widget::DontShow
                                                   : Widget::ShowTapToUnlock;
  // Comes before the state is examined: a new bag is animated as locked, and the server is told
  // that it is no longer new, so that the animation isn't repeated at later setups.
  if (bag.IsNew) {
    cell.AnimateLockedLayout(shown, whole, widget);
    return CreateBagsClient(services)->MarkBagNotNew(index).Forget();
  }
  switch (bag.GetBagState(*clock)) {
    case MetagameBagState::BAG_READY_TO_OPEN: return cell.SetupLockedLayout(shown, whole, widget);
    case MetagameBagState::BAG_QUEUED:
      // The countdown copies the clock and the time instead of holding on to `bag`, because the
      // cell calls it later, when the cache may have changed. With a start at 1000 and the clock
      // at 940, it returns 60.
      return cell.SetupQueuedLayout(shown,
                                    [clock, at = bag.Queue.StartUnlockingAt] { return at - clock->Now(); });
    case MetagameBagState::BAG_OPENING:
      return cell.SetupUnlockingLayout(
          shown, services->Ads->CanSpeedUpBags(index, false),
          [clock, at = bag.UnlockAt] { return at - clock->Now(); },
          [bags, index] { return bags->GetHardCurrencyAmountToForceOpen(index); });
    case MetagameBagState::BAG_COLLECT: return cell.SetupUnlocked(shown);
    case MetagameBagState::BAG_EMPTY: return;
  }
}

bool MatchBags::ShowAddBagToQueue() const {
  const metagame::MetagamePremiumCache& premium = *_hub->Services->Caches->PremiumCache;
  const metagame::MetagameBagCache& bags = *_hub->Services->Caches->BagCache;
  // The queue must be enabled, and the player needs an active premium or a queue that is open to
  // everyone. There also has to be a bag opening to wait for and no bag waiting already, so the
  // queue holds one bag.
  return premium.Perks().BagQueueEnabled && (premium.IsActive() || premium.ShowBagQueueForAllUsers()) &&
         !bags.HasAnyBagQueued() && bags.HasAnyBagOpening();
}

void MatchBags::Click(int32_t index) {
  // The state is computed at the touch and not taken from the cell, so a bag that has finished
  // since the last setup opens directly.
  switch (Bag(index).GetBagState(*_hub->Services->Clock)) {
    case MetagameBagState::BAG_EMPTY: return ShowToast(_hub->Services, "overlay_empty_match_bag");
    case MetagameBagState::BAG_COLLECT: return Open(index, /*forceOpen=*/false);
    // Covers bags that are ready to open, queued or opening.
    default: return ClickLockedMatchBag(index);
  }
}

void MatchBags::ClickLockedMatchBag(int32_t index) {
  const auto content = CreateBagContentViewController(_hub->Services, _hub->Wallet, index);
  // The subscription is kept in a member, so presenting another popup replaces it.
  _openNow = content->OpenNow.Add([this, index] {
    if (IsFirstBag(_hub->Services)) _hub->Services->Analytics->OnboardingV2_Metagame_BagForceOpen();
    ForceOpenMatchBag(index);
  });
  _closed = content->Closed.Add([this, index] {
    SetupMatchBags();  // the bag's speed-up may have been used, or a pass bought
    // Reports the button on the home screen only if the bag is still opening and can still be sped
    // up after the popup has closed.
    if (Bag(index).GetBagState(*_hub->Services->Clock) == MetagameBagState::BAG_OPENING &&
        _hub->Services->Ads->CanSpeedUpBags(index, false))
      _hub->Services->Analytics->ShowSpeedUpButton("MainScreen");
  });
  // A player who opens the bag at once doesn't see its speed-up button afterwards, so none is reported.
  content->TView().Own(content->TView().OpenNowClicked.Add([self = core::Ref<MatchBags>(this)] {
    // The popup's view owns this handler and could outlive this part, hence the check. Clearing
    // _closed drops the whole handler above, including its setup of the cells, which then relies
    // on the cache's next notification.
    if (self) self->_closed = {};
  }));
  // Asked when the popup is created, so the step is reported for the tutorial's bag alone.
  if (IsFirstBag(_hub->Services))
    content->TView()
        .StartUnlockingClicked.Add<&analytics::RudaraAnalytics::OnboardingV2_Metagame_BagStartOpen>(
            _hub->Services->Analytics.get());
  _hub->Hub->PresentViewController(content);
}

void MatchBags::PresentOpeningMatchBag() {
  const int32_t index =
      _hub->Services->Caches->BagCache->GetCurrentMatchBagIndexByState(MetagameBagState::BAG_OPENING);
  // A negative index means that no bag is opening.
  if (index >= 0 && _hub->Services->Configuration->FeatureToggle.IsBagsVisible) ClickLockedMatchBag(index);
}

void MatchBags::Open(int32_t index, bool forceOpen) {
  // If an opening is already waiting in the hub, a further touch is ignored, so quick touches
  // don't queue several openings.
  for (const auto& waiting : _hub->Hub->EnqueuedViewControllers())
    if (dynamic_cast<const BagOpenViewController*>(waiting.get())) return;
  // The callback may run after this part has gone, so it holds a reference that can be checked
  // instead of a bare `this`.
  const core::Ref<MatchBags> self = this;
  _hub->Home->Popups().ShowAfterRemoteCharacters([self, index, forceOpen] {
    if (self) self->OpenAvailableMatchBag(index, forceOpen).Forget();
  });
}

namespace {

// The bag's data when the player opened it.
struct OpenedMatchBag {
  // Copied before the request is sent, because afterwards the cache may no longer hold this bag.
  int32_t Index = 0;
  bool ForceOpen = false, WasQueued = false;
  std::string Type, TourId;
  int64_t InitialSeconds = 0, RemainingSeconds = 0;
  int32_t Cost = 0;
  bool IsAnotherUnlocking = false;

  // `gems` is a parameter because a cancelled purchase reports the price asked, and a completed
  // one the gems that were really taken.
  analytics::BagToOpenNow Report(int32_t gems) const {
    return {Type, TourId, RemainingSeconds, InitialSeconds, gems, IsAnotherUnlocking};
  }
};

using MatchBagPrize = metagame::MetagameBagsClient::MatchBagPrize;

// The parameters are taken by value so that they live in the coroutine while it waits. Likewise,
// the client is kept in a local variable until its request has ended.
core::Task<MatchBagPrize> Ask(Services services, OpenedMatchBag bag) {
  if (!IsFirstBag(services)) {
    const auto client = CreateBagsClient(services);
    const core::Task<MatchBagPrize> collected = client->CollectBagPrize(bag.Index, bag.ForceOpen);
    co_return co_await collected;
  }
  const auto client = CreateTutorialClient(services);
  const core::Task<json::Value> opened = client->FinishTutorialOpenBagStep(kLesson, bag.ForceOpen, bag.Index);
  const json::Value prize = co_await opened;
  // The tutorial's answer is read as a prize without a price, so the price computed beforehand
  // stands in for the gems spent.
  co_return MatchBagPrize{metagame::MetagameBagPrize::Read(prize), bag.Cost};
}

core::Task<metagame::MetagameBagPrize> Collect(Services services, OpenedMatchBag bag) {
  const auto analytics = services->Analytics;
  // Must be asked before the request, which finishes the tutorial's step and so changes the
  // answer.
  const bool isFirst = IsFirstBag(services);
  const core::Task<MatchBagPrize> request = Ask(services, bag);
  // Waits for the end without taking the result, so that a failed purchase can be reported as
  // cancelled before Get() is called.
  co_await request.Ended();
  if (request.HasFailed() && bag.ForceOpen) {
    analytics->CancelBuyOpenBagNow(bag.Report(bag.Cost), "ServerError");
    analytics->CancelBuyBagForcedOpen(bag.Type, bag.Cost, "ServerError", "Menu");
  }
  const auto& [prize, gems] = request.Get();
  analytics->IncrementOpenedMatchBagCount(gems > 0);
  const auto newCards =
      metagame::GetNewAcquiredCardsOnAddedDeck(*services->Caches->PlayerInventoryCache, prize.Items);
  const analytics::OpenedBag opened{bag.TourId, prize.HardCurrency, prize.SoftCurrency(), prize.Items,
                                    newCards};
  // Spending is reported as a negative change: 30 gems become -30. Nothing is reported for a bag
  // opened without gems.
  if (gems > 0) analytics->GemsVariation(-gems, "ForceOpenMatchBag");
  analytics->OpenBag(opened, bag.Type, bag.RemainingSeconds, bag.InitialSeconds, bag.WasQueued);
  if (isFirst) analytics->TutorialOpenBag(opened, bag.Type, bag.RemainingSeconds, bag.InitialSeconds);
  if (bag.ForceOpen) {
    analytics->BuyBagForcedOpen(bag.Type, bag.Cost, "Menu");
    analytics->BuyOpenBagNow(bag.Report(gems));
    if (isFirst) analytics->TutorialBuyOpenBagNow(bag.Report(gems));
  }
  co_return prize;
}

}  // namespace

core::Task<> MatchBags::OpenAvailableMatchBag(int32_t index, bool forceOpen) {
  const Services services = _hub->Services;
  const auto caches = services->Caches;
  const metagame::MetagameMatchBag& bag = Bag(index);
  OpenedMatchBag opened{.Index = index,
                        .ForceOpen = forceOpen,
                        .WasQueued = bag.Queue.AddedToQueue,
                        .Type = bag.Type,
                        .TourId = bag.TourId,
                        .InitialSeconds = services->Configs->BagsConfig->GetTotalSecondsToOpen(bag.Type)};
  // A bag whose unlocking hasn't begun still has its whole time ahead, so UnlockAt isn't used for
  // it. For one that unlocks at 10000 with the clock at 9400, 600 seconds remain.
  const bool hasBegun = bag.GetBagState(*services->Clock) != MetagameBagState::BAG_READY_TO_OPEN;
  opened.RemainingSeconds = hasBegun ? bag.UnlockAt - services->Clock->Now() : opened.InitialSeconds;
  opened.IsAnotherUnlocking = caches->BagCache->IsAnotherBagAlreadyUnlocking(index);
  // The cost stays 0 for a bag that has finished, so the check of the player's gems below doesn't
  // hold it up.
  if (forceOpen) opened.Cost = caches->BagCache->GetHardCurrencyAmountToForceOpen(index);
  if (opened.Cost > caches->PlayerCache->HardCurrency()) {
    services->Analytics->CancelBuyBagForcedOpen(bag.Type, opened.Cost, "NotEnoughGems", "Menu");
    services->Analytics->CancelBuyOpenBagNow(opened.Report(opened.Cost), "NotEnoughGems");
    // With a cost of 50 and 30 gems in hand, the offer is for the missing 20. The offer runs on by
    // itself, and this opening ends without asking for the bag.
    co_return OfferMissingGems(opened.Cost - caches->PlayerCache->HardCurrency()).Forget();
  }

  // The position of the touched cell is passed on as the place from which the opening starts.
  const core::Vector3 origin = _cells[size_t(index)]->GetTransform().Position();
  const std::string type = opened.Type;
  // Holds copies and not `this`, so it stays valid wherever the hub calls it. The prize isn't
  // requested until then.
  const std::function<core::Task<metagame::MetagameBagPrize>()> collect = [services, opened] {
    return Collect(services, opened);
  };
  const core::Task<> opening = _hub->Hub->ShowBagOpening({type, type}, collect, {origin.x, origin.y});
  co_await opening;
}

core::Task<> MatchBags::OfferMissingGems(int32_t gems) {
  const GemsPromotion promotion{
      .MissingGems = gems, .Location = "Menu", .Reason = "GemsPromotionForBagForceOpen"};
  // Uses the same wallet as the bag's popup, and the hub as the screen on which the offer appears.
  const core::Task<bool> offer =
      OfferGems(core::Ref<ViewController>(_hub->Hub), _hub->Services, promotion, _hub->Wallet);
  co_await offer;
}

}  // namespace ui
