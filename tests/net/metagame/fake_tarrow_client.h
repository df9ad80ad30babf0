#pragma once

#include "net/tarrow/tarrow_client.h"

namespace net {

// Lets a test decide what the network does.
class FakeTarrowClient final : public ITarrowClient {
 public:
  struct Sent {
    std::string route, msg;
    int32_t timeout;
    Answer answer;
    ErrorAnswer error;
  };
  TarrowClientState state = TarrowClientState::Inited;
  std::vector<Sent> sent;
  std::map<std::string, std::vector<Answer>> routes;
  int connects = 0;

  void Tell(TarrowNetWorkState change) {
    state =
        change == TarrowNetWorkState::Connected ? TarrowClientState::Connected : TarrowClientState::Inited;
    NetWorkStateChangedEvent.Raise(change, nullptr);
  }

  int32_t Quality() const override { return 0; }
  TarrowClientState State() const override { return state; }
  void Connect(const std::string&, int32_t, const std::string&) override {
    ++connects;
    state = TarrowClientState::Connecting;
  }
  void Disconnect() override { state = TarrowClientState::Disconnecting; }
  void Request(const std::string& route, const std::string& msg, int32_t timeout, Answer action,
               ErrorAnswer errorAction) override {
    sent.push_back({route, msg, timeout, std::move(action), std::move(errorAction)});
  }
  void Notify(const std::string&, const std::string&, int32_t) override {}
  void OnRoute(const std::string& route, Answer action) override {
    routes[route].push_back(std::move(action));
  }
  void OffRoute(const std::string& route) override { routes.erase(route); }
  void ClearAllCallbacks() override {}
};

}  // namespace net
