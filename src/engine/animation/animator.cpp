/*
 * Plays the state machines of a Controller on the joints below an object. For each frame, Advance
 * moves every layer's time and takes its transitions, then mixes the layers in order into a pose
 * that starts from rest, fades and writes that pose, and lastly reports events. Bind prepares the
 * tables this needs: the list of joints, each clip's indices into it, and a mask for each layer.
 * Parameters live in one list of values, which conditions read and which clips can drive as well.
 */
#include "engine/animation/animator.h"

#include "engine/animation/steps.h"
#include "engine/core/scene_object.h"

namespace animation {

using core::NameId;
using core::Quaternion;

// The copy shares the controller but starts it afresh: playing states, fades and parameter values
// aren't taken over.
Animator::Animator(const Animator& other)
    : core::Behaviour(other), speed(other.speed), isInRealTime(other.isInRealTime), bones(other.bones) {
  SetController(other._controller);
}

void Animator::OnCloned(const core::Copies& copies) {
  for (auto& bone : bones) copies.Follow(bone);
}

void Animator::OnEnable() {
  // The flag is used up here, so later enabling without a deactivation keeps the state.
  if (std::exchange(_startsAnew, false)) Rebind();
  Steps::Get().animators.Add(*this);
}

// Disabled on its own, the animator keeps its state. Deactivated with its object, it restarts afterwards.
void Animator::OnDisable() {
  _startsAnew = !GetObject().IsActive();
  Steps::Get().animators.Remove(*this);
}

void Animator::SetController(std::shared_ptr<const Controller> controller) {
  _controller = std::move(controller);
  // The joints belong to the old controller's clips, so the next Advance has to look them up
  // again. Rebind sees this flag and leaves the masks empty for Bind to fill.
  _isBound = false;
  Rebind();
}

// Puts values, layers and fade back to the start, but keeps the joints if they are bound. Names
// stay in the list with 0 as their value, and then the controller's parameters get their initial
// ones.
void Animator::Rebind() {
  for (double& value : _values) value = 0;
  _layers.resize(_controller ? _controller->layers.size() : 0);
  _fadeLeft = 0;
  if (!_controller) return;
  for (const Parameter& parameter : _controller->parameters) Value(parameter.name) = parameter.value;
  for (size_t at = 0; at < _layers.size(); ++at) {
    const ControllerLayer& source = _controller->layers[at];
    // Each layer keeps its vectors' memory, as models come and go while a list scrolls.
    Layer& layer = _layers[at];
    layer = {.weight = source.weight, .weights = std::move(layer.weights), .mask = std::move(layer.mask)};
    layer.weights.clear();
    layer.mask.clear();
    // After a mere restart Bind won't run again, so the masks are rebuilt here. A layer that names
    // no joints moves all of them.
    for (size_t i = 0; _isBound && i < _joints.size(); ++i)
      layer.mask.push_back(source.joints.empty() ||
                           std::ranges::find(source.joints, _joints[i].name) != source.joints.end());
  }
}

// An unknown name reads as 0, so a condition on it is judged as if it were 0 or false.
double Animator::Get(NameId name) const {
  const auto found = std::ranges::find(_names, name);
  return found == _names.end() ? 0 : _values[size_t(found - _names.begin())];
}

// Adds the name if it is new; `_names` and `_values` must stay in step. The reference holds until
// another name is added, as that can move the vector.
double& Animator::Value(NameId name) {
  const auto found = std::ranges::find(_names, name);
  if (found != _names.end()) return _values[size_t(found - _names.begin())];
  _names.push_back(name);
  return _values.emplace_back(0);
}

void Animator::SetLayerWeight(size_t layer, float weight) {
  if (layer < _layers.size()) _layers[layer].weight = core::Clamp01(weight);
}

Animator::Playing Animator::Current(size_t layer) const {
  // `_layers` has entries just when there is a controller, because Rebind sizes it, so the first
  // test also guards the pointer.
  if (layer >= _layers.size() || _controller->layers[layer].states.empty()) return {};
  const Layer& one = _layers[layer];
  return {_controller->layers[layer].states[one.state].name, float(one.rounds), one.length};
}

// Joints are looked up only when the first pose is due: by then the object's hierarchy is complete.
void Animator::Bind() {
  // The flag is set by the same step that tests it, so the work is done once for each controller.
  if (std::exchange(_isBound, true)) return;
  _joints.clear();
  _driven.clear();
  _slots.clear();
  const auto tree = GetObject().Tree();
  // An empty name means the animator's own object. Otherwise the path is tried first, then any
  // object in the tree with that name. Without a match the joint stays in the list, but isn't
  // written.
  const auto find = [&](const std::string& name) -> core::Transform* {
    if (name.empty()) return &GetTransform();
    if (core::Transform* found = GetTransform().Find(name)) return found;
    const auto object = std::ranges::find(tree, name, &core::SceneObject::name);
    return object == tree.end() ? nullptr : &(*object)->GetTransform();
  };
  for (const ControllerLayer& layer : _controller->layers)
    for (const State& state : layer.states)
      for (const Motion::Entry& entry : state.motion.entries) {
        // `slots` gives the place in `_joints` for each joint of the clip: with Hip and Arm
        // already listed, a clip for Arm and Leg gets 1 and 2. A clip that several states use is
        // bound once.
        auto& slots = _slots[entry.clip.get()];
        if (!slots.empty()) continue;
        for (const auto& [name, curve] : entry.clip->values)
          if (std::ranges::find(_driven, name) == _driven.end()) _driven.push_back(name);
        for (size_t i = 0; i < entry.clip->Joints().size(); ++i) {
          const std::string& name = entry.clip->Joints()[i];
          auto joint = std::ranges::find(_joints, name, &Joint::name);
          if (joint == _joints.end()) {
            core::Transform* transform = find(name);
            JointPose rest;
            // The rest pose is whatever the transform has at this moment. Advance starts each pose
            // from it, and Add uses it for channels a clip doesn't move.
            if (transform)
              rest = {transform->LocalPosition(), transform->LocalRotation(), transform->LocalScale()};
            joint = _joints.insert(joint, {name, transform, {}, rest, rest, rest, {}});
          }
          const Clip::Channels moves = entry.clip->Moves()[i];
          // Collected over all clips, so that Show writes a channel if any clip moves it and
          // leaves the others alone.
          joint->moves.position |= moves.position;
          joint->moves.rotation |= moves.rotation;
          joint->moves.scale |= moves.scale;
          slots.push_back(uint16_t(joint - _joints.begin()));
        }
      }
  // Mask entries match `_joints` by index, so they can be made only after the last clip has added
  // its joints.
  for (size_t i = 0; i < _layers.size(); ++i) {
    const auto& named = _controller->layers[i].joints;
    _layers[i].mask.clear();
    for (const Joint& joint : _joints)
      _layers[i].mask.push_back(named.empty() || std::ranges::find(named, joint.name) != named.end());
  }
}

// An unknown layer or state is ignored. `at` is counted in rounds, so 0.5 enters halfway through
// the motion.
void Animator::Change(NameId state, size_t index, float at, float fade) {
  if (index >= _layers.size()) return;
  const auto& states = _controller->layers[index].states;
  const auto found = std::ranges::find(states, state, [](const State& s) { return NameId(s.name); });
  if (found != states.end()) Enter(_layers[index], size_t(found - states.begin()), at, fade);
}

void Animator::Enter(Layer& layer, size_t state, double at, float fade) {
  // The layer's index comes from its address, so `layer` has to be an element of `_layers`, not a
  // copy.
  const auto& states = _controller->layers[size_t(&layer - _layers.data())].states;
  const State& old = states[layer.state];
  layer.state = state;
  layer.rounds = at;
  // Starting just short of `at` lets the next Move reach back over it, so what is due right there
  // isn't missed. Entered at 1, a motion that doesn't loop goes from 0.999999 to 1 and is reported
  // as finished.
  layer.before = at - 1e-6;
  // There is one fade for the whole animator, not one for each layer, so the latest change sets
  // it. With a fade of 0 the new pose shows at once.
  _fadeBegins = fade > 0;
  _fade = _fadeLeft = fade;
  // The layer is already in its new state when these run, so Current gives the new state in OnExit
  // too.
  for (const auto& behaviour : old.behaviours) behaviour->OnExit(*this);
  for (const auto& behaviour : states[state].behaviours) behaviour->OnEnter(*this);
}

bool Animator::Holds(const Condition& condition) const {
  const double value = Get(condition.parameter);
  switch (condition.is) {
    case Condition::Is::True: return value != 0;
    case Condition::Is::False: return value == 0;
    case Condition::Is::Above: return value > condition.value;
    case Condition::Is::Below: return value < condition.value;
    case Condition::Is::Equal: return value == condition.value;
    case Condition::Is::NotEqual: return value != condition.value;
  }
  return false;
}

// Sets triggers back to 0 so that they work once. Other parameters keep their values and can hold
// again in the next frame.
void Animator::ConsumeTriggers(const Transition& transition) {
  for (const Condition& condition : transition.conditions) {
    const auto isMeant = [&](const Parameter& p) { return NameId(p.name) == condition.parameter; };
    const auto parameter = std::ranges::find_if(_controller->parameters, isMeant);
    if (parameter != _controller->parameters.end() && parameter->kind == Parameter::Kind::Trigger)
      Value(condition.parameter) = 0;
  }
}

// Lets layers play the same state in step: one that enters a state already playing in another
// layer joins at its rounds. If no layer is in that state, it starts at 0.
float Animator::RoundsElsewhere(NameId state) const {
  for (size_t i = 0; i < _layers.size(); ++i)
    if (const auto& states = _controller->layers[i].states;
        !states.empty() && NameId(states[_layers[i].state].name) == state)
      return float(_layers[i].rounds);
  return 0;
}

void Animator::TakeTransition(const ControllerLayer& source, Layer& layer) {
  const State& state = source.states[layer.state];
  const auto isDue = [&](const Transition& transition) {
    // Exit times count in rounds: 0.75 waits for three quarters of the first round, and still
    // holds in later ones.
    return (!transition.exitTime || layer.rounds >= *transition.exitTime) &&
           std::ranges::all_of(transition.conditions, [&](const Condition& c) { return Holds(c); });
  };
  const auto take = [&](const Transition& transition) {
    ConsumeTriggers(transition);
    Change(transition.to, size_t(&layer - _layers.data()), RoundsElsewhere(transition.to),
           transition.seconds);
  };
  // Transitions from any state go before the state's own, and the first one due wins.
  if (const auto any = std::ranges::find_if(source.fromAny, isDue); any != source.fromAny.end()) {
    // A transition into the state that is already playing doesn't restart it, but still uses up
    // its triggers. The state's own transitions get their turn after that.
    if (any->to != NameId(state.name)) return take(*any);
    ConsumeTriggers(*any);
  }
  if (const auto own = std::ranges::find_if(state.transitions, isDue); own != state.transitions.end())
    take(*own);
}

void Animator::Move(const ControllerLayer& source, Layer& layer, float seconds) {
  const State& state = source.states[layer.state];
  const auto& entries = state.motion.entries;
  // Recomputed on each call, since the parameters that place the motion between its clips may have
  // changed.
  state.motion.Weights({GetFloat(state.motion.x), GetFloat(state.motion.y)}, layer.weights);
  layer.length = 0;
  size_t heaviest = 0;
  for (size_t i = 0; i < entries.size(); ++i) {
    // The length is the weighted mix of the clips' lengths: 1 second at 0.25 and 2 seconds at 0.75
    // give 1.75. The clips share one count of rounds, so they stay in step despite different
    // lengths.
    layer.length += entries[i].clip->length * layer.weights[i];
    if (layer.weights[i] > layer.weights[heaviest]) heaviest = i;
  }
  if (state.timeParameter != NameId()) {
    // The parameter sets the place directly, so neither speed nor passing time counts here.
    layer.rounds = std::max(0.0, Get(state.timeParameter));
  } else {
    const double rate =
        state.speed * speed * (state.speedParameter == NameId() ? 1 : Get(state.speedParameter));
    // Half a second at a rate of 2 in a motion of 4 seconds adds 0.25 rounds. A motion without
    // length adds a full round, so a state without clips finishes at once.
    layer.rounds += layer.length > 0 ? seconds * rate / layer.length : 1;
  }
  if (!entries.empty()) {
    // Events come from the heaviest clip alone, so blended clips don't report the same step twice.
    // The bounds are sorted because a negative speed or a time parameter can run backwards.
    const Clip& clip = *entries[heaviest].clip;
    const auto [from, to] = std::minmax(layer.before, layer.rounds);
    clip.CollectEvents(from * clip.length, to * clip.length, _events);
  }
  // Reported when the first round is completed, not again in later frames, and not for a looping
  // clip.
  if (layer.before < 1 && layer.rounds >= 1 && (entries.empty() || !entries[heaviest].clip->isLooping))
    _finished.push_back(state.name);
  layer.before = layer.rounds;
}

void Animator::Add(const Clip& clip, double rounds, float weight, JointPose Mixed::*into) {
  const auto& slots = _slots.at(&clip);
  const auto& moves = clip.Moves();
  if (_sample.size() < slots.size()) _sample.resize(slots.size());
  // Looping clips use the fraction of the rounds, so 2.25 samples at a quarter. Others hold their
  // end from 1 on.
  clip.Sample(float(clip.isLooping ? rounds - std::floor(rounds) : std::min(rounds, 1.0)) * clip.length,
              _sample);
  for (size_t i = 0; i < slots.size(); ++i) {
    const JointPose& rest = _joints[slots[i]].rest;
    // Channels the clip doesn't move are set to rest, so nothing left in `_sample` by an earlier
    // clip gets into the mix.
    if (!moves[i].position) _sample[i].position = rest.position;
    if (!moves[i].rotation) _sample[i].rotation = rest.rotation;
    if (!moves[i].scale) _sample[i].scale = rest.scale;
    Mixed& mixed = _mixed[slots[i]];
    // The share grows with the pose alone. For the start pose Mix calls this right afterwards, and
    // the same share has to apply.
    if (into == &Mixed::pose) mixed.share += weight;
    // Keeps a running average: weights of 0.5, 0.25 and 0.25 blend by 1, then 1/3, then 1/4, which
    // gives each clip its own weight in the end.
    mixed.*into = Blend(mixed.*into, _sample[i], weight / mixed.share);
  }
}

void Animator::Mix(const ControllerLayer& source, const Layer& layer) {
  if (layer.weight <= 0) return;
  const auto& entries = source.states[layer.state].motion.entries;
  _mixed.assign(_joints.size(), {});
  for (size_t i = 0; i < entries.size(); ++i) {
    if (layer.weights[i] <= 0) continue;
    const Clip& clip = *entries[i].clip;
    Add(clip, layer.rounds, layer.weights[i], &Mixed::pose);
    // Additive layers need the pose at the clip's beginning too, as they add the difference from
    // it.
    if (source.isAdditive) Add(clip, 0, layer.weights[i], &Mixed::start);
    const float time = clip.Wrapped(float(layer.rounds) * clip.length);
    // Runs for a clip with more than half of the weight, so a faint one has no side effects.
    if (clip.also && layer.weights[i] > 0.5f) clip.also(GetObject(), time);
  }
  for (const NameId name : _driven) {
    float sum = 0, share = 0;
    for (size_t i = 0; i < entries.size(); ++i) {
      if (layer.weights[i] <= 0) continue;
      for (const auto& [own, curve] : entries[i].clip->values)
        if (name == own) {
          share += layer.weights[i];
          sum += curve.Evaluate(entries[i].clip->Wrapped(float(layer.rounds) * entries[i].clip->length)) *
                 layer.weights[i];
        }
    }
    double& value = Value(name);
    // With a value of 10, a sum of 20, a full share and a layer weight of 0.5, a normal layer
    // gives 15 and an additive one 20.
    value = value * (source.isAdditive ? 1 : 1 - share * layer.weight) + sum * layer.weight;
  }
  for (size_t i = 0; i < _joints.size(); ++i) {
    const Mixed& mixed = _mixed[i];
    // A joint that is moved by just some of the clips gets a smaller share, and keeps more of what
    // the layers below gave it.
    const float weight = layer.weight * std::min(1.f, mixed.share);
    if (weight <= 0 || !layer.mask[i]) continue;
    JointPose& pose = _joints[i].pose;
    if (!source.isAdditive) {
      pose = Blend(pose, mixed.pose, weight);
      continue;
    }
    // The turn since the clip's start, applied after the rotation the joint already has, so it
    // acts in the joint's own space.
    const Quaternion turn = Inverse(mixed.start.rotation) * mixed.pose.rotation;
    pose.position += (mixed.pose.position - mixed.start.position) * weight;
    pose.rotation = pose.rotation * Lerp(Quaternion::Identity, turn, weight);
    pose.scale += (mixed.pose.scale - mixed.start.scale) * weight;
  }
}

// After a change of state, the difference between the shown pose and the new one fades out. So only the new
// motion has to play during a fade, and another fade may begin at any moment without a jump.
void Animator::Show(float seconds) {
  // The offset leads from the new pose back to the one last shown. No time is taken off in this
  // call, so the first frame of a fade looks just like the last frame before it.
  if (std::exchange(_fadeBegins, false))
    for (Joint& joint : _joints)
      joint.offset = {joint.shown.position - joint.pose.position,
                      joint.shown.rotation * Inverse(joint.pose.rotation),
                      joint.shown.scale - joint.pose.scale};
  else
    _fadeLeft = std::max(0.f, _fadeLeft - seconds);
  // Halfway through the fade, half of the offset is left; the curve is flat at both ends.
  const float left = _fadeLeft > 0 ? core::SmoothStep(0, 1, _fadeLeft / _fade) : 0;
  for (Joint& joint : _joints) {
    joint.shown = joint.pose;
    if (left > 0) {
      joint.shown.position += joint.offset.position * left;
      joint.shown.rotation = Lerp(Quaternion::Identity, joint.offset.rotation, left) * joint.pose.rotation;
      joint.shown.scale += joint.offset.scale * left;
    }
    core::Transform* transform = joint.transform.Get();
    // Null if Bind found no object for this joint, or if that object has gone since.
    if (!transform) continue;
    if (joint.moves.position) transform->SetLocalPosition(joint.shown.position);
    if (joint.moves.rotation) transform->SetLocalRotation(joint.shown.rotation);
    if (joint.moves.scale) transform->SetLocalScale(joint.shown.scale);
  }
}

void Animator::Advance(float seconds) {
  if (!_controller) return;
  Bind();
  const auto controller = _controller;  // an event handler may replace it
  for (size_t i = 0; i < _layers.size(); ++i) {
    const ControllerLayer& source = controller->layers[i];
    if (source.states.empty()) continue;
    Move(source, _layers[i], seconds);
    const size_t before = _layers[i].state;
    TakeTransition(source, _layers[i]);
    // The weights and length still belong to the old state, and Mix needs those of the new one. No
    // time passes in this second call.
    if (_layers[i].state != before) Move(source, _layers[i], 0);
  }
  // Poses and driven values are built anew in each frame, or additive layers would pile up. It
  // happens after the transitions, which still read the last frame's values.
  for (Joint& joint : _joints) joint.pose = joint.rest;
  for (const NameId name : _driven) Value(name) = 0;
  for (size_t i = 0; i < _layers.size(); ++i)
    if (!controller->layers[i].states.empty()) Mix(controller->layers[i], _layers[i]);
  Show(seconds);

  const core::Ref<Animator> self = this;
  // Handlers run once the pose is complete and may change or destroy this animator, so the lists
  // are moved into locals and `self` is tested before each call.
  auto events = std::exchange(_events, {});
  auto finished = std::exchange(_finished, {});
  for (const ClipEvent* event : events)
    if (self) ClipEventReached(*event);
  for (const NameId state : finished)
    if (self) Finished(state);
  if (!self) return;
  events.clear();
  finished.clear();
  _events.swap(events);  // keeps the vectors' memory for the next frame
  _finished.swap(finished);
}

}  // namespace animation
