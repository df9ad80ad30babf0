#pragma once

#include "metagame/caches/club_cache.h"
#include "metagame/caches/player_cache.h"
#include "metagame/chat/chat_manager.h"

namespace metagame {

// Applies what the chat says of the club's members to the club cache.
class ChatListener final : public IChatHistoryObserver {
 public:
  ChatListener(std::shared_ptr<IMetagameClubCache> clubCache,
               std::shared_ptr<const IMetagamePlayerCacheReadonly> playerCache,
               std::shared_ptr<const foundation::IClock> clock)
      : _clubCache(std::move(clubCache)), _playerCache(std::move(playerCache)), _clock(std::move(clock)) {}

  void OnAddMessage(const ChatMessage& message) override;

 private:
  void AddMember(const ChatUser& user);

  const std::shared_ptr<IMetagameClubCache> _clubCache;
  const std::shared_ptr<const IMetagamePlayerCacheReadonly> _playerCache;
  const std::shared_ptr<const foundation::IClock> _clock;
};

}  // namespace metagame
