#pragma once

#include "engine/animation/clip.h"
#include "engine/core/vector.h"

namespace animation {

class Animator;

// What a state plays: one clip, or several that are blended by one or two parameters. Blended clips are kept
// in step, so that their feet touch the ground together.
struct Motion {
  struct Entry {
    std::shared_ptr<const Clip> clip;
    core::Vector2 at;  // values of the parameters at which only this clip plays
  };
  std::vector<Entry> entries;
  core::NameId x, y;

  Motion() = default;
  template <std::convertible_to<std::shared_ptr<const Clip>> C>
  Motion(C clip) : entries{{std::move(clip), {}}} {}
  Motion(core::NameId x, std::vector<Entry> entries) : entries(std::move(entries)), x(x) {}
  Motion(core::NameId x, core::NameId y, std::vector<Entry> entries)
      : entries(std::move(entries)), x(x), y(y) {}

  // Writes the weight of each entry. They sum up to 1.
  void Weights(core::Vector2 at, std::vector<float>& weights) const;
};

// Triggers are reset by the transition that they cause.
struct Condition {
  enum class Is : uint8_t { True, False, Above, Below, Equal, NotEqual };
  core::NameId parameter;
  Is is = Is::True;
  double value = 0;
};

// A state takes its first transition whose conditions all hold. If another layer already plays the new state,
// this one joins it at the same point, so that the whole body moves together.
struct Transition {
  core::NameId to;
  std::vector<Condition> conditions;
  float seconds = 0.15f;          // until the old pose has faded out
  std::optional<float> exitTime;  // rounds of the old state's motion that must be played first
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
  core::NameId speedParameter;  // a parameter that multiplies the speed
  core::NameId
      timeParameter;  // a parameter that sets the point in the motion, from 0 to 1, instead of the clock
  std::vector<Transition> transitions;
  std::vector<std::shared_ptr<StateBehaviour>> behaviours;
};

struct ControllerLayer {
  std::string name;
  std::vector<State> states;  // the first is the initial state; a state without clips shows the layers below
  // Checked before the current state's own transitions. If the first one that is due leads to the current
  // state, that state plays on. So a layer can be a plain list of states by priority.
  std::vector<Transition> fromAny;
  std::vector<std::string> joints;  // joints that this layer moves; empty: all
  float weight = 1;
  bool isAdditive = false;  // adds its clips' changes since their first pose to the layers below
};

struct Parameter {
  enum class Kind : uint8_t { Bool, Int, Float, Trigger };
  std::string name;
  Kind kind = Kind::Bool;
  double value = 0;  // initial value
};

// What an Animator plays and when. Animators share it, so it must not change once one uses it.
struct Controller {
  std::string name;
  std::vector<Parameter> parameters;
  std::vector<ControllerLayer> layers;
};

}  // namespace animation
