#pragma once

#include "engine/ui/control.h"

namespace ui {

class Button : public Control {
 public:
  CLONEABLE(Button)
  ~Button() override;

  core::Event<> Clicked;
  core::Event<> Wired;  // what its own view does on a click: stays when others clear Clicked

  void Click();  // as a touch does, and like one without effect while it is switched off
  void OnClick(const Pointer&) override { Click(); }
};

}  // namespace ui
