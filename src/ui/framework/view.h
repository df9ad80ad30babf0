#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/enumeration.h"
#include "engine/core/event.h"
#include "engine/core/ref.h"

namespace core {
class Scene;
}

namespace ui {

class Canvas;

// A screen's depth relative to the screen that shows it.
ENUM(RelativeViewPlacement, int32_t, SameLevel, Behind, Above)
int PlacementDepthDelta(RelativeViewPlacement placement);

// What a screen looks like: the behaviour on the root of its widgets.
class View : public core::Behaviour {
 public:
  View* Parent() const { return _parentView.Get(); }
  virtual void AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) = 0;
  virtual float GetDepth() const = 0;
  virtual void SetActiveStateTo(bool active);
  void MoveToRootScene();
  void Destroy();        // from now on it can't be shown again
  core::Event<> Ending;  // raised once, before the view is destroyed

  static core::Scene& RootScene();  // holds all views

 protected:
  core::Ref<View> _parentView;

 private:
  bool _destroyTriggered = false;
};

// A view on a canvas of its own.
class CanvasView : public View {
 public:
  ui::Canvas& Canvas() const;
  void AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) override;
  float GetDepth() const override;
};

// A view inside another view.
class RegularView : public View {
 public:
  void AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) override;
  float GetDepth() const override;
};

}  // namespace ui
