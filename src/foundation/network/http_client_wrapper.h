#pragma once

#include "engine/core/task.h"
#include "foundation/tasks/request_canceler.h"

namespace http {
struct Response;
}

namespace foundation {

// Downloads with an index each, so that a closing screen can cancel its own. Callbacks never run inside
// Request.
class HttpClientWrapper final : public core::Object, public ICancelableClient {
 public:
  using Success = std::function<void(const std::string& bytes)>;
  using Failure = std::function<void(const std::string& error)>;

  // `timeout` limits the whole download, in seconds; 0: no limit. Servers that stay silent are given up on
  // anyway.
  int32_t Request(const std::string& url, Success success, Failure failure, int32_t timeout);
  void CancelRequest(int32_t index) override;       // neither callback will run
  size_t Count() const { return _pending.size(); }  // still running, including cancelled ones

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
