#pragma once

#include "engine/core/completion.h"
#include "engine/ui/graphic.h"

namespace ui {

// A finger or the mouse on the screens. Places are in the canvases' world.
struct Pointer {
  int id = 0;
  core::Vector2 place, pressedAt, delta;
  double pressedTime = 0;  // unscaled seconds
  bool isDragging = false;
};

// A behaviour that receives presses on its object, and on everything below that has no handler of its own.
class PressHandler {
 public:
  virtual void OnPress(const Pointer&) {}
  virtual void OnLeave(const Pointer&) {}    // still down, but no longer over it
  virtual void OnReturn(const Pointer&) {}   // over it again
  virtual void OnRelease(const Pointer&) {}  // lifted, or turned into a drag; comes before the click
  virtual void OnClick(const Pointer&) {}

 protected:
  ~PressHandler() = default;
};

// A behaviour that receives drags. A press becomes a drag once it has moved a little way, and then no click
// follows. The drag goes to the nearest handler that takes its direction, or else to the nearest one.
class DragHandler {
 public:
  virtual bool AcceptsDrag(core::Vector2 /*direction*/) const { return true; }
  virtual void OnTouched(const Pointer&) {}  // pressed somewhere in it: a drag may follow
  virtual void OnDragBegin(const Pointer&) {}
  virtual void OnDrag(const Pointer&) {}
  virtual void OnDragEnd(const Pointer&) {}
  virtual bool OnWheel(core::Vector2 /*notches*/) { return false; }  // true if it was used

 protected:
  ~DragHandler() = default;
};

// Brings touches to the widgets below them.
class Pointers {
 public:
  static constexpr float DragThreshold = 24;  // in layout units; used unless DragThresholdInPixels is set
  static inline float DragThresholdInPixels = 0;

  static Graphic* At(core::Vector2 place);  // the graphic that a touch there reaches, or null
  static void AllAt(core::Vector2 place, std::vector<Graphic*>& found);  // front to back

  // Blocks all touches until the returned completion finishes. Touches under way are cancelled.
  static core::Completion Block();
  static bool IsBlocked();

  static inline core::Event<const Pointer&> Pressed;  // anywhere, before any widget receives it

  static core::Vector2 ToWorld(core::Vector2 pixels);  // from touches' pixels to the canvases' world
  static core::Vector2 ToPixels(core::Vector2 place);

  static void Start();  // called by canvases
};

}  // namespace ui
