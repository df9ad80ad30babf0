#pragma once

#include "engine/core/json.h"

namespace match {

enum class ChannelType : int32_t { ReliableSequenced, Unreliable };

// Settings of a match transport, times in milliseconds. Those marked as carried travel in the match's data,
// but our transports don't use them: every message goes reliably and in order.
struct NetworkingConfig {
  std::vector<ChannelType> Channels = {ChannelType::ReliableSequenced, ChannelType::Unreliable};  // carried
  uint32_t PingTimeout = 500;
  uint32_t ResendTimeout = 100;  // carried
  uint32_t AckDelay = 33;        // carried
  uint32_t AllCostTimeout = 20;  // carried
  uint8_t MaxConnectionAttempt = 10;
  uint16_t MaxCombinedReliableMessageSize = 100;  // carried
  uint16_t MaxSentMessageQueueSize = 128;         // carried
  uint32_t MinUpdateTimeout = 10;
  uint32_t DisconnectTimeout = 4000;
  int32_t MaxConnections = 32;     // to a server; only connections in a match count
  uint32_t ConfirmTimeout = 5000;  // for clients to confirm a connection; distant ones may lose packets
  uint32_t JoinTimeout = 15'000;   // until a server closes a connection that is in no match

  // Applies the settings of the match's `protocolConfig`. Throws core::InvalidCast for a value that isn't a
  // whole number; one that is too large loses its upper bits.
  void Override(const json::Value& protocolConfig);
};

}  // namespace match
