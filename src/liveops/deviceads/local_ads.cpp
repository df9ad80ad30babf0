/*
 * Simulates the ads library: Show starts Play, which reads the settings, asks the listener whether
 * the ad may show, runs FakeAdScreen for the chosen time and then reports the outcome. The
 * listener is called on _thread, so it must expect calls from a thread other than the game's.
 * Initialize has to come before Show, because it sets the listener and _hasAds. What is known of
 * the player gathers in _facts, which Play writes to the log.
 */
#include "liveops/deviceads/local_ads.h"

#include "engine/core/delay.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "engine/core/worker_task.h"
#include "foundation/values/generators.h"
#include "liveops/deviceads/fake_ads_settings.h"
#include "liveops/fake_ad_screen.h"

namespace liveops {

// Returns the list of a type's ads, which has one entry, in the library's format.
static std::string ListOf(AdType type) {
  const int32_t number = int32_t(type);
  return "3|0.01|Courtfall|33|0.02|exact|rally|" + std::to_string(number) + "|-1|rally.mp4";
}

// Announces a rewarded ad twice, first as an ordinary and then as a high-value one, but an
// interstitial once.
static void TellOfCached(IAdsListener& listener, AdType type) {
  for (const OrvAdInfo& ad : ParseAdInfoList(ListOf(type)))
    for (const bool isHighValue : {false, true})
      if (!isHighValue || type == AdType::Rewarded) listener.OnCached(ad, isHighValue);
}

void LocalAds::Initialize(const AdsInitOptions& start, std::shared_ptr<IAdsListener> listener,
                          std::function<void()> onComplete) {
  UpdatePlayerId(start.PlayerId);
  _listener = std::move(listener);
  _hasAds = start.StartMediation;
  // The task captures copies instead of this. onComplete runs before the first ads are announced,
  // and also if StartMediation is false.
  _thread.Run([listener = _listener, onComplete = std::move(onComplete), hasAds = _hasAds] {
    onComplete();
    if (!hasAds) return;
    for (const AdType type : {AdType::Rewarded, AdType::Interstitial}) TellOfCached(*listener, type);
  });
}

std::string LocalAds::GetLogLevel() const { return FakeAdsSettings::Read().logLevel; }

void LocalAds::SetMetadata(const OrvAdsMetadata& metadata) {
  const int32_t spent = metadata.IapTotalSpendUSDCents;
  SetConfigParams({{"paying", metadata.PayingUser ? "yes" : "no"},
                   {"spent", spent == 0 ? "" : std::to_string(spent)},
                   {"step", metadata.PlayerFunnelStep},
                   {"since", metadata.CreationDateText()},
                   {"segment", metadata.SegmentName},
                   {"segments", metadata.PlayerSegmentText()},
                   {"values", metadata.CustomValuesText()}});
}

void LocalAds::SetConfigParams(const AdParameters& parameters) {
  for (const auto& [name, value] : parameters) _facts[name] = value;
}

std::string LocalAds::CreateAdOpportunity(AdType, const std::string&, const AdParameters&) {
  return foundation::GuidGenerator().GenerateId();
}

void LocalAds::LogOpportunityFailed(const std::string& opportunityId, AdType, const std::string& placementId,
                                    const std::string& reason) {
  logging::Information("No ad for {placement} ({opportunity}): {reason}",
                       {placementId, opportunityId, reason});
}

bool LocalAds::CheckRewardedAdFill(const std::string&) {
  // Only "nofill" counts as having no ad; with "failed" this is still true, and the ad fails when
  // shown.
  return _hasAds && FakeAdsSettings::Read().rewarded != "nofill";
}

// "nofill" gives code 204, "silent" 408 and other words, such as "failed" or a misspelt outcome,
// 500.
static std::optional<AdError> FailureOf(const std::string& outcome) {
  static const std::map<std::string_view, int32_t> codes{{"nofill", 204}, {"silent", 408}};
  if (outcome == "watched" || outcome == "shown" || outcome == "clicked" || outcome == "closed")
    return std::nullopt;
  const auto code = codes.find(outcome);
  return AdError{code == codes.end() ? 500 : code->second, outcome};
}

// Takes the request by value, since the coroutine may go on after the caller's reference has
// ended.
core::Task<> LocalAds::Play(AdRequest request) {
  const FakeAdsSettings plan = FakeAdsSettings::Read();
  const AdType type = request.Type;
  const bool isRewarded = type == AdType::Rewarded;
  const std::string outcome = !_hasAds ? "nofill" : isRewarded ? plan.rewarded : plan.interstitial;
  AdReport report{.PlacementId = request.PlacementId, .Type = type, .OpportunityId = request.OpportunityId};
  if (report.OpportunityId.empty()) report.OpportunityId = CreateAdOpportunity(type, request.PlacementId, {});
  AdReport shown = report;
  shown.Revenue = 0.02;
  shown.DisplayedAdInfos = ListOf(type);
  const std::string parameters = json::Write(json::From(request.Parameters));
  logging::Information(
      "An ad for {placement} ({opportunity}, {parameters}) will be {outcome}; the player: {player}",
      {request.PlacementId, report.OpportunityId, parameters, outcome, json::Write(json::From(_facts))});
  // Without a MaxWait the listener never hears of a silent ad. With 3000 ms, this waits 3 seconds
  // and then goes on to report error 408.
  if (outcome == "silent") {
    if (request.MaxWait.count() == 0) co_return;
    co_await core::RealDelay(std::chrono::duration<double>(request.MaxWait).count());
  }

  const auto listener = _listener;
  const bool isWhole = outcome != "closed";
  // Runs on _thread and returns whether the screen should open. The listener is asked only if the
  // outcome isn't a failure already; its denial becomes error 403.
  const auto begin = [=] {
    auto failure = FailureOf(outcome);
    if (!failure)
      if (const auto denial = listener->EvaluateDisplayAttempt(type, report.PlacementId))
        failure = AdError{403, *denial};
    if (failure) {
      listener->OnEvent(AdEvent::DisplayFailed, report, *failure);
      listener->OnEvent(AdEvent::Closed, report);
    } else if (isRewarded || isWhole) {  // interstitials closed early don't count as displayed
      listener->OnEvent(AdEvent::Displayed, shown);
      listener->OnImpression(ParseAdInfoList(shown.DisplayedAdInfos)[0], shown.PlacementId);
    }
    return !failure;
  };
  const core::Task<bool> beginning = core::RunOn(_thread, begin);
  const bool shows = co_await beginning;
  if (!shows) co_return;

  const core::CompletionSource<> seen;
  // An ad closed early lasts half the time, for example 2.5 of 5 seconds.
  FakeAdScreen::Show(isWhole ? plan.seconds : plan.seconds / 2, [seen] { seen.Complete(); });
  co_await seen.GetTask();
  _thread.Run([=] {
    if (outcome == "clicked") listener->OnEvent(AdEvent::Clicked, shown);
    // A clicked ad earns the reward too, as only "closed" cuts it short. The reward must precede
    // Closed, which completes the ad's callbacks.
    if (isRewarded && isWhole) listener->OnEvent(AdEvent::Rewarded, shown);
    listener->OnEvent(AdEvent::Closed, shown);
    TellOfCached(*listener, type);  // the next ad is ready
  });
}

}  // namespace liveops
