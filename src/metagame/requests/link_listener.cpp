#include "metagame/requests/link_listener.h"

#include "engine/core/environment.h"
#include "engine/core/log.h"
#include "foundation/network/link.h"
#include "metagame/requests/external_request_handler.h"

namespace metagame {

// …partyMatch?matchCode=ab-12&matchConfig=duel, in the game's own scheme or on its web host.
static std::optional<PartyMatchInfo> ReadPartyMatch(std::string_view url) {
  const auto take = [&url](std::string_view more) {
    const auto isWord = [&](char c) {
      return std::isalnum(uint8_t(c)) || c == '_' || more.find(c) != more.npos;
    };
    const size_t length = size_t(std::ranges::find_if_not(url, isWord) - url.begin());
    const std::string word(url.substr(0, length));
    url.remove_prefix(length);
    return word;
  };
  for (const std::string& place :
       {"https://" + core::Environment::At("links").host + "/", std::string("courtfall://")}) {
    const std::string start = place + "partyMatch?matchCode=";
    const size_t found = url.find(start);
    if (found == url.npos) continue;
    url.remove_prefix(found + start.size());
    PartyMatchInfo info{.MatchCode = take("-")};
    constexpr std::string_view next = "&matchConfig=";
    if (!url.starts_with(next)) return std::nullopt;
    url.remove_prefix(next.size());
    info.ConfigName = take("");
    return info.MatchCode.empty() || info.ConfigName.empty() ? std::nullopt : std::optional(info);
  }
  return std::nullopt;
}

void LinkListener::Open(const std::string& url) const {
  const auto has = [&](std::string_view word) { return url.find(word) != url.npos; };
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
      _requests->ReplayRequestHandler->RequestReplay(_around.ReplayAddress(match), owner,
                                                     _around.ReplayFailed, PostReplayScreen::MainMenu);
  } else if (has("invite")) {
    constexpr size_t idLength = 36;
    if (const std::string id = parameter("id"); id.size() == idLength)
      _requests->FriendInviteRequestHandler->ReceiveInvite(id);
  } else if (has("partyMatch")) {
    const auto info = ReadPartyMatch(url);
    if (!info) return;
    _requests->PartyMatchRequestHandler->SetPartyMatchRequest(*info);
    if (_around.PartyMatchRequested) _around.PartyMatchRequested();
  } else {
    _requests->RequestDeepLink(url);
  }
}

}  // namespace metagame
