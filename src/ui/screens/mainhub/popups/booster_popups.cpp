/*
 * Decides whether two popups are due and shows them: one for a booster that a tour has unlocked,
 * one that suggests spending wildcards. Each show function repeats the lookup of its test and
 * dereferences the result unchecked, so it may be called only while the test holds. Both record
 * the news as shown before the popup opens, boosters in the lifetime events, wildcards by erasing
 * the pending requests. FindNudge passes these requests to Evaluate, which also drops outdated
 * ones, so even the test changes the cache.
 */
#include "ui/screens/mainhub/popups/booster_popups.h"

#include "analytics/event_records.h"
#include "analytics/rudara_analytics.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/text.h"
#include "foundation/values/generators.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/inventory/player_booster_inventory_cache.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/inventory/wildcard_cap_reconciler.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/player/metagame_player_cache.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/consumables/booster_unlocked.h"
#include "ui/screens/consumables/wildcard_popups.h"
#include "ui/screens/lineup/champions.h"
#include "ui/screens/lineup/lineup.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"

namespace ui {

using metagame::WildcardCapDeferredNudge;
using metagame::WildcardCapRarity;

// Built anew for each question; what has been seen is kept in the hub's LifetimeEvents.
static metagame::BoostersLifetimeEvents SeenBoosters(const HubContext& hub) {
  return {hub.Services->Configs->BoostersConfig, hub.Services->Configs->TourConfig, hub.LifetimeEvents,
          hub.Services->Configuration};
}
// Null if there is no booster to announce up to the player's highest tour.
static const metagame::BoosterConfig* NextBooster(const HubContext& hub) {
  return SeenBoosters(hub).HasBoosterToUnlock(
      hub.Services->Caches->PlayerCache->HighestUnlockedTour().TourNumber);
}

bool IsBoosterUnlocked(const HubContext& hub) {
  return hub.Services->Configuration->RemoteConfiguration().BoostersConfiguration.TutorialEnabled &&
         NextBooster(hub);
}

// Needs a booster to announce: NextBooster mustn't be null here.
void MarkBoosterSeen(const HubContext& hub) { SeenBoosters(hub).MarkBoosterSeen(*NextBooster(hub)); }

core::Task<> ShowBoosterUnlocked(const HubContext& hub) {
  // Looked up before marking, because NextBooster may return another booster or null once this one
  // counts as seen.
  const metagame::BoosterConfig& booster = *NextBooster(hub);
  MarkBoosterSeen(hub);
  return PresentUntilClosed(
      hub.Hub, CreateBoosterUnlockedPopupViewController(hub.Services, BoosterCardContent::Of(booster)));
}

// Erases by rarity, not by booster: if two boosters have requests of the same rarity, both go.
static void ForgetNudge(const HubContext& hub, metagame::ItemRarity rarity) {
  std::erase_if(hub.Services->Caches->PlayerBoosterInventoryCache->PendingWildcardCapNudges,
                [&](const auto& request) { return WildcardCapRarity::FromServer(request.Rarity) == rarity; });
}

// Returns the deck that the player is looking at, or would see in the lineup. Null on the list of all
// champions, where cards for decks aren't suggested.
static const metagame::Deck* ShownDeck(const HubContext& hub) {
  // There are three cases: the list of all champions gives null, an open lineup gives its own
  // active deck, and without either the inventory's active deck is used.
  const auto champions = hub.Hub->GetViewControllerByType<ChampionsViewController>();
  if (champions && champions->ShowsAll()) return nullptr;
  const LineupViewController* const lineup = champions ? champions->Lineup() : nullptr;
  return lineup ? &lineup->ActiveDeck() : &hub.Services->Caches->PlayerInventoryCache->ActiveDeck();
}

// Evaluates one request. Requests that no longer apply are forgotten; others may wait for a card that needs
// wildcards.
static std::optional<WildcardCapDeferredNudge> Evaluate(const HubContext& hub,
                                                        const metagame::WildcardCapNudgeRequest& request) {
  using enum analytics::WildcardCapNudgeSkipReason;
  const metagame::MetagameCacheCollection& caches = *hub.Services->Caches;
  const metagame::PlayerInventoryCache& inventory = *caches.PlayerInventoryCache;
  const metagame::WildcardCapNudgeEvaluator evaluator(inventory, *caches.PlayerBoosterInventoryCache,
                                                      *hub.Services->Configs->ItemsConfig,
                                                      *hub.Services->Configuration);
  const metagame::ItemRarity rarity = WildcardCapRarity::FromServer(request.Rarity);
  const int32_t amount = (*caches.PlayerBoosterInventoryCache)[request.BoosterId].Quantity;
  const int32_t cap =
      hub.Services->Configuration->RemoteConfiguration().WildcardsConfiguration.GetCap(core::Name(rarity));
  const bool isSupported = WildcardCapRarity::IsSupportedByNudge(rarity);
  // With a cap of 100, a player with 99 wildcards has spent some and the request ends, while 100
  // keeps it alive. A cap below 1 ends it too.
  if (!isSupported || amount < cap || cap < 1) {
    // A supported rarity without a cap is dropped silently; an unsupported one is reported
    // whatever its cap.
    if (!isSupported || cap > 0)
      hub.Services->Analytics->WildcardCapNudgeSkipped(isSupported ? WildcardsSpent : UnsupportedRarity,
                                                       rarity, request.BoosterId, amount, cap,
                                                       evaluator.CountOwnedOfRarity(rarity));
    // Changes the list of pending requests, which is why FindNudge walks over a copy.
    ForgetNudge(hub, rarity);
    return {};
  }
  const metagame::Deck* const deck = ShownDeck(hub);
  const bool isForChampion = WildcardCapRarity::IsSpentOnCharacter(rarity);
  // On the list of all champions, only a rarity that is spent on champions goes on. Others stay
  // pending and are evaluated again on the next call.
  if (!deck && !isForChampion) return {};
  // Without a shown deck, the champion of the inventory's active deck is taken.
  const auto nudge = isForChampion ? evaluator.TryFindChampionNudge(std::string(
                                         (deck ? *deck : inventory.ActiveDeck()).CharacterItemId()))
                                   : evaluator.TryFindDeferredNudge(rarity, *deck);
  // The insertion succeeds only the first time for a rarity, so repeated tests don't report the
  // same deferral again.
  if (!nudge && hub.Popups->Requested.DeferredWildcardNudges.insert(rarity).second)
    hub.Services->Analytics->WildcardCapNudgeDeferred(rarity, request.BoosterId, amount, cap,
                                                      evaluator.CountOwnedOfRarity(rarity));
  return nudge;
}

// Returns the first pending nudge that still applies.
static std::optional<WildcardCapDeferredNudge> FindNudge(const HubContext& hub) {
  auto& pending = hub.Services->Caches->PlayerBoosterInventoryCache->PendingWildcardCapNudges;
  if (pending.empty()) return {};
  // Once the tutorial needn't be shown, no request has a purpose. The loop below then has nothing
  // to visit.
  if (!UseWildcardsTutorial::HasToShowTutorial(hub.Services)) pending.clear();
  // Copied because Evaluate may erase from `pending`, which would invalidate the iteration and the
  // request in use.
  for (const auto& request : std::vector(pending))
    if (const auto nudge = Evaluate(hub, request)) return nudge;
  return {};
}

// More than a query: it can forget requests and send analytics on the way.
bool IsWildcardCapNudgeDue(const HubContext& hub) { return FindNudge(hub).has_value(); }

core::Task<> ShowWildcardCapNudge(const HubContext& hub) {
  // A copy, as the request behind it is erased on the next line and the values are needed after
  // the popup.
  const WildcardCapDeferredNudge nudge = *FindNudge(hub);
  // Done before the popup opens, so that a dismissed nudge isn't due again at once.
  ForgetNudge(hub, nudge.Rarity);
  const core::Ref<MainHubViewController> home = hub.Hub;
  const auto analytics = hub.Services->Analytics;
  // This id ties together the events of one run, from the popup to the tutorial that may follow.
  const std::string run = core::Replace(foundation::GuidGenerator().GenerateId(), "-", "");
  const auto champions = home->GetViewControllerByType<ChampionsViewController>();
  // `champions` is dereferenced only if its tab is shown; from elsewhere the origin is Ceremony.
  const auto origin = !home->IsShown(MainHubTab::Champions)    ? analytics::WildcardCapNudgeOrigin::Ceremony
                      : champions->ShowsLineupOf(nudge.ItemId) ? analytics::WildcardCapNudgeOrigin::Lineup
                                                               : analytics::WildcardCapNudgeOrigin::Champions;
  const analytics::WildcardCapNudge report{.Rarity = nudge.Rarity, .Origin = origin, .RunId = run};
  const auto popup = CreateUseWildcardsPopupViewController(hub.Services, nudge.BoosterId);
  // Lives in the coroutine's frame, so the handler can set it while the coroutine waits.
  bool isUsed = false;
  const core::Connection answering = popup->TView().UseClicked.Add([&] { isUsed = true; });
  analytics->WildcardCapNudgeShown(report, nudge.BoosterId, nudge.WalletAmount, nudge.Cap, nudge.ItemId);
  const core::Task<> shown = PresentUntilClosed(home, popup);
  co_await shown;
  if (!isUsed) co_return analytics->WildcardCapNudgeDismissed(report);
  analytics->WildcardCapNudgeCtaClicked(report, nudge.ItemId);
  // The home screen may have gone while the popup was open. The reports above don't need it, as
  // `analytics` is held separately.
  if (!home) co_return;
  champions->StartUseWildcardsTutorial(
      {.ItemId = nudge.ItemId, .Rarity = nudge.Rarity, .Origin = origin, .RunId = run});
}

}  // namespace ui
