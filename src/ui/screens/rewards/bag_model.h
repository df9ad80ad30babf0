#pragma once

#include "assets/factories/bag_assets_repository.h"
#include "engine/core/behaviour.h"
#include "ui/screens/rewards/bag_reveal.h"

namespace ui {

class StageView;
namespace bags {
struct BagShape;
}

// A bag that stands before a stage's camera, and moves.
class BagModel : public core::Behaviour {
 public:
  static BagModel& Create(StageView& stage, bags::BagShape shape);
  // In the colours that operators chose for it, if they did. Null: what stands in for unknown ones.
  static BagModel& Create(StageView& stage, const assets::BagAssetsRepository& all,
                          const assets::BagAssetsRepository::Bag& bag);

  void Pose(const assets::BagPose& pose);
  void Pose(BagSection section, float progress);  // as in the program's film, a part of the way through
  // As it stands at a second of a film's section.
  static assets::BagPose PoseIn(const assets::BagFilm& film, BagSection section, float second);
  core::Vector3 Opening() const;  // where things come out, on its parent
  float HeightAboveGround() const;
  float Openness() const { return _openness; }  // 1: its lid is up

 private:
  core::Ref<core::Transform> _lid;
  float _openness = 0;
};

}  // namespace ui
