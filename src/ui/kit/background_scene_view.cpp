#include "ui/kit/background_scene_view.h"

#include "engine/ui/canvas.h"

namespace ui {

namespace {
constexpr float kFadeTime = 0.25f;
}

BackgroundSceneView& BackgroundSceneView::Create(float depth) {
  auto& view = Canvas::Create("BackgroundSceneView", depth).GetObject().Add<BackgroundSceneView>();
  const auto add = [&](std::string name) {
    RectTransform& place = RectTransform::Create(std::move(name), &view.GetTransform());
    place.SetAnchors({0, 0}, {1, 1});
    place.Fill();
    auto& image = place.GetObject().Add<Image>();
    image.color.a = 0;
    return &image;
  };
  view._imageBackground = add("Image");
  view._next = add("Next");
  return view;
}

core::Tween& BackgroundSceneView::Fade(Image& image, float alpha) {
  return core::TweenTo(image, image.color.a, alpha, kFadeTime).Eased(core::Ease::Linear);
}

void BackgroundSceneView::SetupImage(std::shared_ptr<Sprite> sprite, bool lerp) {
  core::Tween::CompleteAll(*_next);
  if (!lerp || !_imageBackground->sprite) {
    _imageBackground->sprite = std::move(sprite);
    return;
  }
  _next->sprite = std::move(sprite);
  // Over the old one, which then takes its place.
  Fade(*_next, _imageBackground->color.a).OnEnd([this] {
    _imageBackground->sprite = std::exchange(_next->sprite, nullptr);
    _next->color.a = 0;
  });
}

void BackgroundSceneView::Present(std::function<void()> completion) {
  InterruptPresentation();
  _presenting = true;
  _presentCompletion = std::move(completion);
  Fade(*_imageBackground, 1).OnEnd([this] {
    if (const auto completed = std::exchange(_presentCompletion, nullptr)) completed();
  });
}

void BackgroundSceneView::InterruptPresentation() {
  if (_imageBackground) core::Tween::CompleteAll(*_imageBackground);
  if (const auto completed = std::exchange(_presentCompletion, nullptr)) completed();
}

void BackgroundSceneView::Dismiss() {
  InterruptPresentation();
  Fade(*_imageBackground, 0).OnEnd([this] { _presenting = false; });
}

void BackgroundSceneView::ForceDismiss() {
  core::Tween::KillAll(*_imageBackground);
  _imageBackground->color.a = 0;
}

}  // namespace ui
