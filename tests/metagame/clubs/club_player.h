#pragma once

#include "backend/wallet.h"
#include "configuration/runtime_configuration.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/clubs/metagame_club_slam_cache.h"
#include "metagame/model/clock_at.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/player/player.h"

namespace metagame {

// An online player with the clients and caches that clubs need.
struct ClubPlayer {
  ClubPlayer(backend::Backend& backend, const std::string& name, int32_t trophies)
      : online(backend), services(backend.GetServices()) {
    services.Change([&] {
      backend::Player& account = *services.players.Find(online.id);
      account.data.Set("name", name);
      backend::Wallet(account).Add("trophies", trophies);
      backend::Wallet(account).Add("maxTrophies", trophies);
      return true;
    });
    const auto identity = std::make_shared<Player>("", online.accessToken, online.id);
    player = std::make_shared<MetagamePlayerCache>(
        identity, seen,
        MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, configs.VersionConfig},
        configuration);
    json::Value record = json::Object({{"name", name}, {"trophies", trophies}, {"maxTrophies", trophies}});
    record.Set("hardCurrency", 100);
    player->UpdateCache(record);
    club = std::make_shared<MetagameClubCache>(player, nullptr, clock, seen);
    league = std::make_shared<MetagameClubLeagueCache>(configs.ClubLeagueConfig, clock);
    client =
        std::make_unique<MetagameClubClient>(MetagameClubClient::Services{.Queue = online.queue,
                                                                          .Client = online.client,
                                                                          .ClubCache = club,
                                                                          .ClubLeagueCache = league,
                                                                          .PlayerCache = player,
                                                                          .ClubSlamCache = slamCache,
                                                                          .ClubSlamClient = slam,
                                                                          .ClubsConfig = configs.ClubsConfig,
                                                                          .Clock = clock,
                                                                          .Configuration = configuration});
  }

  struct Slam final : IMetagameClubSlamClient {
    int refreshed = 0;
    void RefreshCycle(bool) override { ++refreshed; }
  };

  OnlinePlayer online;
  backend::Services& services;
  const MetagameConfigCollection configs = MetagameConfigCollection::Offline();
  const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
      configuration::ShippedConfiguration(core::Folders::Content());
  const std::shared_ptr<ClockAt> clock = std::make_shared<ClockAt>(services.clock.Now());
  const std::shared_ptr<IMetagameLifetimeEvents> seen =
      std::make_shared<MetagameLifetimeEvents>([id = online.id] { return id; });
  const std::shared_ptr<MetagameClubSlamCache> slamCache =
      std::make_shared<MetagameClubSlamCache>(clock, configs.ClubSlamConfig, seen);
  const std::shared_ptr<Slam> slam = std::make_shared<Slam>();
  std::shared_ptr<MetagamePlayerCache> player;
  std::shared_ptr<MetagameClubCache> club;
  std::shared_ptr<MetagameClubLeagueCache> league;
  std::unique_ptr<MetagameClubClient> client;
};

}  // namespace metagame
