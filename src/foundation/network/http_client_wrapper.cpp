#include "foundation/network/http_client_wrapper.h"

#include "engine/core/dispatch_queue.h"
#include "engine/core/ref.h"
#include "foundation/network/download_helper.h"

namespace foundation {

int32_t HttpClientWrapper::Request(const std::string& url, Success success, Failure failure,
                                   int32_t timeout) {
  const int32_t index = ++_counter;
  _pending[index] = {std::move(success), std::move(failure)};
  http::Request request{url};
  request.timeout = timeout;
  request.patience = 30;
  // Posted, so that the caller knows the index before the answer comes.
  core::DispatchQueue::Post(
      [self = core::Ref<HttpClientWrapper>(this), index, answer = http::Send(std::move(request))] {
        if (self)
          answer.Then(self.Get(), [self, index](const auto& task) {
            task.IsCancelled() ? void(self->_pending.erase(index)) : self->Answer(index, task);
          });
      });
  return index;
}

void HttpClientWrapper::CancelRequest(int32_t index) {
  if (const auto entry = _pending.find(index); entry != _pending.end()) entry->second = {};
}

void HttpClientWrapper::Answer(int32_t index, const core::Task<http::Response>& request) {
  const auto entry = _pending.extract(index);
  if (entry.empty()) return;
  const auto& [success, failure] = entry.mapped();
  if (!DownloadHelper::IsError(request)) {
    if (success) success(request.Get().body);
  } else if (failure) {
    failure(FailureInfo::FromRequest(request).Message);
  }
}

}  // namespace foundation
