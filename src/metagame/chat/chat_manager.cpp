/*
 * Keeps a bounded list of chat messages in time order together with a running unread count, and
 * tells the registered observers about both. AddMessage drops known messages, counts the unread
 * ones, merges and trims the list, then sends the new count and the latest message. What counts as
 * unread depends on the last-seen time that ChatUtils keeps in the preferences.
 */
#include "metagame/chat/chat_manager.h"

#include "engine/core/preferences.h"

namespace metagame {

constexpr std::string_view kLastSeen = "LastSeenChatMessageTimestamp";

int32_t ChatUtils::LastSeenChatMessageTimestamp() { return core::Preferences::GetInt(kLastSeen); }

void ChatUtils::SetLastSeenChatMessageTimestamp(int32_t unixSeconds) {
  core::Preferences::SetInt(kLastSeen, unixSeconds);
  core::Preferences::Save();
}

// The chat shows no texts and emoticons of muted players.
bool ChatManager::IsUnread(const ChatMessage& message) const {
  // Messages of other types, such as replays, can count as unread even if their sender is muted.
  const bool isSaid =
      message.type == ChatMessageType::UserMessage || message.type == ChatMessageType::EmoticonMessage;
  // A message stamped exactly with the last-seen second counts as read. The test of `_isMuted`
  // itself is needed because calling an empty std::function throws.
  return message.timestamp > ChatUtils::LastSeenChatMessageTimestamp() && !message.isOwner &&
         !(isSaid && _isMuted && _isMuted(message.requestor.publicId));
}

void ChatManager::AddMessage(std::vector<ChatMessage> messages) {
  std::erase_if(messages, [&](const auto& message) {
    return std::ranges::find(_messages, message) != _messages.end();
  });
  if (messages.empty()) return;
  // Copied now, because the move below leaves the batch's elements in a moved-from state. The
  // unread ones are counted before it for the same reason.
  const ChatMessage latest = messages.back();
  const auto unread = std::ranges::count_if(messages, [&](const auto& message) { return IsUnread(message); });
  std::ranges::move(messages, std::back_inserter(_messages));
  // The history arrives after newer messages.
  std::ranges::stable_sort(_messages, {}, &ChatMessage::timestamp);
  // The oldest go first: with a limit of 100 and 103 messages, the first three are erased.
  if (_messages.size() > _messageStorageLimit)
    _messages.erase(_messages.begin(), _messages.end() - _messageStorageLimit);
  SetUnreadCount(_unreadCount + static_cast<int32_t>(unread));
  Tell(&IChatHistoryObserver::OnAddMessage, latest);
}

void ChatManager::Clear() {
  _messages.clear();
  ClearUnreadMessagesCount();
}

void ChatManager::SetUnreadCount(int32_t count) {
  _unreadCount = count;
  Tell(&IChatHistoryObserver::OnUnreadMessagesUpdate, count);
}

void ChatManager::AddObserver(IChatHistoryObserver* observer) {
  if (std::ranges::find(_observers, observer) == _observers.end()) _observers.push_back(observer);
}

void ChatManager::RemoveObserver(IChatHistoryObserver* observer) { std::erase(_observers, observer); }

void ChatManager::ChatConnected() {
  _banInfo.reset();
  Tell(&IChatHistoryObserver::ChatConnected);
}

void ChatManager::ChatDisconnected(bool disposing) {
  Tell(&IChatHistoryObserver::ChatDisconnected);
  // Cleared only after the notice, so the observers still hear of the disconnection.
  if (disposing) _observers.clear();
}

void ChatManager::BannedFromChat(BanInfo banInfo) {
  // Stored before the notice, so observers can read it through GetBanInfo().
  _banInfo = std::move(banInfo);
  Tell(&IChatHistoryObserver::BannedFromChat);
}

}  // namespace metagame
