#pragma once

#include "engine/core/task.h"
#include "net/metagame/request_lanes.h"

namespace net {

// How an awaited request ended. Failures are results, too; look at ErrorCode to tell them apart.
struct MetagameClientResponse {
  JsonObject Response;
  std::optional<std::string> ErrorCode, Error;
  bool Success() const { return !Error || Error->empty(); }
};

struct MetagamePushSubscriptionContent {
  JsonObject Content;
};

class AsyncRequestFailedException final : public core::Error {
 public:
  AsyncRequestFailedException(std::string route, std::string errorCode, JsonObject payload = {})
      : Error("Async request to " + route + " failed with code: " + errorCode),
        Route(std::move(route)),
        ErrorCode(std::move(errorCode)),
        Payload(std::move(payload)) {}
  std::string Route, ErrorCode;
  JsonObject Payload;
};

class MetagameClientResponseException final : public core::Error {
 public:
  explicit MetagameClientResponseException(MetagameClientErrorResponse response)
      : Error("The metagame refused a request: " + response.Code + " " + response.Msg),
        Response(std::move(response)) {}
  MetagameClientErrorResponse Response;
};

class IMetagameAsyncClient {
 public:
  virtual ~IMetagameAsyncClient() = default;
  virtual core::Task<MetagameClientResponse> RequestAsync(
      const std::string& route, const JsonObject& parameters,
      const MetagameClientQueueRequestOptions& options = {}) = 0;
};

class IMetagameAsyncSubscriber {
 public:
  virtual ~IMetagameAsyncSubscriber() = default;
  virtual core::Task<MetagamePushSubscriptionContent> SubscribeToPush(
      const std::string& route) = 0;                               // the next one
  virtual void UnsubscribeFromPush(const std::string& route) = 0;  // everybody; waits for it are cancelled
};

// Everything that feature clients may need, in one object.
class IMetagameAsyncClientQueue : public IMetagameClientQueue,
                                  public IMetagameAsyncClient,
                                  public IMetagameAsyncSubscriber {};

struct MetagameAsyncClientQueueFactory {
  static std::shared_ptr<IMetagameAsyncClientQueue> CreateMetagameAsyncClientQueue(
      std::shared_ptr<IMetagameClient> client, std::shared_ptr<IMetagameClientQueue> clientQueue);
};

}  // namespace net
