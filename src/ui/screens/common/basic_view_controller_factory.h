#pragma once

#include "ui/framework/scene_wireframe.h"

namespace ui {

// What shows before and over the screens of a match.
class BasicViewControllerFactory final : public IBasicViewControllerFactory {
 public:
  CanvasView& CreateWindow() override;
  std::shared_ptr<ILoadingViewController> CreateLoadingViewController() override;
  std::shared_ptr<IShortLivedMessageViewController> CreateShortLivedMessage() override;
  std::shared_ptr<IShortLivedMessageViewController> CreateUIShortLivedMessage() override;
};

}  // namespace ui
