#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/cancel.h"
#include "engine/core/completion.h"
#include "engine/core/task.h"
#include "ui/kit/fx/fx_effect.h"

namespace ui {

// One effect on one object, and its place in an FxActionPlayer's sequence. Times are in seconds.
struct FxActionSettings {
  std::shared_ptr<const FxEffect> SingleEffect;
  core::Ref<core::SceneObject> Binding;
  core::Ref<core::Transform> MoveTowardsOrigin, MoveTowardsTarget;
  bool loop = false;
  bool revert = false;       // runs from the end to the start
  bool playOnRevert = true;  // false: skipped in the first reverse run and in all later runs
  double delay = 0, duration = 0.3;
  double delayBetweenLoops = 0;  // pause before each round, the first one included
};

class FxAction : public FxActionSettings {
 public:
  FxAction() = default;
  FxAction(std::shared_ptr<const FxEffect> effect, core::SceneObject* binding, double duration,
           double delay = 0) {
    SingleEffect = std::move(effect);
    Binding = binding;
    this->duration = duration;
    this->delay = delay;
  }
  FxAction(const FxAction& other) : FxActionSettings(other) {}  // copies only the settings
  FxAction(FxAction&&) = default;
  FxAction& operator=(FxAction&&) = default;

  std::function<void(double)> onActionStartWithDelay;

  bool IsInitialized() const { return _state != State::Uninitialized; }
  bool IsIdle() const { return _state == State::Idle; }
  bool IsPlaying() const { return _state == State::Playing; }
  bool Finished() const { return _state == State::Completed; }

  // Called by FxActionPlayer.
  void SetInitialState();
  void PrepareToPlay();
  void Update(double seconds);
  void CompleteAction();
  void SetRevert(bool shouldRevert);
  void Reset();

 private:
  enum class State : uint8_t { Uninitialized, Idle, Playing, Completed };
  struct Run {
    FxPayload payload;
    bool isBound;
    std::unique_ptr<IFxImplementation> effect;
  };
  template <class... Parameters, class... Arguments>
  void Do(void (IFxImplementation::*step)(const FxPayload&, Parameters...), Arguments... arguments);

  bool _wasReverted = false;
  double _elapsedTime = 0, _elapsedTimeBetweenLoops = 0;
  State _state = State::Uninitialized;
  std::shared_ptr<Run> _run;
};

// Plays a sequence of effects, for instance as screens enter and leave or rewards appear. In reverse it plays
// twice as fast.
//
//   auto& entrance = view.GetObject().Add<FxActionPlayer>();
//   entrance.AddAction({std::make_shared<FxAlphaEffect>(), &panel, 0.2});
//   entrance.Play(0, [this] { ... });   entrance.PlayReverse(0, [this] { Close(); });
class FxActionPlayer : public core::Behaviour {
 public:
  using Callback = std::function<void()>;
  CLONEABLE(FxActionPlayer)
  FxActionPlayer() = default;
  FxActionPlayer(const FxActionPlayer& other);

  bool blockInput = false;                               // no touch reaches anything during a run
  std::vector<core::Ref<core::Behaviour>> blockScrolls;  // switched off during a run

  void AddAction(FxAction action) { _actions.push_back(std::move(action)); }
  std::vector<FxAction>& Actions() { return _actions; }

  // A run that is still going is abandoned, and its callback isn't called.
  void Play(double delay = 0, Callback onCompleteCallback = nullptr);
  void Play(double delay, Callback onStartCallback, Callback onCompleteCallback);
  core::Task<> Play(double delay, core::CancelToken cancellationToken);  // cancelling ends only the task
  void PlayReverse(double delay = 0, Callback onCompleteCallback = nullptr);
  void Stop();         // restores the state before the run
  void Complete();     // jumps to the end of all actions; the run ends with the next frame
  void ResetPlayer();  // restores the state before the run, and the forward direction
  void ToggleRevert();
  double GetDuration() const;
  void SetActionObjectsEnabled(bool active);  // shows or hides the objects of all actions
  bool IsPlaying() const { return _playing; }

 protected:
  void LateUpdate() override;
  void OnEnable() override { BlockInput(); }
  void OnDisable() override { _blocker.Finish(); }
  void OnCloned(const core::Copies& copies) override;

 private:
  void Begin(double delay, double timeScale, Callback onCompleteCallback);
  void BlockInput();
  void Release();

  std::vector<FxAction> _actions;
  core::Completion _blocker;
  double _elapsedTime = 0, _timeScale = 1;
  bool _playing = false, _started = false, _inReverse = false;
  Callback _onCompleteCallback, _onStartCallback;
};

}  // namespace ui
