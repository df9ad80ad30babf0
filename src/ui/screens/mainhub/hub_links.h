#pragma once

#include "engine/core/task.h"
#include "metagame/requests/club_info_deep_link.h"
#include "metagame/requests/navigation_data.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class FriendChallenges;
class LoadingRequest;

// Follows what reaches players from outside while the hub shows: links into the menus, to clubs and to matches with
// others, and invitations. Requests that came earlier waited for it.
class HubLinks : public core::Object {
 public:
  explicit HubLinks(const HubRef& hub);

 private:
  core::Task<> Listen();
  void OnDeepLinkNavigationRequest(const metagame::NavigationData& place) { FollowWhenHome(place).Forget(); }
  core::Task<> AwaitHome();
  core::Task<> FollowWhenHome(metagame::NavigationData place);
  void OnFriendInvite() { ShowFriendsWhenHome().Forget(); }
  core::Task<> ShowFriendsWhenHome();
  void TryPresentRequestedClubInfo();
  core::Task<> PresentRequestedClubInfoWhenHubIsFree();
  core::Task<> OpenRequestedClubInfo(metagame::ClubInfoRequest request);
  bool IsHubFreeForClubInfo() const;
  void OnInvitationsChanged();
  void JoinPartyMatch();

  const HubRef _hub;
  const std::shared_ptr<FriendChallenges> _challenges;
  bool _isWaitingToPresentClubInfo = false;
  std::weak_ptr<const LoadingRequest> _clubInfoLoading;  // until the club's popup is there
};

// Opens what is known of a club over the social tab, and ends once it shows or can't be had. `location`: from where,
// for reports.
core::Task<> ShowClub(const HubContext& hub, std::string clubId, std::string_view location,
                      std::string sharedBy = {});

}  // namespace ui
