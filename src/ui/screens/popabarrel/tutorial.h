#pragma once

#include "engine/core/event.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

class StoryboardPresenter;

// A picture all over the screen, of which the coach speaks.
class PopABarrelTutorialView : public CanvasView {
 public:
  static constexpr int Pages = 4;
  static PopABarrelTutorialView& Create();

  void SetPage(int page);

 private:
  std::vector<core::Ref<core::SceneObject>> _pages;
};

// What players should know before their first match against barrels. It shows again until it has been heard out.
class PopABarrelTutorialViewController final : public ViewControllerImplementation<PopABarrelTutorialView> {
 public:
  explicit PopABarrelTutorialViewController(const Services& services);

  core::Event<> Finished;  // once, also when he hasn't heard it out

  void Destroy() override;

 protected:
  void Present() override;
  void Back() override { SelfDismiss(); }

 private:
  const Services _services;
  core::Ref<StoryboardPresenter> _storyboard;
  bool _hasFinished = false;
};

}  // namespace ui
