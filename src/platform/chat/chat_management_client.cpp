/*
 * Sends a player's registration and room permissions to the chat's authorization service and turns
 * what comes back into a Result. The three public methods differ just in their words and JSON
 * body; Ask does the work they share, from choosing the host to logging the outcome. Failures,
 * cancellation included, reach the caller as a ChatException inside the Result, with the
 * operation's name among its details.
 */
#include "platform/chat/chat_management_client.h"

#include "foundation/security/crypto.h"
#include "platform/chat/chat_requests.h"
#include "platform/http/platform_service_hosts.h"

namespace platform {

// The words for an operation in its route and in messages.
struct ChatManagementClient::Operation {
  // `done` carries its own preposition, since a room count may follow it: "authorized for" with
  // two rooms logs "successfully authorized for 2 room(s)".
  const char *name, *route, *done, *doing, *noun;
};

// The project id is copied and `identification` itself isn't kept, so it needn't outlive the
// constructor, and a later change to it has no effect here.
ChatManagementClient::ChatManagementClient(ChatManagementOptions options,
                                           std::shared_ptr<IPlatformNetworking> networking,
                                           const Identification& identification,
                                           std::shared_ptr<IPlatformLogger> logger)
    : _options(std::move(options)),
      _networking(std::move(networking)),
      _logger(std::move(logger)),
      _gameId(identification.ProjectId) {
  _logger->WithPrefix("[Chat Metagame]");
}

core::Task<Result<>> ChatManagementClient::Register(std::string playerId, std::string password,
                                                    core::CancelToken token) {
  // Must be static: Ask is a coroutine that holds a reference to it, and this method returns while
  // Ask may still be waiting. An ordinary local would be gone by then.
  static constexpr Operation operation{"Register", "register", "registered", "registering", "registration"};
  return Ask(operation, std::move(playerId), json::Object({{"password", password}}), std::move(token));
}

static json::Value ToJson(const std::vector<std::string>& roomIds) {
  json::Value rooms = json::Array();
  for (const std::string& id : roomIds) rooms.Add(id);
  return rooms;
}

core::Task<Result<>> ChatManagementClient::Authorize(std::string playerId, std::vector<std::string> roomIds,
                                                     int64_t expiresAt, core::CancelToken token) {
  static constexpr Operation operation{"Authorize", "authorize", "authorized for", "authorizing",
                                       "authorization"};
  // `expiresAt` is passed on as it came, without a check or a conversion.
  return Ask(operation, std::move(playerId),
             json::Object({{"rooms", ToJson(roomIds)}, {"expiresAt", expiresAt}}), std::move(token));
}

core::Task<Result<>> ChatManagementClient::Unauthorize(std::string playerId, std::vector<std::string> roomIds,
                                                       core::CancelToken token) {
  static constexpr Operation operation{"Unauthorize", "unauthorize", "unauthorized from", "unauthorizing",
                                       "unauthorization"};
  return Ask(operation, std::move(playerId), json::Object({{"rooms", ToJson(roomIds)}}), std::move(token));
}

// Each path ends in a Result. An unset ChatAuthBaseUrl means the platform's host, while one that
// is set but empty is refused before anything is sent.
core::Task<Result<>> ChatManagementClient::Ask(const Operation& operation, std::string playerId,
                                               json::Value body, core::CancelToken token) {
  const std::string name = operation.name;
  const auto failed = [](ChatErrorType type, const std::string& message, ChatException::Details context,
                         ExceptionPtr inner = nullptr) {
    return Result<>::Error(ChatException(type, message, std::move(inner), std::move(context)));
  };
  // The password mustn't reach the platform's host if a game has a host of its own but forgot to name it.
  if (_options.ChatAuthBaseUrl && _options.ChatAuthBaseUrl->empty())
    co_return failed(ChatErrorType::InvalidConfiguration, "ChatAuthBaseUrl is not configured",
                     {{"operation", name}});
  try {
    // An unset base URL becomes an empty string here, which makes ChatServiceUrl choose the
    // platform's host.
    const std::string url =
        ChatServiceUrl(_options.ChatAuthBaseUrl.value_or(""), PlatformServiceHosts().ChatAuthHost);
    NetworkRequest request = ChatUserRequest(url, _gameId, playerId, operation.route, body);
    request.Headers = {{"Authorization", "Basic " + foundation::ToBase64(_options.ServiceUsername + ":" +
                                                                         _options.ServicePassword)}};
    // Built before the request is moved away, because it needs the request's final URL.
    ChatException::Details context{{"operation", name}, {"playerId", playerId}, {"url", request.Url}};
    const auto answer = co_await SendChatRequest<std::string>(*_networking, std::move(request), token);
    // Registration sends no rooms, so whether this is an array also decides which message is
    // logged below.
    const json::Value& rooms = body["rooms"];
    if (HasFailed(answer)) {
      context["statusCode"] = std::to_string(answer.StatusCode);
      // The error's details get the number of rooms, not their ids.
      if (rooms.IsArray()) context["rooms"] = std::to_string(rooms.Size());
      co_return failed(ChatErrorType::NetworkError, name + " failed: " + ReasonOf(answer),
                       std::move(context));
    }
    if (rooms.IsArray())
      _logger->LogInfo("Player {0} successfully {1} {2} room(s)", {playerId, operation.done, rooms.Size()});
    else
      _logger->LogInfo("Player {0} successfully {1}", {playerId, operation.done});
    co_return Result<>();
  } catch (const core::Cancelled&) {
    // Caught ahead of the general handler, so a cancelled call gets its own error type and isn't
    // logged as an error.
    co_return failed(ChatErrorType::OperationCancelled, name + " was cancelled",
                     {{"operation", name}, {"playerId", playerId}});
  } catch (const std::exception& error) {
    _logger->LogError(error, "An error occurred while {0} the player", {operation.doing});
    co_return failed(ChatErrorType::Unknown,
                     std::string("An unexpected error occurred during ") + operation.noun,
                     {{"operation", name}, {"playerId", playerId}}, MakeException(error));
  }
}

}  // namespace platform
