#pragma once

#include "engine/core/dispatch_queue.h"
#include "platform/api/platform_networking.h"

namespace platform {

// Keeps all requests, and answers each at the next frame with `Answer`.
class RecordingNetworking final : public IPlatformNetworking {
 public:
  NetworkResponse Answer{.RawData = "{}", .StatusCode = 200};
  std::atomic<bool> ThrowsOnSend = false;

  std::vector<NetworkRequest> Requests() const {
    const std::lock_guard lock(_mutex);
    return _requests;
  }

 protected:
  void Send(NetworkRequest request, Target target, std::function<void()> done) override {
    if (ThrowsOnSend) throw core::Error("no network");
    const std::lock_guard lock(_mutex);
    _requests.push_back(std::move(request));
    core::DispatchQueue::Post([answer = Answer, target = std::move(target), done = std::move(done)] {
      *target.response = answer;
      if (!answer.Error) target.read();
      done();
    });
  }

 private:
  mutable std::mutex _mutex;
  std::vector<NetworkRequest> _requests;
};

}  // namespace platform
