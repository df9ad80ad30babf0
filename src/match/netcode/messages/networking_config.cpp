/*
 * Applies a match's JSON settings on top of the current ones. Keys that are absent leave their
 * field as it was, and the channels, MaxConnections, ConfirmTimeout and JoinTimeout can't be set
 * this way.
 */
#include "match/netcode/messages/networking_config.h"

namespace match {

void NetworkingConfig::Override(const json::Value& protocolConfig) {
  const auto take = [&]<class T>(std::string_view key, T& field) {
    // The cast narrows to the field's own type: 300 for the 8-bit MaxConnectionAttempt becomes 44.
    if (const json::Value* value = protocolConfig.Find(key)) field = static_cast<T>(value->Int());
  };
  take("pingTimeout", PingTimeout);
  take("resendTimeout", ResendTimeout);
  take("ackDelay", AckDelay);
  take("allCostTimeout", AllCostTimeout);
  take("maxConnectionAttempt", MaxConnectionAttempt);
  take("maxCombinedReliableMessageSize", MaxCombinedReliableMessageSize);
  take("maxSentMessageQueueSize", MaxSentMessageQueueSize);
  take("minUpdateTimeout", MinUpdateTimeout);
  take("disconnectTimeout", DisconnectTimeout);
}

}  // namespace match
