#pragma once

#include "metagame/chat/ban_info.h"
#include "metagame/model/clubs/chat_message.h"

namespace metagame {

class IChatHistoryObserver {
 public:
  virtual ~IChatHistoryObserver() = default;
  virtual void ChatConnected() {}
  virtual void ChatDisconnected() {}
  virtual void BannedFromChat() {}
  virtual void OnAddMessage(const ChatMessage& /*latest*/) {}  // called once, however many were added
  virtual void OnGetHistoryEnd() {}
  virtual void OnUnreadMessagesUpdate(int32_t /*count*/) {}
};

// The time up to which the player has read the chat. Stored on this installation.
struct ChatUtils {
  static int32_t LastSeenChatMessageTimestamp();
  static void SetLastSeenChatMessageTimestamp(int32_t unixSeconds);
};

// The latest messages of the club's chat, the oldest first, and the observers of the chat. Observers may be
// added and removed during a notification.
class ChatManager {
 public:
  using IsMuted = std::function<bool(const std::string& playerId)>;

  explicit ChatManager(int32_t messageStorageLimit, IsMuted isMuted = {})
      : _messageStorageLimit(messageStorageLimit), _isMuted(std::move(isMuted)) {}

  void AddMessage(std::vector<ChatMessage> messages);                // skips messages that are already known
  std::vector<ChatMessage>& GetChatMessages() { return _messages; }  // not a copy
  void Clear();                                                      // also the unread count

  int32_t GetUnreadMessagesCount() const { return _unreadCount; }
  void ClearUnreadMessagesCount() { SetUnreadCount(0); }
  const std::optional<BanInfo>& GetBanInfo() const { return _banInfo; }

  void AddObserver(IChatHistoryObserver* observer);
  void RemoveObserver(IChatHistoryObserver* observer);

  void ChatConnected();
  void ChatDisconnected(bool disposing);  // `disposing` also removes all observers
  void BannedFromChat(BanInfo banInfo);
  void OnGetHistoryEnd() { Tell(&IChatHistoryObserver::OnGetHistoryEnd); }

 private:
  bool IsUnread(const ChatMessage& message) const;
  void SetUnreadCount(int32_t count);
  template <class... Args>
  void Tell(void (IChatHistoryObserver::*notice)(Args...), std::type_identity_t<Args>... args) {
    for (IChatHistoryObserver* observer : std::vector(_observers))
      if (std::ranges::find(_observers, observer) != _observers.end()) (observer->*notice)(args...);
  }

  const size_t _messageStorageLimit;
  const IsMuted _isMuted;  // null: nobody is
  std::vector<ChatMessage> _messages;
  std::vector<IChatHistoryObserver*> _observers;
  int32_t _unreadCount = 0;
  std::optional<BanInfo> _banInfo;
};

}  // namespace metagame
