#pragma once

#include "engine/animation/animator.h"

namespace presentation {

// The two line referees, as the local player sees them. Their animators know the switches "RaiseHand" and
// "Standing".
class LineRefereeVisual : public core::Behaviour {
 public:
  enum LineRefereeMask : uint8_t { LineRefereeLeft = 1, LineRefereeRight = 2, Both = 3 };

  static LineRefereeVisual& Create(core::SceneObject& arena);  // beside the far wall

  core::Ref<animation::Animator> lineRefereeLeft, lineRefereeRight;

  void RunBeginServeAnimation() const { Pose(Both, false, false); }
  void RunInAnimation() const { Pose(Both, true, false); }
  void RunOutAnimation(int mask) const { Pose(mask, true, true); }  // the others stay as they are
  void Leave() const;                                               // with their chairs

 private:
  void Pose(int mask, bool standing, bool raiseHand) const;

  std::array<core::Ref<core::SceneObject>, 2> _seats;
};

}  // namespace presentation
