#include "match/assembly/client/metagame_silence.h"

#include "engine/core/dispatch_queue.h"

namespace match {

void MetagameSilence::Begin() {
  if (_matches++ > 0 || !_isEnabled()) return;
  _isSilent = true;
  _connections->ListenToMetagame(false);
  _connections->ConnectChat(false);
  _connections->SetLiveopsToolsActive(false);
}

void MetagameSilence::End(const std::function<void()>& exit) {
  bool isLost = false;
  if (--_matches == 0 && std::exchange(_isSilent, false)) {
    _connections->ListenToMetagame(true);
    _connections->ConnectChat(true);
    _connections->SetLiveopsToolsActive(true);
    isLost = std::exchange(_restartsAfterwards, false) ||
             (!_connections->IsInitialized() && !_connections->IsConnected());
    if (!isLost && _connections->IsInitialized()) _connections->Reconnect();
  }
  if (const auto& leave = isLost ? _restart : exit) leave();
}

void MetagameSilence::Restart() {
  if (_isSilent)
    _restartsAfterwards = true;
  else
    _restart();
}

EnteringSilence::EnteringSilence(std::shared_ptr<MetagameSilence> silence) : _silence(std::move(silence)) {
  _silence->Begin();
}

// The game may start over on this: not under the feet of whoever ends it.
EnteringSilence::~EnteringSilence() {
  core::DispatchQueue::Post([silence = _silence] { silence->End([] {}); });
}

}  // namespace match
