#pragma once

#include "engine/ui/control.h"

namespace ui {

class Button : public Control {
 public:
  CLONEABLE(Button)
  ~Button() override;

  core::Event<> Clicked;
  core::Event<> InternalClicked;  // for the view that owns the button: stays when others clear Clicked

  void Click();  // like a touch, so it has no effect while the button is switched off
  void OnClick(const Pointer&) override { Click(); }
};

}  // namespace ui
