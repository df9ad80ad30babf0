#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

struct MetagamePushSubscriptionContent {
  JsonObject Content;
};

class IMetagameAsyncSubscriber {
 public:
  virtual ~IMetagameAsyncSubscriber() = default;
  // Returns the next push on the route.
  virtual core::Task<MetagamePushSubscriptionContent> SubscribeToPush(const std::string& route) = 0;
  virtual void UnsubscribeFromPush(const std::string& route) = 0;  // for all subscribers; cancels their tasks
};

// Everything that feature clients may need, in one object.
class IMetagameAsyncClientQueue : public IMetagameClientQueue, public IMetagameAsyncSubscriber {};

struct MetagameAsyncClientQueueFactory {
  static std::shared_ptr<IMetagameAsyncClientQueue> CreateMetagameAsyncClientQueue(
      std::shared_ptr<IMetagameClient> client, std::shared_ptr<IMetagameClientQueue> clientQueue);
};

}  // namespace net
