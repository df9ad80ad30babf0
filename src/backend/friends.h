#pragma once

#include "backend/players.h"

namespace backend {

// A list of players' ids that stands in a player's document.
class PlayerList {
 public:
  PlayerList(Player& player, const char* key) : _player(player), _key(key) {}

  std::vector<std::string> All() const;
  bool Has(std::string_view id) const;
  bool Add(const std::string& id);  // false: he is there already
  void Add(const std::vector<std::string>& ids);
  bool Remove(std::string_view id);  // false: he isn't there

 private:
  Player& _player;
  const char* const _key;
};

// Each friend stands in the other's file.
inline PlayerList FriendsOf(Player& player) { return {player, "friends"}; }
inline PlayerList FriendRequestsOf(Player& player) { return {player, "friendRequests"}; }  // to him

// Until then he wants no challenges, in Unix seconds.
int64_t FriendMatchesMutedUntil(const Player& player);
void MuteFriendMatches(Player& player, int64_t until);

}  // namespace backend
