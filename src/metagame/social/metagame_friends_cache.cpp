#include "metagame/social/metagame_friends_cache.h"

#include "engine/core/fields.h"
#include "metagame/model/leagues/ranking_entry.h"

namespace metagame {
struct FriendRow : FriendInfo {
  std::string status;
};
}  // namespace metagame

FIELDS(metagame::FriendRow, {"publicId", &R::PublicID}, {"providerUserId", &R::ProviderUserId},
       {"clubId", &R::ClubID}, {"name", &R::Name}, {"profilePicture", &R::ProfilePicture},
       {"status", &R::status}, {"mute", &R::Mute}, {"trophies", &R::Trophies})
FIELDS(metagame::FriendRequestInfo, {"publicId", &R::PublicID}, {"providerUserId", &R::ProviderUserID},
       {"name", &R::Name}, {"profilePicture", &R::ProfilePicture}, {"trophies", &R::Trophies})

namespace metagame {

const FriendInfo* MetagameFriendsCache::FriendGet(std::string_view publicId) const {
  const auto found = std::ranges::find(_friends, publicId, &FriendInfo::PublicID);
  return found == _friends.end() ? nullptr : &*found;
}

const FriendInfo* MetagameFriendsCache::LeaderboardPlayerGet() const {
  const auto found = std::ranges::find(_leaderboardFriends, _localPlayerId, &FriendInfo::PublicID);
  return found == _leaderboardFriends.end() ? nullptr : &*found;
}

// A friend who is already listed keeps name and club until the list is reloaded.
void MetagameFriendsCache::Add(FriendInfo one) {
  _friendRequestsSend.erase(one.PublicID);  // whoever is a friend has answered
  const auto known = std::ranges::find(_friends, one.PublicID, &FriendInfo::PublicID);
  if (known == _friends.end()) return _friends.push_back(std::move(one));
  known->Trophies = one.Trophies;
  known->Status = one.Status;
}

void MetagameFriendsCache::Rank(const FriendInfo& localPlayer) {
  _isUpdated = true;
  _localPlayerId = localPlayer.PublicID;
  _leaderboardFriends = _friends;
  _leaderboardFriends.push_back(localPlayer);
  std::ranges::stable_sort(_leaderboardFriends, std::greater(), &FriendInfo::Trophies);
  _onlineFriends.clear();
  int32_t position = 0;
  for (FriendInfo& one : _leaderboardFriends) {
    one.LeaderboardPosition = ++position;
    if (one.IsOnline() && one.PublicID != _localPlayerId) _onlineFriends.push_back(one);
  }
}

void MetagameFriendsCache::FriendListUpdate(const json::Value& friends, const FriendInfo& localPlayer) {
  auto rows = json::Read<std::vector<FriendRow>>(friends, json::Lenient, "friends");
  for (FriendRow& row : rows) {
    row.Status = PlayerOnlineStatusUtils::Convert(row.status);
    if (row.PublicID != localPlayer.PublicID) Add(std::move(row));
  }
  _friendsClubsIds.clear();
  for (const FriendInfo& one : _friends) _friendsClubsIds.insert(one.ClubID);
  Rank(localPlayer);
  NotifyObservers();
}

void MetagameFriendsCache::FriendListUpdate(const std::vector<RankingEntry>& rows,
                                            const FriendInfo& localPlayer) {
  for (const RankingEntry& row : rows)
    if (row.PublicId != localPlayer.PublicID)
      Add({.PublicID = row.PublicId,
           .ProfilePicture = row.ProviderUserPicURL,
           .Name = row.Name,
           .Status = row.OnlineStatus,
           .Trophies = row.Trophies});
  Rank(localPlayer);
  NotifyObservers();
}

void MetagameFriendsCache::FriendListClear() {
  _isUpdated = true;
  _friends.clear();
  _leaderboardFriends.clear();
  _onlineFriends.clear();
  _friendProviderIDs.clear();
  NotifyObservers();
}

bool MetagameFriendsCache::IsFacebookFriend(std::string_view providerUserId) const {
  return std::ranges::count(_friendProviderIDs, providerUserId) > 0;
}

void MetagameFriendsCache::ProviderFriendListUpdate(const std::vector<std::string>& providerIds) {
  _friendProviderIDs.insert(_friendProviderIDs.end(), providerIds.begin(), providerIds.end());
  NotifyObservers();
}

void MetagameFriendsCache::FriendRequestUpdate(const json::Value& requests) {
  _friendRequests = json::Read<std::vector<FriendRequestInfo>>(requests, json::Lenient, "friend requests");
  _areRequestsKnown = true;
  NotifyObservers();
}

void MetagameFriendsCache::FriendRequestAdd(const json::Value& request) {
  auto added = json::Read<FriendRequestInfo>(request, json::Lenient, "friend request");
  // The same player's earlier request may still be here, because games aren't told when one is withdrawn.
  std::erase_if(_friendRequests, [&](const auto& other) { return other.PublicID == added.PublicID; });
  _friendRequests.push_back(std::move(added));
  NotifyObservers();
}

void MetagameFriendsCache::FriendRequestRemove(std::string_view publicId) {
  const auto found = std::ranges::find(_friendRequests, publicId, &FriendRequestInfo::PublicID);
  if (found != _friendRequests.end()) _friendRequests.erase(found);
  NotifyObservers();
}

void MetagameFriendsCache::FriendRequestClear() {
  _friendRequests.clear();
  NotifyObservers();
}

}  // namespace metagame
