#pragma once

#include "backend/matches/matchmaker.h"
#include "cluster/tarrow_cluster.h"
#include "engine/core/ref.h"

namespace backend {

// What match servers may call. Each is defined in a file of its own.
std::shared_ptr<cluster::BaseRemote> MakeMetagameRemote(Services& services);
std::shared_ptr<cluster::BaseRemote> MakeMatchmakingRemote(Services& services,
                                                           core::Ref<Matchmaker> matchmaker);
std::shared_ptr<cluster::BaseRemote> MakeEventsRemote(Services& services);

inline void RegisterRemotes(cluster::TarrowCluster& cluster, Services& services, Matchmaker& matchmaker) {
  const auto asNamed = [](std::string method) { return method; };
  cluster.RegisterRemote(MakeMetagameRemote(services), "metagameRemote", asNamed);
  cluster.RegisterRemote(MakeMatchmakingRemote(services, &matchmaker), "matchmakingRemote", asNamed);
  cluster.RegisterRemote(MakeEventsRemote(services), "eventsRemote", asNamed);
}

}  // namespace backend
