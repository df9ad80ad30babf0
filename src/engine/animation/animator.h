#pragma once

#include "engine/animation/controller.h"
#include "engine/core/behaviour.h"

namespace animation {

enum class HumanBone : uint8_t {
  Hips,
  Spine,
  Chest,
  UpperChest,
  Neck,
  Head,
  LeftShoulder,
  LeftUpperArm,
  LeftLowerArm,
  LeftHand,
  LeftUpperLeg,
  LeftLowerLeg,
  LeftFoot,
  LeftToes,
  RightShoulder,
  RightUpperArm,
  RightLowerArm,
  RightHand,
  RightUpperLeg,
  RightLowerLeg,
  RightFoot,
  RightToes,
  Count
};

// Plays a controller's states on the object below it. A change of state never makes the pose jump: what is
// left of the old one fades while the new one already moves.
class Animator : public core::Behaviour {
 public:
  Animator() = default;
  explicit Animator(std::shared_ptr<const Controller> controller) { SetController(std::move(controller)); }
  Animator(const Animator& other);
  CLONEABLE(Animator)

  float speed = 1;
  bool isInRealTime = false;
  std::array<core::Ref<core::Transform>, size_t(HumanBone::Count)> bones;

  core::Event<const ClipEvent&> Happened;  // an event of a clip, after the pose was set
  core::Event<core::NameId> Finished;      // a state reached its end for the first time; not one that loops

  void SetController(std::shared_ptr<const Controller> controller);
  const std::shared_ptr<const Controller>& GetController() const { return _controller; }

  // Names that the controller lacks are remembered all the same.
  bool GetBool(core::NameId name) const { return Get(name) != 0; }
  int32_t GetInt(core::NameId name) const { return core::TruncToInt32(Get(name)); }
  float GetFloat(core::NameId name) const { return float(Get(name)); }
  void SetBool(core::NameId name, bool value) { Value(name) = value; }
  void SetInt(core::NameId name, int32_t value) { Value(name) = value; }
  void SetFloat(core::NameId name, float value) { Value(name) = value; }
  void SetTrigger(core::NameId name) { Value(name) = 1; }
  void ResetTrigger(core::NameId name) { Value(name) = 0; }

  // At once; `at` counts rounds of the state's motion. A layer that has no such state stays as it is.
  void Play(core::NameId state, size_t layer = 0, float at = 0) { Change(state, layer, at, 0); }
  void CrossFade(core::NameId state, float seconds, size_t layer = 0, float at = 0) {
    Change(state, layer, at, seconds);
  }

  struct Playing {
    core::NameId state;
    float rounds = 0;  // of the motion, 1 at its first end
    float length = 0;  // of a round, in seconds
  };
  Playing Current(size_t layer = 0) const;
  bool IsFading() const { return _fadeLeft > 0; }

  float GetLayerWeight(size_t layer) const { return layer < _layers.size() ? _layers[layer].weight : 0; }
  void SetLayerWeight(size_t layer, float weight);

  // Back to the controller's first states and values.
  void Rebind();
  void Advance(float seconds);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  // A joint while a layer's clips are added up.
  struct Mixed {
    JointPose pose, start;
    float share = 0;
  };
  struct Layer {
    size_t state = 0;
    double rounds = 0, before = -1e-6;
    float length = 0, weight = 1;
    std::vector<float> weights;  // of the state's clips
    std::vector<bool> mask;      // by joint
  };
  double Get(core::NameId name) const;
  double& Value(core::NameId name);
  void Bind();
  void Change(core::NameId state, size_t layer, float at, float fade);
  void Enter(Layer& layer, size_t state, double at, float fade);
  bool Holds(const Condition& condition) const;
  void UseTriggers(const Transition& transition);
  float RoundsElsewhere(core::NameId state) const;
  void TakeTransition(const ControllerLayer& source, Layer& layer);
  void Move(const ControllerLayer& source, Layer& layer, float seconds);
  void Mix(const ControllerLayer& source, const Layer& layer);
  void Add(const Clip& clip, double rounds, float weight, JointPose Mixed::*into);
  void Show(float seconds);

  std::shared_ptr<const Controller> _controller;
  std::vector<core::NameId> _names;
  std::vector<double> _values;
  std::vector<Layer> _layers;

  // What all clips of the controller move.
  struct Joint {
    std::string name;
    core::Ref<core::Transform> transform;
    Clip::Channels moves;
    JointPose rest, pose, shown, offset;
  };
  std::vector<Joint> _joints;
  std::vector<core::NameId> _driven;                              // parameters that clips write
  std::unordered_map<const Clip*, std::vector<uint16_t>> _slots;  // of a clip's joints among all
  bool _isBound = false, _startsAnew = false;

  float _fade = 0, _fadeLeft = 0;  // seconds
  bool _fadeBegins = false;

  // Room for one step's work.
  std::vector<Mixed> _mixed;
  std::vector<JointPose> _sample;
  std::vector<const ClipEvent*> _events;
  std::vector<core::NameId> _finished;
};

}  // namespace animation
