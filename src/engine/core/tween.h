#pragma once

#include "engine/core/curve.h"
#include "engine/core/ease.h"
#include "engine/core/ref.h"
#include "engine/core/vector.h"

namespace core {

// A value on its way, moved on once a frame after the updates. It belongs to a target and is dropped, without
// its completion, when that is destroyed.
//
//   _fade = &TweenTo(*this, _alpha, 0, 0.3f).Eased(Ease::InOutSine).OnEnd([this] { Close(); });
//   if (_fade) _fade->Kill();   // a Ref<Tween>: null once the tween has ended
class Tween : public Object {
 public:
  enum class Loop : uint8_t {
    Restart,
    BackAndForth,
    Onwards
  };  // Onwards: each round begins where the last ended

  // Calls apply with the eased progress: 0 at the start, 1 at the end, beyond both where the ease swings
  // over.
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

  void Kill() { EndLife(); }  // stays where it is, and runs no completion
  void Complete();            // jumps to the end, and runs it; endless ones end where they are
  void Pause() { _isPaused = true; }
  void Resume() { _isPaused = false; }

  // Of one target, or with one name. They say how many there were.
  static int KillAll(const Object& target);
  static int KillAll(std::string_view name);
  static int CompleteAll(const Object& target);
  static void KillEverything();

  static void AdvanceAll();  // the frame does this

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
  int _roundsBefore = 0;  // in earlier rounds of a sequence that goes onwards
  Ease _ease = Ease::OutQuad;
  Loop _loop = Loop::Restart;
  bool _isRealTime = false, _isPaused = false, _hasStarted = false, _hasEnded = false;
  double _elapsed = 0;
  int64_t _createdIn = 0;  // which frame
  Curve _curve;
};

// Tweens, pauses and calls one after the other or side by side. Being a tween, it loops, waits and ends like
// one.
//
//   Sequence::Create(*this).Append(TweenLocalScale(card, Vector3::One * 1.1f, 0.1f)).Wait(0.5f)
//       .Call([this] { Next(); });
class Sequence final : public Tween {
 public:
  static Sequence& Create(const Object& target);

  Sequence& Append(Tween& tween) { return Insert(_duration, tween); }  // after all that it has
  Sequence& Join(Tween& tween) { return Insert(_lastStart, tween); }   // beside the one added last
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

  std::vector<Part> _parts;  // by start
  double _duration = 0, _lastStart = 0, _position = 0;
};

// From where the value is when the tween starts. The float must be the target's own.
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
