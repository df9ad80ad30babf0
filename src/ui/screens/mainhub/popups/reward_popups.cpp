/*
 * Tells whether rewards are waiting for the player and shows them over the hub. The checks read
 * the caches, while the matching coroutines take bags from the bag cache or claim rewards through
 * a client. Bags end at ShowPendingBags, which ShowInterruptedBags also calls once its own queue
 * is empty. Rewards shown through CreateRewardHandler fly from a point that OriginOfGains works
 * out at that moment. The coroutines read the hub context again after waiting, so it must outlive
 * their tasks.
 */
#include "ui/screens/mainhub/popups/reward_popups.h"

#include "analytics/rudara_analytics.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/events/boss_mode.h"
#include "metagame/events/bullseye_cache.h"
#include "metagame/events/metagame_events_cache.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/signature_moves.h"
#include "ui/screens/events/mini_game_rewards.h"
#include "ui/screens/feature_clients.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/rewards/bag_open_screen.h"
#include "ui/screens/rewards/reward_handler.h"

namespace ui {

using metagame::RewardOrigin;

core::Vector2 OriginOfGains(const HubContext& hub) {
  // The point depends on the tab shown at the time of the call, so it is worked out anew for each
  // handler or bag instead of being kept.
  const core::Vector3 place = hub.Hub->TabItem(MainHubTab(hub.Hub->ShownIndex())).GetTransform().Position();
  return {place.x, place.y};
}
static std::shared_ptr<RewardHandler> CreateRewardHandler(const HubContext& hub) {
  const auto rewards = core::Make<RewardHandler>(hub.Services);
  rewards->Bind(*hub.Hub, hub.Wallet, OriginOfGains(hub));
  return rewards;
}

// Bags

bool IsAnyBagInterrupted(const HubContext& hub) {
  return hub.Services->Caches->BagCache->NextOpeningBagInQueue() != nullptr;
}
bool IsAnyBagPending(const HubContext& hub) { return hub.Services->Caches->BagCache->HasPendingChest(); }

core::Task<> ShowInterruptedBags(const HubContext& hub) {
  const auto bags = hub.Services->Caches->BagCache;
  // Each pass takes the head of the queue and removes it before showing it, so the loop moves on
  // to the next bag and ends when the queue returns null.
  while (const metagame::MetagameOpeningBag* next = bags->NextOpeningBagInQueue()) {
    // Copied because `next` points to the cache's own bag, which is removed below while its fields
    // are still needed.
    const metagame::MetagameOpeningBag bag = *next;
    // Removes the bag from the cache only. The back end keeps it until the player has seen it, and sends it
    // again at the next start.
    bags->RemoveOpeningBag(bag.Id);
    hub.Services->Analytics->OpenPendingBag(bag.Reward, "InterruptedChest", /*isCredited=*/false);
    // The prize came with the bag, so the callback hands it over as a finished task and makes no
    // request.
    const std::function collect = [prize = bag.Reward] {
      return core::Task<metagame::MetagameBagPrize>::Completed(prize);
    };
    const BagData data{bag.ContentType, bag.ContentType, bag.RerollsLeft};
    const core::Task<> opening = hub.Hub->ShowBagOpening(data, collect, OriginOfGains(hub));
    co_await opening;
  }
  // Runs even if no interrupted bag was found.
  co_await ShowPendingBags(hub);
}

core::Task<> ShowPendingBags(const HubContext& hub) {
  const auto rewards = CreateRewardHandler(hub);
  co_await rewards->ShowNextPendingBags(RewardOrigin::Unknown);
}

// Events

bool IsBullseyeRewardPending(const HubContext& hub) {
  const metagame::MetagameBullseyeCache& bullseye = *hub.Services->Caches->EventsCache->BullseyeCache();
  return bullseye.IsAvailable() && bullseye.HasPendingRewards();
}

core::Task<> ShowBullseyeReward(const HubContext& hub) {
  return ClaimAndPresentMiniGameRewards(hub.Services, core::Ref<ViewController>(hub.Hub), "",
                                        /*playerDisconnected=*/true, hub.Token);
}

bool IsBossModeRewardPending(const HubContext& hub) {
  const metagame::MetagameBossModeCache& bossMode = *hub.Services->Caches->EventsCache->BossModeCache();
  return bossMode.IsAvailable() && bossMode.HasPendingReward();
}

core::Task<> ShowBossModeReward(const HubContext& hub) {
  const Services services = hub.Services;
  metagame::MetagameBossModeClient client = CreateBossModeClient(services);
  const metagame::RewardList won = co_await client.ClaimReward();
  // With nothing won, the events aren't refreshed either.
  if (won.empty()) co_return;
  const auto rewards = CreateRewardHandler(hub);
  const auto showing = rewards->ShowRewardsAsync(won, RewardOrigin::BossModeMatch, hub.Token);
  co_await showing.Ended();
  // Starts after the showing has ended and isn't awaited, so a caller that continues after this
  // task may still see the old events.
  services->Caches->EventsCache->RefreshEvents().Forget();
}

// Signature moves

bool IsSignatureMoveUpgradeDue(const HubContext& hub) {
  return !hub.Services->Caches->PlayerInventoryCache->AvailableSignatureMoveUpgrades.empty();
}

core::Task<> UpgradeSignatureMoves(const HubContext& hub) {
  const auto client = CreateSignatureMoveClient(hub.Services);
  // The upgrades are done by this one call. The handler below just presents their result.
  const metagame::RewardList upgrades = co_await client->UpgradeAll();
  if (upgrades.empty()) co_return;
  const auto rewards = CreateRewardHandler(hub);
  const auto showing = rewards->ShowRewardsAsync(upgrades, RewardOrigin::SignatureMoveAutoUpgrade, hub.Token);
  co_await showing;
}

}  // namespace ui
