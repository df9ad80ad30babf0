/*
 * Decides which season popup is due and presents it over the hub. The popups for a season's start
 * and end share ShowSeason, which picks a message or an offer by whether the pass is active. The
 * two offers outside those occasions answer requests stored in `hub.Popups->Requested`, and their
 * functions also update those flags. The functions that show popups aren't coroutines, so their
 * marks and flags change as soon as they are called, before the returned task is awaited.
 */
#include "ui/screens/mainhub/popups/season_popups.h"

#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/model/player/lifetime_events.h"
#include "metagame/progress/metagame_season_cache.h"
#include "metagame/shop/premium.h"
#include "ui/framework/present_until_closed.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/popups/main_hub_present_request_pool.h"
#include "ui/screens/season/battle_pass.h"
#include "ui/screens/season/pro_pass_popup.h"
#include "ui/screens/season/subscriber_popup.h"

namespace ui {

using metagame::PlayerSeason;

// `kLastShown` is the key under which OfferPassForQuest stores the time of its last offer, in Unix
// seconds.
constexpr const char *kLocation = "MainScreenForced",
                     *kLastShown = "lastPremiumSubscriptionOnQuestCompletionSeen";

static const metagame::MetagameSeasonCache& Seasons(const HubContext& hub) {
  return *hub.Services->Caches->SeasonCache;
}
static const metagame::MetagamePremiumCache& Premium(const HubContext& hub) {
  return *hub.Services->Caches->PremiumCache;
}

// Players who have the pro pass are told about the season. Others are offered the pass.
static core::Task<> ShowSeason(const HubContext& hub, std::string_view seen,
                               BattlePassSubscriberPopupViewController::Occasion occasion) {
  // Marked before the popup opens, so it counts as seen even if the game is closed while it shows.
  // There must be a current season, as the pointer isn't checked here.
  Seasons(hub).CurrentSeason()->MarkSeen(seen);
  if (Premium(hub).IsActive())
    return PresentUntilClosed(
        hub.Hub, CreateBattlePassSubscriberPopupViewController(hub.Services, kLocation, occasion));
  // At the start the offer includes the free tier and lists the perks. At the end it leaves out
  // the free tier and lists the rewards that the pass would unlock.
  const bool isStart = occasion == BattlePassSubscriberPopupViewController::Occasion::SeasonStart;
  const auto popup = CreateBattlePassConversionPopupViewController(
      hub.Services, {.Location = kLocation, .IsAutoShow = true, .OffersFreeTier = isStart});
  popup->WithPeriodicity();
  isStart ? popup->WithPerks() : popup->WithUnlockableRewards();
  return PresentUntilClosed(hub.Hub, popup);
}

bool IsSeasonStartDue(const HubContext& hub) {
  return Premium(hub).IsEnabled() && Seasons(hub).ShouldShowSeasonStart() &&
         Seasons(hub).ShouldShowSeasonPopup();
}
core::Task<> ShowSeasonStart(const HubContext& hub) {
  return ShowSeason(hub, PlayerSeason::kSeenSeasonStart,
                    BattlePassSubscriberPopupViewController::Occasion::SeasonStart);
}
// Uses up the popup for the start without showing it.
void MarkSeasonStartSeen(const HubContext& hub) {
  Seasons(hub).CurrentSeason()->MarkSeen(PlayerSeason::kSeenSeasonStart);
}

bool IsSeasonEndDue(const HubContext& hub) {
  return Premium(hub).IsEnabled() && Seasons(hub).ShouldShowSeasonEnd() &&
         Seasons(hub).ShouldShowSeasonPopup();
}
core::Task<> ShowSeasonEnd(const HubContext& hub) {
  return ShowSeason(hub, PlayerSeason::kSeenSeasonEnd,
                    BattlePassSubscriberPopupViewController::Occasion::SeasonEnd);
}

// Doesn't ask whether the pass is enabled, unlike the other checks here, so earned rewards stay
// claimable when it is switched off.
bool ArePreviousSeasonRewardsDue(const HubContext& hub) {
  const auto& season = Seasons(hub).PreviousSeason();
  return season && season->RewardsTrack.HasClaimableRewards();  // also those of a pass that has ended
}
core::Task<> ShowPreviousSeasonRewards(const HubContext& hub) {
  return PresentUntilClosed(hub.Hub, CreatePendingSeasonBattlePassViewController(hub.Services, hub.Wallet));
}

// The common base of both offers. The callers add their own message before they present it.
static std::shared_ptr<BattlePassConversionPopupViewController> CreateOffer(const HubContext& hub) {
  return CreateBattlePassConversionPopupViewController(
      hub.Services, {.Location = kLocation, .IsContextual = false, .OffersFreeTier = false});
}

// Leaves the request in place, so it can be asked repeatedly. OfferPassToBankrupt is what clears
// it.
bool IsPassForBankruptDue(const HubContext& hub) {
  const MainHubRequests& requests = hub.Popups->Requested;
  return Premium(hub).IsEnabled() && !Premium(hub).IsActive() && !Premium(hub).IsPurchaseBlocked &&
         Seasons(hub).CurrentSeason() && requests.BankruptOnLastMatch &&
         !requests.BankruptOnLastMatchDisplayed;
}
core::Task<> OfferPassToBankrupt(const HubContext& hub) {
  // The first flag drops this request. The second blocks later ones: if another match sets
  // `BankruptOnLastMatch` again, IsPassForBankruptDue still returns false.
  hub.Popups->Requested.BankruptOnLastMatch = false;
  hub.Popups->Requested.BankruptOnLastMatchDisplayed = true;
  MarkSeasonStartSeen(hub);  // or the popup for the season's start would offer the pass again
  const auto popup = CreateOffer(hub);
  popup->WithPerks().WithBankrupt();
  return PresentUntilClosed(hub.Hub, popup);
}

// If the popup can't be shown now, the request is forgotten.
bool IsPassForQuestDue(const HubContext& hub) {
  // Reads the request and clears it in one step, so a second call returns false until a new
  // request comes. Call this once and act on its result.
  if (!std::exchange(hub.Popups->Requested.PremiumSubscriptionOnQuestCompletion, false)) return false;
  if (!Premium(hub).IsEnabled() || Premium(hub).IsActive() || Premium(hub).IsPurchaseBlocked ||
      !Seasons(hub).CurrentSeason())
    return false;
  const core::DateTime now = core::DateTime::LocalNow();
  // Compares the last offer with today's local midnight. After an offer on Monday at 18:00, a
  // check on Monday at 21:00 fails, as 18:00 isn't before Monday 00:00. A check on Tuesday at
  // 00:05 passes, though only about six hours have gone by.
  return hub.LifetimeEvents->GetLongData(kLastShown) < now.Date().UnixSeconds();
}
core::Task<> OfferPassForQuest(const HubContext& hub) {
  // Must use the local clock like the check in IsPassForQuestDue, or the offer's day would change
  // at another hour.
  hub.LifetimeEvents->SetLongData(kLastShown, core::DateTime::LocalNow().UnixSeconds());
  const auto popup = CreateOffer(hub);
  popup->WithQuestTriggeredMessage();
  return PresentUntilClosed(hub.Hub, popup);
}

}  // namespace ui
