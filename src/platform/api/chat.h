#pragma once

#include "engine/core/event.h"
#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"
#include "engine/core/task.h"
#include "platform/api/result.h"

// The platform's chat as games see it: rooms on a broker, their history, and who may enter them. The clients
// are in `platform/chat`.
namespace platform {

ENUM(ChatConnectionStatus, int32_t, Disconnected, Connecting, Connected, Reconnecting)
ENUM(BlockReason, int32_t, Moderation, CustomFilter)
ENUM(ChatErrorType, int32_t, Unknown, NetworkError, AuthenticationFailed, PermissionDenied, Throttled,
     InvalidInput, ServerError, NotConnected, InitializationFailed, SerializationFailed, OperationCancelled,
     InvalidOperation, InvalidConfiguration)

class ChatException final : public core::Error {
 public:
  using Details = core::OrderedMap<std::string, std::string>;

  ChatException(ChatErrorType errorType, const std::string& message, ExceptionPtr inner = nullptr,
                Details context = {})
      : Error(message), ErrorType(errorType), Inner(std::move(inner)), Context(std::move(context)) {}

  // ChatException [NotConnected]: Not connected | Context: [operation, SendMessage], [roomId, r1]
  std::string ToString() const;

  const ChatErrorType ErrorType;
  const ExceptionPtr Inner;  // may be null
  const Details Context;
};

struct OutgoingChatMessage {
  std::string RoomId, Message;
  std::string Type = "text";
  bool ShouldModerate = true;
  json::Value Metadata = json::Object();
};

struct ChatMessage {
  std::string Id;
  std::string Type = "text";
  int64_t SentAt = 0;  // Unix seconds
  std::string RoomId, PlayerId, Message;
  bool IsBlocked = false;                 // by the platform's moderation
  json::Value Metadata = json::Object();  // always an object
  bool ShouldModerate = false;

  // Makes a message from this player, sent now.
  static ChatMessage From(const OutgoingChatMessage& message, std::string id, std::string playerId);
  // Reads a message from the broker, or from a room's history.
  static ChatMessage Read(const json::Value& received);
  json::Value Payload() const;  // the JSON to publish
};

struct ChatUtils {
  static std::string GetTopicFromRoomId(const std::string& gameId, const std::string& roomId);
  static std::string GetRoomIdFromTopic(const std::string& topic);  // returns other topics unchanged
};

// Gets each received message before the game does. Process may change the message, or return false to drop
// it.
class IChatMiddleware {
 public:
  virtual ~IChatMiddleware() = default;
  virtual bool Process(ChatMessage& message) = 0;
};

class IChatRoomObserver {
 public:
  virtual ~IChatRoomObserver() = default;
  virtual void OnMessageReceived(const ChatMessage& message) = 0;
  virtual void OnRoomJoined(const std::string& roomId) = 0;
  virtual void OnRoomLeft(const std::string& roomId) = 0;
  // Called only for the player's own messages.
  virtual void OnMessageBlocked(const ChatMessage& message, BlockReason reason) = 0;
};

// Delivers a room's messages until it is disposed of or destroyed.
class IChatRoomSubscription {
 public:
  virtual ~IChatRoomSubscription() = default;
  virtual const std::string& RoomId() const = 0;
  virtual bool IsActive() const = 0;
  virtual void Dispose() = 0;
};

// Main thread. Errors are ChatExceptions. A lost connection only shows in the status: call Connect again,
// which also renews the subscriptions to rooms.
class IChatClient {
 public:
  core::Event<ChatConnectionStatus, ChatConnectionStatus> OnConnectionStatusChanged;  // old, new
  core::Event<const ChatMessage&> OnNewMessage;
  core::Event<const ChatMessage&, BlockReason> OnMessageBlocked;

  virtual ~IChatClient() = default;
  virtual ChatConnectionStatus ConnectionStatus() const = 0;
  virtual core::Task<Result<>> Connect(std::string username, std::string password,
                                       core::CancelToken token = {}) = 0;
  virtual core::Task<Result<>> Disconnect(core::CancelToken token = {}) = 0;
  virtual core::Task<Result<>> SendMessage(OutgoingChatMessage message, core::CancelToken token = {}) = 0;
  // Works without a connection, too. `from` is in Unix seconds.
  virtual core::Task<Result<std::vector<ChatMessage>>> GetMessageHistory(std::string roomId,
                                                                         std::string username,
                                                                         int32_t limit = 50,
                                                                         std::optional<int64_t> from = {},
                                                                         core::CancelToken token = {}) = 0;

  // These throw ChatExceptions.
  virtual core::Task<std::shared_ptr<IChatRoomSubscription>> Subscribe(
      std::string roomId, std::shared_ptr<IChatRoomObserver> observer, core::CancelToken token = {}) = 0;
  virtual void Unsubscribe(const std::string& roomId, const std::shared_ptr<IChatRoomObserver>& observer) = 0;

  virtual void MutePlayer(const std::string& playerId) = 0;
  virtual void UnmutePlayer(const std::string& playerId) = 0;
  virtual bool IsPlayerMuted(const std::string& playerId) const = 0;
  virtual std::vector<std::string> MutedPlayers() const = 0;

  virtual void Dispose() = 0;  // stops everything and closes the connection
};

// For a game's own servers: says who may enter which rooms.
class IChatManagementClient {
 public:
  virtual ~IChatManagementClient() = default;
  virtual core::Task<Result<>> Register(std::string playerId, std::string password,
                                        core::CancelToken token = {}) = 0;
  virtual core::Task<Result<>> Authorize(std::string playerId, std::vector<std::string> roomIds,
                                         int64_t expiresAt,  // Unix seconds
                                         core::CancelToken token = {}) = 0;
  virtual core::Task<Result<>> Unauthorize(std::string playerId, std::vector<std::string> roomIds,
                                           core::CancelToken token = {}) = 0;
};

struct RetrySettings {
  bool Enabled = true;
  int32_t MaxRetries = 3;  // attempts in all, including the first
  int32_t RetryIntervalInMilliseconds = 1000;
};

// Empty strings mean the platform's own services.
struct CustomServer {
  std::string Host;
  int32_t Port = 8883;
  std::string HistoryBaseUrl, ChatAuthBaseUrl;  // https unless they name a scheme
};

struct ChatOptions {
  std::function<void(IChatClient& client)> Initialized;
  std::vector<std::shared_ptr<IChatMiddleware>> Middlewares;
  std::optional<platform::CustomServer> CustomServer;
  RetrySettings ConnectionRetry, MessageRetry;
  bool AutoRegistration = true;  // registers the user before every connection
};

struct ChatManagementOptions {
  std::function<void(IChatManagementClient& client)> Initialized;
  std::string ServiceUsername, ServicePassword;  // of the game's service account
  std::optional<std::string> ChatAuthBaseUrl;    // nullopt: the platform's own
};

}  // namespace platform
