#pragma once

#include "assets/factories/bag_assets_repository.h"
#include "engine/core/behaviour.h"
#include "ui/screens/rewards/bag_reveal.h"

namespace ui {

class StageView;
namespace bags {
struct BagShape;
}

// A bag's 3D model.
class BagModel : public core::Behaviour {
 public:
  static BagModel& Create(core::Transform& ground, bags::BagShape shape);
  // Puts the bag in front of the stage's camera.
  static BagModel& Create(StageView& stage, bags::BagShape shape);
  // Uses the colours that operators set for the bag, if any. A null `bag` gives the model for unknown bags.
  static BagModel& Create(StageView& stage, const assets::BagAssetsRepository& all,
                          const assets::BagAssetsRepository::Bag& bag);

  void Pose(const assets::BagPose& pose);
  void Pose(BagSection section, float progress);  // in the built-in animation; `progress` is 0 to 1
  // Returns the film's pose at `second`, which counts from the film's start and must lie in `section`.
  static assets::BagPose PoseIn(const assets::BagFilm& film, BagSection section, float second);
  core::Vector3 Opening() const;  // where prizes come out, in the parent's space
  float HeightAboveGround() const;
  float Openness() const { return _openness; }  // 1: the lid is wide open

 private:
  core::Ref<core::Transform> _lid;
  float _openness = 0;
};

}  // namespace ui
