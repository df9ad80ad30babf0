/*
 * Connects the game with the ads library. Show files an ad's callbacks under its type and
 * placement and then calls the bridge; the library's events reach the Listener on other threads,
 * are posted to the dispatch queue, and there Handle passes them to the delegate and the filed
 * callbacks. A mutex guards the delegate alone, because display attempts are evaluated directly on
 * the library's thread. The callbacks, failed opportunities and initialization flags have no lock,
 * so Initialize and Show belong on the thread that runs the queue.
 */
#include "liveops/deviceads/orvane_ads_manager.h"

#include "engine/core/dispatch_queue.h"
#include "engine/render/device.h"
#include "liveops/deviceads/local_ads.h"
#include "liveops/deviceads/orv_log.h"

namespace liveops {

namespace {

AdOpportunityData DataOf(const AdReport& report) {
  return {.MediationId = report.MediationId,
          .Revenue = report.Revenue,
          .PlacementId = report.PlacementId,
          .PlacementAdType = report.Type,
          .OpportunityId = report.OpportunityId,
          .ImpressionStrategy = ParseStrategy(report.ImpressionStrategy),
          .CachedInterstitialAdInfos = ParseAdInfoList(report.CachedInterstitialAdInfos),
          .CachedRewardedAdInfos = ParseAdInfoList(report.CachedRewardedAdInfos),
          .DisplayedAdInfos = ParseAdInfoList(report.DisplayedAdInfos)};
}

// Empties the callback before calling it, so that it can't run twice, even if it causes another
// event itself. type_identity_t keeps the arguments out of the deduction, which lets std::nullopt
// or an AdError be passed for an optional.
template <class... Args>
void CallOnce(std::function<void(Args...)>& callback, const std::type_identity_t<Args>&... args) {
  if (const auto call = std::exchange(callback, nullptr)) call(args...);
}

}  // namespace

// Must be owned by a shared_ptr: posted work holds shared_from_this, which keeps the listener
// alive until that work has run.
class OrvaneAdsManager::Listener final : public IAdsListener, public std::enable_shared_from_this<Listener> {
 public:
  void SetDelegate(const std::shared_ptr<IAdsDelegate>& delegate) {
    const std::lock_guard lock(_mutex);
    _delegate = delegate;
  }
  void Expect(const AdRequest& request, AdCallbacks callbacks) {
    // Makes a new object instead of changing the old one, which Handle may still be using for the
    // former ad.
    _shows[{request.Type, request.PlacementId}] = std::make_shared<AdCallbacks>(std::move(callbacks));
  }

  void OnCached(const OrvAdInfo& ad, bool isHighValue) override {
    Tell([=](IAdsDelegate& game) { isHighValue ? game.OnHighValueAdCached(ad) : game.OnAdCached(ad); });
  }
  void OnImpression(const OrvAdInfo& ad, const std::string& placementId) override {
    Tell([=](IAdsDelegate& game) { game.OnAdImpression(ad, placementId); });
  }
  void OnBannerLoaded(const OrvAdInfo& ad, const std::string& placementId,
                      const BannerAdSize& size) override {
    Tell([=](IAdsDelegate& game) { game.OnBannerAdLoaded(ad, placementId, size); });
  }
  void OnBannerFailedToLoad(const AdError& error, const std::string& placementId) override {
    Tell([=](IAdsDelegate& game) { game.OnBannerAdFailedToLoad(error, placementId); });
  }
  void OnBannerShown(const OrvAdInfo& ad, const std::string& placementId, const BannerAdSize& size) override {
    Tell([=](IAdsDelegate& game) { game.OnBannerAdShown(ad, placementId, size); });
  }
  void OnBannerResized(const OrvAdInfo& ad, const std::string& placementId,
                       const BannerAdSize& size) override {
    Tell([=](IAdsDelegate& game) { game.OnBannerAdResized(ad, placementId, size); });
  }
  void OnEvent(AdEvent event, const AdReport& report, const AdError& error) override {
    // The report is parsed here, on the library's thread, and copied into the task, since the
    // references may be gone when it runs.
    core::DispatchQueue::Post([self = shared_from_this(), event, data = DataOf(report), error] {
      const std::string& id = data.OpportunityId;
      // A failure has already called Completed. If opportunity "a" fails, its id is stored; the
      // Closed that follows removes the id and stops here, so the delegate gets no OnAdClosed for
      // it.
      if (event == AdEvent::Closed && self->_failed.erase(id) > 0) return;  // already reported as failed
      if (event == AdEvent::DisplayFailed) self->_failed.insert(id);
      self->Handle(event, data, error);
    });
  }
  std::optional<std::string> EvaluateDisplayAttempt(AdType type, const std::string& placementId) override;

  void Handle(AdEvent event, const AdOpportunityData& data, const AdError& error);

  bool isInitialized = false, isInitializing = false;

 private:
  // The returned pointer keeps the delegate alive during a call, after the mutex is released. It
  // is null once the game has let go of the delegate.
  std::shared_ptr<IAdsDelegate> Delegate() const {
    const std::lock_guard lock(_mutex);
    return _delegate.lock();
  }
  // Looks the delegate up when the task runs, not when the event arrives, so a delegate set in
  // between gets the event. Without a delegate the event is dropped.
  void Tell(std::function<void(IAdsDelegate&)> what) {
    core::DispatchQueue::Post([self = shared_from_this(), what = std::move(what)] {
      if (const auto delegate = self->Delegate()) what(*delegate);
    });
  }

  mutable std::mutex _mutex;
  std::weak_ptr<IAdsDelegate> _delegate;
  std::map<std::pair<AdType, std::string>, std::shared_ptr<AdCallbacks>> _shows;
  std::set<std::string> _failed;  // failed opportunities that the library hasn't closed yet
};

std::optional<std::string> OrvaneAdsManager::Listener::EvaluateDisplayAttempt(
    AdType type, const std::string& placementId) {
  // The library needs the answer at once, so this can't be posted like the events; the delegate
  // must cope with being called on this thread.
  auto delegate = Delegate();
  if (!delegate) {
    OrvLog::Warn("[Show] no IAdsDelegate registered; allowing the display attempt");
    return std::nullopt;
  }
  const auto denial = delegate->EvaluateDisplayAttempt(type, placementId);
  core::DispatchQueue::Post([last = std::move(delegate)] {});  // mustn't destroy the delegate on this thread
  OrvLog::Debug("[Show] evaluateDisplayAttempt ad_type={type} placement={placement} allowed={allowed}",
                {core::Name(type), placementId, !denial});
  return denial ? std::optional(denial->Message()) : std::nullopt;
}

// The delegate gets the same events as the code that shows the ad, but first.
void OrvaneAdsManager::Listener::Handle(AdEvent event, const AdOpportunityData& data, const AdError& error) {
  auto delegate = Delegate();
  // The base class ignores events, so the callbacks below still run when the game has no delegate.
  if (!delegate) delegate = std::make_shared<IAdsDelegate>();
  auto& show = _shows[{data.PlacementAdType, data.PlacementId}];
  if (!show) show = std::make_shared<AdCallbacks>();
  // If a callback calls Show for the same type and placement, Expect replaces the entry in _shows.
  // This copy makes sure that the rest of this event still goes to the ad that has ended, not to
  // the new one.
  const auto callbacks = show;  // a callback may show the next ad
  switch (event) {
    case AdEvent::Clicked: return delegate->OnAdClicked(data);
    case AdEvent::Displayed:
      delegate->OnAdDisplayed(data);
      return CallOnce(callbacks->Displayed, data, std::nullopt);
    case AdEvent::Rewarded: delegate->OnAdRewarded(data); return CallOnce(callbacks->Rewarded, data);
    // A failed ad gets Displayed and Completed, both with the error, but not Closed.
    case AdEvent::DisplayFailed:
      delegate->OnAdDisplayFailed(error, data);
      CallOnce(callbacks->Displayed, data, error);
      return CallOnce(callbacks->Completed, data, error);
    case AdEvent::Closed:
      delegate->OnAdClosed(data);
      CallOnce(callbacks->Closed, data);
      return CallOnce(callbacks->Completed, data, std::nullopt);
  }
}

OrvaneAdsManager& OrvaneAdsManager::Instance() {
  static OrvaneAdsManager instance(std::make_shared<LocalAds>());
  return instance;
}

OrvaneAdsManager::OrvaneAdsManager(std::shared_ptr<IOrvaneAdsNativeBridge> bridge)
    : _bridge(std::move(bridge)), _listener(std::make_shared<Listener>()) {}

bool OrvaneAdsManager::IsInitialized() const { return _listener->isInitialized; }
// True from the start of initialization, whereas IsInitialized waits for its completion. Show
// needs just this one, so ads requested in between already go to the bridge.
bool OrvaneAdsManager::HasInitializeBeenCalled() const {
  return _listener->isInitialized || _listener->isInitializing;
}

// Returns what is missing, or null.
static const char* MissingIn(const AdsInitOptions& start) {
  if (start.ProjectId.empty()) return "[Init] projectId cannot be null or empty";
  if (start.Environment.empty()) return "[Init] environment cannot be null or empty";
  return start.PlayerId.empty() ? "[Init] playerId cannot be null or empty" : nullptr;
}

void OrvaneAdsManager::Initialize(const AdsInitOptions& start, const std::shared_ptr<IAdsDelegate>& delegate,
                                  std::function<void()> onComplete) {
  if (!onComplete) onComplete = [] {};
  // Comes before the check of the options, so a restarted game can replace its delegate whatever
  // it passes in `start`.
  if (HasInitializeBeenCalled()) {
    const char* const reason =
        IsInitialized() ? "[Init] already initialized" : "[Init] initialization already in progress";
    // With a delegate this is expected: a restarted game passes a new one.
    delegate ? OrvLog::Info(reason) : OrvLog::Warn(reason);
    if (delegate) _listener->SetDelegate(delegate);
    return onComplete();
  }
  // Leaves the flags and the delegate unchanged, so a later call with complete options can still
  // start the library.
  if (const char* const missing = MissingIn(start)) {
    OrvLog::Error(missing);
    return onComplete();
  }
  // Set before the bridge is called, so that a second call made before the completion doesn't
  // start the library again.
  _listener->isInitializing = true;
  _listener->SetDelegate(delegate);
  if (const render::Device* const graphics = render::Device::Current())
    _bridge->SetConfigParams({{"gpu_name", graphics->GetCard().name}});
  // Holds the listener but not the bridge. If the bridge is gone by then, the log level stays as
  // it was and onComplete is called all the same.
  const auto complete = [listener = _listener, bridge = std::weak_ptr(_bridge), onComplete] {
    // Ignores repeated completions from the library.
    if (std::exchange(listener->isInitialized, true)) return;
    listener->isInitializing = false;
    if (const auto library = bridge.lock()) try {
        OrvLog::ApplyNativeLevel(library->GetLogLevel());
      } catch (const std::exception& error) {
        OrvLog::Warn("[Init] could not read the served log level reason={reason}", {error.what()});
      }
    OrvLog::Info("[Init] initialization complete");
    onComplete();
  };
  _bridge->Initialize(start, _listener, [complete] { core::DispatchQueue::Post(complete); });
}

void OrvaneAdsManager::Show(const AdRequest& request, AdCallbacks callbacks) {
  // Must come before the bridge is called, or an early answer would find no callbacks. Handle
  // needs them below as well, when the request is refused.
  _listener->Expect(request, std::move(callbacks));
  const bool isStarted = HasInitializeBeenCalled();
  if (isStarted && !request.PlacementId.empty()) return _bridge->Show(request);
  const AdOpportunityData data{.PlacementId = request.PlacementId,
                               .PlacementAdType = request.Type,
                               .OpportunityId = request.OpportunityId};
  isStarted ? OrvLog::Error("[Show] placementId cannot be null or empty")
            : OrvLog::Warn("[Init] SDK not initialized. Call Initialize() first.");
  // Calls the callbacks before Show returns. It bypasses OnEvent, so the id isn't stored as
  // failed: the library never got this request and won't close it.
  _listener->Handle(AdEvent::DisplayFailed, data,
                    {-1, isStarted ? "Invalid placementId" : "SDK not initialized"});
}

void OrvaneAdsManager::LogCustomImpression(CustomImpression impression) {
  if (impression.Currency.empty()) impression.Currency = "USD";
  _bridge->LogCustomImpression(impression);
}

}  // namespace liveops
