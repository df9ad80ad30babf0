#pragma once

#include "metagame/caches/friends_cache.h"

namespace json {
class Value;
}

namespace metagame {

struct RankingEntry;

// A friend request to the player.
struct FriendRequestInfo {
  std::string PublicID, ProviderUserID, ProfilePicture, Name;
  int32_t Trophies = 0;
};

// The player's friends and friend requests.
class MetagameFriendsCache final : public IMetagameFriendsCacheReadonly {
 public:
  bool IsUpdated() const { return _isUpdated; }  // a list has arrived since the login
  bool IsFriend(std::string_view playerPublicId) const override { return FriendGet(playerPublicId); }
  const FriendInfo* FriendGet(std::string_view publicId) const;  // null if not a friend
  std::vector<FriendInfo> GetFriendList() const override { return _friends; }
  const std::vector<FriendInfo>& GetLeaderboardFriendList() const override { return _leaderboardFriends; }
  const std::vector<FriendInfo>& GetOnlineFriendList() const { return _onlineFriends; }  // by trophies
  const FriendInfo* LeaderboardPlayerGet() const;  // the local player; null before there is a list
  const std::set<std::string, std::less<>>& GetFriendsClubsIds() const override { return _friendsClubsIds; }

  // These rank the local player among the friends.
  void FriendListUpdate(const json::Value& friends, const FriendInfo& localPlayer);
  void FriendListUpdate(const std::vector<RankingEntry>& rows, const FriendInfo& localPlayer);
  void FriendListClear();  // empties the list and marks it as loaded; FriendListUpdate may then fill it

  // The player's friends on Facebook, by their ids there.
  bool IsFacebookFriend(std::string_view providerUserId) const override;
  const std::vector<std::string>& FriendsProviderIds() const override { return _friendProviderIDs; }
  void ProviderFriendListUpdate(const std::vector<std::string>& providerIds);

  const std::vector<FriendRequestInfo>& FriendRequests() const { return _friendRequests; }
  bool AreRequestsKnown() const { return _areRequestsKnown; }  // they have arrived since the login
  void FriendRequestUpdate(const json::Value& requests);
  void FriendRequestAdd(const json::Value& request);
  void FriendRequestRemove(std::string_view publicId);
  void FriendRequestClear();

  // Requests that the player has sent. Observers aren't notified.
  bool HasSendRequest(std::string_view playerPublicId) const override {
    return _friendRequestsSend.contains(playerPublicId);
  }
  void AddSendRequest(const std::string& playerId) { _friendRequestsSend.insert(playerId); }
  void RemoveSendRequest(const std::string& playerId) { _friendRequestsSend.erase(playerId); }

 private:
  void Add(FriendInfo one);
  void Rank(const FriendInfo& localPlayer);

  bool _isUpdated = false, _areRequestsKnown = false;
  std::vector<FriendInfo> _friends, _leaderboardFriends, _onlineFriends;
  std::vector<std::string> _friendProviderIDs;
  std::set<std::string, std::less<>> _friendsClubsIds, _friendRequestsSend;
  std::string _localPlayerId;
  std::vector<FriendRequestInfo> _friendRequests;
};

}  // namespace metagame
