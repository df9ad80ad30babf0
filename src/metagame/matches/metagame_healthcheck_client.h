/*
 * Sends an empty request to the metagame and runs the caller's function when an answer comes,
 * whatever the answer holds.
 */
#pragma once

#include "match/netcode/client/healthcheck_client.h"
#include "net/metagame/i_metagame_client.h"

namespace metagame {

// Asks whether the metagame still answers.
class MetagameHealthcheckClient final : public match::IHealthcheckClient, public core::Object {
 public:
  explicit MetagameHealthcheckClient(std::shared_ptr<net::IMetagameClient> client)
      : _client(std::move(client)) {}

  void SendHealthCheck(std::function<void()> response) override {
    // No handler is passed for a failure, so the caller notices one only because `response` is not
    // called.
    _client->Request(
        "connector.healthCheckHandler.healthCheck", json::Object(),
        [response = std::move(response)](const json::Value&) { response(); }, nullptr);
  }

 private:
  const std::shared_ptr<net::IMetagameClient> _client;
};

}  // namespace metagame
