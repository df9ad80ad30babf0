/*
 * Counts the matches that exist and those being played, so that overlapping matches share one
 * pause. The first match, if the pause is enabled, turns off chat and the liveops tools, and play
 * stops the listening to the metagame; both are undone when the matching counter is back at zero.
 * A scope has to end its play before its match, because the end of the last match clears the flag
 * that EndPlay checks.
 */
#include "match/assembly/client/metagame_pause.h"

#include "engine/core/dispatch_queue.h"

namespace match {

void MetagamePause::Begin() {
  // A match that begins beside another joins its state: the count goes from 1 to 2 and
  // `_isEnabled` isn't asked.
  if (_matches++ > 0 || !_isEnabled()) return;
  _isSilent = true;
  _connections->ConnectChat(false);
  _connections->SetLiveopsToolsActive(false);
}

void MetagamePause::End(const std::function<void()>& exit) {
  bool isLost = false;
  if (--_matches == 0 && std::exchange(_isSilent, false)) {
    _connections->ConnectChat(true);
    _connections->SetLiveopsToolsActive(true);
    isLost = std::exchange(_restartsAfterwards, false);
  }
  if (const auto& leave = isLost ? _restart : exit) leave();
}

void MetagamePause::BeginPlay() {
  if (_played++ == 0 && _isSilent) _connections->ListenToMetagame(false);
}

void MetagamePause::EndPlay() {
  if (--_played > 0 || !_isSilent) return;
  // Checked before listening starts again, because that restores what was lost and could hide the
  // loss.
  if (!_connections->IsInitialized() && !_connections->IsConnected()) _restartsAfterwards = true;
  _connections->ListenToMetagame(true);
}

bool MetagamePause::Restart() {
  if (_isSilent)
    _restartsAfterwards = true;
  else
    _restart();
  return !_isSilent;
}

MetagamePauseScope::MetagamePauseScope(std::shared_ptr<MetagamePause> silence) : _pause(std::move(silence)) {
  _pause->Begin();
  SetPlaying(true);
}

// Posted, because the end of the pause may restart the game, which mustn't happen while the match is being
// destroyed.
MetagamePauseScope::~MetagamePauseScope() {
  if (_hasEnded) return;
  core::DispatchQueue::Post([silence = _pause, isPlaying = _isPlaying] {
    if (isPlaying) silence->EndPlay();
    silence->End([] {});
  });
}

void MetagamePauseScope::SetPlaying(bool isPlaying) {
  if (_hasEnded || std::exchange(_isPlaying, isPlaying) == isPlaying) return;
  isPlaying ? _pause->BeginPlay() : _pause->EndPlay();
}

void MetagamePauseScope::End(const std::function<void()>& exit) {
  SetPlaying(false);
  if (!std::exchange(_hasEnded, true)) _pause->End(exit);
}

}  // namespace match
