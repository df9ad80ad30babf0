#pragma once

#include "engine/core/dispatch_queue.h"
#include "platform/api/i_platform_networking.h"

namespace platform {

// Records requests from the main thread, and answers each in the next frame with `Answer`.
class RecordingNetworking final : public IPlatformNetworking {
 public:
  NetworkResponse Answer{.RawData = "{}", .StatusCode = 200};
  bool ThrowsOnSend = false;
  std::vector<NetworkRequest> Requests;

 protected:
  void Send(NetworkRequest request, Target target, std::function<void()> done) override {
    if (ThrowsOnSend) throw core::Error("no network");
    Requests.push_back(std::move(request));
    core::DispatchQueue::Post([answer = Answer, target = std::move(target), done = std::move(done)] {
      *target.response = answer;
      if (!answer.Error) target.read();
      done();
    });
  }
};

}  // namespace platform
