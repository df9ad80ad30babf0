#pragma once

#include "ui/framework/scene_wireframe.h"
#include "ui/kit/short_lived_message_view.h"

namespace ui {

// Nobody presents or dismisses it: the view shows itself and goes by itself.
class ShortLivedMessageViewController : public ViewControllerImplementation<ShortLivedMessageView>,
                                        public IShortLivedMessageViewController {
 public:
  using ViewControllerImplementation::ViewControllerImplementation;
  void Setup(const std::string& message, std::function<void()> callback) override {
    TView().Setup(message, std::move(callback));
  }
};

}  // namespace ui
