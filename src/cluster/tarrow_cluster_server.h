#pragma once

#include "cluster/tarrow_cluster.h"
#include "foundation/json/json_processor.h"

namespace cluster {

// A match server's way to the back end.
class IClusterServerInterface {
 public:
  virtual ~IClusterServerInterface() = default;
  virtual void AddServer(const std::string& serverId) = 0;
  virtual void RemoveServer(const std::string& serverId) = 0;
  virtual void Destroy() = 0;
  virtual bool Initialize() = 0;  // true when it has failed
  virtual void RegisterRemote(std::shared_ptr<BaseRemote> remote, const std::string& name,
                              const std::function<std::string(std::string)>& remoteNameFunc) = 0;

  // Calls a metagame server, and then `success` or `failure` on the main thread. The task ends after that,
  // with whatever error the callback throws.
  template <class Answer, class Argument>
  core::Task<> RPC(Route route, const Argument& args, std::function<void(const Answer&)> success,
                   std::function<void(const std::exception&)> failure) {
    return Finish<Answer>(Call(route, args.SerializeAsString()), route, std::move(success),
                          std::move(failure));
  }

 protected:
  virtual core::Task<std::string> Call(const Route& route, std::string args) = 0;
  static void LogFailure(const Route& route, const std::exception& error);

 private:
  template <class Answer>
  static core::Task<> Finish(core::Task<std::string> call, Route route,
                             std::function<void(const Answer&)> success,
                             std::function<void(const std::exception&)> failure) {
    Answer answer;
    std::exception_ptr error;
    try {
      const std::string bytes = co_await std::move(call);
      if (!answer.ParseFromString(bytes)) throw TarrowException("unreadable answer");
    } catch (...) {
      error = std::current_exception();
    }
    if (!error) {
      if (success) success(answer);
      co_return;
    }
    try {
      std::rethrow_exception(error);
    } catch (const std::exception& reason) {
      LogFailure(route, reason);
      if (failure) failure(reason);
    }
  }
};

// What a match server's settings say about the cluster.
struct ClusterSettings {
  std::string stack = "default";  // the match server works only with metagame servers of the same stack
  bool useGRPC = false;
  NativeLogLevel nativeLogLevel = NativeLogLevel::Info;
  bool statsdEnabled = false;
  std::string statsdAddr = "127.0.0.1:8125";
  std::string statsdPrefix = "rudara.";
  std::string connectionAPI = "ReliableUdp";
};

void ReportMetrics(const ClusterSettings& settings);  // to statsd, if it is enabled

// Makes a match server a member of the back end's cluster, and sends its metrics to statsd.
class TarrowClusterServer final : public IClusterServerInterface {
 public:
  // `ready` is called once, when the first metagame server is found. The metadata tells players' clients how
  // to reach this server.
  TarrowClusterServer(SDConfig sdConfig, NatsConfig natsConfig, GrpcConfig grpcConfig, std::string serverId,
                      const json::Value& metadata,
                      std::shared_ptr<const foundation::IJsonProcessor> jsonProcessor,
                      ClusterSettings settings, std::function<void()> ready);

  // Called for each further metagame server, and for restarted ones.
  std::function<void()> FoundFurtherServer;

  void AddServer(const std::string& serverId) override;
  void RemoveServer(const std::string& serverId) override;
  void Destroy() override { _cluster.Terminate(); }
  bool Initialize() override;
  void RegisterRemote(std::shared_ptr<BaseRemote> remote, const std::string& name,
                      const std::function<std::string(std::string)>& remoteNameFunc) override {
    _cluster.RegisterRemote(std::move(remote), name, remoteNameFunc);
  }

  void OnServer(ServiceDiscoveryAction action, const Server& server);

 protected:
  core::Task<std::string> Call(const Route& route, std::string args) override;

 private:
  std::vector<std::string> _validServers;
  std::function<void()> _ready;
  SDConfig _sdConfig;
  NatsConfig _natsConfig;
  GrpcConfig _grpcConfig;
  Server _server;
  std::shared_ptr<const foundation::IJsonProcessor> _jsonProcessor;
  ClusterSettings _settings;
  TarrowCluster _cluster;
};

}  // namespace cluster
