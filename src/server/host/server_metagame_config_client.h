#pragma once

#include "cluster/tarrow_cluster_server.h"
#include "metagame/model/metagame_config_collection.h"

namespace protos {
class MetagameGetResponse;
}

namespace server {

// A match server's configuration, from the back end. Downloads only what has changed since the last time.
class ServerMetagameConfigClient final : public core::Object {
 public:
  ServerMetagameConfigClient(std::shared_ptr<cluster::IClusterServerInterface> cluster,
                             metagame::DownloadableConfigs documents)
      : _cluster(std::move(cluster)), _documents(std::move(documents)) {}

  using Success = std::function<void(const metagame::MetagameConfigCollection&)>;
  using Failure = std::function<void(const std::string& errorCode)>;

  // Calls `success` or `failure`, later. If nothing has changed, `success` gets the last collection again.
  void GetMetagameConfigs(Success success, Failure failure);
  // Like GetMetagameConfigs, but returns a task. If the back end refuses, the task fails with a
  // net::MetagameClientResponseException. The token cancels it.
  core::Task<metagame::MetagameConfigCollection> GetMetagameConfigsAsync(const core::CancelToken& token = {});

 private:
  using Failed = std::function<void(const std::exception&)>;  // called while the exception is being handled
  void Download(Success success, Failed failure, const core::CancelToken& token);
  metagame::MetagameConfigCollection Apply(const protos::MetagameGetResponse& answer,
                                           metagame::MetagameConfigLoader& loader);

  const std::shared_ptr<cluster::IClusterServerInterface> _cluster;
  const metagame::DownloadableConfigs _documents;
  std::optional<metagame::MetagameConfigCollection> _last;
  std::string _lastVersion;  // the hashes of its documents
};

}  // namespace server
