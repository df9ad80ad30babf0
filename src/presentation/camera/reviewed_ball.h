#pragma once

#include "assets/procedural/court.h"
#include "engine/core/behaviour.h"
#include "match/simulation/config/official_review.h"

namespace presentation {

// A close ball as its review sees it, straight from above: how it lands, and the mark that decides. The ground around
// it gets light and grain.
class ReviewedBall : public core::Behaviour {
 public:
  // Over the court's ground and under its lines, as the review's camera sees them.
  static constexpr int GroundQueue = 2501, LinesQueue = 2503;

  static ReviewedBall& Create(core::Transform& parent, assets::Surface surface);
  void Show(const match::official_review::BallEllipse& mark, core::Vector3 up);  // which is up in the picture
  // Seconds since then, and half of the picture's height in metres.
  void ShowAt(float time, float halfHeight);

 private:
  using Part = core::Ref<core::Transform>;
  void BuildGround();
  void BuildBall();

  assets::Surface _surface = assets::Surface::Hard;
  Part _light, _mark, _rings, _grit, _shadow;
  Part _way, _ball, _trail, _seam;  // along its direction of travel
};

}  // namespace presentation
