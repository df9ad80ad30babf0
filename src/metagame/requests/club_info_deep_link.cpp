/*
 * Builds and reads links to a club, keeps the resulting request and decides whether it can be
 * followed. TryParse yields a ClubInfoRequest, which ClubInfoRequestHandler holds until it is
 * consumed. The gate's functions keep no state and judge only by the flags they are given.
 */
#include "metagame/requests/club_info_deep_link.h"

#include "engine/core/environment.h"
#include "engine/core/text.h"
#include "engine/http/url.h"
#include "foundation/network/link.h"
#include "foundation/security/uuid_validator.h"
#include "foundation/values/string_extensions.h"

namespace metagame {

using foundation::Link;

namespace {

bool IsClubInfo(const Link& link) {
  using core::EqualsIgnoringCase;
  if (EqualsIgnoringCase(link.scheme, ClubInfoDeepLink::kScheme))
    return EqualsIgnoringCase(link.host, ClubInfoDeepLink::kPath);
  std::string_view path = link.path;
  // Drops trailing slashes, so /clubInfo/ matches as well. For a path of slashes only, npos + 1
  // wraps to 0 and the path becomes empty; starts_with then fails before substr(1) could throw.
  path = path.substr(0, path.find_last_not_of('/') + 1);
  return EqualsIgnoringCase(link.scheme, "https") && path.starts_with('/') &&
         EqualsIgnoringCase(path.substr(1), ClubInfoDeepLink::kPath) &&
         EqualsIgnoringCase(link.host, core::Environment::At("links").host);
}

// Returns the id in lower case. Empty if the link has none, or an invalid one.
std::string IdFrom(const Link& link, std::string_view name) {
  const std::string* value = link.Find(name);
  // The empty UUID is well-formed but names nobody, so it is treated like a missing one.
  if (!value || !foundation::UUIDValidator::IsValidUUID(*value) || foundation::IsEmptyUuid(*value)) return {};
  std::string id = *value;
  // The unsigned parameter matters, as std::tolower is undefined for negative values.
  std::ranges::transform(id, id.begin(), [](uint8_t c) { return static_cast<char>(std::tolower(c)); });
  return id;
}

}  // namespace

std::string ClubInfoDeepLink::BuildShareUrl(std::string_view clubId, std::string_view sharedBy) {
  using http::PercentEncoded;
  std::string url = "https://" + core::Environment::At("links").host + "/";
  url.append(kPath).append("?").append(kClubIdParam).append("=").append(PercentEncoded(clubId));
  if (!sharedBy.empty()) url.append("&").append(kSharedByParam).append("=").append(PercentEncoded(sharedBy));
  return url;
}

bool ClubInfoDeepLink::IsClubInfoLink(std::string_view url) {
  const auto link = Link::Parse(url);
  return link && IsClubInfo(*link);
}

std::optional<ClubInfoRequest> ClubInfoDeepLink::TryParse(std::string_view url) {
  const auto link = Link::Parse(url);
  if (!link || !IsClubInfo(*link)) return std::nullopt;
  ClubInfoRequest request{IdFrom(*link, kClubIdParam), IdFrom(*link, kSharedByParam)};
  // A bad club id rejects the link, while a bad sharedBy only leaves that field empty.
  // IsClubInfoLink can thus be true for a link that gives no request here.
  return request.ClubId.empty() ? std::nullopt : std::optional(std::move(request));
}

void ClubInfoRequestHandler::ReceiveRequest(ClubInfoRequest request) {
  // Stored before the event is raised, so that a listener can consume it right away.
  _pendingRequest = std::move(request);
  ClubInfoRequested();
}

ClubDeepLinkResult ClubInfoDeepLinkGate::Evaluate(bool isEnabled, bool areClubsAvailable,
                                                  bool isWelcomeBackPopupPending) {
  // The order sets which reason is given: if the feature is off and a popup is pending, the result
  // is IgnoredDisabled.
  if (!isEnabled) return ClubDeepLinkResult::IgnoredDisabled;
  if (isWelcomeBackPopupPending) return ClubDeepLinkResult::IgnoredWelcomeBack;
  return areClubsAvailable ? ClubDeepLinkResult::Opened : ClubDeepLinkResult::IgnoredClubsUnavailable;
}

bool ClubInfoDeepLinkGate::ShouldStartOnSocialTab(ClubDeepLinkResult result, bool isAppLaunch,
                                                  bool isDefaultInitialTab, bool areRemoteCharactersReady) {
  return result == ClubDeepLinkResult::Opened && isAppLaunch && isDefaultInitialTab &&
         areRemoteCharactersReady;
}

bool ClubInfoDeepLinkGate::IsBlockingPresentation(bool hasPresentedViewController, bool isReplaceable,
                                                  bool hasContentOnTop) {
  // A replaceable screen blocks only with content on top of it; with no screen presented,
  // hasContentOnTop is irrelevant.
  return hasPresentedViewController && (!isReplaceable || hasContentOnTop);
}

}  // namespace metagame
