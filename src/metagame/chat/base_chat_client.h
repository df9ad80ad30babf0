/*
 * Gives chat clients a common base: calls about messages, unread counts, bans and observers pass
 * straight to one chat manager, while connecting and sending are left to the derived class. The
 * caches, the configuration and the clock are read-only here and set once at construction. The
 * mock derives from it and adds only a flag for its connection.
 */
#pragma once

#include "metagame/caches/club_cache.h"
#include "metagame/caches/player_cache.h"
#include "metagame/chat/chat_listener.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/model/clubs/metagame_chat_config.h"

namespace metagame {

// What chat clients share: the messages, and how the player's own ones are made.
class BaseChatClient : public IChatClient {
 public:
  // The type is written with its namespace because the method of the same name hides it in this
  // class.
  std::optional<metagame::BanInfo> BanInfo() const override { return _chatManager.GetBanInfo(); }
  // Hands out the manager's own list, not a copy, so the reference mustn't outlive this client.
  std::vector<ChatMessage>& GetChatMessages() override { return _chatManager.GetChatMessages(); }
  int32_t GetUnreadMessagesCount() const override { return _chatManager.GetUnreadMessagesCount(); }
  void ClearUnreadMessagesCount() override { _chatManager.ClearUnreadMessagesCount(); }
  void AddObserver(IChatHistoryObserver* observer) override { _chatManager.AddObserver(observer); }
  void RemoveObserver(IChatHistoryObserver* observer) override { _chatManager.RemoveObserver(observer); }

 protected:
  BaseChatClient(std::shared_ptr<const IMetagameClubCacheReadonly> clubCache,
                 std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
                 std::shared_ptr<const MetagameChatConfig> metagameChatConfig,
                 std::shared_ptr<const foundation::IClock> clock);
  ChatMessage MakeMessage(const std::string& text, ChatMessage::Type type, bool shouldModerate) const;

  const std::shared_ptr<const IMetagameClubCacheReadonly> _clubCache;
  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _playerCache;
  const std::shared_ptr<const MetagameChatConfig> _metagameChatConfig;
  const std::shared_ptr<const foundation::IClock> _clock;
  // Must stay below the configuration and the club cache: members are initialised in the order of
  // their declaration, and this one's constructor arguments use both.
  ChatManager _chatManager;
};

// A chat without a broker, in which only the player's own messages appear.
class MockChatClient final : public BaseChatClient {
 public:
  MockChatClient(std::shared_ptr<const IMetagameClubCacheReadonly> clubCache,
                 std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
                 std::shared_ptr<const MetagameChatConfig> metagameChatConfig,
                 std::shared_ptr<const foundation::IClock> clock)
      : BaseChatClient(std::move(clubCache), std::move(playerCache), std::move(metagameChatConfig),
                       std::move(clock)) {}

  bool IsConnected() const override { return _isConnected; }
  void Connect() override;
  void Disconnect(bool disposing) override;
  void Send(const std::string& message, ChatMessage::Type type, bool shouldModerate) override;
  // There is nothing to follow, as the mock stays the same whichever club the player is in.
  void Subscribe() override {}
  void Dispose() override {}

 private:
  bool _isConnected = false;
};

}  // namespace metagame
