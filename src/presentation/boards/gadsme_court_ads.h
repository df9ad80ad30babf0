#pragma once

#include "presentation/boards/gadsme_sdk.h"
#include "presentation/boards/in_game_court_ads_handler.h"

namespace presentation {

// Places a board for each ad channel along the far wall. Where videos may play, one takes the place of the
// middle board. A board's frame shows only while the board has an ad.
class GadsmeInGameCourtAdsImplementation final : public InGameCourtAdsImplementation {
 public:
  static GadsmeInGameCourtAdsImplementation& Create(core::Transform& parent);
  static inline bool refreshEnabled = false;  // each new score brings other ads, once an ad has been seen
  std::vector<InGameCourtComponent> GetPlacements() const override { return _placements; }

 protected:
  void Awake() override;

 private:
  void OnPlacementLoaded(const GadsmePlacement& placement);
  void OnPlacementNoAd(const GadsmePlacement& placement);
  void OnImpression(const GadsmePlacement&) { _registeredImpression = true; }
  void OnRequestNewAds();
  void OnSwitchCamera(render::Camera* camera) { GadsmeSDK::SetMainCamera(camera); }

  std::vector<InGameCourtComponent> _placements;
  std::map<GadsmeAdChannels, core::Ref<core::SceneObject>> _props;
  bool _registeredImpression = false;
};

}  // namespace presentation
