#pragma once

#include "engine/animation/pose.h"
#include "engine/core/curve.h"
#include "engine/core/name_id.h"
#include "engine/core/object.h"

namespace core {
class SceneObject;
}

namespace animation {

// An event that happens whenever playback passes its time.
struct ClipEvent {
  float time = 0;
  std::string name;
  float number = 0;
};

// A recorded movement: the poses of some joints, sampled at a constant rate.
class Clip : public core::Object {
 public:
  Clip(std::string name, float length, bool isLooping = false)
      : name(std::move(name)), length(length), isLooping(isLooping) {}

  std::string name;
  float length;  // seconds
  bool isLooping;
  std::vector<ClipEvent> events;                                  // sorted by time
  std::vector<std::pair<core::NameId, core::Curve>> values;       // curves that set the animator's parameters
  std::function<void(core::SceneObject& root, float time)> also;  // animates colours, texts and the like

  // Records the joints' poses, `rate` times a second. Joints are named as for Transform::Find, or by the name
  // of any object below; "" is the animated object itself. `pose` fills in the poses of all joints at `time`.
  // A position, rotation or scale that is the same in all poses isn't animated.
  void Record(std::vector<std::string> joints,
              const std::function<void(float time, std::span<JointPose>)>& pose, float rate = 30);

  const std::vector<std::string>& Joints() const { return _joints; }
  struct Channels {
    bool position = false, rotation = false, scale = false;
  };
  const std::vector<Channels>& Moves() const { return _moves; }  // what the clip animates of each joint
  // Beyond its end, a looping clip starts over and any other holds its last pose.
  void Sample(float time, std::span<JointPose> into) const;
  float Wrapped(float time) const;

  // Collects the events after `from` and up to `to`, in order. In a loop, both times keep counting up.
  void CollectEvents(double from, double to, std::vector<const ClipEvent*>& into) const;

 private:
  std::vector<std::string> _joints;
  std::vector<Channels> _moves;
  std::vector<JointPose> _frames;  // all joints of the first sample, then all of the second, …
  int _intervals = 0;
};

}  // namespace animation
