#pragma once

#include "foundation/time/clock.h"
#include "metagame/chat/chat_manager.h"

namespace metagame {

// Notices in the chat say that the club has changed. Any member can send one, so nobody takes their word for what it is
// like now.
class ChatListener final : public IChatHistoryObserver {
 public:
  ChatListener(std::shared_ptr<const foundation::IClock> clock, std::function<void()> onClubChanged)
      : _clock(std::move(clock)), _onClubChanged(std::move(onClubChanged)) {}

  void OnAddMessage(const ChatMessage& message) override;

 private:
  const std::shared_ptr<const foundation::IClock> _clock;
  const std::function<void()> _onClubChanged;
};

}  // namespace metagame
