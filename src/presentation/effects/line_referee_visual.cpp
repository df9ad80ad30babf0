#include "presentation/effects/line_referee_visual.h"

#include "assets/characters/line_referee.h"

namespace presentation {

LineRefereeVisual& LineRefereeVisual::Create(core::SceneObject& arena) {
  constexpr float side = 7.5f, depth = 19.1f;
  const auto seat = [&](float x) {
    core::SceneObject& referee = assets::CreateLineReferee(&arena.GetTransform());
    referee.GetTransform().SetLocalPosition({x, 0, depth});
    referee.GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 180, 0));
    return referee.GetInChildren<animation::Animator>();
  };
  auto& visual = arena.Add<LineRefereeVisual>();
  visual.lineRefereeLeft = seat(-side);
  visual.lineRefereeRight = seat(side);
  return visual;
}

void LineRefereeVisual::Pose(int mask, bool standing, bool raiseHand) const {
  const auto pose = [&](animation::Animator& referee) {
    referee.SetBool("Standing", standing);
    referee.SetBool("RaiseHand", raiseHand);
  };
  if (mask & LineRefereeLeft) pose(*lineRefereeLeft);
  if (mask & LineRefereeRight) pose(*lineRefereeRight);
}

}  // namespace presentation
