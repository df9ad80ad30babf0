/*
 * Joins a request queue and a push subscriber in one object. Requests and their cancellation go to
 * the queue, while push subscriptions go directly to the client and don't pass through the queue.
 * The factory hides the class behind its interface.
 */
#include "net/metagame/metagame_async_client.h"

namespace net {

namespace {

class MetagameAsyncClientQueueDelegatingAll final : public IMetagameAsyncClientQueue {
 public:
  MetagameAsyncClientQueueDelegatingAll(std::shared_ptr<IMetagameClient> client,
                                        std::shared_ptr<IMetagameClientQueue> clientQueue)
      : _client(std::move(client)), _clientQueue(std::move(clientQueue)) {}

  int32_t Request(const std::string& route, const Options& options, const JsonObject& parameters,
                  SuccessCallback success, FailureCallback failure) override {
    return _clientQueue->Request(route, options, parameters, std::move(success), std::move(failure));
  }
  int32_t RequestOffQueue(const std::string& route, const Options& options, const JsonObject& parameters,
                          SuccessCallback success, FailureCallback failure) override {
    return _clientQueue->RequestOffQueue(route, options, parameters, std::move(success), std::move(failure));
  }
  // Both request methods take their indexes from the same queue, so either kind can be cancelled
  // here.
  void CancelRequest(int32_t index) override { _clientQueue->CancelRequest(index); }

  core::Task<MetagamePushSubscriptionContent> SubscribeToPush(const std::string& route) override {
    core::CompletionSource<MetagamePushSubscriptionContent> source;
    // Taken before the source is moved into the callback, which from then on completes the task.
    auto task = source.GetTask();
    _client->Subscribe(
        route, [source = std::move(source)](const JsonObject& content) { source.Complete({content}); });
    return task;
  }
  // Removes the route's subscribers on the client, including those that subscribed without this
  // object.
  void UnsubscribeFromPush(const std::string& route) override { _client->Unsubscribe(route); }

 private:
  std::shared_ptr<IMetagameClient> _client;
  std::shared_ptr<IMetagameClientQueue> _clientQueue;
};

}  // namespace

std::shared_ptr<IMetagameAsyncClientQueue> MetagameAsyncClientQueueFactory::CreateMetagameAsyncClientQueue(
    std::shared_ptr<IMetagameClient> client, std::shared_ptr<IMetagameClientQueue> clientQueue) {
  return std::make_shared<MetagameAsyncClientQueueDelegatingAll>(std::move(client), std::move(clientQueue));
}

}  // namespace net
