/*
 * Sends each request straight to the client, with callbacks that stay silent if it was cancelled
 * by index or through its options.
 */
#include "net/metagame/metagame_client_queue.h"

namespace net {

int32_t InitilizationMetagameClient::Request(const std::string& route, const Options& options,
                                             const JsonObject& parameters, SuccessCallback success,
                                             FailureCallback failure) {
  const int32_t index = ++_requestCounter;
  const auto unlessCancelled = [index, cancelled = _cancelledRequests,
                                cancel = options.Cancel](auto callback) {
    return [=](const auto& answer) {
      // Erasing both checks for a cancellation and forgets it. It stands first because && stops
      // early, so it runs for every answer.
      if (cancelled->erase(index) == 0 && !cancel.IsCancelled() && callback) callback(answer);
    };
  };
  _client->Request(route, parameters, options.Timeout.value_or(-1), unlessCancelled(std::move(success)),
                   unlessCancelled(std::move(failure)));
  return index;
}

MetagameClientQueue::~MetagameClientQueue() = default;

}  // namespace net
