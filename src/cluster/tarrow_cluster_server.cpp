/*
 * Connects a match server to the back end and sends its calls to metagame servers. The cluster
 * reports servers to OnServer, which accepts only metagame servers of the same stack and keeps
 * _validServers current through AddServer and RemoveServer; Call picks its target from that list.
 * The first accepted server releases the ready callback, later ones trigger FoundFurtherServer.
 * The list has no lock, so everything that touches it must run on the main thread.
 */
#include "cluster/tarrow_cluster_server.h"

#include <unistd.h>

#include "engine/core/log.h"
#include "engine/core/shared_random.h"
#include "engine/core/text.h"
#include "foundation/metrics/statsd_metrics_reporter.h"
#include "foundation/tasks/main_thread_dispatcher.h"

namespace cluster {

void IClusterServerInterface::LogFailure(const Route& route, const std::exception& error) {
  logging::Error(error, "Failed to RPC route: {route}. Error: {error}", {route.ToString(), error.what()});
}

// The initializer fills the rest of the array with zeros and the call may write at most 255 bytes,
// so the text stays terminated even when a long name is cut off.
static std::string HostName() {
  char name[256] = "localhost";
  gethostname(name, sizeof name - 1);
  return name;
}

// Only stores its arguments. Joining the cluster waits for Initialize, which leaves room to
// register remotes first. The type "game" differs from the "metagame" that OnServer looks for, so
// match servers never become targets of each other's calls.
TarrowClusterServer::TarrowClusterServer(SDConfig sdConfig, NatsConfig natsConfig, GrpcConfig grpcConfig,
                                         std::string serverId, const json::Value& metadata,
                                         std::shared_ptr<const foundation::IJsonProcessor> jsonProcessor,
                                         ClusterSettings settings, std::function<void()> ready)
    : _ready(std::move(ready)),
      _sdConfig(std::move(sdConfig)),
      _natsConfig(std::move(natsConfig)),
      _grpcConfig(std::move(grpcConfig)),
      _server{std::move(serverId), "game", json::Write(metadata), HostName(), false},
      _jsonProcessor(std::move(jsonProcessor)),
      _settings(std::move(settings)) {}

void ReportMetrics(const ClusterSettings& settings) {
  if (!settings.statsdEnabled) return;

  const std::string& address = settings.statsdAddr;
  const size_t colon = address.rfind(':');
  const auto port =
      colon == std::string::npos ? std::nullopt : core::ParseNumber<int32_t>(address.substr(colon + 1));
  if (!port) throw core::Argument("the statsd address " + address + " has no port");
  foundation::MetricsReporters::AddMetricReporter(std::make_shared<foundation::StatsdMetricsReporter>(
      address.substr(0, colon), *port, settings.statsdPrefix,
      foundation::IMetricsReporter::Tags{{"game", "rudara"},
                                         {"serverType", "game"},
                                         {"stack", settings.stack},
                                         {"connectionAPI", settings.connectionAPI}}));
}

// The function's try block covers the joining and the metrics alike, so a standard exception from
// either is logged and becomes true, meaning failure.
bool TarrowClusterServer::Initialize() try {
  // Capturing this relies on the order of the members: _cluster is declared last, so its
  // destructor terminates it while the list and callbacks used by the listener still exist.
  const auto listener = [this](ServiceDiscoveryAction action, const Server& server) {
    OnServer(action, server);
  };
  if (_settings.useGRPC)
    _cluster.Initialize(_grpcConfig, _sdConfig, _server, _settings.nativeLogLevel, listener);
  else
    _cluster.Initialize(_natsConfig, _sdConfig, _server, _settings.nativeLogLevel, listener);
  ReportMetrics(_settings);
  return false;
} catch (const std::exception& error) {
  logging::Error(error, "Failed to initialize tarrow server!");
  return true;
}

void TarrowClusterServer::OnServer(ServiceDiscoveryAction action, const Server& server) {
  // A server that names no stack counts as "default", which is also the default in
  // ClusterSettings, so two sides without a setting find each other.
  const json::Value metadata = _jsonProcessor->DeserializeObject(server.metadata);
  const json::Value* stack = metadata.Find("stack");
  if (server.type != "metagame" || (stack ? json::ToText(*stack) : "default") != _settings.stack) return;
  if (action == ServiceDiscoveryAction::ServerAdded)
    AddServer(server.id);
  else
    RemoveServer(server.id);
}

void TarrowClusterServer::AddServer(const std::string& serverId) {
  _validServers.push_back(serverId);
  // The exchange empties _ready, so it is dispatched only once. If all servers vanish and one
  // returns, that one goes to FoundFurtherServer.
  if (_ready)
    foundation::MainThreadDispatcher::Dispatch(std::exchange(_ready, nullptr));
  else if (FoundFurtherServer)
    foundation::MainThreadDispatcher::Dispatch(FoundFurtherServer);
}

void TarrowClusterServer::RemoveServer(const std::string& serverId) {
  // The id may be unknown here, in which case nothing happens.
  const auto known = std::ranges::find(_validServers, serverId);
  if (known != _validServers.end()) _validServers.erase(known);
}

core::Task<std::string> TarrowClusterServer::Call(const Route& route, std::string args) {
  // Thrown inside the coroutine, so Finish receives it when it awaits the task and passes it to
  // the failure callback.
  if (_validServers.empty()) throw TarrowRouteNotFoundException("no metagame server is known");
  // The result is used as an index, so this relies on Range excluding its upper bound: with three
  // servers it must be 0, 1 or 2.
  const int32_t chosen = core::SharedRandom::Range(0, static_cast<int32_t>(_validServers.size()));
  const std::string& target = _validServers[chosen];
  // The id is passed by value, so the list may change during the wait without affecting this call.
  const std::string answer = co_await _cluster.Call(target, route, std::move(args));
  co_return answer;
}

}  // namespace cluster
