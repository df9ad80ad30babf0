/*
 * Runs downloads under increasing indexes and keeps their callbacks in a map until they end.
 * Request stores the callbacks and sends, CancelRequest empties them, and Answer removes the entry
 * and calls one of them at most.
 */
#include "foundation/network/http_client_wrapper.h"

#include "foundation/network/download_helper.h"

namespace foundation {

// 16 MiB, or 16,777,216 bytes.
static constexpr size_t kMaxBytes = 16 << 20;

int32_t HttpClientWrapper::Request(const std::string& url, Success success, Failure failure,
                                   int32_t timeout) {
  const int32_t index = ++_counter;
  _pending[index] = {std::move(success), std::move(failure)};
  http::Request request{.url = url, .timeout = double(timeout), .patience = 30, .maxBytes = kMaxBytes};
  http::Send(std::move(request)).Then(this, [this, index](const core::Task<http::Response>& task) {
    task.IsCancelled() ? void(_pending.erase(index)) : Answer(index, task);
  });
  return index;
}

void HttpClientWrapper::CancelRequest(int32_t index) {
  // The entry stays until the download ends, so Count still includes it.
  if (const auto entry = _pending.find(index); entry != _pending.end()) entry->second = {};
}

void HttpClientWrapper::Answer(int32_t index, const core::Task<http::Response>& request) {
  // Taken out before the callbacks run, so they may change the map.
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
