/*
 * Places views and works out their depth. A canvas view computes its depth once, when it is added
 * to a parent, and doesn't follow later changes there. A regular view stores none and asks its
 * parents upwards until a canvas view answers.
 */
#include "ui/framework/view.h"

#include "engine/core/error.h"
#include "engine/core/scene.h"
#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"

namespace ui {

int PlacementDepthDelta(RelativeViewPlacement placement) {
  switch (placement) {
    case RelativeViewPlacement::SameLevel: return 0;
    case RelativeViewPlacement::Behind: return -1;
    case RelativeViewPlacement::Above: return 1;
  }
  throw core::Argument("placement is out of range: " + std::to_string(int(placement)));
}

core::Scene& View::RootScene() {
  static core::Ref<core::Scene> root;
  if (!root) root = &core::Scene::Active();  // the scene in which the first view is created
  return *root;
}

void View::MoveToRootScene() {
  // A view inside another object stays in the scene of that object.
  if (!GetTransform().Parent()) RootScene().Take(GetObject());
}

void View::SetActiveStateTo(bool active) {
  if (!_destroyTriggered) GetObject().SetActive(active);
}

void View::Destroy() {
  // Set before the event, so a listener that calls Destroy again doesn't raise it twice.
  if (std::exchange(_destroyTriggered, true)) return;
  Ending();
  GetObject().Destroy();
}

Canvas& CanvasView::Canvas() const { return *GetObject().Get<ui::Canvas>(); }

void CanvasView::AddAsSubview(View* parentView, RelativeViewPlacement placement, float depthOffset) {
  _parentView = parentView;
  if (parentView) Canvas().depth = parentView->GetDepth() + float(PlacementDepthDelta(placement));
  // A parent at 10, Above and an offset of 0.5 give 11.5. Without a parent the offset is added to
  // the present depth.
  Canvas().depth += depthOffset;
}

float CanvasView::GetDepth() const { return Canvas().depth; }

void RegularView::AddAsSubview(View* parentView, RelativeViewPlacement, float) {
  _parentView = parentView;
  if (parentView) GetTransform().SetParent(&parentView->GetTransform(), false);
}

float RegularView::GetDepth() const {
  if (!_parentView) throw core::InvalidOperation("RegularView cannot be a root view in the hierarchy.");
  return _parentView->GetDepth();
}

}  // namespace ui
