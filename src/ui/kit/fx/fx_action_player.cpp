#include "ui/kit/fx/fx_action_player.h"

#include "engine/core/time.h"
#include "engine/ui/pointers.h"

namespace ui {

void FxAction::SetInitialState() {
  _payload = {Binding, MoveTowardsOrigin, MoveTowardsTarget, revert, onActionStartWithDelay};
  if (_effectImpl) _effectImpl->ResetState(_payload);
  _effectImpl = SingleEffect ? SingleEffect->GetImplementation() : std::make_unique<IFxImplementation>();
  _effectImpl->SetInitialState(_payload);
  _state = State::Idle;
}

void FxAction::PrepareToPlay() {
  _elapsedTime = _elapsedTimeBetweenLoops = 0;
  _effectImpl->Prepare(_payload);
  _state = State::Playing;
}

void FxAction::Update(double seconds) {
  if (!IsPlaying()) return;
  if (_wasReverted && !playOnRevert) {
    _state = State::Completed;
    return;
  }
  _effectImpl->ExecuteClip(_payload, revert ? duration - _elapsedTime : _elapsedTime, duration);
  if (_elapsedTime >= duration) {
    CompleteAction();
    if (loop) {
      _state = State::Idle;
      _effectImpl->ResetState(_payload);
    }
  }
  // Its own time begins a frame later, so that the first frame shows the start.
  if (_elapsedTimeBetweenLoops > delayBetweenLoops) _elapsedTime += seconds;
  _elapsedTimeBetweenLoops += seconds;
}

void FxAction::CompleteAction() {
  if (IsPlaying()) _effectImpl->Complete(_payload);
  _state = State::Completed;
}

void FxAction::SetRevert(bool shouldRevert) {
  revert = _payload.Revert = shouldRevert;
  _wasReverted = true;
}

void FxAction::Reset() {
  CompleteAction();
  if (_effectImpl) _effectImpl->ResetState(_payload);
  _state = State::Uninitialized;
}

void FxActionPlayer::Begin(double delay, double timeScale, Callback onCompleteCallback) {
  _playing = true;
  _timeScale = timeScale;
  _elapsedTime = -std::max(delay, 0.0);
  _onCompleteCallback = std::move(onCompleteCallback);
  if (blockInput && _blocker.IsFinished()) _blocker = Pointers::Block();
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
  ResetPlayer();
  ToggleRevert();
  _inReverse = true;
  Begin(delay, 2, std::move(onCompleteCallback));
}

void FxActionPlayer::ResetPlayer() {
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
  for (FxAction& action : _actions) action.SetInitialState();
}

void FxActionPlayer::Complete() {
  for (FxAction& action : _actions) action.CompleteAction();
}

double FxActionPlayer::GetDuration() const {
  double longest = 0;
  for (const FxAction& action : _actions) longest = std::max(longest, action.delay + action.duration);
  return longest;
}

void FxActionPlayer::SetActionObjectsEnabled(bool active) {
  for (FxAction& action : _actions)
    if (action.Binding) action.Binding->SetActive(active);
}

void FxActionPlayer::LateUpdate() {
  if (!_playing) return;
  const double step = core::Time::Delta() * _timeScale;
  bool isDone = true;
  for (size_t i = 0; i < _actions.size(); ++i) {
    FxAction& action = _actions[i];
    if (action.IsIdle() && _elapsedTime >= action.delay) {
      if (!std::exchange(_started, true) && _onStartCallback) _onStartCallback();
      action.PrepareToPlay();
    }
    action.Update(step);
    isDone = isDone && action.Finished();
  }
  _elapsedTime += step;
  if (!isDone) return;
  _playing = false;
  Release();
  if (const Callback completed = std::exchange(_onCompleteCallback, nullptr)) completed();
}

void FxActionPlayer::Release() {
  _blocker.Finish();
  for (const auto& scroll : blockScrolls)
    if (scroll) scroll->SetEnabled(true);
}

}  // namespace ui
