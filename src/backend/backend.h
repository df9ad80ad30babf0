#pragma once

#include "cluster/cluster_config.h"

namespace net {
class TlsContext;
}

namespace backend {

struct Options {
  std::filesystem::path data;     // players and controls
  bool waitsForDisk = false;      // before an answer: it holds then even if the power fails
  // For what operators have changed in controls.json and in the documents: ten times and once a second, else for each
  // request.
  bool looksSeldom = false;
  std::filesystem::path content;  // configuration documents
  std::filesystem::path bundles;  // the content whose bundles clients download; empty: none
  std::string host = "127.0.0.1";
  uint16_t port = 0;  // of the players' channel, 0 for a free one
  std::shared_ptr<net::TlsContext> tls;
  // Each for itself: whoever opens the players' channel to the world doesn't open the rest.
  struct Place {
    std::string host = "127.0.0.1";
    uint16_t port = 0;  // a free one
  };
  Place roomScheduler, objectStorage, time, country, metrics, platform, chat, chatHistory;
  bool hasChat = false;
  std::string storageAccessKey, storageSecretKey;
  std::string stack = "default";
  std::string serverId = "metagame";
  std::optional<cluster::SDConfig> discovery;  // with the next: the match servers' cluster
  cluster::NatsConfig nats;
  std::function<void(const std::string& line)> print;  // gets each call as a JSON line
};

struct Services;

// Stands in for all online services on one machine: players' clients connect to its channel, match servers
// find it in their cluster. Runs on the main thread's dispatch queue
// and Update.
class Backend {
 public:
  explicit Backend(Options options);
  ~Backend();

  void Update();  // several times a second

  uint16_t Port() const;
  uint16_t RoomSchedulerPort() const;
  uint16_t ObjectStoragePort() const;
  uint16_t MetricsPort() const;
  uint16_t CountryPort() const;
  uint16_t PlatformPort() const;
  Services& GetServices();

 private:
  class Implementation;
  std::unique_ptr<Implementation> _implementation;
};

}  // namespace backend
