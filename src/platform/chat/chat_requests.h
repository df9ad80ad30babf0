#pragma once

#include "platform/api/chat.h"
#include "platform/api/i_platform_networking.h"

// What the clients of the chat's web services share.
namespace platform {

// Where the service is: at the address that the game chose, which may lack a scheme, or at the platform's host.
std::string ChatServiceUrl(const std::string& custom, const std::string& host);

// Asks the service that knows the chat's users to register, authorize or unauthorize one.
NetworkRequest ChatUserRequest(const std::string& baseUrl, const std::string& gameId,
                               const std::string& playerId, const std::string& operation,
                               const json::Value& body);

// Why the request failed: what the network says, or the status.
std::string ReasonOf(const NetworkResponse& response);
bool HasFailed(const NetworkResponse& response);

// Ends as cancelled with the token; the late answer is dropped.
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
