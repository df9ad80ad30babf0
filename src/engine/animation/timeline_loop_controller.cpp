/*
 * Moves a timeline to a frame, converted to seconds, and shows it at once: frame 90 at a rate of
 * 60 is 1.5 s.
 */
#include "engine/animation/timeline_loop_controller.h"

#include "engine/core/log.h"
#include "engine/core/scene_object.h"

namespace animation {

void TimelineLoopController::Awake() {
  if (!director) director = GetObject().GetInParents<Timeline>();
}

void TimelineLoopController::JumpToFrame(double frame) {
  if (!director) director = GetObject().GetInParents<Timeline>();
  if (!director) return logging::Warning("{object} finds no timeline to loop", {GetObject().name});
  // Set before Play, so that actions and Played handlers see the new time instead of the one where
  // the timeline had stopped.
  director->SetTime(frame / (frameRate > 0 ? frameRate : 60));
  if (!director->IsPlaying()) director->Play();
  director->Evaluate();
}

}  // namespace animation
