/*
 * Fetches, holds and changes the player's VIP status. The caller passes the result of
 * GetVisualsEnabled to the cache's UpdateCache, which parses it and notifies observers.
 */
#pragma once

#include "metagame/caches/metagame_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

struct VIPStatus {
  bool VisualsEnabled = false;  // whether the player wants to see VIP decorations
  bool IsVip = false;
};

struct VIPStatusParser {
  static metagame::VIPStatus Parse(const json::Value& data);
};

class MetagameVIPStatusCache final : public MetagameCache<MetagameVIPStatusCache> {
 public:
  // The type is qualified because this method's name hides it inside the class. The reference
  // shows later updates too, so copy it to keep a snapshot.
  const metagame::VIPStatus& VIPStatus() const { return _status; }
  void UpdateCache(const json::Value& data) {
    // If parsing throws, the old status stays and nobody is notified.
    _status = VIPStatusParser::Parse(data);
    NotifyObservers();
  }

 private:
  metagame::VIPStatus _status;
};

class MetagameVipStatusClient final {
 public:
  explicit MetagameVipStatusClient(std::shared_ptr<net::IMetagameClientQueue> queue)
      : _queue(std::move(queue)) {}

  core::Task<json::Value> GetVisualsEnabled() {  // returns data for the cache
    return _queue->RequestOffQueueAsync("metagame.playerVIPStatusHandler.getVIPVisualsEnabled");
  }
  // Doesn't touch the cache, which keeps its old value until the next UpdateCache.
  core::Task<> SetVisualsEnabled(bool enabled) {  // takes effect after a restart of the game
    return _queue
        ->RequestOffQueueAsync("metagame.playerVIPStatusHandler.setVIPVisualsEnabled",
                               json::Object({{"enabled", enabled}}))
        .WithoutValue();
  }

 private:
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
};

}  // namespace metagame
