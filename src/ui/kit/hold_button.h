#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"
#include "ui/theme/widgets.h"

namespace ui {

// Raises Held(true) when a finger touches the button, and Held(false) once the finger leaves it.
// theme::CaptionOf returns the button's text.
class HoldButton final : public core::Behaviour, public PressHandler {
 public:
  static HoldButton& Create(theme::Parent parent, std::string name, core::Vector2 size);

  core::Event<bool> Held;

 private:
  void OnPress(const Pointer&) override { Hold(true); }
  void OnLeave(const Pointer&) override { Hold(false); }
  void OnReturn(const Pointer&) override { Hold(true); }
  void OnRelease(const Pointer&) override { Hold(false); }
  void Hold(bool isHeld);
};

}  // namespace ui
