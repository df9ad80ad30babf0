/*
 * Seats two line referees at the far end and switches their animations. Create() places them at x
 * = -7.5 and 7.5 and keeps both the objects and their animators: Pose() works on the animators,
 * Leave() hides the whole objects.
 */
#include "presentation/effects/line_referee_visual.h"

#include "assets/characters/line_referee.h"

namespace presentation {

LineRefereeVisual& LineRefereeVisual::Create(core::SceneObject& arena) {
  constexpr float side = 7.5f, depth = 19.1f;
  auto& visual = arena.Add<LineRefereeVisual>();
  const auto seat = [&](size_t index, float x) {
    core::SceneObject& referee = assets::CreateLineReferee(&arena.GetTransform());
    referee.GetTransform().SetLocalPosition({x, 0, depth});
    referee.GetTransform().SetLocalRotation(core::Quaternion::Euler(0, 180, 0));
    visual._seats[index] = &referee;
    return referee.GetInChildren<animation::Animator>();
  };
  visual.lineRefereeLeft = seat(0, -side);
  visual.lineRefereeRight = seat(1, side);
  return visual;
}

// Writes both switches for each referee it reaches, so nothing of an earlier pose remains. The
// mask is read bit by bit: 3 reaches both, 2 just the right one.
void LineRefereeVisual::Pose(int mask, bool standing, bool raiseHand) const {
  const auto pose = [&](animation::Animator& referee) {
    referee.SetBool("Standing", standing);
    referee.SetBool("RaiseHand", raiseHand);
  };
  if (mask & LineRefereeLeft) pose(*lineRefereeLeft);
  if (mask & LineRefereeRight) pose(*lineRefereeRight);
}

void LineRefereeVisual::Leave() const {
  for (const auto& seat : _seats) seat->SetActive(false);
}

}  // namespace presentation
