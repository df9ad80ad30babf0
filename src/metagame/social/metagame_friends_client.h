#pragma once

#include "metagame/player/metagame_sync_client.h"
#include "metagame/social/metagame_friends_cache.h"

namespace metagame {

// The player's friends: those who accepted a request, and friends from Facebook. Keeps the cache up to date
// as long as it exists.
class MetagameFriendsClient {
 public:
  struct Services {
    std::shared_ptr<net::IMetagameClient> Client;
    std::shared_ptr<net::IMetagameClientQueue> Queue;
    std::shared_ptr<MetagameFriendsCache> Friends;
    std::shared_ptr<const MetagamePlayerCache> Player;
    std::shared_ptr<MetagameSyncClient> Sync;
    std::shared_ptr<const configuration::IRuntimeConfiguration> Configuration;
  };

  explicit MetagameFriendsClient(Services services);
  ~MetagameFriendsClient();
  MetagameFriendsClient(const MetagameFriendsClient&) = delete;
  MetagameFriendsClient& operator=(const MetagameFriendsClient&) = delete;

  // Screens can cancel these requests with `token`. If the friend list can't be loaded, the game goes on; if
  // the friend requests can't, it may restart.
  core::Task<> UpdateFriendListIfNecessary(core::CancelToken token = {});
  core::Task<> FriendListLoad(core::CancelToken token = {});  // reloads the whole list
  core::Task<> UpdateFriendRequestsList(core::CancelToken token = {});

  bool IsFacebookEnabled() const;
  bool IsFacebookConnected() const;

  core::Task<> CreateFriendRequest(std::string friendPublicId);
  core::Task<> CreateFriendRequestFromRequester(std::string requesterPublicId);  // after following their link
  // The text key that explains why one of these two requests failed.
  static const char* ErrorTextKey(const net::MetagameClientResponseException& error);

  core::Task<> AcceptFriendRequest(const std::string& friendPublicId);
  core::Task<> RefuseFriendRequest(const std::string& friendPublicId);
  core::Task<> AcceptAllFriendRequests();
  core::Task<> RefuseAllFriendRequests();
  // The friend stays in the cache until the list is loaded again.
  core::Task<> RemoveFriend(const std::string& friendPublicId);

 private:
  core::Task<> AnswerRequest(const char* route, const std::string& friendPublicId);
  core::Task<> AnswerAllRequests(const char* route);

  const std::shared_ptr<const Services> _services;
};

}  // namespace metagame
