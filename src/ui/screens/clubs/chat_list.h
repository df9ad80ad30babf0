#pragma once

#include "engine/ui/recycling_list.h"
#include "ui/screens/clubs/chat_cells.h"

namespace metagame {
class IChatClient;
}

namespace ui {

// The chat's messages, the oldest first, as far as this player should see them. Whoever reads the latest one sees
// those that come; whoever reads older ones isn't disturbed.
class ChatTabViewScrollerDelegate : public core::Behaviour, public ListDelegate {
 public:
  static ChatTabViewScrollerDelegate& Create(core::Transform& room);

  core::Event<const metagame::ChatMessage&, AnimatedButton&> WatchClicked;
  core::Event<const std::string&, core::Vector2> CheerUpClicked;
  core::Event<const metagame::ChatMessage&, const core::Transform&> MessageClicked;  // and where it is
  core::Event<> AppealClicked;

  // Asks for the messages whenever something has changed.
  void Setup(const Services& services, std::shared_ptr<metagame::IChatClient> chat);
  void UpdateList();
  void SetScrollToLastMessage();
  void UpdateRequests();  // cheers have come

  int GetNumberOfCells(RecyclingList&) override { return int(_entries.size()); }
  float GetCellViewSize(RecyclingList&, int index) override { return _entries[size_t(index)].Height; }
  ListCell* GetCellView(RecyclingList& list, int index, int) override;

 private:
  std::optional<ChatEntry> EntryOf(const metagame::ChatMessage& message) const;
  const metagame::CheerUpRequestFullInfo* RequestOf(
      const metagame::ChatMessage& message) const;  // null: none
  const ChatEntry& EntryAt(const ListCell& cell) const { return _entries.at(size_t(cell.DataIndex())); }
  bool IsAtEnd() const;
  void LateUpdate() override { _isAtEnd = IsAtEnd(); }
  void OnResized();

  Services _services;
  std::shared_ptr<metagame::IChatClient> _chat;
  std::string _clubOwnerId;
  std::vector<ChatEntry> _entries;
  core::Ref<RecyclingList> _list;
  core::Ref<ListCell> _userMessage, _emoticon, _replay, _notice, _cheerUpRequest;  // to copy
  core::Ref<Text> _userMessageCellFitter;  // measures, and never shows
  bool _isAtEnd = true;                    // before the room changed
};

}  // namespace ui
