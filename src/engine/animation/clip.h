#pragma once

#include "engine/animation/pose.h"
#include "engine/core/curve.h"
#include "engine/core/name_id.h"
#include "engine/core/object.h"

namespace core {
class SceneObject;
}

namespace animation {

// Something that happens while a clip plays over its time.
struct ClipEvent {
  float time = 0;
  std::string name;
  float number = 0;
};

// A recorded movement: the places of some joints at an even rate.
class Clip : public core::Object {
 public:
  Clip(std::string name, float length, bool isLooping = false)
      : name(std::move(name)), length(length), isLooping(isLooping) {}

  std::string name;
  float length;  // seconds
  bool isLooping;
  std::vector<ClipEvent> events;                             // by time
  std::vector<std::pair<core::NameId, core::Curve>> values;  // float parameters of the animator, by clip time
  std::function<void(core::SceneObject& root, float time)> also;  // for what isn't a joint: colours, texts

  // Names as Transform::Find takes them, or of any object below; "" is the animated object itself. `pose`
  // fills in the joints for a time. A position, rotation or scale that it never touches isn't animated.
  void Record(std::vector<std::string> joints,
              const std::function<void(float time, std::span<JointPose>)>& pose, float rate = 30);

  const std::vector<std::string>& Joints() const { return _joints; }
  struct Channels {
    bool position = false, rotation = false, scale = false;
  };
  const std::vector<Channels>& Moves() const { return _moves; }  // by joint
  // Time beyond the end holds the last pose, or begins anew when the clip loops.
  void Sample(float time, std::span<JointPose> into) const;
  float Wrapped(float time) const;

  // Those after `from` and up to `to`, in order; both count on through rounds.
  void CollectEvents(double from, double to, std::vector<const ClipEvent*>& into) const;

 private:
  std::vector<std::string> _joints;
  std::vector<Channels> _moves;
  std::vector<JointPose> _frames;  // the joints of the first moment, of the second, ...
  int _intervals = 0;
};

}  // namespace animation
