#pragma once

#include "engine/core/tween.h"
#include "engine/ui/image.h"
#include "ui/framework/view.h"

namespace ui {

class Group;

// A picture all over the screen, which fades in and out and over into another.
class BackgroundSceneView : public CanvasView {
 public:
  static BackgroundSceneView& Create(float depth);

  void SetupImage(std::shared_ptr<Sprite> sprite, bool lerp);
  void Present(std::function<void()> completion);  // called once, also when something comes between
  void InterruptPresentation();
  void Dismiss();
  void ForceDismiss();
  bool IsPresenting() const { return _presenting; }

 protected:
  void OnDestroy() override { InterruptPresentation(); }

 private:
  core::Tween& Fade(float alpha);

  core::Ref<Group> _group;
  core::Ref<Image> _imageBackground, _next;
  std::function<void()> _presentCompletion;
  bool _presenting = false;
};

}  // namespace ui
