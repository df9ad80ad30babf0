#pragma once

#include "assets/procedural/court.h"
#include "engine/core/behaviour.h"
#include "match/simulation/config/official_review.h"

namespace presentation {

// A close ball as its review sees it, straight from above: how it lands, and the mark that decides. The
// ground around the mark gets light and grain.
class ReviewedBall : public core::Behaviour {
 public:
  // Render queues for the review's camera: of the light on the court's ground, and of the lines over it.
  static constexpr int GroundQueue = 2501, LinesQueue = 2503;

  static ReviewedBall& Create(core::Transform& parent, assets::Surface surface);
  void Show(const match::official_review::BallEllipse& mark, core::Vector3 up);  // `up` is up in the picture
  // `time` is in seconds since Show, `halfHeight` half of the picture's height in metres.
  void ShowAt(float time, float halfHeight);

 private:
  using Part = core::Ref<core::Transform>;
  void BuildGround();
  void BuildBall();

  assets::Surface _surface = assets::Surface::Hard;
  Part _light, _mark, _rings, _grit, _shadow;
  Part _way, _ball, _trail, _seam;  // turned to the ball's direction of travel
};

}  // namespace presentation
