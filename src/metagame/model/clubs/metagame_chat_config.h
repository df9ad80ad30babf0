#pragma once

namespace json {
class Value;
}

namespace metagame {

// Limits and switches of the clubs' chat.
struct MetagameChatConfig {
  bool Enabled = false;
  int32_t MessageMaxLength = 0;
  int32_t MessageStorageLimit = 0;  // how many messages are kept, and requested from the history
  bool ClientWordFilterEnabled = false, ClientUrlFilterEnabled = false;
  int32_t ReconnectionTimeoutInMs = 0;
  int32_t MaxReconnectionAttempts = 0;

  void UpdateConfig(const json::Value& data);
};

}  // namespace metagame
