#pragma once

#include "match/netcode/client/gameplay_client.h"

namespace match {

// Never connects and never answers.
class NullGameClient final : public IGameClient {
 public:
  bool IsConnected() const override { return false; }
  void Connect(const ConnectionInfo&, std::function<void()>,
               std::function<void(const NetworkingError&)>) override {}
  void Disconnect() override {}
  void Send(const Packet&) override {}
  void On(GameplayMsg, MessageHandler) override {}
  void RemoveHandler(GameplayMsg) override {}
  int16_t CurrentLatency() const override { return 0; }
  void StartLatencyMonitor(int32_t, std::function<void(const ILatencyMonitor::Samples&)>) override {}
  void StopLatencyMonitor() override {}
};

// Stands in where a match has no server.
class NullGameplayClient final : public GameplayClient {
 public:
  NullGameplayClient() : GameplayClient({}, std::make_shared<NullGameClient>()) {}
  void ForceDisconnect() override {}  // there is no connection to lose
};

}  // namespace match
