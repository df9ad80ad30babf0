#pragma once

#include "match/assembly/client/metagame_pause.h"
#include "ui/framework/client_services.h"

namespace net {
class IMetagameClientHandler;
}

namespace session {

// The name under which the loading screen is shown until the caches are filled.
constexpr const char* kMetagameLoading = "metagame";

// The connections that a session keeps beside its matches. Once the session has ended, calls do nothing.
class MetagameConnections final : public match::IMetagameConnections {
 public:
  MetagameConnections(const ui::Services& services, std::shared_ptr<net::IMetagameClientHandler> handler)
      : _services(services), _handler(std::move(handler)) {}

  void ListenToMetagame(bool listen) override;
  void ConnectChat(bool connect) override;
  void SetLiveopsToolsActive(bool active) override;
  bool IsInitialized() const override;
  bool IsConnected() const override;

 private:
  const ui::Services _services;
  const std::shared_ptr<net::IMetagameClientHandler> _handler;
  bool _wasConnected = true;  // when the match began
};

}  // namespace session
