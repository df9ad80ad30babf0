#pragma once

namespace match {

struct SavedStrokeInputComponent;

// Reports swipes that didn't become strokes.
class IStrokeAnalytics {
 public:
  virtual ~IStrokeAnalytics() = default;
  virtual void NoStrokeEvent(int32_t strokeTick, int32_t tick) = 0;
  virtual void LateStrokeEvent(const SavedStrokeInputComponent& stroke, int32_t strokeTick,
                               int32_t missStrokeTick) = 0;
};

}  // namespace match
