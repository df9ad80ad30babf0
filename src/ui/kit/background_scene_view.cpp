/*
 * Shows a full-screen picture on its own canvas, with two independent kinds of fade. Present and
 * Dismiss fade the whole group, and SetupImage cross-fades between two stacked images inside it.
 * Each new fade first completes the one before it on the same object, so fades of one kind don't
 * overlap.
 */
#include "ui/kit/background_scene_view.h"

#include "engine/ui/canvas.h"
#include "engine/ui/enclosures.h"

namespace ui {

namespace {
constexpr float kFadeTime = 0.25f;
}

BackgroundSceneView& BackgroundSceneView::Create(float depth) {
  auto& view = Canvas::Create("BackgroundSceneView", depth).GetObject().Add<BackgroundSceneView>();
  view._group = &view.GetObject().Add<Group>();
  view._group->alpha = 0;
  view._group->takesTouches = false;  // the view stays during matches, where swipes must reach the court
  const auto add = [&](std::string name) {
    RectTransform& place = RectTransform::Create(std::move(name), &view.GetTransform());
    place.SetAnchors({0, 0}, {1, 1});
    place.Fill();
    return &place.GetObject().Add<Image>();
  };
  view._imageBackground = add("Image");
  view._next = add("Next");
  view._next->color.a = 0;
  return view;
}

core::Tween& BackgroundSceneView::Fade(float alpha) {
  return core::TweenTo(*_group, _group->alpha, alpha, kFadeTime).Eased(core::Ease::Linear);
}

void BackgroundSceneView::SetupImage(std::shared_ptr<Sprite> sprite, bool lerp) {
  // Settles a cross-fade still under way before its images are given new sprites.
  core::Tween::CompleteAll(*_next);
  // Without an old picture there is nothing to fade from, so the new one is set directly.
  if (!lerp || !_imageBackground->sprite) {
    _imageBackground->sprite = std::move(sprite);
    return;
  }
  _next->sprite = std::move(sprite);
  // The new picture fades in over the old one, then replaces it.
  core::TweenTo(*_next, _next->color.a, 1, kFadeTime).Eased(core::Ease::Linear).OnEnd([this] {
    _imageBackground->sprite = std::exchange(_next->sprite, nullptr);
    // Transparent again, so that the next cross-fade starts from zero.
    _next->color.a = 0;
  });
}

void BackgroundSceneView::Present(std::function<void()> completion) {
  InterruptPresentation();
  // Set after the interruption, because completing an unfinished Dismiss may clear the flag.
  _presenting = true;
  _presentCompletion = std::move(completion);
  Fade(1).OnEnd([this] {
    // The member is emptied before the call, so the completion can't run twice and may itself
    // start another Present.
    if (const auto completed = std::exchange(_presentCompletion, nullptr)) completed();
  });
}

void BackgroundSceneView::InterruptPresentation() {
  if (_group) core::Tween::CompleteAll(*_group);
  // Calls a completion that the fade's own end handler has not already taken.
  if (const auto completed = std::exchange(_presentCompletion, nullptr)) completed();
}

void BackgroundSceneView::Dismiss() {
  InterruptPresentation();
  Fade(0).OnEnd([this] { _presenting = false; });
}

void BackgroundSceneView::ForceDismiss() {
  InterruptPresentation();
  _group->alpha = 0;
}

}  // namespace ui
