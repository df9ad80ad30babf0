#pragma once

#include "cluster/tarrow_cluster_server.h"
#include "foundation/metrics/metrics_reporters.h"
#include "metagame/model/metagame_config_collection.h"
#include "net/udp_server.h"
#include "server/config/server_defines.h"
#include "server/host/gameplay_match_map_state.h"
#include "server/host/gameplay_match_router.h"
#include "server/host/gameplay_server.h"
#include "server/host/replay_uploader.h"
#include "server/host/server_metagame_config_client.h"
#include "server/host/server_status_logger.h"
#include "server/remote/gameplay_conduvo_client.h"
#include "server/remote/gameplay_match_remote.h"
#include "server/remote/local_gameplay_match_remote.h"

namespace app {

// The match server: owns all parts of this process and starts them in the right order. It runs with the
// engine's frames.
//
// Players can connect from the start. Matches can be created once a back end has joined the cluster and sent
// the configuration, or at once without a cluster.
class ServerDelegate final : public core::Object {
 public:
  enum class Mode : uint8_t { Cluster, Standalone };

  // The constructor throws if the port is taken or the cluster can't be joined.
  using ChangeMatch = std::function<void(match::ServerMatch::Settings&)>;  // before each match is created
  ServerDelegate(server::ServerDefines defines, Mode mode, ChangeMatch changeMatch = nullptr);
  ~ServerDelegate() override;

  int32_t Port() const { return _simpleServer->Port(); }
  int32_t ExitCode() const { return _exitCode; }  // once the application is quitting
  // Null until the configuration is loaded.
  const std::shared_ptr<server::GameplayMatchRouter>& Router() const { return _router; }
  const std::shared_ptr<server::GameplayMatchMapState>& MapState() const { return _mapState; }
  const std::shared_ptr<server::LocalGameplayMatchRemote>& LocalRemote() const { return _localRemote; }

  void SetPaused(bool isPaused) { _isPaused = isPaused; }  // while paused, handles no messages from players
  bool IsPaused() const { return _isPaused; }
  void DisconnectAllClients() { _server->DisconnectAllClients(); }

  // Registers a development server with a matchmaker directly, without a room scheduler.
  core::Task<> RegisterIntoMatchmaker();

  // Ends all matches and waits a moment for the last reports and replays.
  void End();

 private:
  using Configs = metagame::MetagameConfigCollection;

  cluster::ClusterSettings Settings() const;
  std::string Host() const;  // the address that players get
  void StartUdpServer();
  void JoinCluster();
  void InitializeGameServer();
  void OnConfigurationLoaded(const Configs& configs);
  void CreateRouter(std::shared_ptr<server::IGameplayMatchRemote> remote, const Configs& configs);
  void RegisterIntoConduvo();
  void Fail(const std::string& reason);

  void Update();
  core::Task<> UpdateMetagameConfigAsync();
  void UpdateMetagameConfig();
  void ForceUpdateConduvo();

  const server::ServerDefines _defines;
  const ChangeMatch _changeMatch;
  const foundation::MetricsReporters::Tags _metricTags;
  const match::ServerMatchContent _content;
  std::shared_ptr<net::UdpServer> _simpleServer;
  std::shared_ptr<server::GameplayServer> _server;
  std::shared_ptr<cluster::TarrowClusterServer> _clusterInterface;  // only in a cluster, like the next two
  std::shared_ptr<server::ServerMetagameConfigClient> _configClient;
  std::shared_ptr<server::GameplayMatchRemote> _remoteClient;
  std::shared_ptr<server::LocalGameplayMatchRemote> _localRemote;  // only without a cluster
  std::shared_ptr<server::IReplayUploader> _replays;
  std::shared_ptr<server::GameplayMatchRouter> _router;
  const std::shared_ptr<server::GameplayMatchMapState> _mapState;
  std::shared_ptr<server::GameplayConduvoClient> _conduvoClient;
  std::optional<server::ServerStatusLogger> _logger;
  std::vector<core::Connection> _steps;
  bool _configsUpToDate = false, _isPaused = false;
  int32_t _exitCode = 0;
};

}  // namespace app
