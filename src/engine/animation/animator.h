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

// Plays a controller's states on its object and everything below. A change of state never makes the pose
// jump: the old pose fades out while the new state already moves.
class Animator : public core::Behaviour {
 public:
  Animator() = default;
  explicit Animator(std::shared_ptr<const Controller> controller) { SetController(std::move(controller)); }
  Animator(const Animator& other);
  CLONEABLE(Animator)

  float speed = 1;
  bool isInRealTime = false;
  std::array<core::Ref<core::Transform>, size_t(HumanBone::Count)> bones;

  core::Event<const ClipEvent&> ClipEventReached;  // a clip's event, raised after the pose is set
  core::Event<core::NameId> Finished;  // raised once when a state that doesn't loop reaches its end

  void SetController(std::shared_ptr<const Controller> controller);
  const std::shared_ptr<const Controller>& GetController() const { return _controller; }

  // Parameters that the controller doesn't declare can be set and read as well.
  bool GetBool(core::NameId name) const { return Get(name) != 0; }
  int32_t GetInt(core::NameId name) const { return core::TruncToInt32(Get(name)); }
  float GetFloat(core::NameId name) const { return float(Get(name)); }
  void SetBool(core::NameId name, bool value) { Value(name) = value; }
  void SetInt(core::NameId name, int32_t value) { Value(name) = value; }
  void SetFloat(core::NameId name, float value) { Value(name) = value; }
  void SetTrigger(core::NameId name) { Value(name) = 1; }

  // Switches at once. `at` is where the motion starts: 0.5 is halfway through. No-op if the state is unknown.
  void Play(core::NameId state, size_t layer = 0, float at = 0) { Change(state, layer, at, 0); }
  void CrossFade(core::NameId state, float seconds, size_t layer = 0, float at = 0) {
    Change(state, layer, at, seconds);
  }

  struct Playing {
    core::NameId state;
    float rounds = 0;  // how often the motion has played: 0.5 is halfway through the first time
    float length = 0;  // seconds that playing the motion once takes
  };
  Playing Current(size_t layer = 0) const;
  bool IsFading() const { return _fadeLeft > 0; }

  float GetLayerWeight(size_t layer) const { return layer < _layers.size() ? _layers[layer].weight : 0; }
  void SetLayerWeight(size_t layer, float weight);

  // Resets everything to the controller's initial states and values.
  void Rebind();
  void Advance(float seconds);

 protected:
  void OnEnable() override;
  void OnDisable() override;
  void OnCloned(const core::Copies& copies) override;

 private:
  // A joint's blend of a layer's clips. `start` blends their first poses, for additive layers.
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
  void ConsumeTriggers(const Transition& transition);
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

  // A joint that any of the controller's clips moves.
  struct Joint {
    std::string name;
    core::Ref<core::Transform> transform;
    Clip::Channels moves;
    JointPose rest, pose, shown, offset;
  };
  std::vector<Joint> _joints;
  std::vector<core::NameId> _driven;                              // parameters that clips write
  std::unordered_map<const Clip*, std::vector<uint16_t>> _slots;  // each clip's joints, by index into _joints
  bool _isBound = false, _startsAnew = false;

  float _fade = 0, _fadeLeft = 0;  // seconds
  bool _fadeBegins = false;

  // Buffers for one step, kept to reuse their memory.
  std::vector<Mixed> _mixed;
  std::vector<JointPose> _sample;
  std::vector<const ClipEvent*> _events;
  std::vector<core::NameId> _finished;
};

}  // namespace animation
