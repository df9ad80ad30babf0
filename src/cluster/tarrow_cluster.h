#pragma once

#include "cluster/base_remote.h"
#include "cluster/cluster_config.h"
#include "cluster/route.h"
#include "cluster/service_discovery.h"

namespace cluster {

// This process's place among the servers of the back end: it finds them, calls their remotes and offers its
// own. Everything here belongs to the main thread, where the listener and the remotes are called, too.
class TarrowCluster {
 public:
  using Listener = std::function<void(ServiceDiscoveryAction, const Server&)>;

  TarrowCluster();
  ~TarrowCluster() { Terminate(); }

  // Joins the cluster, with calls over NATS or straight over gRPC. Throws a TarrowException if that fails.
  // Register remotes before, or early callers won't find them.
  void Initialize(const NatsConfig& config, const SDConfig& discovery, const Server& server,
                  NativeLogLevel logLevel, Listener listener);
  void Initialize(const GrpcConfig& config, const SDConfig& discovery, const Server& server,
                  NativeLogLevel logLevel, Listener listener);
  void Terminate();  // waits for calls that are on their way

  // Offers the remote's methods as "<name>.<method>". `remoteNameFunc` returns the second part for a method's
  // name.
  void RegisterRemote(std::shared_ptr<BaseRemote> remote, const std::string& name,
                      const std::function<std::string(std::string)>& remoteNameFunc);

  // Fails with a TarrowException.
  template <class Answer, class Argument>
  core::Task<Answer> Rpc(std::string serverId, Route route, const Argument& argument) {
    return Parse<Answer>(Call(std::move(serverId), std::move(route), argument.SerializeAsString()));
  }
  core::Task<std::string> Call(std::string serverId, Route route, std::string argument);

 private:
  class Member;
  template <class Answer>
  static core::Task<Answer> Parse(core::Task<std::string> call) {
    const std::string bytes = co_await std::move(call);
    Answer answer;
    if (!answer.ParseFromString(bytes)) throw TarrowException("RPC call failed: unreadable answer");
    co_return answer;
  }

  std::shared_ptr<Member> _member;
};

}  // namespace cluster
