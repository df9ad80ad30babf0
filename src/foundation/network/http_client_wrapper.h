#pragma once

#include "engine/core/task.h"
#include "foundation/tasks/request_canceler.h"

namespace http {
struct Response;
}

namespace foundation {

// Downloads by number, so that a screen that closes can drop what it asked for. Answers never come inside the
// request.
class HttpClientWrapper final : public core::Object, public ICancelableClient {
 public:
  using Success = std::function<void(const std::string& bytes)>;
  using Failure = std::function<void(const std::string& error)>;

  // A timeout in seconds for all of it, 0 for none: who sends nothing for long isn't waited for anyway.
  int32_t Request(const std::string& url, Success success, Failure failure, int32_t timeout);
  void CancelRequest(int32_t index) override;       // neither callback will come
  size_t Count() const { return _pending.size(); }  // under way, also those that nobody wants any more

 private:
  struct Callbacks {
    Success success;
    Failure failure;
  };
  void Answer(int32_t index, const core::Task<http::Response>& request);

  std::map<int32_t, Callbacks> _pending;
  int32_t _counter = 0;
};

}  // namespace foundation
