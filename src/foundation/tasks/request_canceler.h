#pragma once

#include "engine/core/ref.h"

namespace foundation {

class ICancelableClient {
 public:
  virtual ~ICancelableClient() = default;
  virtual void CancelRequest(
      int32_t requestIndex) = 0;  // one that this client started; nothing if it has ended
};

class CancelableRequest {
 public:
  CancelableRequest(core::Ref<ICancelableClient> client, int32_t requestIndex)
      : _client(client), _requestIndex(requestIndex) {}
  void Cancel() const {
    if (auto* client = _client.Get()) client->CancelRequest(_requestIndex);
  }

 private:
  core::Ref<ICancelableClient> _client;
  int32_t _requestIndex;
};

// Every request that a screen started, to cancel when it closes.
class RequestCanceler {
 public:
  void Add(core::Ref<ICancelableClient> client, int32_t requestIndex) {
    _requests.emplace_back(client, requestIndex);
  }
  void CancelRequests() const {
    const auto requests = _requests;  // what a cancelled request calls may start another
    for (const CancelableRequest& request : requests) request.Cancel();
  }

 private:
  std::vector<CancelableRequest> _requests;
};

}  // namespace foundation
