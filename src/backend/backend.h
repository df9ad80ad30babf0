#pragma once

#include "cluster/cluster_config.h"

namespace net {
class TlsContext;
}

namespace backend {

struct Options {
  std::filesystem::path data;  // folder of players, chat, controls.json and so on
  bool waitsForDisk = false;   // answers wait until changes are on the disk: they survive a power failure
  // Limits how often edited files are looked for: ten times a second for controls.json, once a second for
  // documents. Otherwise that happens at every request.
  bool checksRarely = false;
  std::filesystem::path content;  // configuration documents
  std::filesystem::path bundles;  // the content whose bundles clients download; empty: none
  std::string host = "127.0.0.1";
  uint16_t port = 0;  // of the players' channel, 0 for a free one
  std::shared_ptr<net::TlsContext> tls;
  // Each service has its own address: opening the players' channel to the world doesn't open the rest.
  struct Place {
    std::string host = "127.0.0.1";
    uint16_t port = 0;  // 0 picks a free one
  };
  Place roomScheduler, objectStorage, time, country, metrics, platform, chat, chatHistory;
  bool hasChat = false;
  bool isForThisMachine = false;  // only games of this machine are served: see Controls::AllowsStandInLogins
  std::string storageAccessKey, storageSecretKey;  // empty: the back end uses its own (StorageKey)
  std::string stack = "default";
  std::string serverId = "metagame";
  std::optional<cluster::SDConfig> discovery;  // match servers' cluster, called through `nats`; null: none
  cluster::NatsConfig nats;
  std::function<void(const std::string& line)> print;  // gets each call as a JSON line
};

struct Services;

// Stands in for all online services on one machine: players' clients connect to its channel, match servers
// find it in their cluster. Runs on the main thread, in its dispatch queue and in Update.
class Backend {
 public:
  explicit Backend(Options options);
  ~Backend();

  void Update();  // call several times a second

  uint16_t Port() const;
  uint16_t RoomSchedulerPort() const;
  uint16_t ObjectStoragePort() const;
  uint16_t MetricsPort() const;
  uint16_t TimePort() const;
  uint16_t CountryPort() const;
  uint16_t PlatformPort() const;
  Services& GetServices();

 private:
  class Implementation;
  std::unique_ptr<Implementation> _implementation;
};

}  // namespace backend
