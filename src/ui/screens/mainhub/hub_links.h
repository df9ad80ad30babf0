#pragma once

#include "engine/core/task.h"
#include "metagame/requests/club_info_deep_link.h"
#include "metagame/requests/navigation_data.h"
#include "ui/screens/mainhub/hub_context.h"

namespace ui {

class FriendChallenges;
class LoadingRequest;

// Handles what reaches the player from outside: invitations, and links to menus, clubs and party matches.
// All of them wait in the ExternalRequestHandler, which outlasts the hub, until the player is home.
class HubLinks : public core::Object {
 public:
  explicit HubLinks(const HubRef& hub);

 private:
  core::Task<> Listen();
  core::Task<> AwaitHome();
  void GreetIfHome();
  core::Task<> FollowMenuLinks();
  void Follow(const metagame::NavigationData& place);
  void OnFriendInvite() { ShowFriendsWhenHome().Forget(); }
  core::Task<> ShowFriendsWhenHome();
  void TryPresentRequestedClubInfo();
  core::Task<> PresentRequestedClubInfoWhenHubIsFree();
  core::Task<> OpenRequestedClubInfo(metagame::ClubInfoRequest request);
  bool IsHubFreeForClubInfo() const;
  void OnInvitationsChanged();
  core::Task<> JoinPartyMatch();

  const HubRef _hub;
  const std::shared_ptr<FriendChallenges> _challenges;
  bool _isWaitingToPresentClubInfo = false;
  std::weak_ptr<const LoadingRequest> _clubInfoLoading;  // expires once the club's popup opens
};

// Decides in which tab a new hub opens if links are waiting. They win over the tab to which a match leads
// back.
void MakeWayForLinks(const HubContext& hub);

// Opens a club's popup over the social tab. Completes once the popup is open, or if the club can't be loaded.
// `location` says where the player came from, for reports.
core::Task<> ShowClub(const HubContext& hub, std::string clubId, std::string_view location,
                      std::string sharedBy = {});

}  // namespace ui
