/*
 * Creates the window, the loading screen's controller and two kinds of short-lived message. The
 * factory hands over what it makes and keeps no reference to it, while the loading controller
 * receives the services that the factory was constructed with.
 */
#include "ui/screens/common/basic_view_controller_factory.h"

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/kit/short_lived_message_view_controller.h"
#include "ui/screens/common/loading_screen.h"

namespace ui {

namespace {

std::shared_ptr<IShortLivedMessageViewController> CreateMessage(float height) {
  // At this rate a text of 50 letters counts for 3 seconds.
  constexpr float secondsPerLetter = 0.06f;
  return std::make_shared<ShortLivedMessageViewController>(
      ShortLivedMessageView::Create("ShortLivedMessage", height, secondsPerLetter));
}

}  // namespace

CanvasView& BasicViewControllerFactory::CreateWindow() {
  constexpr float depth = 8;  // screens presented on this window lie above the loading screen
  return Canvas::Create("Window", depth).GetObject().Add<CanvasView>();
}

std::shared_ptr<ILoadingViewController> BasicViewControllerFactory::CreateLoadingViewController() {
  // These members may be null or empty, as the factory's constructor gives each of them a default.
  return core::Make<LoadingViewController>(_assetBundleLibrary, _configuration, _loadingScreenTest,
                                           _navigation);
}

std::shared_ptr<IShortLivedMessageViewController> BasicViewControllerFactory::CreateShortLivedMessage() {
  return CreateMessage(0.3f);
}
// Differs from CreateShortLivedMessage() only in the height, 0.5 instead of 0.3.
std::shared_ptr<IShortLivedMessageViewController> BasicViewControllerFactory::CreateUIShortLivedMessage() {
  return CreateMessage(0.5f);
}

}  // namespace ui
