#pragma once

#include "engine/core/behaviour.h"
#include "engine/ui/recycling_list.h"

namespace ui {

// Moves the list on its object along with another one, a row at a time: row i goes by while the other list
// moves towards Intervals[i].
class StickyScroll : public core::Behaviour {
 public:
  CLONEABLE(StickyScroll)

  core::Ref<RecyclingList> TargetScroller;
  std::vector<float> Intervals{100, 200, 300};  // as many as there are rows

 protected:
  void LateUpdate() override;
  void OnCloned(const core::Copies& copies) override { copies.Follow(TargetScroller); }
};

}  // namespace ui
