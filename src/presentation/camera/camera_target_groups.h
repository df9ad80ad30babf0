/*
 * Declares the target groups that tell a virtual camera what to frame, and the class that owns the
 * pair for one camera. The groups index their targets by their own Slot enums, while the pair
 * passes each player or set of points to the groups that have a place for it.
 */
#pragma once

#include "engine/render/rig/camera_aims.h"

namespace render {
class VirtualCamera;
}

namespace presentation {

class CourtInterestPointsHolder;
class GameplayCameraFollowCentralizer;

// Both players and four points of the court.
class WholeCourtInterestTargetGroup : public render::TargetGroup {
 public:
  CLONEABLE(WholeCourtInterestTargetGroup)
  enum Slot : size_t { Player, Opponent, RightTop, LeftTop, LeftBottom, RightBottom };

  WholeCourtInterestTargetGroup();
  void SetLocalPlayer(core::Transform& player) { targets[Player].target = &player; }
  void SetOpponentTransform(core::Transform& opponent) { targets[Opponent].target = &opponent; }
  void SetCourtInterestPoints(const CourtInterestPointsHolder& points);
  std::string ToString() const;  // for diagnostics
};

// The opposite half: the opponent and the same four points.
class OppositeCourtInterestTargetGroup : public render::TargetGroup {
 public:
  CLONEABLE(OppositeCourtInterestTargetGroup)
  enum Slot : size_t { Opponent, RightTop, LeftTop, LeftBottom, RightBottom };

  // Without a Player slot the indices are one lower than in the whole group: RightTop is 1 here
  // and 2 there. The two enums can't be exchanged.
  OppositeCourtInterestTargetGroup();
  void SetOpponentTransform(core::Transform& opponent) { targets[Opponent].target = &opponent; }
  void SetCourtInterestPoints(const CourtInterestPointsHolder& points);
};

// What one virtual camera looks at.
class VirtualCameraTargetGroup {
 public:
  void Setup(render::VirtualCamera& camera, GameplayCameraFollowCentralizer* centralizer,
             core::Transform& parent);

  // Only the whole group has a slot for the local player.
  void AddPlayer(core::Transform& player) { _wholeGroup->SetLocalPlayer(player); }
  void AddOpponent(core::Transform& opponent);
  void AddCourtInterestPoints(const CourtInterestPointsHolder& points);
  const core::Ref<WholeCourtInterestTargetGroup>& WholeGroup() const { return _wholeGroup; }

 private:
  // Setup fills both. The Add methods use them unchecked, so Setup has to come first.
  core::Ref<WholeCourtInterestTargetGroup> _wholeGroup;
  core::Ref<OppositeCourtInterestTargetGroup> _opposingGroup;
};

}  // namespace presentation
