/*
 * Runs a set of effects on a common clock. LateUpdate advances the player's time, starts each idle
 * action once its delay is reached, and feeds it the frame's step. An action goes from
 * Uninitialized through Idle and Playing to Completed, and forwards each step to the effect
 * implementation in its current Run. Begin must follow a reset, so that effects save the untouched
 * state and not one left by an earlier run.
 */
#include "ui/kit/fx/fx_action_player.h"

#include "engine/core/time.h"
#include "engine/ui/pointers.h"

namespace ui {

// No-op once the bound object is gone. A step may stop or restart the player, so the run is kept alive
// meanwhile.
template <class... Parameters, class... Arguments>
void FxAction::Do(void (IFxImplementation::*step)(const FxPayload&, Parameters...), Arguments... arguments) {
  const std::shared_ptr<Run> run = _run;
  // An action that never had a Binding still runs. Only one that had an object and lost it is
  // skipped, which is why isBound is recorded at the start.
  if (run && (run->payload.Binding || !run->isBound)) (*run->effect.*step)(run->payload, arguments...);
}

void FxAction::SetInitialState() {
  // Undoes the previous run's effect before the new one records its initial state. The new payload
  // copies the settings, so later changes to Binding or the origin and target don't reach this
  // run.
  Do(&IFxImplementation::ResetState);
  _run = std::make_shared<Run>(
      Run{{Binding, MoveTowardsOrigin, MoveTowardsTarget, revert, onActionStartWithDelay},
          static_cast<bool>(Binding),
          SingleEffect ? SingleEffect->GetImplementation() : std::make_unique<IFxImplementation>()});
  _state = State::Idle;
  Do(&IFxImplementation::SetInitialState);
}

void FxAction::PrepareToPlay() {
  _elapsedTime = _elapsedTimeBetweenLoops = 0;
  const std::shared_ptr<Run> run = _run;
  Do(&IFxImplementation::Prepare);
  // If Prepare stopped or restarted the player, there is a new run that must stay idle.
  if (run == _run) _state = State::Playing;
}

void FxAction::Update(double seconds) {
  if (!IsPlaying()) return;
  if (_wasReverted && !playOnRevert) {
    _state = State::Completed;
    return;
  }
  // In reverse, 0.1 s into a duration of 0.3 the clip is asked for 0.2. The last call may lie
  // slightly outside the range, since the time isn't clamped. During the pause before a round the
  // time stays 0, so the effect holds its first frame.
  Do(&IFxImplementation::ExecuteClip, revert ? duration - _elapsedTime : _elapsedTime, duration);
  if (_elapsedTime >= duration) {
    CompleteAction();
    if (loop) {
      // Back to Idle, so that LateUpdate prepares the next round. A looping action therefore
      // doesn't finish by itself and keeps the player running until Complete() or Stop().
      _state = State::Idle;
      Do(&IFxImplementation::ResetState);
      Do(&IFxImplementation::SetInitialState);  // saves the state that the next round's end restores
    }
  }
  // The action's time starts one frame late, so that the first frame shows the effect's start.
  if (_elapsedTimeBetweenLoops > delayBetweenLoops) _elapsedTime += seconds;
  _elapsedTimeBetweenLoops += seconds;
}

void FxAction::CompleteAction() {
  // The step runs only from Playing, so completing twice doesn't repeat it.
  if (IsPlaying()) Do(&IFxImplementation::Complete);
  _state = State::Completed;
}

void FxAction::SetRevert(bool shouldRevert) {
  revert = shouldRevert;
  if (_run) _run->payload.Revert = shouldRevert;
  // Stays set when the direction is turned back, so it records that the action was ever reversed,
  // not its present direction.
  _wasReverted = true;
}

void FxAction::Reset() {
  CompleteAction();
  Do(&IFxImplementation::ResetState);
  _state = State::Uninitialized;
}

FxActionPlayer::FxActionPlayer(const FxActionPlayer& other)
    : Behaviour(other),
      blockInput(other.blockInput),
      blockScrolls(other.blockScrolls),
      _actions(other._actions) {
  // The copy starts outside any run and with _inReverse false, so flags flipped for the other
  // player's reverse run are flipped back.
  if (other._inReverse)
    for (FxAction& action : _actions) action.revert = !action.revert;
}

void FxActionPlayer::OnCloned(const core::Copies& copies) {
  for (auto& scroll : blockScrolls) copies.Follow(scroll);
  for (FxAction& action : _actions) {
    copies.Follow(action.Binding);
    copies.Follow(action.MoveTowardsOrigin);
    copies.Follow(action.MoveTowardsTarget);
  }
}

void FxActionPlayer::Begin(double delay, double timeScale, Callback onCompleteCallback) {
  _playing = true;
  _timeScale = timeScale;
  // Time starts below zero: a delay of 0.5 puts an action with its own delay of 0.2 at 0.7 s. It
  // is scaled like everything else, so in reverse both take half as long.
  _elapsedTime = -std::max(delay, 0.0);
  _onCompleteCallback = std::move(onCompleteCallback);
  BlockInput();
  for (const auto& scroll : blockScrolls)
    if (scroll) scroll->SetEnabled(false);
  for (FxAction& action : _actions) action.SetInitialState();
}

void FxActionPlayer::Play(double delay, Callback onCompleteCallback) {
  ResetPlayer();
  Begin(delay, 1, std::move(onCompleteCallback));
}

void FxActionPlayer::Play(double delay, Callback onStartCallback, Callback onCompleteCallback) {
  _onStartCallback = std::move(onStartCallback);
  Play(delay, std::move(onCompleteCallback));
}

core::Task<> FxActionPlayer::Play(double delay, core::CancelToken cancellationToken) {
  core::CompletionSource<> source;
  source.CancelWith(cancellationToken);
  Play(delay, [source] { source.Complete(); });
  return source.GetTask();
}

void FxActionPlayer::PlayReverse(double delay, Callback onCompleteCallback) {
  // Resetting first turns a previous reverse run forwards again. Without that, a second
  // PlayReverse in a row would toggle back to forwards.
  ResetPlayer();
  ToggleRevert();
  _inReverse = true;
  Begin(delay, 2, std::move(onCompleteCallback));
}

void FxActionPlayer::ResetPlayer() {
  // Actions restore their state before the direction changes, so each effect is undone with the
  // direction it ran in.
  for (FxAction& action : _actions) action.Reset();
  if (std::exchange(_inReverse, false)) ToggleRevert();
}

void FxActionPlayer::ToggleRevert() {
  for (FxAction& action : _actions) action.SetRevert(!action.revert);
}

void FxActionPlayer::Stop() {
  ResetPlayer();
  _playing = false;
  Release();
  // Leaves the actions idle with fresh runs, but none starts, because LateUpdate does nothing
  // while _playing is false.
  for (FxAction& action : _actions) action.SetInitialState();
}

void FxActionPlayer::Complete() {
  for (FxAction& action : _actions) action.CompleteAction();
}

// Covers one forward round: loops, pauses between rounds, the delay given to Play and the double
// speed in reverse are not counted.
double FxActionPlayer::GetDuration() const {
  double longest = 0;
  for (const FxAction& action : _actions) longest = std::max(longest, action.delay + action.duration);
  return longest;
}

void FxActionPlayer::SetActionObjectsEnabled(bool active) {
  for (const FxAction& action : _actions)
    if (action.Binding) action.Binding->SetActive(active);
}

void FxActionPlayer::LateUpdate() {
  if (!_playing) return;
  const double step = core::Time::Delta() * _timeScale;
  // Without actions this stays true, and the run ends at the first update, whatever its delay.
  bool isDone = true;
  for (size_t i = 0; i < _actions.size(); ++i) {
    FxAction& action = _actions[i];
    if (action.IsIdle() && _elapsedTime >= action.delay) {
      if (!std::exchange(_started, true) && _onStartCallback) _onStartCallback();
      action.PrepareToPlay();
    }
    action.Update(step);
    if (!_playing) return;  // the action stopped this player
    isDone = isDone && action.Finished();
  }
  _elapsedTime += step;
  if (!isDone) return;
  _playing = false;
  Release();
  // The callback is taken out and the run closed before the call, so the callback may start
  // another run, whose own callback is then kept.
  if (const Callback completed = std::exchange(_onCompleteCallback, nullptr)) completed();
}

// A disabled FxActionPlayer never reaches its end, so it must not block touches.
void FxActionPlayer::BlockInput() {
  // Begin and OnEnable both come here. Testing the blocker keeps a block that is already held from
  // being replaced.
  if (_playing && blockInput && IsRunning() && _blocker.IsFinished()) _blocker = Pointers::Block();
}

void FxActionPlayer::Release() {
  _blocker.Finish();
  for (const auto& scroll : blockScrolls)
    if (scroll) scroll->SetEnabled(true);
}

}  // namespace ui
