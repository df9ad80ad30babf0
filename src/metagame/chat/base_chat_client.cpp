/*
 * Builds the player's own chat messages and implements a chat that works without a server. The
 * mock feeds each sent message straight into its own chat manager, which holds the messages.
 * Connect must come before Send, or the text is dropped.
 */
#include "metagame/chat/base_chat_client.h"

#include "foundation/values/generators.h"

namespace metagame {

// The chat manager reads its limit from the member, as the parameter has been moved from by then.
// The lambda holds its own share of the club cache and so doesn't depend on this object.
BaseChatClient::BaseChatClient(std::shared_ptr<const IMetagameClubCacheReadonly> clubCache,
                               std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
                               std::shared_ptr<const MetagameChatConfig> metagameChatConfig,
                               std::shared_ptr<const foundation::IClock> clock)
    : _clubCache(std::move(clubCache)),
      _playerCache(std::move(playerCache)),
      _metagameChatConfig(std::move(metagameChatConfig)),
      _clock(std::move(clock)),
      _chatManager(_metagameChatConfig->MessageStorageLimit,
                   [clubs = _clubCache](const std::string& id) { return clubs->IsPlayerMuted(id); }) {}

ChatMessage BaseChatClient::MakeMessage(const std::string& text, ChatMessage::Type type,
                                        bool shouldModerate) const {
  ChatMessage message;
  message.id = "urn:uuid:" + foundation::GuidGenerator().GenerateId();
  message.game_id = "rudara";
  message.message = text;
  message.player_id = _playerCache->PublicId();
  message.should_moderate = shouldModerate;
  message.timestamp = _clock->Now();
  message.type = type;
  message.requestor = {_playerCache->PublicId(), _playerCache->ProviderUserPicUrl(), _playerCache->Name(),
                       _playerCache->Trophies()};
  return message;
}

void MockChatClient::Connect() {
  // Sets the flag and leaves if it was set already, so the manager isn't told twice of one
  // connection.
  if (std::exchange(_isConnected, true)) return;
  _chatManager.ChatConnected();
}

void MockChatClient::Disconnect(bool disposing) {
  // Disposal goes through even without a connection.
  if (!disposing && !_isConnected) return;
  _chatManager.Clear();
  _isConnected = false;
  _chatManager.ChatDisconnected(disposing);
}

void MockChatClient::Send(const std::string& message, ChatMessage::Type type, bool shouldModerate) {
  if (message.empty() || !_isConnected) return;
  // Goes to JSON and back, so that it's read the way a received message is.
  _chatManager.AddMessage(
      {ChatMessage::FromJson(MakeMessage(message, type, shouldModerate).ToJson(), _playerCache->PublicId())});
}

}  // namespace metagame
