/*
 * Keeps a short list of events and posts them, one request each. A post that fails puts its event
 * back through Add with a higher attempt count, so that it can go out again at the next
 * SendRequest.
 */
#include "net/metrics/http_request_controller.h"

#include "engine/core/log.h"
#include "engine/http/http_client.h"
#include "foundation/security/crypto.h"

namespace net {

void HttpRequestController::Add(json::Value event, int32_t attempts) {
  constexpr int32_t kAttempts = 4;
  constexpr size_t kMaxWaiting = 10;
  // Counts failed posts from 0, so an event is posted at most four times before it is dropped.
  if (attempts >= kAttempts) return;
  if (_waiting.size() >= kMaxWaiting) _waiting.pop_front();
  _waiting.push_back({std::move(event), attempts});
}

void HttpRequestController::SendRequest(const std::string& url, const std::string& login,
                                        const std::string& password) {
  // Emptied first, so that events put back by failures wait for the next call rather than joining
  // this loop.
  for (const auto& [event, attempts] : std::exchange(_waiting, {})) {
    http::Request request{
        url, "POST", {{"Content-Type", "application/json; charset=UTF-8"}}, json::Write(event)};
    if (!login.empty() && !password.empty())
      request.headers.emplace_back("Authorization", "Basic " + foundation::ToBase64(login + ":" + password));
    http::Send(std::move(request))
        .Then([self = shared_from_this(), event, attempts](const core::Task<http::Response>& task) {
          if (task.IsCancelled()) return;
          const http::Response& response = task.Get();
          if (response.IsSuccess() || response.status == 304) return;
          logging::Warning("NetMetrics: {status}: {reason}",
                           {response.status, response.HasAnswer() ? response.body : response.error});
          self->Add(event, attempts + 1);
        });
  }
}

}  // namespace net
