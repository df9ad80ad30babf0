#pragma once

#include "cluster/tarrow_cluster_server.h"
#include "metagame/model/metagame_config_collection.h"

namespace protos {
class MetagameGetResponse;
}

namespace server {

// A match server's configuration, from the back end. Only what has changed since the last download travels.
class ServerMetagameConfigClient final : public core::Object {
 public:
  ServerMetagameConfigClient(std::shared_ptr<cluster::IClusterServerInterface> cluster,
                             metagame::DownloadableConfigs documents)
      : _cluster(std::move(cluster)), _documents(std::move(documents)) {}

  using Success = std::function<void(const metagame::MetagameConfigCollection&)>;
  using Failure = std::function<void(const std::string& errorCode)>;

  // Calls one of the two, later. When nothing has changed, success gets the collection of the last time.
  void GetMetagameConfigs(Success success, Failure failure);
  // The same as a task. A refusal fails it with a net::MetagameClientResponseException. The token ends the wait.
  core::Task<metagame::MetagameConfigCollection> GetMetagameConfigsAsync(const core::CancelToken& token = {});

 private:
  using Failed = std::function<void(const std::exception&)>;  // called while this is the current exception
  void Download(Success success, Failed failure, const core::CancelToken& token);
  metagame::MetagameConfigCollection Apply(const protos::MetagameGetResponse& answer,
                                           metagame::MetagameConfigLoader& loader);

  const std::shared_ptr<cluster::IClusterServerInterface> _cluster;
  const metagame::DownloadableConfigs _documents;
  std::optional<metagame::MetagameConfigCollection> _last;
  std::string _lastVersion;  // the hashes of its documents
};

}  // namespace server
