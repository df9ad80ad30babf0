/*
 * Passes the calls for one player on to the endpoint that all players share. Each call locks the
 * weak pointer for its own duration, so the endpoint can't vanish halfway, and does nothing if it
 * is already gone.
 */
#include "net/udp_network_connection.h"

#include "foundation/metrics/metrics_reporters.h"

namespace net {

// True means that the endpoint has taken the packet, not that it has arrived.
bool UdpNetworkConnection::Send(const match::Packet& packet) {
  const auto endpoint = _endpoint.lock();
  if (endpoint) endpoint->Send(_id, packet);
  return endpoint != nullptr;
}

void UdpNetworkConnection::Disconnect() {
  if (const auto endpoint = _endpoint.lock()) endpoint->Disconnect(_id);
}

void UdpNetworkConnection::SetInMatch(bool isInMatch) {
  if (const auto endpoint = _endpoint.lock()) endpoint->SetInMatch(_id, isInMatch);
}

// Needs no endpoint, so the totals can still be reported after the server has stopped.
void UdpNetworkConnection::ReportDisconnectedMetrics(const match::MatchTags::Tags& tags) {
  const auto count = [&](std::string_view key, int64_t value) {
    foundation::MetricsReporters::ReportCount(key, tags, static_cast<double>(value));
  };
  count("game_match_bytes_received", _traffic->BytesReceived);
  count("game_match_bytes_sent", _traffic->BytesSent);
  count("game_match_packets_received", _traffic->PacketsReceived);
  count("game_match_packets_sent", _traffic->PacketsSent);
  count("game_match_packet_loss", _traffic->PacketsLost);
  foundation::MetricsReporters::ReportSummary("game_match_packet_loss_percent", tags,
                                              _traffic->LossPercent());
}

}  // namespace net
