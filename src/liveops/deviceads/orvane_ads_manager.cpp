#include "liveops/deviceads/orvane_ads_manager.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/log.h"
#include "engine/render/device.h"
#include "liveops/deviceads/local_ads.h"

namespace liveops {

OrvaneAdsManager& OrvaneAdsManager::Instance() {
  static OrvaneAdsManager instance(std::make_unique<LocalAds>());
  return instance;
}

void OrvaneAdsManager::Initialize(const std::string& projectId, const std::string& environment,
                                  const std::string& playerId, std::function<void()> onComplete) {
  if (playerId.empty()) return logging::Error("Ads need a player");
  if (_state->isInitialized || std::exchange(_state->isInitializing, true)) return;
  if (const render::Device* const graphics = render::Device::Current())
    _bridge->SetConfigParams({{"gpu_name", graphics->GetCard().name}});
  _bridge->Initialize(projectId, environment, playerId, [state = _state, onComplete] {
    core::DispatchQueue::Post([state, onComplete] {
      if (!std::exchange(state->isInitialized, true)) onComplete();
    });
  });
}

void OrvaneAdsManager::Show(AdType type, const std::string& placementId, const std::string& opportunityId,
                            AdCallbacks callbacks) {
  if (!_state->isInitialized) return callbacks.Displayed(AdError{-1, "the ads library hasn't started"});
  const std::pair key(type, placementId);
  _state->waiting[key] = std::move(callbacks);
  const auto pass = [state = _state, key](auto AdCallbacks::*callback) {
    return [state, key, callback](const auto&... result) {
      core::DispatchQueue::Post([state, key, callback, result...] {
        if (const auto call = std::exchange(state->waiting[key].*callback, nullptr)) call(result...);
      });
    };
  };
  _bridge->Show(type, placementId, opportunityId,
                {.Rewarded = pass(&AdCallbacks::Rewarded),
                 .Closed = pass(&AdCallbacks::Closed),
                 .Displayed = pass(&AdCallbacks::Displayed)});
}

}  // namespace liveops
