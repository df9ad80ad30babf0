#pragma once

#include "engine/core/behaviour.h"
#include "match/simulation/config/official_review.h"

namespace render {
class Camera;
class RenderTarget;
}  // namespace render

namespace ui {
class Image;
namespace theme {
struct Tone;
}
}  // namespace ui

namespace presentation {

class ReviewedBall;

// Looks straight down on the mark of a close ball, and moves nearer.
class OfficialReviewCamera : public core::Behaviour {
 public:
  using BallEllipse = match::official_review::BallEllipse;
  void Show(const BallEllipse& mark, core::Vector3 forward);  // `forward` is up in the picture
  void Hide();
  std::shared_ptr<render::RenderTarget> Picture() const;

 protected:
  void Awake() override;
  void Update() override;

 private:
  friend class GameplayAssetsFactory;
  core::Ref<render::Camera> _camera;
  core::Ref<ReviewedBall> _ball;
  float _awakenTime = 0;  // seconds since Show
};

class IOfficialReviewCameraView {
 public:
  virtual ~IOfficialReviewCameraView() = default;
  virtual void Show(const match::official_review::BallEllipse& mark, core::Vector3 forward) = 0;
  virtual void Hide() = 0;
};

// Shows the camera's picture on a card, over the darkened match.
class OfficialReviewCameraView : public core::Behaviour, public IOfficialReviewCameraView {
 public:
  static constexpr float Size = 804;  // of the card, in the middle of the screen

  void Show(const match::official_review::BallEllipse& mark, core::Vector3 forward) override;
  void Hide() override;
  void ShowVerdict(const ui::theme::Tone& tone);  // the card shakes, and its border takes the colour

 protected:
  void OnDestroy() override;

 private:
  friend class GameplayAssetsFactory;
  core::Ref<ui::Image> _shade, _card;
  core::Ref<OfficialReviewCamera> _reviewCamera;
};

}  // namespace presentation
