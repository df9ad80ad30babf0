#pragma once

#include "platform/api/chat.h"
#include "platform/api/i_platform_networking.h"

// What the clients of the chat's web services share.
namespace platform {

// Returns the service's URL: `custom`, which may lack a scheme, or the platform's `host` if `custom` is
// empty.
std::string ChatServiceUrl(const std::string& custom, const std::string& host);

// Makes a request to register, authorize or unauthorize one of the chat's users.
NetworkRequest ChatUserRequest(const std::string& baseUrl, const std::string& gameId,
                               const std::string& playerId, const std::string& operation,
                               const json::Value& body);

// Returns why the request failed: the network's message, or else the HTTP status.
std::string ReasonOf(const NetworkResponse& response);
bool HasFailed(const NetworkResponse& response);

// Cancelling the token cancels this task. A late answer is dropped.
template <class T>
core::Task<PlatformNetworkResponse<T>> SendChatRequest(IPlatformNetworking& networking,
                                                       NetworkRequest request,
                                                       const core::CancelToken& token) {
  core::CompletionSource<PlatformNetworkResponse<T>> source;
  source.CancelWith(token);
  const auto task = source.GetTask();
  networking.SendRequest<T>(std::move(request),
                            [source = std::move(source)](const auto& answer) { source.Complete(answer); });
  return task;
}

}  // namespace platform
