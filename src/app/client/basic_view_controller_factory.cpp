#include "app/client/basic_view_controller_factory.h"

#include "app/client/waiting_view.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "ui/kit/short_lived_message_view_controller.h"

namespace app {

namespace {

class LoadingViewController final : public ui::ViewControllerImplementation<WaitingView>,
                                    public ui::ILoadingViewController {
 public:
  LoadingViewController() : ViewControllerImplementation(WaitingView::Create("match_connecting")) {}
  ui::ViewController& Controller() override { return *this; }
  void SetupLoadProgress(std::shared_ptr<ui::ILoadProgress>) override {}  // nothing takes long enough
  void SetupProgressMessage(const std::string& message) override { TView().SetMessage(message); }
  void ForceCompletion(std::function<void()> callback) override { callback(); }
};

std::shared_ptr<ui::IShortLivedMessageViewController> CreateMessage(float height) {
  return core::Make<ui::ShortLivedMessageViewController>(
      ui::ShortLivedMessageView::Create("ShortLivedMessage", height));
}

}  // namespace

ui::CanvasView& BasicViewControllerFactory::CreateWindow() {
  constexpr float depth = 8;  // what is shown on it lies over the loading screen
  return ui::Canvas::Create("Window", depth).GetObject().Add<ui::CanvasView>();
}

std::shared_ptr<ui::ILoadingViewController> BasicViewControllerFactory::CreateLoadingViewController() {
  return core::Make<LoadingViewController>();
}

std::shared_ptr<ui::IShortLivedMessageViewController> BasicViewControllerFactory::CreateShortLivedMessage() {
  return CreateMessage(0.3f);
}
std::shared_ptr<ui::IShortLivedMessageViewController>
BasicViewControllerFactory::CreateUIShortLivedMessage() {
  return CreateMessage(0.5f);
}

}  // namespace app
