#pragma once

#include "foundation/time/clock.h"
#include "metagame/chat/chat_manager.h"

namespace metagame {

// Loads the club again when a notice in the chat says that it has changed. The notice itself isn't trusted,
// as any member can send one.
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
