#pragma once

#include "platform/api/chat.h"
#include "platform/api/i_platform_logger.h"

namespace platform {

// Drops messages from players whom this player has muted. The list is kept on this device.
class MutedPlayersMiddleware final : public IChatMiddleware {
 public:
  MutedPlayersMiddleware(std::shared_ptr<IPlatformLogger> logger, const std::string& gameId,
                         const std::string& playerId);

  bool Process(ChatMessage& message) override;
  void Mute(const std::string& playerId);
  void Unmute(const std::string& playerId);
  bool IsMuted(const std::string& playerId) const { return _mutedPlayerIds.contains(playerId); }
  const std::set<std::string>& MutedPlayers() const { return _mutedPlayerIds; }

 private:
  void Save() const;

  const std::shared_ptr<IPlatformLogger> _logger;
  const std::string _storageKey;
  std::set<std::string> _mutedPlayerIds;
};

}  // namespace platform
