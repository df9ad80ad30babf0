#include "foundation/http_client_wrapper.h"

#include "engine/http/http_client.h"

namespace foundation {

int32_t HttpClientWrapper::Request(const std::string& url, Success success, Failure failure,
                                   int32_t timeout) {
  const int32_t index = ++_counter;
  _pending[index] = {std::move(success), std::move(failure)};
  http::Request request{url};
  request.timeout = timeout;
  http::Send(std::move(request)).Then(this, [this, index](const core::Task<http::Response>& task) {
    const auto entry = _pending.extract(index);
    if (entry.empty() || task.IsCancelled()) return;
    const http::Response& response = task.Get();
    const auto& [success, failure] = entry.mapped();
    if (response.IsSuccess()) {
      if (success) success(response.body);
    } else if (failure) {
      failure(response.HasAnswer() ? "HTTP " + std::to_string(response.status) : response.error);
    }
  });
  return index;
}

}  // namespace foundation
