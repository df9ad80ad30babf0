#pragma once

#include "configuration/ads_settings.h"
#include "engine/core/behaviour.h"

namespace presentation {

struct InGameCourtComponent {
  core::Ref<core::SceneObject> Component;
  bool HasVideo = false, AlwaysOn = false;
  bool ShouldBeInitiallyActive() const { return HasVideo || AlwaysOn; }
};

// The boards of one ads library around a court, all inactive at first.
class InGameCourtAdsImplementation : public core::Behaviour {
 public:
  virtual std::vector<InGameCourtComponent> GetPlacements() const = 0;
};

// An arena's boards, from the ads library that a match or a screen chooses. They stand in front of the
// arena's own lettering.
class InGameCourtAdsHandler final : public core::Behaviour {
 public:
  static constexpr const char *SwitchEvent = "SwitchInGameAdsSdkEvent",
                              *LoadImagesEvent = "LoadImagesInGameAdsSdkEvent";

  static void Create(core::SceneObject& arena, std::vector<core::Ref<core::SceneObject>> interferingObjects);

  // Chooses the ads library for the arena on display. While that library doesn't run, the arena keeps its own
  // lettering.
  static void Choose(configuration::InGameAdsEventData ads);

 private:
  void SwitchInGameCourtAdsPlacements(configuration::InGameAdsEventData eventData);
  void InGameLoadImagesAdsPlacements();

  std::vector<core::Ref<core::SceneObject>> _interferingObjects;
  core::Ref<InGameCourtAdsImplementation> _inGameCourtAdsImplementationInstance;
  std::string _loadedSDK;
};

}  // namespace presentation
