#pragma once

#include "ui/framework/scene_wireframe.h"

namespace app {

// What shows before and over the screens of a match.
class BasicViewControllerFactory final : public ui::IBasicViewControllerFactory {
 public:
  ui::CanvasView& CreateWindow() override;
  std::shared_ptr<ui::ILoadingViewController> CreateLoadingViewController() override;
  std::shared_ptr<ui::IShortLivedMessageViewController> CreateShortLivedMessage() override;
  std::shared_ptr<ui::IShortLivedMessageViewController> CreateUIShortLivedMessage() override;
};

}  // namespace app
