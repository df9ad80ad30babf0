/*
 * Adds up how far each row has scrolled past and moves the list there.
 */
#include "ui/kit/sticky_scroll.h"

#include "engine/core/scene_object.h"

namespace ui {

void StickyScroll::LateUpdate() {
  auto& list = *GetObject().Get<RecyclingList>();
  if (!TargetScroller || list.Count() != static_cast<int>(Intervals.size())) return;
  float position = 0;
  for (int i = 0; i < list.Count(); ++i) {
    const float size = list.SizeOf(i);
    // With size 50 and interval 200, a row adds 0 up to position 150, 25 at 175 and 50 from 200
    // on.
    position += std::clamp(size + TargetScroller->PositionAlong() - Intervals[size_t(i)], 0.f, size);
  }
  list.SetPositionAlong(position);
}

}  // namespace ui
