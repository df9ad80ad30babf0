#pragma once

#include "metagame/requests/club_info_deep_link.h"
#include "metagame/requests/friend_invite_request_handler.h"
#include "metagame/requests/navigation_data.h"
#include "metagame/requests/party_match_request_handler.h"
#include "metagame/requests/promotional_event_request_handler.h"
#include "metagame/requests/replay_request_handler.h"

namespace metagame {

class IDeepLinkHandler {
 public:
  virtual ~IDeepLinkHandler() = default;
  virtual bool IsSupportedLink(const std::string& url) const = 0;
  virtual NavigationData ConsumeLink(const std::string& url) = 0;
};

// Requests that come from links outside of the game. They often arrive long before a screen can follow them,
// so each kind of request waits in its handler, even while the game restarts.
class ExternalRequestHandler : public core::Object {
 public:
  ExternalRequestHandler(std::shared_ptr<IReplayRequestHandler> replay,
                         std::shared_ptr<IFriendInviteRequestHandler> friendInvite,
                         std::shared_ptr<PromotionalEventRequestHandler> promotionalEvent,
                         std::shared_ptr<IPartyMatchRequestHandler> partyMatch,
                         std::shared_ptr<ClubInfoRequestHandler> clubInfo)
      : ReplayRequestHandler(std::move(replay)),
        FriendInviteRequestHandler(std::move(friendInvite)),
        PromotionalEventRequestHandler(std::move(promotionalEvent)),
        PartyMatchRequestHandler(std::move(partyMatch)),
        ClubInfoRequestHandler(std::move(clubInfo)) {}

  std::shared_ptr<IReplayRequestHandler> ReplayRequestHandler;
  const std::shared_ptr<IFriendInviteRequestHandler> FriendInviteRequestHandler;
  const std::shared_ptr<metagame::PromotionalEventRequestHandler> PromotionalEventRequestHandler;
  const std::shared_ptr<IPartyMatchRequestHandler> PartyMatchRequestHandler;
  const std::shared_ptr<metagame::ClubInfoRequestHandler> ClubInfoRequestHandler;

  // All other links lead to a place in the menus. The latest one waits until this event has a handler, whose
  // owner then calls ConsumePendingLink.
  core::Event<const NavigationData&> DeepLinkNavigationRequest;
  void AddDeepLinkHandler(std::shared_ptr<IDeepLinkHandler> handler) {
    _deepLinkHandlers.push_back(std::move(handler));
  }
  void RequestDeepLink(const std::string& url);
  void ConsumePendingLink();
  bool HasPendingLink() const { return !_pendingDeepLink.empty(); }

 private:
  std::shared_ptr<IDeepLinkHandler> HandlerFor(const std::string& url) const;

  std::string _pendingDeepLink;
  std::vector<std::shared_ptr<IDeepLinkHandler>> _deepLinkHandlers;
};

}  // namespace metagame
