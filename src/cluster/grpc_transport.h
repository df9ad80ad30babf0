#pragma once

#include "cluster/cluster_config.h"
#include "cluster/rpc_transport.h"

namespace cluster {

// Calls straight from server to server.
std::unique_ptr<IRpcTransport> MakeGrpcTransport(const GrpcConfig& config, IRpcTransport::Handler handler);

}  // namespace cluster
