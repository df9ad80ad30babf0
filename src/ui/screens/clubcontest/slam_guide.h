#pragma once

#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class ClubSlamTabView;
class RectTransform;
class StoryboardPresenter;
class TutorialOverlayViewController;

// The coach explains the slam on its tab. Who knows it already can leave him.
class ClubSlamGuide : public core::Object {
 public:
  ClubSlamGuide(const HubRef& hub, ClubSlamTabView& view);
  ~ClubSlamGuide() override;

  void Play();
  bool GoOn();  // after a touch on what he points at. False: he isn't there

 private:
  void Report(std::string_view step) const;
  void PointAt(std::string_view step, std::string_view textKey, RectTransform& target);
  void Finish();
  bool IsKnown() const;

  const HubRef _hub;
  const core::Ref<ClubSlamTabView> _view;
  core::Ref<StoryboardPresenter> _storyboard;
  std::shared_ptr<TutorialOverlayViewController> _overlay;
};

}  // namespace ui
