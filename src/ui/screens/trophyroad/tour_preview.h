#pragma once

#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/screens/trophyroad/road_layout.h"

namespace ui {

class TrophyRoadMainView;

// The screen below the road.
class ITrophyRoadHome {
 public:
  virtual ~ITrophyRoadHome() = default;
  virtual void ToggleVisibility(bool visible) = 0;
  // Shows a tour's arena until HideArena, which restores the former view. Returns false if there is no arena.
  virtual core::Task<bool> ShowArena(std::string tourId) = 0;
  virtual void HideArena() = 0;
};

// Celebrates a tour that the player has reached. Fills the screen.
class TrophyRoadTourUnlockView : public CanvasView {
 public:
  static TrophyRoadTourUnlockView& Create(const TrophyRoadTour& tour, const LocalizedString& number,
                                          const LocalizedString& name);
  core::Task<> PlayMotionAsync(core::CancelToken cancel);

 private:
  std::vector<core::Ref<core::SceneObject>> _parts;  // in the order of appearance
};

// Shows a tour's arena behind the road for a while, or until the player ends the preview.
class TrophyRoadTourPreviewPresenter : public core::Object {
 public:
  static constexpr float PreviewTime = 10;  // seconds

  TrophyRoadTourPreviewPresenter(const Services& services, std::shared_ptr<ITrophyRoadHome> home,
                                 ViewController& road, TrophyRoadMainView& view);

  core::Task<> PresentTourPreview(std::string tourId, core::CancelToken cancel);

 private:
  core::Task<> PlayCinematic(std::string tourId, core::CancelToken cancel);

  const Services _services;
  const std::shared_ptr<ITrophyRoadHome> _home;
  const core::Ref<ViewController> _road;
  const core::Ref<TrophyRoadMainView> _view;
  bool _isPresenting = false;
};

}  // namespace ui
