/*
 * Gives screens one interface to the chat, whether or not there is a chat behind it. The typed
 * send helpers all end in the single virtual Send and differ in message type and moderation flag,
 * while the ban queries are derived from BanInfo(). NullChatClient answers like a chat that is
 * never connected, so its users need no null checks.
 */
#pragma once

#include "metagame/chat/chat_manager.h"

namespace metagame {

// The club's chat, for screens.
class IChatClient {
 public:
  virtual ~IChatClient() = default;
  virtual bool IsConnected() const = 0;
  // The type is written with its namespace because the method of the same name hides it inside the
  // class.
  virtual std::optional<metagame::BanInfo> BanInfo() const = 0;
  // Without ban information the answer is false. An implementation has to supply only BanInfo().
  bool IsBanned() const { return BanInfo() && BanInfo()->IsBanned(); }
  bool IsChildBlocked() const { return BanInfo() && BanInfo()->IsChildBlocked(); }

  virtual void Connect() = 0;
  virtual void Disconnect(bool disposing) = 0;
  // No-op without a connection.
  virtual void Send(const std::string& message, ChatMessage::Type type, bool shouldModerate) = 0;
  // Only typed text asks for moderation; the helpers below pass ids or JSON with the flag off.
  void SendMessage(const std::string& text) { Send(text, ChatMessage::Type::UserMessage, true); }
  void SendEmoticon(const std::string& emoticonId) {
    Send(emoticonId, ChatMessage::Type::EmoticonMessage, false);
  }
  void SendReplay(const ReplayMessageContent& content) {
    Send(content.ToJson(), ChatMessage::Type::ReplayMessage, false);
  }
  void SendCheerUpRequest(const std::string& requestId) {
    Send(requestId, ChatMessage::Type::CheerUpRequestMessage, false);
  }

  // Always the same list: screens show it as it is, and mark messages in it as reported.
  virtual std::vector<ChatMessage>& GetChatMessages() = 0;
  virtual int32_t GetUnreadMessagesCount() const = 0;
  virtual void ClearUnreadMessagesCount() = 0;
  virtual void AddObserver(IChatHistoryObserver* observer) = 0;
  virtual void RemoveObserver(IChatHistoryObserver* observer) = 0;
  virtual void Subscribe() = 0;  // from now on the chat follows the player from club to club
  virtual void Dispose() = 0;
};

class NullChatClient final : public IChatClient {
 public:
  bool IsConnected() const override { return false; }
  std::optional<metagame::BanInfo> BanInfo() const override { return {}; }
  void Connect() override {}
  void Disconnect(bool) override {}
  void Send(const std::string&, ChatMessage::Type, bool) override {}
  std::vector<ChatMessage>& GetChatMessages() override { return _none; }
  int32_t GetUnreadMessagesCount() const override { return 0; }
  void ClearUnreadMessagesCount() override {}
  void AddObserver(IChatHistoryObserver*) override {}
  void RemoveObserver(IChatHistoryObserver*) override {}
  void Subscribe() override {}
  void Dispose() override {}

 private:
  // Exists because GetChatMessages() returns a reference, which needs a list that outlives the
  // call.
  std::vector<ChatMessage> _none;
};

}  // namespace metagame
