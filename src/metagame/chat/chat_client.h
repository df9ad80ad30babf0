#pragma once

#include "engine/core/environment.h"
#include "engine/core/task.h"
#include "metagame/chat/base_chat_client.h"
#include "metagame/clubs/metagame_club_client.h"
#include "net/mqtt/mqtt.h"
#include "net/stream/byte_stream.h"

namespace metagame {

// The addresses of the chat for this installation.
struct ChatEnvironmentData {
  core::Environment::Address Server = core::Environment::At("chat");
  std::string HistoryServerUrl = core::Environment::At("chatHistory").Url();
  std::shared_ptr<net::TlsContext> Tls =
      Server.secure ? net::TlsContext::ForClient() : nullptr;  // null: the connection isn't secured
};

// The chat of the player's club: a topic on an MQTT broker. It follows the player from club to club, and
// reconnects when the connection is lost.
class ChatClient final : public BaseChatClient, public core::Object {
 public:
  ChatClient(std::shared_ptr<MetagameClubClient> clubClient,
             std::shared_ptr<const IMetagameClubCacheReadonly> clubCache,
             std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
             std::shared_ptr<const MetagameChatConfig> metagameChatConfig,
             std::shared_ptr<const foundation::IClock> clock, ChatEnvironmentData environment = {});

  bool IsConnected() const override { return _client && _client->IsConnected(); }
  void Connect() override;
  void Disconnect(bool disposing) override;
  void Send(const std::string& message, ChatMessage::Type type, bool shouldModerate) override;
  void Subscribe() override;
  void Dispose() override;

 private:
  void OnClubCacheChanged(const IMetagameClubCacheReadonly& club);
  core::Task<> LoadClub();
  core::Task<> Authorize(core::CancelToken token);
  core::Task<> TryAgain(core::CancelToken token);
  core::Task<> ConnectToBroker(core::CancelToken token);
  core::Task<net::NetWorkState> Attempt();
  void OnClientConnected();
  void OnClientLost();
  std::vector<ChatMessage> Read(const std::string& payload) const;
  bool OnMessageReceived(const net::PublishArrivedArgs& args);
  core::Task<> GetChatHistory(core::CancelToken token);
  void OnChatHistory(const std::string& text);
  void DropClient();

  std::string Topic() const { return "chat/rudara/room/club/" + _clubId; }

  const std::shared_ptr<MetagameClubClient> _clubClient;
  const ChatEnvironmentData _environment;
  ChatListener _chatListener;
  MetagameClubClient::ChatAccess _access;
  bool _publishesDirectly = false;  // otherwise the back end publishes messages, in the player's name
  std::shared_ptr<net::IMqtt> _client;
  core::Connection _subscribed;
  core::CancelSource _connecting;  // covers all steps from authorization to the request for the history
  std::string _clubId;
  int32_t _nReconnectionAttempts = 0, _nRefusals = 0;  // since the last success
  bool _disposed = false, _isLoadingClub = false, _hasClubChanged = false;
};

}  // namespace metagame
