#pragma once

#include "backend/services.h"
#include "cluster/tarrow_cluster.h"

namespace backend {

// What match servers may call. Each stands in a file of its own.
std::shared_ptr<cluster::BaseRemote> MakeMetagameRemote(Services& services);
std::shared_ptr<cluster::BaseRemote> MakeMatchmakingRemote(Services& services);
std::shared_ptr<cluster::BaseRemote> MakeEventsRemote(Services& services);

inline void RegisterRemotes(cluster::TarrowCluster& cluster, Services& services) {
  const auto asNamed = [](std::string method) { return method; };
  cluster.RegisterRemote(MakeMetagameRemote(services), "metagameRemote", asNamed);
  cluster.RegisterRemote(MakeMatchmakingRemote(services), "matchmakingRemote", asNamed);
  cluster.RegisterRemote(MakeEventsRemote(services), "eventsRemote", asNamed);
}

}  // namespace backend
