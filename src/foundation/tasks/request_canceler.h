#pragma once

namespace foundation {

class ICancelableClient {
 public:
  virtual ~ICancelableClient() = default;
  virtual void CancelRequest(int32_t requestIndex) = 0;  // one of this client's; no-op if it has ended
};

class CancelableRequest {
 public:
  CancelableRequest(std::weak_ptr<ICancelableClient> client, int32_t requestIndex)
      : _client(std::move(client)), _requestIndex(requestIndex) {}
  void Cancel() const {
    if (const auto client = _client.lock()) client->CancelRequest(_requestIndex);
  }

 private:
  std::weak_ptr<ICancelableClient> _client;
  int32_t _requestIndex;
};

// The requests that a screen has started with callbacks, to be cancelled when it closes. What its coroutines
// await is cancelled with the screen anyway.
class RequestCanceler {
 public:
  void Add(std::weak_ptr<ICancelableClient> client, int32_t requestIndex) {
    _requests.emplace_back(std::move(client), requestIndex);
  }
  void CancelRequests() const {
    const auto requests = _requests;  // a cancelled request's callback may start another
    for (const CancelableRequest& request : requests) request.Cancel();
  }

 private:
  std::vector<CancelableRequest> _requests;
};

}  // namespace foundation
