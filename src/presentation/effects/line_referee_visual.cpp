#include "presentation/effects/line_referee_visual.h"

namespace presentation {

void LineRefereeVisual::Pose(int mask, bool standing, bool raiseHand) const {
  const auto pose = [&](animation::Animator& referee) {
    referee.SetBool("Standing", standing);
    referee.SetBool("RaiseHand", raiseHand);
  };
  if (mask & LineRefereeLeft) pose(*lineRefereeLeft);
  if (mask & LineRefereeRight) pose(*lineRefereeRight);
}

}  // namespace presentation
