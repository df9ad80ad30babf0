#pragma once

#include "engine/core/event.h"
#include "engine/ui/pointers.h"

namespace ui {

// Calls while a finger lies on it.
class HoldArea : public core::Behaviour, public PressHandler {
 public:
  core::Event<bool> Held;
  void OnPress(const Pointer&) override { Held(true); }
  void OnLeave(const Pointer&) override { Held(false); }
  void OnReturn(const Pointer&) override { Held(true); }
  void OnRelease(const Pointer&) override { Held(false); }
};

}  // namespace ui
