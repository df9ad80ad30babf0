#pragma once

#include "backend/players.h"

namespace backend {

struct Services;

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

// Players' ids with a time each, in Unix seconds, that stand in a player's document.
class PlayerTimes {
 public:
  PlayerTimes(Player& player, const char* key) : _player(player), _key(key) {}

  std::vector<std::pair<std::string, int64_t>> All() const;
  int64_t Of(std::string_view id) const;  // 0: he isn't there
  void Set(const std::string& id, int64_t time);
  void Remove(std::string_view id);

 private:
  Player& _player;
  const char* const _key;
};

// For whatever players do with each other. Null: there never was such a player, or he has deleted his account.
Player* FindPerson(Players& players, const std::string& id);
// Those of them whom it would find, without reading them.
std::vector<std::string> PeopleAmong(Players& players, std::vector<std::string> ids);

// Each friend stands in the other's document.
inline PlayerList FriendsOf(Player& player) { return {player, "friends"}; }
inline PlayerList FriendRequestsOf(Player& player) { return {player, "friendRequests"}; }  // to him
inline PlayerList FriendInvitesOf(Player& player) { return {player, "friendInvites"}; }    // from him
inline PlayerTimes FriendshipsOf(Player& player) { return {player, "friendsSince"}; }      // also former ones
inline PlayerTimes BlocksOf(Player& player) { return {player, "blocked"}; }

// Then neither can ask the other.
inline bool IsBlocked(Player& one, Player& another) {
  return BlocksOf(one).Of(another.id) != 0 || BlocksOf(another).Of(one.id) != 0;
}

// Challenges to a match stand in both players' documents.
inline constexpr const char* kChallenges = "friendMatches";
const std::string& OpponentIn(const json::Value& challenge, const std::string& playerId);
// Takes those from a player's document that the test holds for, and returns the first; null: there were none.
json::Value TakeChallenges(Player& player, const std::function<bool(const json::Value& challenge)>& test);
json::Value EndChallenges(Player& player, Player& other);  // all between the two; null: there were none
// A player's client hears which challenge has ended, and through whom.
void TellOfEnd(Services& services, const json::Value& challenge, const std::string& playerId,
               const std::string& cancellerId);

// Until then he wants no challenges, in Unix seconds.
int64_t FriendMatchesMutedUntil(const Player& player);
void MuteFriendMatches(Player& player, int64_t until);

}  // namespace backend
