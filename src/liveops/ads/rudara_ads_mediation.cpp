/*
 * Plays ads through the ads library and turns its callbacks into a single task that ends well or
 * with an AdFailure. Consent, payer status and attribution go to the library before it is started.
 * Showing an ad holds the session's connection, asks the library, waits for the first outcome,
 * releases the connection and then notes the time. Button reports gather in a set until the
 * library has started.
 */
#include "liveops/ads/rudara_ads_mediation.h"

#include "engine/core/date_time.h"
#include "engine/core/delay.h"
#include "engine/core/log.h"
#include "engine/core/ref.h"
#include "liveops/api/rudara_ads.h"
#include "liveops/deviceads/orvane_ads_manager.h"
#include "liveops/hold_connection.h"
#include "metagame/model/player/lifetime_events.h"
#include "platform/analytics/platform_singular.h"

namespace liveops {

using configuration::VolatilePreferences;
using foundation::GDPRHelper;

static AdType TypeOf(const AdsPlacement& placement) {
  return placement.Id == placements::kInterstitial.Id ? AdType::Interstitial : AdType::Rewarded;
}

core::Task<> NullAdsMediation::Show(AdsPlacement) {
  throw AdFailure(kVideoFailed, "ad_is_not_ready_to_be_shown");
  // Never reached, but it makes this function a coroutine; without it the exception would leave
  // the call itself instead of ending up in the task.
  co_return;
}

OrvAdsMediation::OrvAdsMediation(OrvaneAdsManager& ads, Dependencies surroundings)
    : _ads(ads), _surroundings(std::move(surroundings)) {}

void OrvAdsMediation::InitializeSDK() {
  GDPRHelper::OnConsentResolvedAction.Add<&OrvAdsMediation::ApplyConsent>(this);
  ApplyConsent(GDPRHelper::GetCurrentConsentStatus());
  _ads.Library().SetMetadata({.PayingUser = _surroundings.IsPayer});
  if (_surroundings.Attribution) {
    _surroundings.Attribution->AttributionChanged().Add<&OrvAdsMediation::PushAttribution>(this);
    PushAttribution();
  }
  // Takes effect only if the library is already running from an earlier session; on a first start
  // the id arrives through Initialize below.
  UpdatePlayerId(_surroundings.PlayerId);
  _ads.Initialize({.ProjectId = "courtfall",
                   .Environment = _surroundings.Environment,
                   .PlayerId = _surroundings.PlayerId},
                  shared_from_this(), [self = core::Ref<OrvAdsMediation>(this)] {
                    if (self) self->FlushRewardedButtonReports();
                  });
}

// Each status other than these two counts as a refusal, so an undecided player is treated as not
// consenting.
void OrvAdsMediation::ApplyConsent(foundation::GDPRConsentStatus status) {
  using enum foundation::GDPRConsentStatus;
  _ads.Library().SetUserConsent(status == ConsentNotApplicable || status == ConsentGranted);
}

// Needs a non-null Attribution, which is why InitializeSDK subscribes and calls it only after
// checking.
void OrvAdsMediation::PushAttribution() {
  const platform::PlatformSingular& known = *_surroundings.Attribution;
  const AdParameters parameters{{"attribution_source", known.AttributionSource()},
                                {"attribution_campaign", known.AttributionCampaign()},
                                {"attribution_creative", known.AttributionCreative()},
                                {"attribution_campaign_id", known.AttributionCampaignId()}};
  _ads.Library().SetConfigParams(parameters);
  _ads.Library().SetCustomEventParams(parameters);
}

void OrvAdsMediation::UpdatePlayerId(const std::string& playerId) {
  if (_ads.IsInitialized()) _ads.Library().UpdatePlayerId(playerId);
}

// An id reported twice before the start is sent once, as the set drops duplicates.
void OrvAdsMediation::ReportRewardedButtonAnalytics(const std::string& placementId) {
  _pendingRewardedButtonReports.insert(placementId);
  FlushRewardedButtonReports();
}

void OrvAdsMediation::FlushRewardedButtonReports() {
  if (!_ads.IsInitialized()) return;  // an earlier session's start may still be under way
  // The set is emptied before the loop, so an id added during a library call lands in the new set
  // and doesn't disturb the iteration.
  for (const std::string& id : std::exchange(_pendingRewardedButtonReports, {}))
    _ads.Library().ReportRewardedButtonAnalytics(id);
}

bool OrvAdsMediation::HasVideoAvailable(const AdsPlacement& placement) const {
  const std::string context(placement.AdsContext);
  return _ads.IsInitialized() && _ads.Library().EvaluateShowRewardedButtonOpportunity(context) &&
         _ads.Library().CheckRewardedAdFill(context);
}

void OrvAdsMediation::ReportOpportunityFailed(const AdsPlacement& placement, const char* reason) {
  const std::string context(placement.AdsContext);
  const std::string opportunity = _ads.Library().CreateAdOpportunity(TypeOf(placement), context);
  if (!opportunity.empty())
    _ads.Library().LogOpportunityFailed(opportunity, TypeOf(placement), context, reason);
}

core::Task<> OrvAdsMediation::Show(AdsPlacement placement) {
  // This refusal comes before the connection is held, so there is nothing to release.
  if (VolatilePreferences::Current().WaitingForVideoResponse) {
    ReportOpportunityFailed(placement, kWaitingVideoResponse);
    throw AdFailure(kWaitingVideoResponse);
  }
  HoldConnection(*_surroundings.ClientHandler, true);
  _holdingConnection =
      core::Completion([handler = _surroundings.ClientHandler] { HoldConnection(*handler, false); });
  const core::Task<> shown = Ask(placement);
  // Waiting is kept apart from Get(), which throws if the ad failed, so that the connection is
  // released in either case. The cooldown time below is therefore written only after a success,
  // for rewarded videos as well as interstitials.
  co_await shown.Ended();
  _holdingConnection.Finish();
  shown.Get();
  _surroundings.LifetimeEvents->SetLongData(kInterstitialCooldownKey, core::DateTime::LocalNow().ticks);
}

// The task ends with the first sign of the ad's outcome.
core::Task<> OrvAdsMediation::Ask(const AdsPlacement& placement) {
  const AdType type = TypeOf(placement);
  const std::string context(placement.AdsContext);
  const std::vector<std::string>& forgiven = _surroundings.RewardOnFailurePlacements;
  const bool mayFail = type == AdType::Rewarded && std::ranges::find(forgiven, context) != forgiven.end();
  const core::CompletionSource<> shown;
  // Shared by the callbacks, which run after this function has returned. An interstitial counts as
  // seen once displayed, a video only once Rewarded has come.
  const auto isSeen = std::make_shared<bool>(false);
  const auto onDisplayed = [shown, isSeen, type, mayFail](const auto&, const std::optional<AdError>& error) {
    if (!error) {
      *isSeen |= type == AdType::Interstitial;
      return;
    }
    logging::Error("[OrvAds] {type} displayed with error={error}", {core::Name(type), error->Message});
    // A forgiven placement succeeds despite a display error; otherwise error code 7, say, fails
    // the task with "7" as detail.
    mayFail ? shown.Complete() : shown.Fail(AdFailure(kVideoFailed, std::to_string(error->Code)));
  };
  // Rewarded must come before Closed for a video to count. Closing early fails even for forgiven
  // placements.
  const auto onClosed = [shown, isSeen](const auto&) {
    *isSeen ? shown.Complete() : shown.Fail(AdFailure(kVideoFailed, "unexpected_error"));
  };
  _ads.Show(
      {.Type = type,
       .PlacementId = context,
       .OpportunityId = _ads.Library().CreateAdOpportunity(type, context)},
      {.Rewarded = [isSeen](const auto&) { *isSeen = true; }, .Closed = onClosed, .Displayed = onDisplayed});
  FailIfUnanswered(shown).Forget();
  return shown.GetTask();
}

// Fails the task if the library never reports the ad's outcome.
core::Task<> OrvAdsMediation::FailIfUnanswered(core::CompletionSource<> shown) {
  constexpr int32_t patience = 10;  // seconds of game time, which stops while an ad shows
  // A pause seen after a wait restarts the count: with 6 seconds waited, the ad gets ten more. An
  // answer in the meantime ends the loop without touching the task.
  for (int32_t waited = 0; waited < patience; waited = _isPaused ? 0 : waited + 1) {
    co_await core::Delay(1);
    if (shown.GetTask().IsEnded()) co_return;
  }
  shown.Fail(AdFailure(kVideoFailed, "unanswered"));
}

}  // namespace liveops
