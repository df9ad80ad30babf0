#include "net/udp_network_connection.h"

#include "foundation/metrics/metrics_reporters.h"

namespace net {

bool UdpNetworkConnection::Send(const match::Packet& packet) {
  const auto endpoint = _endpoint.lock();
  if (endpoint) endpoint->Send(_id, packet);
  return endpoint != nullptr;
}

void UdpNetworkConnection::Disconnect() {
  if (const auto endpoint = _endpoint.lock()) endpoint->Disconnect(_id);
}

void UdpNetworkConnection::ReportDisconnectedMetrics(const match::MatchTags::Tags& tags) {
  const auto count = [&](std::string_view key, int64_t value) {
    foundation::MetricsReporters::ReportCount(key, tags, static_cast<double>(value));
  };
  const int64_t sent = _traffic->PacketsSent, lost = _traffic->PacketsLost;
  count("game_match_bytes_received", _traffic->BytesReceived);
  count("game_match_bytes_sent", _traffic->BytesSent);
  count("game_match_packets_received", _traffic->PacketsReceived);
  count("game_match_packets_sent", sent);
  count("game_match_packet_loss", lost);
  const double percent = lost > 0 ? 100.0 * static_cast<double>(lost) / static_cast<double>(sent + lost) : 0;
  foundation::MetricsReporters::ReportSummary("game_match_packet_loss_percent", tags, percent);
}

}  // namespace net
