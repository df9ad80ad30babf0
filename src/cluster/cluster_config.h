#pragma once

#include "engine/core/enumeration.h"

namespace cluster {

// What the cluster knows of one of its servers.
struct Server {
  std::string id;
  std::string type;             // "game" for match servers, "metagame" for the back end
  std::string metadata = "{}";  // a JSON object
  std::string hostname;
  bool frontend = false;

  friend bool operator==(const Server&, const Server&) = default;
};

// Service discovery: where the servers find each other.
struct SDConfig {
  std::string endpoints;  // of etcd, separated by commas
  std::string etcdPrefix = "rudara/";
  std::vector<std::string> serverTypeFilters;  // the types of interest, none for all
  int32_t heartbeatTTLSec = 30;                // a server that falls silent is forgotten after that long
  bool logHeartbeat = false;
  bool logServerSync = false;
  bool logServerDetails = false;
  int32_t syncServersIntervalSec = 60;
  int32_t maxNumberOfRetries = 2;  // of joining
  int32_t retryDelayMilliseconds = 100;
  int32_t initializationTimeoutSec = 10;
};

struct GrpcConfig {
  std::string host;     // under which other servers reach this one
  int32_t port = 3434;  // 0 for a free one
  int32_t serverShutdownDeadlineMs = 10000;
  int32_t serverMaxNumberOfRpcs = INT32_MAX;
  int32_t clientRpcTimeoutMs = 5000;
};

struct NatsConfig {
  std::string endpoint;
  int64_t connectionTimeoutMs = 1000;
  int32_t requestTimeoutMs = 5000;
  int32_t serverShutdownDeadlineMs = 10000;   // for calls under way when the server ends
  int32_t serverMaxNumberOfRpcs = INT32_MAX;  // served at once; others wait
  int32_t maxPendingMessages = 100;           // calls received and not yet looked at; more are dropped
  int32_t maxReconnectionAttempts = 3;  // in quick succession, then one a second until the broker is back
  int32_t reconnectBufSize = 8 << 20;   // bytes that wait to be sent until the broker is back
  int64_t reconnectWaitInMs = 100;
  int64_t reconnectJitterInMs = 50;
  int64_t pingIntervalInMs = 1000;
  int32_t maxPingsOut = 2;
  int32_t flushTimeoutMs = 1000;
};

// Addresses of brokers may hold a user's name and password, which belong in no log.
std::string WithoutCredentials(std::string addresses);

ENUM(NativeLogLevel, int32_t, Debug, Info, Warn, Error, Critical)

}  // namespace cluster
