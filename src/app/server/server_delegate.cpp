#include "app/server/server_delegate.h"

#include <unistd.h>

#include "engine/core/application.h"
#include "engine/core/date_time.h"
#include "engine/core/delay.h"
#include "engine/core/dispatch_queue.h"
#include "engine/core/folders.h"
#include "engine/core/frame.h"
#include "engine/core/time.h"
#include "foundation/tasks/engine_main_thread_dispatcher.h"
#include "server/remote/matchmaker_client.h"

namespace app {

namespace {

void RunLater(std::function<void()> action, float seconds) {
  core::Delay(seconds).Then([action = std::move(action)](const core::Task<>& wait) {
    if (!wait.IsCancelled()) action();
  });
}

// Runs the main thread's queue until `holds` returns true. Returns false if the time is over first.
bool WaitUntil(const std::function<bool()>& holds, std::chrono::milliseconds atMost) {
  const auto end = std::chrono::steady_clock::now() + atMost;
  while (!holds() && std::chrono::steady_clock::now() < end) {
    core::DispatchQueue::WaitForPost(std::chrono::milliseconds(10));
    core::DispatchQueue::Run();
  }
  return holds();
}

}  // namespace

ServerDelegate::ServerDelegate(server::ServerDefines defines, Mode mode, ChangeMatch changeMatch)
    : _defines(std::move(defines)),
      _changeMatch(std::move(changeMatch)),
      _metricTags{{"stack", _defines.stack}, {"pod_name", _defines.serverId}},
      _content(match::ServerMatchContent::Load(core::Folders::Content())),
      _mapState(core::Make<server::GameplayMatchMapState>()) {
  if (const std::filesystem::path data = core::Folders::Data(); access(data.c_str(), W_OK) != 0)
    logging::Error("{folder} can't be written: results and replays that nobody takes at once are lost",
                   {data.string()});
  StartUdpServer();
  if (mode == Mode::Cluster) {
    _replays = std::make_shared<server::ReplayUploader>(
        _defines.AWSS3Bucket,
        foundation::StorageKey::FromSettings(_defines.AWSS3AccessKey, _defines.AWSS3SecretKey),
        core::Folders::Data() / "replays" / "waiting");
    JoinCluster();
  } else {
    cluster::ReportMetrics(Settings());
    const Configs configs = Configs::Offline();
    _replays = std::make_shared<server::LocalReplayUploader>(core::Folders::Data() / "replays");
    _localRemote = std::make_shared<server::LocalGameplayMatchRemote>(configs);
    CreateRouter(_localRemote, configs);
    _localRemote->Handler = _router;
  }
}

ServerDelegate::~ServerDelegate() {
  _steps.clear();
  if (_clusterInterface) _clusterInterface->Destroy();
}

void ServerDelegate::StartUdpServer() {
  const auto timing = match::GameplayRemoteConfig::FromPreferences(match::GameplayRemoteConfig::Online());
  core::Time::SetFixedDelta(timing.FixedDeltaTime);
  core::Frame::SetMaxFixedSteps(20);
  _simpleServer = core::Make<net::UdpServer>(RunLater);
  _server = core::Make<server::GameplayServer>(_simpleServer, _defines.Networking(), timing);
  _server->Initialize(_defines.listenPort);
  _steps.push_back(core::Frame::Add(core::Phase::Input, "players' messages", [this] {
    if (!_isPaused) _server->Update();
  }));
  _steps.push_back(core::Frame::Add(core::Phase::Update, "match server", [this] { Update(); }));
}

// The cluster

cluster::ClusterSettings ServerDelegate::Settings() const {
  cluster::ClusterSettings settings;
  settings.stack = _defines.stack;
  settings.useGRPC = _defines.useGRPC;
  settings.nativeLogLevel = _defines.nativeLogLevel;
  settings.statsdEnabled = _defines.statsdEnabled;
  settings.statsdAddr = _defines.statsdAddr;
  settings.statsdPrefix = _defines.statsdPrefix;
  settings.connectionAPI = core::Name(_defines.connectionAPI);
  return settings;
}

std::string ServerDelegate::Host() const {
  return _defines.serverHost.empty() ? server::ServerDefines::GetLocalIPv4() : _defines.serverHost;
}

void ServerDelegate::JoinCluster() {
  foundation::EngineMainThreadDispatcher::Initialize();
  cluster::SDConfig discovery;
  discovery.endpoints = _defines.etcdAddr;
  discovery.etcdPrefix = _defines.etcdPrefix;
  discovery.serverTypeFilters = {"metagame"};
  discovery.heartbeatTTLSec = _defines.etcdHeartbeatTTLSec;
  discovery.logHeartbeat = _defines.etcdLogHeartbeat;
  discovery.logServerSync = _defines.etcdLogServerSync;
  discovery.logServerDetails = _defines.etcdLogServerDetails;
  discovery.syncServersIntervalSec = _defines.etcdSyncServersIntervalSec;
  discovery.maxNumberOfRetries = _defines.etcdMaxNumberOfRetries;
  discovery.retryDelayMilliseconds = _defines.etcdRetryDelayMilliseconds;

  cluster::NatsConfig nats;
  nats.endpoint = _defines.natsAddr;
  nats.requestTimeoutMs = _defines.rpcReqTimeout;
  nats.reconnectBufSize = _defines.reconnectBufSize;

  cluster::GrpcConfig grpc;
  grpc.host = _defines.grpcHost;
  grpc.port = _defines.grpcPort;
  grpc.serverShutdownDeadlineMs = _defines.grpcServerShutdownDeadlineMs;
  grpc.serverMaxNumberOfRpcs = _defines.grpcServerMaxNumberOfRpcs;
  grpc.clientRpcTimeoutMs = _defines.grpcClientRpcTimeoutMs;

  // The start time tells others that a server has crashed and restarted, and no longer has its matches.
  const json::Value metadata = json::Object({{"stack", _defines.stack},
                                             {"host", Host()},
                                             {"port", Port()},
                                             {"startedAt", core::DateTime::Now().UnixMilliseconds()}});
  _clusterInterface = std::make_shared<cluster::TarrowClusterServer>(
      discovery, nats, grpc, _defines.serverId, metadata, std::make_shared<foundation::SimpleJsonProcessor>(),
      Settings(), [self = core::Ref<ServerDelegate>(this)] {
        if (self) self->InitializeGameServer();
      });
  if (_clusterInterface->Initialize())
    throw core::InvalidOperation(
        "can't join the cluster of etcd at " + cluster::WithoutCredentials(_defines.etcdAddr) +
        (_defines.useGRPC ? "" : " and NATS at " + cluster::WithoutCredentials(_defines.natsAddr)) +
        ": the log's last line says why");
  logging::Information("Waits for a back end of the stack {stack}", {_defines.stack});
  _configClient = core::Make<server::ServerMetagameConfigClient>(_clusterInterface,
                                                                 metagame::DownloadableConfigs::Load());
}

// Called when a back end of this server's stack has been found.
void ServerDelegate::InitializeGameServer() {
  const core::Ref<ServerDelegate> self(this);
  const auto loaded = [self](const Configs& configs) {
    if (self) self->OnConfigurationLoaded(configs);
  };
  const auto failed = [self](const std::string& errorCode) {
    if (self) self->Fail("Failed to get metagame configs from metagame server: " + errorCode);
  };
  _configClient->GetMetagameConfigs(loaded, failed);
}

void ServerDelegate::OnConfigurationLoaded(const Configs& configs) {
  _configsUpToDate = true;
  _remoteClient =
      server::GameplayMatchRemote::Create(_clusterInterface, configs, core::Folders::Data() / "results");
  CreateRouter(_remoteClient, configs);
  if (!server::GameplayMatchRemote::StartListening(_remoteClient, _router))
    return Fail("The back end's calls can't be taken");
  RegisterIntoConduvo();
  logging::Information("Takes matches of the stack {stack}", {_defines.stack});
  UpdateMetagameConfigAsync().Forget();
  const auto update = [self = core::Ref<ServerDelegate>(this)] {
    if (self) self->UpdateMetagameConfig();
  };
  _clusterInterface->FoundFurtherServer = update;  // a restarted back end may have other documents
  _remoteClient->NeedsMetagameConfig = update;
}

void ServerDelegate::RegisterIntoConduvo() {
  const server::GameplayConduvoClient::Settings settings{
      .Url = _defines.conduvoUrl,
      .ServerId = _defines.serverId,
      .Region = _defines.region,
      .MaxNumberOfMatches = _defines.maxNumberOfMatches,
      .PercentageUsage = _defines.percentageUsage,
      .UpdateInterval = _defines.conduvoUpdateInterval,
  };
  // While the metagame's configurations may be outdated, status reports call all rooms occupied.
  const auto activeMatches = [this] {
    return _configsUpToDate ? _mapState->GetMapState() : _mapState->GetOccupiedMapState();
  };
  _conduvoClient =
      core::Make<server::GameplayConduvoClient>(settings, _router, activeMatches, core::Application::Quit);
  _conduvoClient->OnTerminating = [router = _router] { router->Close(); };
  _mapState->OnStart.Add<&ServerDelegate::ForceUpdateConduvo>(this);
  _mapState->OnFinish.Add<&ServerDelegate::ForceUpdateConduvo>(this);
  _conduvoClient->SendStatus();
}

core::Task<> ServerDelegate::RegisterIntoMatchmaker() {
  const server::MatchmakerClient matchmaker(_defines.matchmakerUrl);
  const int32_t status = co_await matchmaker.RegisterIntoMatchmaker(
      _defines.region, _defines.maxNumberOfMatches, Host(), Port());
  if (status != 200) logging::Error("Server: error when registering into matchmaker: {code}", {status});
}

void ServerDelegate::ForceUpdateConduvo() {
  _conduvoClient->UpdateAndForceSendStatus(_mapState->GetMapState());
}

// A server that can't take matches must not look as if it could.
void ServerDelegate::Fail(const std::string& reason) {
  logging::Fatal("{reason}", {reason});
  _exitCode = 1;
  core::Application::Quit();
}

// Matches

void ServerDelegate::CreateRouter(std::shared_ptr<server::IGameplayMatchRemote> remote,
                                  const Configs& configs) {
  const server::GameplayMatchRouter::Settings settings{
      .Region = _defines.region,
      .Address = _clusterInterface ? Host() + ":" + std::to_string(Port()) : "",
      .Times = {.ConsumableOfferDelay = static_cast<float>(_defines.consumableOfferDelay),
                .ConsumableOfferTolerance = static_cast<float>(_defines.consumableOfferTolerance),
                .MatchStartTimeout = _defines.matchStartTimeout,
                .MatchAbortTimeout = _defines.matchAbortTimeout,
                .MatchAutoForfeitTimeout = _defines.matchAutoForfeitTimeout},
      .MinigameDisconnectedTimeout = _defines.bullseyeMatchDisconnectedTimeout,
      .InputConfig = {.FloatImprecisionThreshold = _defines.floatImprecisionThreshold,
                      .ExtraAllowedTicks = _defines.extraAllowedTicks,
                      .RejectInputOnTickHackDetection = _defines.rejectInputOnTickHackDetection},
      .StuckMatches = {.StuckTimeThreshold = _defines.stuckTimeThreshold,
                       .TimeoutHealthThreshold = _defines.timeoutHealthThreshold},
      .ReplayCapture = {.Snapshots = _defines.captureReplaySnapshots,
                        .InputStates = _defines.captureReplayInputStates},
      .MaxSpectators = _defines.maxSpectators,
      .IsDevelopment = _changeMatch != nullptr,  // only developers change matches
      .ChangeMatch = _changeMatch,
  };
  const server::MatchEnvironment environment{_server, std::move(remote), _replays};
  _router = core::Make<server::GameplayMatchRouter>(environment, _content, configs, settings);
  _router->OnMatchCreated.Add<&server::GameplayMatchMapState::Start>(_mapState.get());
  _router->OnMatchDestroyed.Add<&server::GameplayMatchMapState::Finish>(_mapState.get());
  _logger.emplace(_simpleServer, _router, _defines.stack, _defines.serverId);
  _server->DisconnectAllClients();  // nobody has read what clients sent so far, so they must join again
}

void ServerDelegate::Update() {
  const double seconds = core::Time::UnscaledDelta();
  if (_router) {
    _router->Update(seconds);
    _logger->Update(seconds);
  }
  if (_conduvoClient) _conduvoClient->Update(seconds);
  foundation::MetricsReporters::ReportSummary("frame_time", _metricTags, seconds);
}

core::Task<> ServerDelegate::UpdateMetagameConfigAsync() {
  while (true) {
    co_await core::Delay(_defines.metagameConfigPoolingTime);
    try {
      UpdateMetagameConfig();
    } catch (const std::exception& error) {
      _configsUpToDate = false;
      logging::Error(error, "Failed to update configs async with exception: {error}", {error.what()});
    }
  }
}

void ServerDelegate::UpdateMetagameConfig() {
  const core::Ref<ServerDelegate> self(this);
  const auto loaded = [self](const Configs& configs) {
    if (!self) return;
    self->_remoteClient->UpdateMetagameConfig(configs);
    self->_router->UpdateMetagameConfig(configs);
    self->_configsUpToDate = true;
  };
  const auto failed = [self](const std::string&) {
    if (self) self->_configsUpToDate = true;  // the old configurations stay in use
  };
  _configClient->GetMetagameConfigs(loaded, failed);
}

void ServerDelegate::End() {
  using namespace std::chrono_literals;
  if (_router) {
    _router->Close();
    logging::Information("Ends with {matches} running matches", {_router->GetMatchesCount()});
    _router->CancelMatches();  // players leave at once and see why
  }
  if (_conduvoClient) {
    const core::Task<> told = _conduvoClient->ForceTerminatedStatus();
    WaitUntil([&] { return told.IsEnded(); }, 1s);
  }
  if (!WaitUntil([&] { return _replays->IsIdle(); }, 5s))
    logging::Warning("Some replays wait for this server's next start");
  _server->Stop();
  if (_clusterInterface) _clusterInterface->Destroy();  // its threads must not outlive what they use
}

}  // namespace app
