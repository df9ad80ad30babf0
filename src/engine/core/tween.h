#pragma once

#include "engine/core/curve.h"
#include "engine/core/ease.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace core {

// Changes a value step by step, once a frame after the updates. A tween belongs to a target: if that is
// destroyed, the tween ends without calling OnEnd.
//
//   _fade = &TweenTo(*this, _alpha, 0, 0.3f).Eased(Ease::InOutSine).OnEnd([this] { Close(); });
//   if (_fade) _fade->Kill();   // a Ref<Tween>: null once the tween has ended
class Tween : public Object {
 public:
  enum class Loop : uint8_t {
    Restart,
    BackAndForth,
    Incremental
  };  // Incremental: each round begins where the last ended

  // Calls `apply` with the eased progress: from 0 to 1, and beyond both where the ease overshoots.
  static Tween& Run(const Object& target, float seconds, std::function<void(float progress)> apply);

  Tween& Eased(Ease ease, float overshoot = 1.70158f);  // OutQuad unless told otherwise
  Tween& Eased(Curve curve);
  Tween& Delayed(float seconds);
  Tween& Looped(int rounds, Loop loop = Loop::Restart);  // −1: for ever
  Tween& InRealTime();                                   // also while game time stands still
  Tween& Named(std::string name);
  Tween& OnStart(std::function<void()> callback);  // after the delay
  Tween& OnStep(std::function<void()> callback);   // after each change of the value
  Tween& OnEnd(std::function<void()> callback);

  void Kill() { EndLife(); }  // leaves the value where it is, without calling OnEnd
  void Complete();            // jumps to the end and calls OnEnd; endless tweens only stop
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }

  // End all tweens of a target, or with a name, and return how many there were.
  static int KillAll(const Object& target);
  static int KillAll(std::string_view name);
  static int CompleteAll(const Object& target);
  static void KillEverything();

  static void AdvanceAll();  // called in each frame

 protected:
  friend class Sequence;
  Tween() = default;
  static Tween& Begin(std::unique_ptr<Tween> tween, const Object& target);
  static int ForEach(const std::function<bool(const Tween&)>& isMeant, void (Tween::*action)());

  virtual void Apply(float progress) { _apply(progress); }
  virtual void Rewind() {}  // a new round begins
  virtual float Duration() const { return _duration; }
  double Length() const;  // with delay and all rounds
  bool IsWanted() const { return IsAlive() && _target.IsAlive(); }
  void MoveTo(double elapsed);
  void MoveBackTo(double elapsed);  // without callbacks
  void Show(int round, double time);
  void Restart();
  void Advance();

 private:
  std::function<void(float)> _apply;
  std::function<void()> _onStart, _onStep, _onEnd;
  Life _target;
  std::string _name;
  float _duration = 0, _delay = 0, _overshoot = 1.70158f;
  int _rounds = 1, _round = 0;
  // In an Incremental sequence, each round goes on from where the last one ended. This counts the rounds that
  // the tween has played there so far.
  int _roundsBefore = 0;
  Ease _ease = Ease::OutQuad;
  Loop _loop = Loop::Restart;
  bool _isRealTime = false, _isPaused = false, _hasStarted = false, _hasEnded = false;
  double _elapsed = 0;
  int64_t _createdIn = 0;  // the frame in which the tween was created
  Curve _curve;
};

// Runs tweens, pauses and calls one after the other or side by side. It is a tween itself, so it can be
// looped, delayed and killed.
//
//   Sequence::Create(*this).Append(TweenLocalScale(card, Vector3::One * 1.1f, 0.1f)).Wait(0.5f)
//       .Call([this] { Next(); });
class Sequence final : public Tween {
 public:
  static Sequence& Create(const Object& target);

  Sequence& Append(Tween& tween) { return Insert(_duration, tween); }  // after everything so far
  Sequence& Join(Tween& tween) { return Insert(_lastStart, tween); }   // starting with the last one
  Sequence& Insert(double start, Tween& tween);
  Sequence& Wait(double seconds);
  Sequence& Call(std::function<void()> callback);

 private:
  struct Part {
    double start;
    std::unique_ptr<Tween> tween;
  };
  Sequence& Insert(double start, std::unique_ptr<Tween> tween);
  void Apply(float progress) override;
  void Rewind() override;
  float Duration() const override { return static_cast<float>(_duration); }

  std::vector<Part> _parts;  // sorted by start
  double _duration = 0, _lastStart = 0, _position = 0;
};

// Starts from the value that the float has when the tween starts. The float must be a member of the target.
Tween& TweenTo(const Object& target, float& value, float to, float seconds);
template <class T>
Tween& TweenTo(const Object& target, std::function<T()> get, std::function<void(T)> set,
               std::type_identity_t<T> to, float seconds) {
  return Tween::Run(
      target, seconds,
      [get = std::move(get), set = std::move(set), to, from = std::optional<T>()](float progress) mutable {
        if (!from) from = get();
        set(LerpUnclamped(*from, to, progress));
      });
}

class Transform;
struct Quaternion;
Tween& TweenPosition(Transform& transform, Vector3 to, float seconds);
Tween& TweenLocalPosition(Transform& transform, Vector3 to, float seconds);
Tween& TweenLocalScale(Transform& transform, Vector3 to, float seconds);
Tween& TweenLocalRotation(Transform& transform, Quaternion to, float seconds);  // the shorter way round

}  // namespace core
