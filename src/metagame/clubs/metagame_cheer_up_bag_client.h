#pragma once

#include "metagame/clubs/cheer_up_bags.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Members of a club can make each other's bags open sooner. This client also keeps the caches up to date with
// what other members do.
class MetagameCheerUpBagClient {
 public:
  MetagameCheerUpBagClient(std::shared_ptr<net::IMetagameClient> client,
                           std::shared_ptr<net::IMetagameClientQueue> queue,
                           std::shared_ptr<MetagameCheerUpBagCache> cheerUpCache,
                           std::shared_ptr<MetagameBagCache> bagCache,
                           std::shared_ptr<IMetagamePlayerCache> playerCache);
  ~MetagameCheerUpBagClient();

  core::Task<> GetCheerUpRequests();
  core::Task<std::string> CreateCheerUpRequest(int32_t slot);  // returns the request's id, for the chat
  // These return the coins that the player gets for cheering.
  core::Task<int32_t> SendCheerUp(std::string requestId);
  core::Task<int32_t> SendCheerUpToAll();

 private:
  const std::shared_ptr<net::IMetagameClient> _client;
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameCheerUpBagCache> _cheerUpCache;
  const std::shared_ptr<IMetagamePlayerCache> _playerCache;
};

}  // namespace metagame
