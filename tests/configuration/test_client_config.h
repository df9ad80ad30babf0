/*
 * Gives tests a client configuration that counts as loaded from the start and whose values they
 * set directly.
 */
#pragma once

#include "configuration/client_config.h"

namespace configuration {

struct TestClientConfig final : IClientConfigProvider {
  const ClientConfig& Config() const override { return config; }
  bool IsLoaded() const override { return true; }
  ClientConfig config;
};

}  // namespace configuration
