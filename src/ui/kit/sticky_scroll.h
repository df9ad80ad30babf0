#pragma once

#include "engine/core/behaviour.h"
#include "engine/ui/recycling_list.h"

namespace ui {

// Makes this object's list follow TargetScroller, as a background does. One row moves at a time: row i
// scrolls past while TargetScroller's position approaches Intervals[i].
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
