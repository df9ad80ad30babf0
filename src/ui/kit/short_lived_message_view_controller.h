#pragma once

#include "ui/framework/scene_wireframe.h"
#include "ui/kit/short_lived_message_view.h"

namespace ui {

// Needs no owner, and nobody presents or dismisses it: the view appears and removes itself.
class ShortLivedMessageViewController : public IShortLivedMessageViewController {
 public:
  explicit ShortLivedMessageViewController(ShortLivedMessageView& view) : _view(&view) {}
  void Setup(const std::string& message, std::function<void()> callback) override {
    _view->Setup(message, std::move(callback));
  }

 protected:
  const core::Ref<ShortLivedMessageView> _view;  // null once it has faded
};

}  // namespace ui
