#pragma once

#include "configuration/runtime_configuration.h"
#include "engine/core/delay.h"
#include "engine/core/folders.h"
#include "foundation/json/json_processor.h"
#include "foundation/time/clock.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/player/metagame_view_navigation_cache.h"
#include "metagame/player/player.h"
#include "metagame/session_caches.h"
#include "metagame/session_clients.h"
#include "net/metagame/metagame_async_client.h"
#include "net/metagame/metagame_client.h"
#include "net/metagame/metagame_client_queue.h"
#include "ui/screens/match/enter_match.h"

namespace app {

// Another player who looks for a match, without the game's screens. Reconnects until the back end answers.
struct Seeker {
  explicit Seeker(uint16_t port) : handler(std::make_shared<Handler>()) {
    const auto client =
        core::Make<net::MetagameClient>("127.0.0.1", port, std::make_shared<net::TarrowClient>(),
                                        std::make_shared<foundation::SimpleJsonProcessor>(), 0);
    handler->lanes = lanes = core::Make<net::MetagameClientQueue>(client);
    client->SetHandler(handler);
    client->Connect();
    services->MetagameClient = client;
    services->ClientQueue =
        net::MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(client, lanes);
  }
  ~Seeker() {
    lanes->Dispose();
    services->MetagameClient->Dispose();
  }

  core::Task<match::ClientMatch::Settings> FindMatch(
      const metagame::MatchmakingMode& mode = metagame::MatchmakingMode::Default, std::string tour = "Tour1",
      json::Value keys = json::Object()) {
    static const auto configs = std::make_shared<const metagame::MetagameConfigCollection>(
        metagame::MetagameConfigCollection::Offline());
    const auto services = this->services;
    if (!services->Caches) {
      const auto queue = services->ClientQueue;
      const json::Value created = co_await queue->RequestAsync("metagame.playerHandler.create");
      id = created["playerPublicID"].Text();
      services->Configs = configs;
      services->Configuration = configuration::ShippedConfiguration(core::Folders::Content());
      services->Caches = std::make_shared<metagame::MetagameCacheCollection>(metagame::CreateCaches(
          {.Player = std::make_shared<metagame::Player>("test", created["playerAccessToken"].Text(), id),
           .Documents = *configs,
           .Configuration = services->Configuration,
           .Clock = std::make_shared<foundation::SystemClock>(),
           .Queue = queue,
           .Navigation = std::make_shared<metagame::MetagameViewNavigationCache>()}));
      const auto clients = std::make_shared<metagame::SessionClients>();
      clients->Matchmaking = {services->Caches->RegionCache, services->MetagameClient, queue,
                              std::make_shared<match::LocalGameplayMatchFactory>(
                                  *configs, [](const std::string& name) { return name; })};
      services->Clients = clients;
    }
    // It takes a moment until the back end sends matches to a server that has just started.
    json::Value rooms;
    do {
      co_await core::RealDelay(0.1);
      rooms = co_await services->ClientQueue->RequestAsync("metagame.matchmakingHandler.getRoomsForPing");
    } while (rooms["ips"].Size() == 0);
    metagame::MatchmakingClient matchmaking(mode, services->Clients->Matchmaking);
    const metagame::FoundMatch found = co_await matchmaking.RequestMatch(tour, keys);
    co_return co_await ui::EnterMatch(services, found, choose);
  }

  core::Task<match::ClientMatch::Settings> RejoinMatch() {
    const auto services = this->services;
    const json::Value answer =
        co_await services->ClientQueue->RequestAsync("metagame.matchInfoHandler.getMatchInfo");
    const metagame::FoundMatch running =
        metagame::FoundMatch::Read(answer["match"], "Tour1", *services->Clients->Matchmaking.Factory);
    co_return co_await ui::EnterMatch(services, running);
  }

  ui::StringChooser choose;  // null: plays with the equipped string
  std::string id;
  const std::shared_ptr<ui::ClientServices> services = core::Make<ui::ClientServices>();

 private:
  struct Handler final : core::Object, net::IMetagameClientHandler {
    std::weak_ptr<net::MetagameClientQueue> lanes;
    void OnConnected(net::IMetagameClient&) override { Resume(); }
    void OnReconnected(net::IMetagameClient&) override { Resume(); }
    void OnFailedToConnect(net::IMetagameClient& client, const net::NetworkError*) override {
      core::RealDelay(0.1).Then(this, [&client](const core::Task<>&) { client.Reconnect(); });
    }
    void OnDisconnected(net::IMetagameClient& client, const net::NetworkError* error) override {
      Disconnected(client, error);
      client.Reconnect();
    }
    void OnKicked(net::IMetagameClient&) override {}
    void OnApplicationPause(net::IMetagameClient&, bool) override {}
    void SetSkipPauseDisconnect(bool) override {}
    void Resume() const {
      if (const auto waiting = lanes.lock()) waiting->ResumeRequests();
    }
  };
  const std::shared_ptr<Handler> handler;
  std::shared_ptr<net::MetagameClientQueue> lanes;
};

}  // namespace app
