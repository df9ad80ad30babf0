#pragma once

#include "engine/core/object.h"

namespace animation {

class Clip;
class Timeline;

// What a clip on a timeline does, from the first evaluation until the timeline stops.
class TimelineAction {
 public:
  virtual ~TimelineAction() = default;
  virtual void OnStart() {}  // the timeline begins, wherever this clip lies
  virtual void OnEnter() {}
  virtual void OnFrame(double /*time*/, double /*duration*/) {}  // inside the clip, counted from its start
  virtual void OnLeave(bool /*atItsEnd*/) {}                     // the time went on, or back before the start
  virtual void OnStop() {}
};

struct TimelineClip {
  double start = 0, duration = 1;
  // `binding` is what the player's track is bound to; it may be null.
  std::function<std::unique_ptr<TimelineAction>(Timeline& timeline, core::Object* binding)> create;

  // Calls with 0 to 1 while it is played, and once more with the end it is left at.
  static TimelineClip Progress(double start, double duration, std::function<void(float progress)> apply);
  // The bound SceneObject is active inside the clip only.
  static TimelineClip Activation(double start, double duration);
  // Poses the bound SceneObject and what hangs below it.
  static TimelineClip Animation(double start, std::shared_ptr<const Clip> clip);
};

// Happens when the time plays over it, not when it is set beyond it. One that sets the time or pauses ends
// that step: later markers wait until they are played over.
struct TimelineMarker {
  double time = 0;
  std::string name;
  std::function<void(Timeline&)> action;
};

struct TimelineTrack {
  std::string name;
  std::vector<TimelineClip> clips;
  std::vector<TimelineMarker> markers;
  std::vector<TimelineTrack> children;
};

struct TimelineAsset {
  std::string name;
  std::vector<TimelineTrack> tracks;
  double duration = 0;  // 0: up to the last clip's end or marker
  float frameRate = 60;

  double Duration() const;
};

}  // namespace animation
