#pragma once

#include "engine/core/object.h"
#include "net/tarrow/tarrow_client.h"

namespace net {

// Connects an ITarrowClient, with retries, and raises different events for first and later connections.
// Disconnect raises none.
class FrameworkLink final : public core::Object {
 public:
  core::Event<> Connected, Reconnected, Kicked;
  core::Event<const NetworkError*> FailedToConnect;  // after the last attempt
  core::Event<const NetworkError*> Disconnected;

  // A failed attempt is followed by up to `retries` others, without delay.
  FrameworkLink(std::string host, int32_t port, std::shared_ptr<ITarrowClient> client, int32_t retries);

  void Connect() { Begin(Mode::Connecting); }
  void Reconnect() { Begin(Mode::Reconnecting); }
  void SetHandshake(std::string options) { _handshake = std::move(options); }  // for the next connections
  void Disconnect();                                                           // without raising Disconnected
  void Dispose();  // releases the client; no event is raised any more

  ITarrowClient* Client() const { return _client.get(); }  // null once disposed
  void OnStateChanged(TarrowNetWorkState state, const NetworkError* error);

 private:
  enum class Mode { Silent, Connecting, Reconnecting };
  void Begin(Mode mode);
  void Attempt();

  const std::string _host;
  std::string _handshake;
  const int32_t _port, _retries;
  std::shared_ptr<ITarrowClient> _client;
  core::Connection _stateChanges;
  Mode _mode = Mode::Silent;
  int32_t _remainingAttempts = 0;
};

}  // namespace net
