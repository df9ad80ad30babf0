#pragma once

#include "ui/framework/view.h"

namespace ui {

class Text;

// Says what the player waits for, over everything else, until it is destroyed.
class WaitingView : public CanvasView {
 public:
  static WaitingView& Create(std::string_view textKey);
  void SetMessage(const std::string& message);

 private:
  core::Ref<Text> _message;
};

}  // namespace ui
