#pragma once

#include "metagame/caches/metagame_cache.h"
#include "metagame/model/player/player_online_status.h"

namespace metagame {

// A friend, or the local player in a list of friends.
struct FriendInfo {
  std::string PublicID;
  std::string ProviderUserId;  // the person's id at the social network
  std::string ClubID;          // empty if in no club
  std::string ProfilePicture;
  int32_t LeaderboardPosition = 0;  // from 1
  std::string Name;
  PlayerOnlineStatus Status = PlayerOnlineStatus::Offline;
  bool Mute = false;
  int32_t Trophies = 0;

  bool IsOnline() const { return metagame::IsOnline(Status); }
};

class IMetagameFriendsCacheReadonly : public MetagameCache<IMetagameFriendsCacheReadonly> {
 public:
  virtual bool IsFriend(std::string_view playerPublicId) const = 0;
  virtual bool IsFacebookFriend(std::string_view providerUserId) const = 0;
  // Whether a friend request from the local player is still unanswered.
  virtual bool HasSendRequest(std::string_view playerPublicId) const = 0;
  virtual const std::set<std::string, std::less<>>& GetFriendsClubsIds() const = 0;
  virtual const std::vector<std::string>& FriendsProviderIds() const = 0;
  virtual const std::vector<FriendInfo>& GetLeaderboardFriendList() const = 0;  // includes the local player
  virtual std::vector<FriendInfo> GetFriendList() const = 0;
};

}  // namespace metagame
