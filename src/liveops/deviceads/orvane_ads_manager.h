#pragma once

#include "liveops/deviceads/i_ads_delegate.h"
#include "liveops/deviceads/i_orvane_ads_native_bridge.h"

namespace liveops {

// Callbacks for one ad. Each may be null, and is called at most once.
struct AdCallbacks {
  std::function<void(const AdOpportunityData&)> Rewarded, Closed;
  std::function<void(const AdOpportunityData&, const std::optional<AdError>& error)>
      Displayed;  // has an error if the ad couldn't be displayed
  std::function<void(const AdOpportunityData&, const std::optional<AdError>& error)>
      Completed;  // always the last one
};

// The game's side of the ads library, which is started only once in a process, even if players change. Passes
// the library's answers on to the main thread.
class OrvaneAdsManager {
 public:
  static OrvaneAdsManager& Instance();
  explicit OrvaneAdsManager(std::shared_ptr<IOrvaneAdsNativeBridge> bridge);

  // Calls `onComplete` exactly once, immediately if the library was started before or `start` is incomplete.
  // IsInitialized tells whether ads can show. A new delegate replaces the last one; it isn't owned.
  void Initialize(const AdsInitOptions& start, const std::shared_ptr<IAdsDelegate>& delegate = nullptr,
                  std::function<void()> onComplete = nullptr);
  bool IsInitialized() const;
  bool HasInitializeBeenCalled() const;

  // A later ad for the same placement replaces the former one, whose callbacks aren't called any more.
  void Show(const AdRequest& request, AdCallbacks callbacks);
  void LogCustomImpression(CustomImpression impression);

  IOrvaneAdsNativeBridge& Library() const { return *_bridge; }  // for calls that need no answer

 private:
  class Listener;
  const std::shared_ptr<IOrvaneAdsNativeBridge> _bridge;
  const std::shared_ptr<Listener> _listener;  // answers may still come after this manager is gone
};

}  // namespace liveops
