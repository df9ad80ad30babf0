/*
 * Declares a chat client that keeps a single MQTT connection, the status shown to callers and a
 * map from room ids to their observers. Calls that need the broker return tasks, while the
 * broker's answers and messages come in through private callbacks that finish awaited numbers or
 * tell a room's observers. Muting needs no broker: it is handed to a middleware that keeps its own
 * stored list.
 */
#pragma once

#include "platform/api/i_platform_logger.h"
#include "platform/api/i_platform_networking.h"
#include "platform/api/i_platform_telemetry.h"
#include "platform/api/identification.h"
#include "platform/chat/muted_players.h"

namespace net {
class IMqtt;
struct PublishArrivedArgs;
}  // namespace net

namespace platform {

// Talks to the chat's broker over MQTT. Enters a room when its first observer comes, and leaves it with the
// last one.
class ChatClient final : public IChatClient, public core::Object {
 public:
  // The identification is shared and const, so the client sees later changes to it but can't make
  // them. Telemetry comes separately, by reference, and has no field below; just the metrics are
  // kept.
  struct Services {
    std::shared_ptr<IPlatformNetworking> NetworkClient;
    std::shared_ptr<const platform::Identification> Identification;
    std::shared_ptr<IPlatformLogger> Logger;
  };
  ChatClient(ChatOptions options, Services services, IPlatformTelemetry& telemetry);

  ChatConnectionStatus ConnectionStatus() const override { return _status; }
  // Strings and tokens are taken by value here, because a task can go on after the caller's own
  // arguments are gone.
  core::Task<Result<>> Connect(std::string username, std::string password, core::CancelToken token) override;
  core::Task<Result<>> Disconnect(core::CancelToken token) override;
  core::Task<Result<>> SendMessage(OutgoingChatMessage message, core::CancelToken token) override;
  core::Task<Result<std::vector<ChatMessage>>> GetMessageHistory(std::string roomId, std::string username,
                                                                 int32_t limit, std::optional<int64_t> from,
                                                                 core::CancelToken token) override;
  core::Task<std::shared_ptr<IChatRoomSubscription>> Subscribe(std::string roomId,
                                                               std::shared_ptr<IChatRoomObserver> observer,
                                                               core::CancelToken token) override;
  void Unsubscribe(const std::string& roomId, const std::shared_ptr<IChatRoomObserver>& observer) override;

  // Muting changes a local set and the device's storage and sends nothing, so it works in any
  // connection status.
  void MutePlayer(const std::string& playerId) override { _mutedPlayers->Mute(playerId); }
  void UnmutePlayer(const std::string& playerId) override { _mutedPlayers->Unmute(playerId); }
  bool IsPlayerMuted(const std::string& playerId) const override { return _mutedPlayers->IsMuted(playerId); }
  std::vector<std::string> MutedPlayers() const override;

  void Dispose() override;

 private:
  using Observers = std::vector<std::shared_ptr<IChatRoomObserver>>;

  // Reads the id afresh at each call, while the storage key of `_mutedPlayers` is fixed when that
  // object is made. The result is a reference, so copy it if it must last beyond a change of the
  // player.
  const std::string& PlayerId() const { return _services.Identification->Player.AccountId; }
  std::string TopicOf(const std::string& roomId) const;
  void SetStatus(ChatConnectionStatus status);

  core::Task<Result<>> Register(std::string username, std::string password, core::CancelToken token);
  core::Task<Result<>> ConnectOnce(std::string username, std::string password, core::CancelToken token);
  // Takes references, so the caller must keep the strings and the token alive until the task has
  // ended.
  core::Task<std::string> ReachBroker(const std::string& username, const std::string& password,
                                      const core::CancelToken& token);
  void DropConnection();
  void OnConnectionLost();

  core::Task<> WaitForAnswer(int32_t message, const core::CancelToken& token);
  void OnAnswered(int32_t message);
  core::Task<Result<>> JoinOrLeave(bool joins, std::string roomId, core::CancelToken token);

  Result<> SendOnce(const OutgoingChatMessage& message, const core::CancelToken& token);
  void OnArrived(const net::PublishArrivedArgs& args);
  // The message isn't const because a middleware's Process takes it by mutable reference and may
  // change it.
  bool IsAllowed(ChatMessage& message) const;
  // If an observer throws, the others are still told.
  void NotifyRoomObservers(const std::string& roomId, const char* notice,
                           const std::function<void(IChatRoomObserver&)>& tell);
  void Tell(IChatRoomObserver& observer, const char* notice,
            const std::function<void(IChatRoomObserver&)>& tell);

  const ChatOptions _options;
  const Services _services;
  const std::shared_ptr<IPlatformLogger> _logger;
  // Held by its concrete type, since Mute, Unmute and IsMuted aren't overrides and can't be
  // reached through IChatMiddleware.
  const std::shared_ptr<MutedPlayersMiddleware> _mutedPlayers;
  std::vector<std::shared_ptr<IChatMiddleware>> _middlewares;  // called in this order
  std::shared_ptr<IHistogram> _connectionDuration;             // null without metrics, like the counters
  std::shared_ptr<ICounter> _reconnections, _sent, _notSent, _received;

  ChatConnectionStatus _status = ChatConnectionStatus::Disconnected;
  std::shared_ptr<net::IMqtt> _mqtt;
  core::Connection _connected;
  std::map<int32_t, core::CompletionSource<>> _awaited;  // the broker's answers, by message number
  // A steady clock, so that a change of the device's time can't distort a duration measured from
  // it.
  std::chrono::steady_clock::time_point _connectedAt;
  core::CancelSource _connecting;           // each Connect cancels the one before
  std::map<std::string, Observers> _rooms;  // rooms with observers, by id
};

}  // namespace platform
