/*
 * Counts down the time passed to Update and sends two gauges, tagged with stack and pod, whenever
 * it runs out. The countdown begins at zero, so the first update normally reports at once.
 */
#include "server/host/server_status_logger.h"

#include "foundation/metrics/metrics_reporters.h"
#include "match/netcode/messages/server.h"
#include "server/host/gameplay_match_remote_handler.h"

namespace server {

ServerStatusLogger::ServerStatusLogger(std::shared_ptr<match::IServer> server,
                                       std::shared_ptr<const IGameplayMatchRemoteHandler> matches,
                                       std::string stack, std::string podName)
    : _server(std::move(server)),
      _matches(std::move(matches)),
      _tags{{"stack", std::move(stack)}, {"pod_name", std::move(podName)}} {}

void ServerStatusLogger::Update(double seconds) {
  _untilNext -= seconds;
  if (_untilNext > 0) return;
  // Starts afresh instead of adding 10, so a single step of 25 seconds causes one report, not
  // several in a row.
  _untilNext = 10;
  using foundation::MetricsReporters;
  MetricsReporters::ReportGauge("vessa_connected_clients", _tags,
                                _server->ConnectionPool().ConnectionsCount());
  MetricsReporters::ReportGauge("running_matches", _tags, _matches->GetMatchesCount());
}

}  // namespace server
