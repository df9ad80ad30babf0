#include "net/udp_connection_pool.h"

#include "foundation/metrics/metrics_reporters.h"
#include "platform/modules/enrichers.h"

namespace net {

UdpConnectionPool::ConnectionPtr UdpConnectionPool::FindConnection(int32_t connectionId) {
  if (connectionId < 0) return _makeBotConnection(connectionId);
  if (auto connection = Get(connectionId)) return connection;

  const match::MatchTags tags = _getTags ? _getTags(connectionId) : match::MatchTags();
  const platform::FieldEnricher enricher(tags.LoggingTags);
  const logging::Scope scope(enricher);
  logging::Warning("Connection with id {connectionId} not found, returning null connection", {connectionId});
  foundation::MetricsReporters::ReportCount("connection_not_found", tags.MetricTags, 1);
  return std::make_shared<match::NullNetworkConnection>();
}

std::vector<UdpConnectionPool::ConnectionPtr> UdpConnectionPool::Connections() const {
  std::vector<ConnectionPtr> all;
  for (const auto& [id, connection] : _connections) all.push_back(connection);
  return all;
}

UdpConnectionPool::ConnectionPtr UdpConnectionPool::Remove(int32_t connectionId) {
  auto node = _connections.extract(connectionId);
  return node ? std::move(node.mapped()) : nullptr;
}

UdpConnectionPool::ConnectionPtr UdpConnectionPool::Get(int32_t connectionId) const {
  const auto found = _connections.find(connectionId);
  return found == _connections.end() ? nullptr : found->second;
}

}  // namespace net
