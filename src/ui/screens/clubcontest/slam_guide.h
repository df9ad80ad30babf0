#pragma once

#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class ClubSlamTabView;
class RectTransform;
class StoryboardPresenter;
class TutorialOverlayViewController;

// The coach explains the slam on its tab. Players who have seen the explanation before can close it.
class ClubSlamGuide : public core::Object {
 public:
  ClubSlamGuide(const HubRef& hub, ClubSlamTabView& view);
  ~ClubSlamGuide() override { Stop(); }

  void Play();
  void Stop();
  bool GoOn();  // goes on to the next step; false if the guide isn't running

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
