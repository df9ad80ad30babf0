#pragma once

#include "engine/core/enumeration.h"
#include "engine/core/event.h"

namespace metagame {

// A request to show a club.
struct ClubInfoRequest {
  std::string ClubId;
  std::string SharedBy;  // who sent the link; empty if unknown
};

// Links that show a club: courtfall://clubInfo?clubId=…&sharedBy=…, or the same on the game's web host.
struct ClubInfoDeepLink {
  static constexpr std::string_view kPath = "clubInfo", kClubIdParam = "clubId", kSharedByParam = "sharedBy",
                                    kScheme = "courtfall";

  static std::string BuildShareUrl(std::string_view clubId, std::string_view sharedBy = {});
  static bool IsClubInfoLink(std::string_view url);  // whatever its parameters are
  static std::optional<ClubInfoRequest> TryParse(std::string_view url);
};

// Keeps the request until a screen can show the club.
class ClubInfoRequestHandler : public core::Object {
 public:
  core::Event<> ClubInfoRequested;

  void ReceiveRequest(ClubInfoRequest request);  // replaces an earlier one
  bool HasPendingRequest() const { return _pendingRequest.has_value(); }
  std::optional<ClubInfoRequest> ConsumeRequest() { return std::exchange(_pendingRequest, std::nullopt); }

 private:
  std::optional<ClubInfoRequest> _pendingRequest;
};

ENUM(ClubDeepLinkResult, int32_t, Opened, IgnoredClubsUnavailable, IgnoredWelcomeBack, IgnoredDisabled)

// Decides whether the main hub can follow such a link.
struct ClubInfoDeepLinkGate {
  static ClubDeepLinkResult Evaluate(bool isEnabled, bool areClubsAvailable, bool isWelcomeBackPopupPending);
  static bool ShouldStartOnSocialTab(ClubDeepLinkResult result, bool isAppLaunch, bool isDefaultInitialTab,
                                     bool areRemoteCharactersReady);
  static bool IsBlockingPresentation(bool hasPresentedViewController, bool isReplaceable,
                                     bool hasContentOnTop);

  struct HubState {
    bool isHubPresenting = false, isCurrentTabPresenting = false, hasEnqueuedViewControllers = false,
         isGatingTabOnRemoteCharacters = false, isLoadingClubInfo = false, hasPendingPartyMatch = false,
         isMainMenuBusy = false;
    bool operator==(const HubState&) const = default;
  };
  static bool IsHubFree(const HubState& state) { return state == HubState(); }
};

}  // namespace metagame
