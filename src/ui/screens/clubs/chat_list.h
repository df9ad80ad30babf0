#pragma once

#include "engine/ui/recycling_list.h"
#include "ui/screens/clubs/chat_cells.h"

namespace metagame {
class IChatClient;
}

namespace ui {

// The chat's messages that this player should see, the oldest first. The list follows new messages only while
// the latest ones are in view: whoever reads older ones isn't disturbed.
class ChatTabViewScrollerDelegate : public core::Behaviour, public ListDelegate {
 public:
  static ChatTabViewScrollerDelegate& Create(core::Transform& room);

  core::Event<const metagame::ChatMessage&, AnimatedButton&> WatchClicked;
  core::Event<const std::string&, core::Vector2> CheerUpClicked;
  core::Event<const metagame::ChatMessage&, const core::Transform&> MessageClicked;  // with the row's place
  core::Event<> AppealClicked;

  // UpdateList reads the messages from `chat`. Call it whenever something has changed.
  void Setup(const Services& services, std::shared_ptr<metagame::IChatClient> chat);
  void UpdateList();
  void SetScrollToLastMessage();
  void UpdateRequests();  // call after new cheers

  int GetNumberOfCells(RecyclingList&) override { return int(_entries.size()); }
  float GetCellViewSize(RecyclingList&, int index) override { return _entries[size_t(index)].Height; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  std::optional<ChatEntry> EntryOf(const metagame::ChatMessage& message) const;
  const metagame::CheerUpRequestFullInfo* RequestOf(
      const metagame::ChatMessage& message) const;  // null: there is no such request any more
  const ChatEntry& EntryAt(const ListCell& cell) const { return _entries.at(size_t(cell.DataIndex())); }
  bool IsAtEnd() const;
  void LateUpdate() override { _isAtEnd = IsAtEnd(); }
  void OnResized();

  Services _services;
  std::shared_ptr<metagame::IChatClient> _chat;
  std::string _clubOwnerId;
  std::vector<ChatEntry> _entries;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _userMessage, _emoticon, _replay, _notice, _cheerUpRequest;  // copied for each row
  core::Ref<Text> _userMessageCellFitter;  // measures, and never shows
  bool _isAtEnd = true;                    // true if the latest messages were in view before the last resize
  float _height = 0;                       // of the list
};

}  // namespace ui
