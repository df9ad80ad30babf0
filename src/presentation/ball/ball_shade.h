#pragma once

#include "engine/core/behaviour.h"
#include "match/simulation/config/official_review.h"

namespace presentation {

// The mark that a ball leaves where it first touches the ground.
class BallShade : public core::Behaviour {
 public:
  void Show(const match::official_review::BallEllipse& mark, bool playSmoke);
  void SetTransparency(float transparency);  // from 1 for a fresh mark to 0 for an invisible one
};

}  // namespace presentation
