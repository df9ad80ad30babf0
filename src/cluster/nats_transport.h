#pragma once

#include "cluster/cluster_config.h"
#include "cluster/rpc_transport.h"

namespace cluster {

// Calls as request and reply over a NATS broker, one subject a server.
std::unique_ptr<IRpcTransport> MakeNatsTransport(const NatsConfig& config, const std::string& serverId,
                                                 IRpcTransport::Handler handler);

}  // namespace cluster
