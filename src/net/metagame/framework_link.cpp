/*
 * Turns the state changes of one client into events for its owner. Begin sets the mode and the
 * number of attempts, Attempt uses one up, and OnStateChanged then retries, raises an event or
 * ignores the change. In Silent mode every change is ignored.
 */
#include "net/metagame/framework_link.h"

namespace net {

FrameworkLink::FrameworkLink(std::string host, int32_t port, std::shared_ptr<ITarrowClient> client,
                             int32_t retries)
    : _host(std::move(host)), _port(port), _retries(retries), _client(std::move(client)) {
  _stateChanges = _client->NetWorkStateChangedEvent.Add(
      [this](TarrowNetWorkState state, const NetworkError* error) { OnStateChanged(state, error); });
}

void FrameworkLink::Begin(Mode mode) {
  if (!_client) return;
  // With 2 retries this is 3. The attempts leave 2, 1 and 0, so the failure that finds 0 is
  // reported.
  _remainingAttempts = _retries + 1;
  _mode = mode;
  Attempt();
}

void FrameworkLink::Attempt() {
  --_remainingAttempts;
  _client->Connect(_host, _port, _handshake);
}

void FrameworkLink::Disconnect() {
  // Comes first, so that a state change raised during the client's Disconnect is ignored.
  _mode = Mode::Silent;
  if (_client) _client->Disconnect();
}

void FrameworkLink::Dispose() {
  Disconnect();
  _remainingAttempts = 0;
  _stateChanges.Disconnect();
  if (_client) _client->ClearAllCallbacks();
  _client.reset();
}

void FrameworkLink::OnStateChanged(TarrowNetWorkState state, const NetworkError* error) {
  if (_mode == Mode::Silent || !_client) return;
  const TarrowClientState now = _client->State();
  const bool hasEnded = now == TarrowClientState::Inited || now == TarrowClientState::Disconnecting;
  switch (state) {
    case TarrowNetWorkState::Connected:
      return _mode == Mode::Connecting ? Connected.Raise() : Reconnected.Raise();
    case TarrowNetWorkState::FailToConnect:
      if (_remainingAttempts > 0) return Attempt();
      _mode = Mode::Silent;
      return FailedToConnect.Raise(error);
    case TarrowNetWorkState::Disconnected:
      if (!hasEnded) return;
      // Set before raising, because a subscriber may call Reconnect at once and its mode must not
      // be overwritten.
      _mode = Mode::Silent;
      return Disconnected.Raise(error);
    case TarrowNetWorkState::Kicked:
      if (!hasEnded) return;
      _mode = Mode::Silent;
      return Kicked.Raise();
    default: return;
  }
}

}  // namespace net
