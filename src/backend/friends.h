#pragma once

#include "backend/players.h"

namespace backend {

struct Services;

// A list of player ids, stored in a player's document.
class PlayerList {
 public:
  PlayerList(Player& player, const char* key) : _player(player), _key(key) {}

  std::vector<std::string> All() const;
  bool Has(std::string_view id) const;
  bool Add(const std::string& id);  // false if the id is already listed
  void Add(const std::vector<std::string>& ids);
  bool Remove(std::string_view id);  // false if the id isn't listed

 private:
  Player& _player;
  const char* const _key;
};

// Player ids with a Unix time each, stored in a player's document.
class PlayerTimes {
 public:
  PlayerTimes(Player& player, const char* key) : _player(player), _key(key) {}

  std::vector<std::pair<std::string, int64_t>> All() const;
  int64_t Of(std::string_view id) const;  // 0 if the id isn't listed
  void Set(const std::string& id, int64_t time);
  void Remove(std::string_view id);

 private:
  Player& _player;
  const char* const _key;
};

// Finds somebody to interact with. Returns null if the id is unknown or the account was deleted.
Player* FindPerson(Players& players, const std::string& id);
// Returns the ids that FindPerson would find, without loading the players.
std::vector<std::string> ExistingPlayers(Players& players, std::vector<std::string> ids);

// Friends are listed in each other's documents.
inline PlayerList FriendsOf(Player& player) { return {player, "friends"}; }
inline PlayerList FriendRequestsOf(Player& player) { return {player, "friendRequests"}; }  // received
inline PlayerList FriendInvitesOf(Player& player) { return {player, "friendInvites"}; }    // sent
inline PlayerTimes FriendshipsOf(Player& player) { return {player, "friendsSince"}; }      // also former ones
inline PlayerTimes BlocksOf(Player& player) { return {player, "blocked"}; }

// A block in either direction stops requests in both.
inline bool IsBlocked(Player& one, Player& another) {
  return BlocksOf(one).Of(another.id) != 0 || BlocksOf(another).Of(one.id) != 0;
}

// Challenges to a match are stored in both players' documents.
inline constexpr const char* kChallenges = "friendMatches";
const std::string& OpponentIn(const json::Value& challenge, const std::string& playerId);
// Removes the challenges that pass the test from a player's document. Returns the first of them, or null.
json::Value TakeChallenges(Player& player, const std::function<bool(const json::Value& challenge)>& test);
json::Value EndChallenges(Player& player, Player& other);  // all between the two; null if there were none
// Tells a player's client which challenge has ended, and who cancelled it.
void PushChallengeEnd(Services& services, const json::Value& challenge, const std::string& playerId,
                      const std::string& cancellerId);

// Tells a player's client that something about their friends has changed, so that it loads them again.
void PushFriendsChanged(const Services& services, const std::string& playerId);

// Unix time until which the player receives no challenges, also in their summary.
inline constexpr const char* kMutedUntil = "friendMatchesMutedUntil";
int64_t FriendMatchesMutedUntil(const Player& player);
void MuteFriendMatches(Player& player, int64_t until);

}  // namespace backend
