/*
 * Offers two request senders: one built on RequestLanes, and one that hands each request to the
 * client at once. Besides the client, the second keeps only a counter and a set of cancelled
 * indexes.
 */
#pragma once

#include "net/metagame/request_lanes.h"

namespace net {

// The queue through which feature clients send requests to the metagame.
class MetagameClientQueue final : public RequestLanes {
 public:
  // The base takes its copy before the member moves the pointer, because bases are initialised
  // first.
  explicit MetagameClientQueue(std::shared_ptr<IMetagameClient> client)
      : RequestLanes(client), _client(std::move(client)) {}
  ~MetagameClientQueue() override;
  const std::shared_ptr<IMetagameClient>& GetClient() const { return _client; }

 private:
  std::shared_ptr<IMetagameClient> _client;
};

// Sends all requests at once, for the first load. Without retries and error strategies.
class InitilizationMetagameClient final : public IMetagameClientQueue {
 public:
  explicit InitilizationMetagameClient(std::shared_ptr<IMetagameClient> client)
      : _client(std::move(client)) {}

  using IMetagameClientQueue::Request;
  using IMetagameClientQueue::RequestOffQueue;
  int32_t Request(const std::string& route, const Options& options, const JsonObject& parameters,
                  SuccessCallback success, FailureCallback failure) override;
  int32_t RequestOffQueue(const std::string& route, const Options& options, const JsonObject& parameters,
                          SuccessCallback success, FailureCallback failure) override {
    return Request(route, options, parameters, std::move(success), std::move(failure));
  }
  // Doesn't recall the request; its answer is dropped when it comes.
  void CancelRequest(int32_t index) override { _cancelledRequests->insert(index); }

 private:
  std::shared_ptr<IMetagameClient> _client;
  // Shared with the callbacks, which may run after this object is gone.
  std::shared_ptr<std::set<int32_t>> _cancelledRequests = std::make_shared<std::set<int32_t>>();
  int32_t _requestCounter = 0;
};

}  // namespace net
