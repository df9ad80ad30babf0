/*
 * Advances tweens once a frame and lets sequences drive tweens of their own. Begin puts a tween
 * into one shared list; AdvanceAll has it add the frame's time, MoveTo turns the elapsed time into
 * a round and a time within it, and Show turns these into eased progress for Apply. A sequence
 * takes its tweens out of the list and moves them to the matching time in its own Apply, forwards
 * or backwards. A killed tween stays listed until AdvanceAll comes to it.
 */
#include "engine/core/tween.h"

#include "engine/core/guard.h"
#include "engine/core/time.h"
#include "engine/core/transform.h"

namespace core {

namespace {
std::vector<std::unique_ptr<Tween>>& AllTweens() {
  // Never deleted, so tweens still listed at exit aren't destroyed along with the program's
  // statics.
  static auto* tweens = new std::vector<std::unique_ptr<Tween>>;
  return *tweens;
}
constexpr double kTweenRounding = 1e-6;  // tolerance for the rounding errors of many short frames
}  // namespace

Tween& Tween::Begin(std::unique_ptr<Tween> tween, const Object& target) {
  tween->_target = target.GetLife();
  tween->_createdIn = Time::FrameCount();
  AllTweens().push_back(std::move(tween));
  return *AllTweens().back();
}

Tween& Tween::Run(const Object& target, float seconds, std::function<void(float)> apply) {
  std::unique_ptr<Tween> tween(new Tween);
  tween->_duration = std::max(0.f, seconds);
  tween->_apply = std::move(apply);
  return Begin(std::move(tween), target);
}

Tween& Tween::Eased(Ease ease, float overshoot) {
  _ease = ease;
  _overshoot = overshoot;
  _curve = {};
  return *this;
}

Tween& Tween::Eased(Curve curve) {
  _curve = std::move(curve);
  return *this;
}

Tween& Tween::Delayed(float seconds) {
  _delay = std::max(0.f, seconds);
  return *this;
}

Tween& Tween::Looped(int rounds, Loop loop) {
  _rounds = rounds < 0 ? -1 : std::max(1, rounds);
  _loop = loop;
  return *this;
}

Tween& Tween::InRealTime() {
  _isRealTime = true;
  return *this;
}

Tween& Tween::Named(std::string name) {
  _name = std::move(name);
  return *this;
}

Tween& Tween::OnStart(std::function<void()> callback) {
  _onStart = std::move(callback);
  return *this;
}

Tween& Tween::OnStep(std::function<void()> callback) {
  _onStep = std::move(callback);
  return *this;
}

Tween& Tween::OnEnd(std::function<void()> callback) {
  _onEnd = std::move(callback);
  return *this;
}

double Tween::Length() const {
  return _rounds < 0 ? std::numeric_limits<double>::infinity() : _delay + double{Duration()} * _rounds;
}

// Callbacks may kill the tween or its target at any point: nothing more is called then.
void Tween::MoveTo(double elapsed) {
  const double time = elapsed - _delay;
  if (time + kTweenRounding < 0 || _hasEnded) return;
  // The flag is set before the callback, so a Complete from within OnStart doesn't call it again.
  if (!std::exchange(_hasStarted, true) && _onStart) _onStart();

  const double duration = Duration();
  // A tween without duration ends at its first step, even an endless one, which also avoids
  // dividing by 0.
  const bool ends = duration <= 0 || elapsed + kTweenRounding >= Length();
  // With 3 rounds of 1 second, 2.25 seconds give round 2. The loop first shows any unfinished
  // earlier rounds at their end, so a long frame skips no final value; then 0.25 of round 2 is
  // shown. At 3 seconds the round stays 2, shown in full.
  const int round = ends ? std::max(1, _rounds) - 1 : static_cast<int>((time + kTweenRounding) / duration);
  while (_round < round && IsWanted()) {
    Show(_round, duration);
    ++_round;
    Rewind();
  }
  if (!IsWanted()) return;
  Show(round, ends ? duration : time - round * duration);
  if (_onStep && IsWanted()) _onStep();
  if (!ends || !IsWanted()) return;
  _hasEnded = true;
  if (_onEnd) _onEnd();
}

void Tween::MoveBackTo(double elapsed) {
  const double time = std::max(0.0, elapsed - _delay);
  const double duration = Duration();
  // At 3 seconds into 3 rounds of 1, the division gives 3; the cap keeps it in round 2, shown in
  // full.
  _round = duration > 0 ? std::min(_rounds - 1, static_cast<int>(time / duration)) : 0;
  _hasStarted = elapsed > _delay;
  _hasEnded = false;
  Show(_round, time - _round * duration);
}

void Tween::Show(int round, double time) {
  const double duration = Duration();
  float progress = duration > 0 ? static_cast<float>(std::clamp(time / duration, 0.0, 1.0)) : 1;
  // Flipped before easing, so the way back retraces the same curve: a quarter into round 1 counts
  // as 0.75.
  if (_loop == Loop::BackAndForth && round % 2 == 1) progress = 1 - progress;
  progress = _curve.IsEmpty() ? Evaluate(_ease, progress, _overshoot) : _curve.Evaluate(progress);
  if (_loop == Loop::Incremental) progress += static_cast<float>(round);
  Apply(progress + static_cast<float>(_roundsBefore));
}

void Tween::Restart() {
  _round = 0;
  _hasStarted = _hasEnded = false;
  Rewind();
}

void Tween::Complete() {
  if (!IsWanted() || _hasEnded) return;
  if (_rounds >= 0) Guarded("Completing a tween", [&] { MoveTo(_elapsed = Length()); });
  Kill();
}

void Tween::Advance() {
  if (_isPaused) return;
  // A tween's first frame shows its start.
  if (_createdIn != Time::FrameCount()) _elapsed += _isRealTime ? Time::UnscaledDelta() : Time::Delta();
  try {
    MoveTo(_elapsed);
  } catch (...) {
    LogCaught("A tween");
    Kill();
  }
  if (_hasEnded) Kill();
}

void Tween::AdvanceAll() {
  auto& tweens = AllTweens();
  // Callbacks may begin tweens and so move the vector's storage: indexes survive that, and
  // newcomers wait for the next frame. Slots emptied here or by Sequence::Insert are erased only
  // after the loop, to keep the indexes right.
  const size_t count = tweens.size();
  bool someEnded = false;
  for (size_t i = 0; i < count; ++i) {
    Tween* tween = tweens[i].get();
    if (tween && tween->IsWanted()) tween->Advance();
    if (tween && tween->IsWanted()) continue;
    if (tween) Graveyard::Bury(tweens[i].release());
    someEnded = true;
  }
  if (someEnded) std::erase(tweens, nullptr);
}

int Tween::ForEach(const std::function<bool(const Tween&)>& isMeant, void (Tween::*action)()) {
  int count = 0;
  // The size is read anew each time, so tweens begun by an action are visited as well. Parts of a
  // sequence aren't in the list and are reached only through it.
  for (size_t i = 0; i < AllTweens().size(); ++i) {
    Tween* tween = AllTweens()[i].get();
    if (!tween || !tween->IsWanted() || tween->_hasEnded || !isMeant(*tween)) continue;
    (tween->*action)();
    ++count;
  }
  return count;
}

int Tween::KillAll(const Object& target) {
  return ForEach([&](const Tween& tween) { return tween._target == target.GetLife(); }, &Tween::Kill);
}
int Tween::KillAll(std::string_view name) {
  return ForEach([&](const Tween& tween) { return tween._name == name; }, &Tween::Kill);
}
int Tween::CompleteAll(const Object& target) {
  return ForEach([&](const Tween& tween) { return tween._target == target.GetLife(); }, &Tween::Complete);
}
void Tween::KillEverything() {
  ForEach([](const Tween&) { return true; }, &Tween::Kill);
}

Sequence& Sequence::Create(const Object& target) {
  std::unique_ptr<Sequence> sequence(new Sequence);
  // Progress stands for a place in time here, so another ease would bend the pace of all parts.
  sequence->Eased(Ease::Linear);
  return static_cast<Sequence&>(Begin(std::move(sequence), target));
}

Sequence& Sequence::Insert(double start, Tween& tween) {
  auto& tweens = AllTweens();  // searched from the end, as `tween` is most likely the newest
  const auto place =
      std::find_if(tweens.rbegin(), tweens.rend(), [&](const auto& t) { return t.get() == &tween; });
  if (place == tweens.rend() || &tween == this)
    throw InvalidOperation("a tween can be part of one sequence only");
  if (tween._rounds < 0) throw InvalidOperation("a tween that loops for ever can't be part of a sequence");
  return Insert(start, std::unique_ptr<Tween>(place->release()));
}

Sequence& Sequence::Insert(double start, std::unique_ptr<Tween> tween) {
  _lastStart = start;
  // The length is read just once, so delay and rounds must be set before the tween is inserted. A
  // start of 1 and a length of 2 stretch the sequence to at least 3.
  _duration = std::max(_duration, start + tween->Length());
  const auto behind = std::ranges::upper_bound(_parts, start, {}, &Part::start);
  _parts.insert(behind, Part{start, std::move(tween)});
  return *this;
}

Sequence& Sequence::Wait(double seconds) {
  _lastStart = _duration;
  _duration += seconds;
  return *this;
}

Sequence& Sequence::Call(std::function<void()> callback) {
  std::unique_ptr<Tween> call(new Tween);
  call->_target = _target;
  // Tween::Apply calls this unchecked, so it can't stay empty. With duration 0, the tween ends,
  // and so makes the call, once its start is reached.
  call->_apply = [](float) {};
  call->_onEnd = std::move(callback);
  return Insert(_duration, std::move(call));
}

void Sequence::Apply(float progress) {
  // Show has added the round, but the parts count rounds themselves: in round 2 of a 4-second
  // sequence, 2.25 means position 1.
  if (_loop == Loop::Incremental) progress -= static_cast<float>(_round);
  const double position = double{progress} * _duration;
  const double from = std::exchange(_position, position);
  if (position >= from) {
    for (size_t i = 0; i < _parts.size() && IsWanted() && _parts[i].start <= position + kTweenRounding; ++i)
      if (_parts[i].tween->IsWanted()) _parts[i].tween->MoveTo(position - _parts[i].start);
  } else {
    // Latest parts first, so where several change the same value, the earliest has the last word.
    for (size_t i = _parts.size(); i-- > 0;)
      if (_parts[i].tween->IsWanted() && _parts[i].start <= from)
        _parts[i].tween->MoveBackTo(position - _parts[i].start);
  }
}

void Sequence::Rewind() {
  // The next round sets out from here, so position and parts are kept.
  if (_loop == Loop::BackAndForth) return;
  _position = 0;
  for (const Part& part : _parts) {
    // A part with 3 Incremental rounds has come to progress 3, so its next pass starts from there;
    // other loops count as one step.
    if (_loop == Loop::Incremental)
      part.tween->_roundsBefore += part.tween->_loop == Loop::Incremental ? part.tween->_rounds : 1;
    part.tween->Restart();
  }
}

Tween& TweenTo(const Object& target, float& value, float to, float seconds) {
  return TweenTo<float>(
      target, [&value] { return value; }, [&value](float now) { value = now; }, to, seconds);
}

Tween& TweenPosition(Transform& transform, Vector3 to, float seconds) {
  // The lambdas hold a reference to the transform, so it must be the target as well: a dead target
  // stops the tween.
  return TweenTo<Vector3>(
      transform, [&] { return transform.Position(); }, [&](Vector3 now) { transform.SetPosition(now); }, to,
      seconds);
}

Tween& TweenLocalPosition(Transform& transform, Vector3 to, float seconds) {
  return TweenTo<Vector3>(
      transform, [&] { return transform.LocalPosition(); },
      [&](Vector3 now) { transform.SetLocalPosition(now); }, to, seconds);
}

Tween& TweenLocalScale(Transform& transform, Vector3 to, float seconds) {
  return TweenTo<Vector3>(
      transform, [&] { return transform.LocalScale(); }, [&](Vector3 now) { transform.SetLocalScale(now); },
      to, seconds);
}

Tween& TweenLocalRotation(Transform& transform, Quaternion to, float seconds) {
  return Tween::Run(transform, seconds,
                    [&transform, to, from = std::optional<Quaternion>()](float progress) mutable {
                      // Read at the first step instead of at creation, so within a sequence it
                      // starts from where earlier parts left off. Later rounds keep the same
                      // start.
                      if (!from) from = transform.LocalRotation();
                      transform.SetLocalRotation(Slerp(*from, to, progress));
                    });
}

}  // namespace core
