#pragma once

#include "engine/core/object.h"
#include "net/tarrow/tarrow_client.h"

namespace net {

// Keeps one framework client connected: tries several times, tells a first connection from a later one, and
// reports only what wasn't asked for quietly.
class FrameworkLink final : public core::Object {
 public:
  core::Event<> Connected, Reconnected, Kicked;
  core::Event<const NetworkError*> FailedToConnect;  // all attempts
  core::Event<const NetworkError*> Disconnected;

  // So many retries follow a failed attempt, at once.
  FrameworkLink(std::string host, int32_t port, std::shared_ptr<ITarrowClient> client, int32_t retries);

  void Connect() { Begin(Mode::Connecting); }
  void Reconnect() { Begin(Mode::Reconnecting); }
  void SetHandshake(std::string options) { _handshake = std::move(options); }  // of the next connections
  void Disconnect();                                                           // quietly
  void Dispose();  // the client is gone after that, and nothing happens any more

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
