#pragma once

#include "metagame/model/clubs/chat_message.h"
#include "ui/screens/clubs/cheer_ups.h"

namespace ui {

// A message as the chat shows it to this player.
enum class ChatEntryKind : uint8_t { Text, Reported, Blocked, Emoticon, Replay, Notice, CheerUpRequest };
struct ChatEntry {
  metagame::ChatMessage Message;
  ChatEntryKind Kind = ChatEntryKind::Text;
  std::string Shown;  // the text, for kinds that have one
  bool IsLeader = false;
  core::Vector2 Size;  // of its bubble
  float Height = 0;    // of its row
};

// A message in words, or the notice that replaces it. The player's own messages stand on the right.
class UserMessageCellView : public core::Behaviour {
 public:
  static constexpr float AppealHeight = 86;
  static UserMessageCellView& Create(theme::Parent parent);
  // Returns the size of the bubble that a text needs. `fitter` is only used for measuring.
  static core::Vector2 BubbleSize(Text& fitter, const ChatEntry& entry);
  static theme::Lettering TextLettering();

  core::Event<> Pressed, AppealClicked;

  void Setup(const Services& services, const ChatEntry& entry);

 private:
  core::Ref<Image> _balloon, _tail, _leader;
  core::Ref<Text> _name, _message;
  core::Ref<MessageAgeView> _age;
  core::Ref<AnimatedButton> _press, _appeal;
};

class EmoticonMessageCellView : public core::Behaviour {
 public:
  static constexpr float Height = 196;
  static EmoticonMessageCellView& Create(theme::Parent parent);

  void Setup(const ChatEntry& entry);

 private:
  core::Ref<Text> _name;
  core::Ref<Image> _emoticon;
};

// A match that a member shares with the others.
class ReplayMessageCellView : public core::Behaviour {
 public:
  static constexpr float Height = 270;
  static ReplayMessageCellView& Create(theme::Parent parent);

  core::Event<AnimatedButton&> WatchClicked;

  void Setup(const Services& services, const ChatEntry& entry);

 private:
  core::Ref<Text> _message, _tour, _tourNumber, _winner, _winnerScore, _loser, _loserScore;
  core::Ref<MessageAgeView> _age;
  core::Ref<AnimatedButton> _watch;
};

// A notice about something that has happened in the club.
class SystemMessageCellView : public core::Behaviour {
 public:
  static constexpr float Height = 68;
  static SystemMessageCellView& Create(theme::Parent parent);
  static LocalizedString TextOf(
      const metagame::ChatMessage& message);  // empty if it isn't a notice for everybody

  void Setup(const ChatEntry& entry);

 private:
  core::Ref<Image> _ground;
  core::Ref<Text> _message;
};

}  // namespace ui
