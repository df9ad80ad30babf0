/*
 * Sorts incoming links by the words they contain and passes each to one handler. The tests run in
 * order and the first match wins, so a link with both "replay" and "invite" counts as a replay. A
 * link that matches a kind but lacks the parts it needs is dropped, not tried as another kind.
 */
#include "metagame/requests/link_listener.h"

#include "engine/core/log.h"
#include "foundation/network/link.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/game_link.h"

namespace metagame {

// Reads …partyMatch?matchCode=ab-12&matchConfig=duel
static std::optional<PartyMatchInfo> ReadPartyMatch(std::string_view url) {
  // For matchCode=ab-12&matchConfig=duel, the first word stops at '&' and gives ab-12. Hyphens are
  // allowed only in the code, so a config written duel-2 would be read as duel.
  auto rest = AfterGamePath(url, "partyMatch?matchCode=");
  if (!rest) return std::nullopt;
  PartyMatchInfo info{.MatchCode = TakeWord(*rest, "-")};
  if (info.MatchCode.empty() || !Take(*rest, "&matchConfig=")) return std::nullopt;
  info.ConfigName = TakeWord(*rest);
  return info.ConfigName.empty() ? std::nullopt : std::optional(std::move(info));
}

void LinkListener::Open(const std::string& url) const {
  const auto has = [&](std::string_view word) { return url.find(word) != url.npos; };
  // An unparsable link and a missing parameter both read as empty, so the branches below need just
  // one check.
  const auto parameter = [link = foundation::Link::Parse(url)](std::string_view name) -> std::string {
    const std::string* value = link ? link->Find(name) : nullptr;
    return value ? *value : "";
  };
  if (ClubInfoDeepLink::IsClubInfoLink(url)) {
    if (auto request = ClubInfoDeepLink::TryParse(url))
      _requests->ClubInfoRequestHandler->ReceiveRequest(*std::move(request));
  } else if (has("promotional-event")) {
    logging::Debug("Detected Deeplink of promotional event! URL={url}", {url});
    _requests->PromotionalEventRequestHandler->AddPromotionalEventRequest(url);
  } else if (has("replay")) {
    const std::string match = parameter("replayMatchId"), owner = parameter("replayPlayerId");
    if (!match.empty() && !owner.empty())
      _requests->ReplayRequestHandler->RequestReplay(_surroundings.ReplayAddress(match), owner,
                                                     _surroundings.ReplayFailed, PostReplayScreen::MainMenu);
  } else if (has("invite")) {
    constexpr size_t idLength = 36;
    // An id of another length is ignored, so a truncated link brings up no invite.
    if (const std::string id = parameter("id"); id.size() == idLength)
      _requests->FriendInviteRequestHandler->ReceiveInvite(id);
  } else if (has("partyMatch")) {
    const auto info = ReadPartyMatch(url);
    if (!info) return;
    _requests->PartyMatchRequestHandler->SetPartyMatchRequest(*info);
    // Comes after the request is stored, because the restarted game has to find it.
    if (_surroundings.PartyMatchRequested) _surroundings.PartyMatchRequested();
  } else {
    _requests->RequestDeepLink(url);
  }
}

}  // namespace metagame
