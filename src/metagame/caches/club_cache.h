#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/model/clubs/club.h"

namespace metagame {

// The local player's club.
class IMetagameClubCacheReadonly : public MetagameCache<IMetagameClubCacheReadonly> {
 public:
  virtual const metagame::ClubSummary* ClubSummary() const = 0;  // null if the player is in no club
  virtual const metagame::Club* Club() const = 0;  // null while its members and applications aren't known
  virtual bool IsClubOwner() const = 0;
  virtual bool IsPlayerMuted(const std::string& playerId) const = 0;  // in the club's chat

  bool IsInAClub() const { return ClubSummary() != nullptr; }
  bool HasFullClubInformation() const { return Club() != nullptr; }
  std::string ClubId() const { return IsInAClub() ? ClubSummary()->Id : std::string(); }
  int32_t Trophies() const { return IsInAClub() ? ClubSummary()->Trophies : 0; }
};

}  // namespace metagame
