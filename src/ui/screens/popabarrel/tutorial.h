#pragma once

#include "engine/core/event.h"
#include "ui/framework/client_services.h"
#include "ui/framework/view_controller.h"

namespace ui {

class StoryboardPresenter;

// Full-screen pictures that the coach explains.
class PopABarrelTutorialView : public CanvasView {
 public:
  static constexpr int Pages = 4;
  static PopABarrelTutorialView& Create();

  void SetPage(int page);

 private:
  std::vector<core::Ref<core::SceneObject>> _pages;
};

// Explains matches against barrels before the player's first one. Shows again next time if the player leaves
// early.
class PopABarrelTutorialViewController final : public ViewControllerImplementation<PopABarrelTutorialView> {
 public:
  explicit PopABarrelTutorialViewController(const Services& services);

  core::Event<> Finished;  // raised if the player has seen everything, or has gone on with the back key

  void Destroy() override;

 protected:
  void Present() override;
  void Back() override { Finish(); }

 private:
  void Finish();

  const Services _services;
  core::Ref<StoryboardPresenter> _storyboard;
  bool _hasFinished = false;
};

}  // namespace ui
