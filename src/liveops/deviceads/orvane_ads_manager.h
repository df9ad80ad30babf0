#pragma once

#include "liveops/deviceads/i_ads_delegate.h"
#include "liveops/deviceads/i_orvane_ads_native_bridge.h"

namespace liveops {

// What becomes of one ad. Each may be missing, and comes once at most.
struct AdCallbacks {
  std::function<void(const AdOpportunityData&)> Rewarded, Closed;
  std::function<void(const AdOpportunityData&, const std::optional<AdError>& error)>
      Displayed;  // or it can't be
  std::function<void(const AdOpportunityData&, const std::optional<AdError>& error)>
      Completed;  // the last of all
};

// The game's side of the ads library, which is started once for the whole process, whoever plays. It brings the
// library's answers to the main thread.
class OrvaneAdsManager {
 public:
  static OrvaneAdsManager& Instance();
  explicit OrvaneAdsManager(std::shared_ptr<IOrvaneAdsNativeBridge> bridge);

  // `onComplete` comes once for each call, at once if this refuses it: IsInitialized says whether ads can show. The
  // latest delegate is the only one; this doesn't own it.
  void Initialize(const AdsStart& start, const std::shared_ptr<IAdsDelegate>& delegate = nullptr,
                  std::function<void()> onComplete = nullptr);
  bool IsInitialized() const;
  bool HasInitializeBeenCalled() const;

  // A later ad for the same placement takes over: the former one's callbacks hear nothing any more.
  void Show(const AdRequest& request, AdCallbacks callbacks);
  void LogCustomImpression(CustomImpression impression);

  IOrvaneAdsNativeBridge& Library() const { return *_bridge; }  // for all that needs no answer

 private:
  class Listener;
  const std::shared_ptr<IOrvaneAdsNativeBridge> _bridge;
  const std::shared_ptr<Listener> _listener;  // answers may come when this is gone
};

}  // namespace liveops
