#pragma once

#include "engine/core/behaviour.h"
#include "ui/screens/rewards/bag_reveal.h"
#include "ui/theme/colors.h"

namespace ui {

class StageView;

// The bag itself, 0.8 m wide, in one colour.
class BagModel : public core::Behaviour {
 public:
  static constexpr float Width = 0.8f;
  static BagModel& Create(StageView& stage, const theme::Tone& tone);  // before its camera

  // As it stands a part of the way through a section, from 0 to 1.
  void Pose(BagSection section, float progress);
  core::Vector3 Opening() const;  // where things come out, on its parent
  float HeightAboveGround() const;
  float Openness() const { return _openness; }  // 1: its lid is up

 private:
  core::Ref<core::Transform> _lid;
  float _openness = 0;
};

}  // namespace ui
