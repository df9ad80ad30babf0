#pragma once

#include "engine/core/tween.h"
#include "engine/ui/image.h"
#include "ui/framework/view.h"

namespace ui {

class Group;

// A full-screen picture that fades in and out, and cross-fades into another one.
class BackgroundSceneView : public CanvasView {
 public:
  static BackgroundSceneView& Create(float depth);

  void SetupImage(std::shared_ptr<Sprite> sprite, bool lerp);
  void Present(std::function<void()> completion);  // `completion` is called once, even if interrupted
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
