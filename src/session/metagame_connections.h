#pragma once

#include "match/assembly/client/metagame_silence.h"
#include "ui/framework/client_services.h"

namespace net {
class IMetagameClientHandler;
}

namespace session {

// Who asks for the loading screen until the caches are filled.
constexpr const char* kMetagameLoading = "metagame";

// What a session keeps running beside its matches. Nothing is left of it once the session has ended.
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
