#pragma once

#include "metagame/clubs/cheer_up_bags.h"
#include "metagame/inventory/metagame_bag_cache.h"
#include "net/metagame/request_lanes.h"

namespace metagame {

// Members of a club cheer each other's bags on. The caches follow, also what the others do.
class MetagameCheerUpBagClient {
 public:
  MetagameCheerUpBagClient(std::shared_ptr<net::IMetagameClient> client,
                           std::shared_ptr<net::IMetagameClientQueue> queue,
                           std::shared_ptr<MetagameCheerUpBagCache> cheerUpCache,
                           std::shared_ptr<MetagameBagCache> bagCache,
                           std::shared_ptr<IMetagamePlayerCache> playerCache);
  ~MetagameCheerUpBagClient();

  core::Task<> GetCheerUpRequests();
  core::Task<std::string> CreateCheerUpRequest(int32_t slot);  // ends with its id, for the chat
  // These end with the coins that they have brought the player.
  core::Task<int32_t> SendCheerUp(std::string requestId);
  core::Task<int32_t> SendCheerUpToAll();

 private:
  const std::shared_ptr<net::IMetagameClient> _client;
  const std::shared_ptr<net::IMetagameClientQueue> _queue;
  const std::shared_ptr<MetagameCheerUpBagCache> _cheerUpCache;
  const std::shared_ptr<IMetagamePlayerCache> _playerCache;
};

}  // namespace metagame
