#pragma once

#include "metagame/inventory/metagame_bag_cache.h"
#include "net/metagame/metagame_async_client.h"

namespace metagame {

// What players do with the bags in their places. The cache shows it at once where players would wait.
class MetagameBagsClient {
 public:
  MetagameBagsClient(std::shared_ptr<net::IMetagameAsyncClientQueue> queue,
                     std::shared_ptr<MetagameBagCache> bags)
      : _queue(std::move(queue)), _bags(std::move(bags)) {}

  core::Task<> UnlockBag(int32_t index);
  core::Task<> AddBagToQueue(int32_t index);  // it opens after the one that opens now
  core::Task<> MarkBagNotNew(int32_t index);

  core::Task<> TryRefreshBags();
  bool WaitingForRefresh() const { return *_waitingForRefresh; }

 private:
  const std::shared_ptr<net::IMetagameAsyncClientQueue> _queue;
  const std::shared_ptr<MetagameBagCache> _bags;
  const std::shared_ptr<bool> _waitingForRefresh = std::make_shared<bool>(false);
};

}  // namespace metagame
