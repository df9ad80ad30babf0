#pragma once

#include "engine/animation/clip.h"
#include "engine/core/vector.h"

namespace animation {

class Animator;

// What a state plays: one clip, or several that two parameters blend. Blended clips run in step with each
// other, so that feet meet the ground together.
struct Motion {
  struct Entry {
    std::shared_ptr<const Clip> clip;
    core::Vector2 at;  // where the parameters show this clip alone
  };
  std::vector<Entry> entries;
  core::NameId x, y;

  Motion() = default;
  template <std::convertible_to<std::shared_ptr<const Clip>> C>
  Motion(C clip) : entries{{std::move(clip), {}}} {}
  Motion(core::NameId x, std::vector<Entry> entries) : entries(std::move(entries)), x(x) {}
  Motion(core::NameId x, core::NameId y, std::vector<Entry> entries)
      : entries(std::move(entries)), x(x), y(y) {}

  // They sum up to 1.
  void Weights(core::Vector2 at, std::vector<float>& weights) const;
};

struct Condition {
  enum class Is : uint8_t { True, False, Above, Below, Equal, NotEqual };
  core::NameId parameter;
  Is is = Is::True;  // a trigger is used up by the transition that it starts
  double value = 0;
};

// The first whose conditions all hold is taken. A state that another layer plays already is joined there, so
// that the whole body does it together.
struct Transition {
  core::NameId to;
  std::vector<Condition> conditions;
  float seconds = 0.15f;          // until nothing is left of the pose it comes from
  std::optional<float> exitTime;  // rounds of the state's motion that must have been played before
};

// Code that belongs to a state.
struct StateBehaviour {
  virtual ~StateBehaviour() = default;
  virtual void OnEnter(Animator&) {}
  virtual void OnExit(Animator&) {}
};

struct State {
  std::string name;
  Motion motion;
  float speed = 1;
  core::NameId speedBy;  // a parameter that multiplies the speed
  core::NameId timeBy;   // a parameter that is the time, from 0 to 1, in place of the clock
  std::vector<Transition> transitions;
  std::vector<std::shared_ptr<StateBehaviour>> behaviours;
};

struct ControllerLayer {
  std::string name;
  std::vector<State>
      states;  // it begins with the first; one without clips leaves the layers below as they are
  // Looked at before a state's own transitions. The first that is due decides; when it leads to the state
  // that plays, that goes on. So a layer may be a plain table of what comes before what.
  std::vector<Transition> fromAny;
  std::vector<std::string> joints;  // that it moves; none named: all
  float weight = 1;
  bool isAdditive = false;  // adds what its clips do beyond their first pose
};

struct Parameter {
  enum class Kind : uint8_t { Bool, Int, Float, Trigger };
  std::string name;
  Kind kind = Kind::Bool;
  double value = 0;  // at first
};

// What an Animator plays and when. Shared, and not changed once one uses it.
struct Controller {
  std::string name;
  std::vector<Parameter> parameters;
  std::vector<ControllerLayer> layers;

  // Null when no state plays a clip of that name.
  const Clip* FindClip(std::string_view name) const;
};

}  // namespace animation
