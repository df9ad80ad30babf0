#pragma once

#include "liveops/deviceads/i_orvane_ads_native_bridge.h"

namespace liveops {

// The game's side of the ads library, which is started once for the whole process, whoever plays. It brings the
// library's answers to the main thread, each once at most.
class OrvaneAdsManager {
 public:
  static OrvaneAdsManager& Instance();
  explicit OrvaneAdsManager(std::unique_ptr<IOrvaneAdsNativeBridge> bridge) : _bridge(std::move(bridge)) {}

  void Initialize(const std::string& projectId, const std::string& environment, const std::string& playerId,
                  std::function<void()> onComplete);
  bool IsInitialized() const { return _state->isInitialized; }

  // A later ad for the same placement takes over: of the former one nobody hears any more.
  void Show(AdType type, const std::string& placementId, const std::string& opportunityId,
            AdCallbacks callbacks);

  IOrvaneAdsNativeBridge& Library() const { return *_bridge; }  // for all that needs no answer

 private:
  struct State {  // answers may come when this is gone
    bool isInitialized = false, isInitializing = false;
    std::map<std::pair<AdType, std::string>, AdCallbacks> waiting;
  };
  const std::unique_ptr<IOrvaneAdsNativeBridge> _bridge;
  const std::shared_ptr<State> _state = std::make_shared<State>();
};

}  // namespace liveops
