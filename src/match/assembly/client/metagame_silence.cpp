/*
 * Silences the metagame while a match exists and listens to it again once nobody plays.
 * MatchSilence turns one match's life into paired calls of Begin and End, BeginPlay and EndPlay,
 * and MetagameSilence acts on them when its counters leave zero or return to it. A restart asked
 * for during the silence waits until the last match ends, where it takes the place of that match's
 * exit.
 */
#include "match/assembly/client/metagame_silence.h"

#include "engine/core/dispatch_queue.h"

namespace match {

void MetagameSilence::Begin() {
  if (_matches++ > 0 || !_isEnabled()) return;
  _isSilent = true;
  _connections->ConnectChat(false);
  _connections->SetLiveopsToolsActive(false);
}

void MetagameSilence::End(const std::function<void()>& exit) {
  bool isLost = false;
  if (--_matches == 0 && std::exchange(_isSilent, false)) {
    _connections->ConnectChat(true);
    _connections->SetLiveopsToolsActive(true);
    isLost = std::exchange(_restartsAfterwards, false);
  }
  if (const auto& leave = isLost ? _restart : exit) leave();
}

void MetagameSilence::BeginPlay() {
  if (_played++ == 0 && _isSilent) _connections->ListenToMetagame(false);
}

void MetagameSilence::EndPlay() {
  if (--_played > 0 || !_isSilent) return;
  if (!_connections->IsInitialized() && !_connections->IsConnected()) _restartsAfterwards = true;
  _connections->ListenToMetagame(true);
}

bool MetagameSilence::Restart() {
  if (_isSilent)
    _restartsAfterwards = true;
  else
    _restart();
  return !_isSilent;
}

MatchSilence::MatchSilence(std::shared_ptr<MetagameSilence> silence) : _silence(std::move(silence)) {
  _silence->Begin();
  SetPlaying(true);
}

// The game may start over on this: not under the feet of whoever ends it.
MatchSilence::~MatchSilence() {
  if (_hasEnded) return;
  // Captures copies, because this object may be gone when the posted call runs.
  core::DispatchQueue::Post([silence = _silence, isPlaying = _isPlaying] {
    if (isPlaying) silence->EndPlay();
    silence->End([] {});
  });
}

void MatchSilence::SetPlaying(bool isPlaying) {
  if (_hasEnded || std::exchange(_isPlaying, isPlaying) == isPlaying) return;
  isPlaying ? _silence->BeginPlay() : _silence->EndPlay();
}

void MatchSilence::End(const std::function<void()>& exit) {
  // Has to come first: SetPlaying does nothing once `_hasEnded` is set, and the play would stay
  // counted.
  SetPlaying(false);
  if (!std::exchange(_hasEnded, true)) _silence->End(exit);
}

}  // namespace match
