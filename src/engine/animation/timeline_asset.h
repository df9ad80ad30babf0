#pragma once

#include "engine/core/object.h"

namespace animation {

class Clip;
class Timeline;

// What a clip on a timeline does, from the first evaluation until the timeline stops.
class TimelineAction {
 public:
  virtual ~TimelineAction() = default;
  virtual void OnStart() {}  // the timeline starts, wherever this clip is on it
  virtual void OnEnter() {}
  virtual void OnFrame(double /*time*/, double /*duration*/) {}  // inside the clip; time is from its start
  virtual void OnLeave(bool /*atItsEnd*/) {}  // the time has passed the end, or gone back before the start
  virtual void OnStop() {}
};

struct TimelineClip {
  double start = 0, duration = 1;
  // `binding` is the object that the clip's track is bound to. It may be null.
  std::function<std::unique_ptr<TimelineAction>(Timeline& timeline, core::Object* binding)> create;

  // Calls `apply` with 0 to 1 while the clip plays, and with 0 or 1 when the time leaves it.
  static TimelineClip Progress(double start, double duration, std::function<void(float progress)> apply);
  // The bound SceneObject is active inside the clip only.
  static TimelineClip Activation(double start, double duration);
  // Poses the bound SceneObject and what hangs below it.
  static TimelineClip Animation(double start, std::shared_ptr<const Clip> clip);
};

// Happens when playback passes its time, not when the time is set beyond it. If its action pauses or sets the
// time, the step ends there: later markers wait until playback passes them.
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
  double duration = 0;  // 0: until the last clip has ended and the last marker has passed
  float frameRate = 60;

  double Duration() const;
};

}  // namespace animation
