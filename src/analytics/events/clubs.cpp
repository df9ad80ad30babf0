/*
 * Reports club events: membership, applications, sharing, chat, search, league standings and
 * cheer-ups. Each method hands Log an event name and a builder for the JSON keys. The builder
 * takes PlayerFacts when the event needs something about the local player, such as the highest
 * tour; otherwise it works from the arguments alone. Club ids come from the caller and are not
 * looked up in the player's facts. The two competition popups also merge in the keys from
 * ClubSlamKeys, and ClubJoined sends an attribution event besides its log entry.
 */
#include "analytics/reporting.h"

namespace analytics {

// Shared by both standing events so that their common keys can't drift apart. Current and previous
// division are sent side by side, along with the Promoted and Demoted flags, which are copied from
// the standing and not worked out from the divisions.
static json::Value StandingKeys(const ClubLeagueStanding& standing) {
  return json::Object({{"ClubId", standing.ClubId},
                       {"Ranking", standing.Rank},
                       {"Earnings", standing.Earnings},
                       {"ClubLeagueDivision", standing.Division},
                       {"PreviousClubDivision", standing.PreviousDivision},
                       {"IsInLeague", standing.IsInLeague},
                       {"Promoted", standing.Promoted},
                       {"Demoted", standing.Demoted}});
}

// The competition type is read from the slam's state when the builder runs, so that state has to
// be loaded before the popup is reported.
void RudaraAnalytics::ClubCompetitionAnnouncementPopupShown() {
  Log("ClubCompetitionAnnouncementPopupShown", [&](const PlayerFacts& player) {
    // The key is "eventType" with a small first letter, unlike most keys here. Plain keys are sent
    // as written, since the renaming to upper camel case is applied only to the records inside
    // ClubSlamKeys.
    return Merge(
        {json::Object({{"eventType", NullIfEmpty(ClubSlam().CompetitionType)}}), ClubSlamKeys(player)});
  });
}

// Carries the same keys as the announcement popup, so the event name alone tells the two apart.
void RudaraAnalytics::ClubCompetitionEventPopupShown() {
  Log("ClubCompetitionEventPopupShown", [&](const PlayerFacts& player) {
    return Merge(
        {json::Object({{"eventType", NullIfEmpty(ClubSlam().CompetitionType)}}), ClubSlamKeys(player)});
  });
}

void RudaraAnalytics::ShowClubLeagueStandingWithPrize(const ClubLeagueStanding& standing,
                                                      std::string_view bagType) {
  // Uses the same event name as the variant without a prize. The presence of BagReward is what
  // marks a standing shown with one, so the key is added even if bagType is empty.
  Log("ShowClubLeagueStanding", [&] {
    return Merge({StandingKeys(standing), json::Object({{"BagReward", bagType}})});
  });
}

void RudaraAnalytics::ShowClubLeagueStandingWithoutPrize(const ClubLeagueStanding& standing) {
  Log("ShowClubLeagueStanding", [&] { return StandingKeys(standing); });
}

void RudaraAnalytics::SocialTabSelected(std::string_view tabType, std::string_view clubId) {
  Log("SocialTabSelected", [&](const PlayerFacts& player) {
    // IsInClub is sent as the number 0 or 1, not as a boolean, and depends on the player's own
    // ClubId, not on the clubId argument. A player without a club who passes clubId "abc" is
    // reported with ClubId "abc" and IsInClub 0.
    return json::Object({{"TabType", tabType},
                         {"ClubId", clubId},
                         {"IsInClub", player.ClubId.empty() ? 0 : 1},
                         {"HighestUnlockedTour", player.HighestTourId}});
  });
}

void RudaraAnalytics::ClubCreated(std::string_view clubId) {
  Log("ClubCreated", [&](const PlayerFacts& player) {
    return json::Object({{"ClubId", clubId}, {"HighestUnlockedTour", player.HighestTourId}});
  });
}

void RudaraAnalytics::ClubUpdated(std::string_view clubId) {
  // Needs nothing about the player, so the builder takes no argument; Log accepts both forms.
  Log("ClubUpdated", [&] { return json::Object({{"ClubId", clubId}}); });
}

void RudaraAnalytics::ClubInfoOpened(std::string_view clubId, std::string_view location,
                                     std::string_view sharedBy) {
  Log("ClubInfoOpened", [&] {
    // The sharer passes through NullIfEmpty because a club can be opened without one, while the
    // club id and location are sent as given.
    return json::Object({{"ClubId", clubId}, {"Location", location}, {"SharedBy", NullIfEmpty(sharedBy)}});
  });
}

void RudaraAnalytics::ClubApplicationSent(std::string_view clubId, bool wroteCustomMessage) {
  // Records whether a custom message was written, but not its text.
  Log("ClubApplicationSent", [&](const PlayerFacts& player) {
    return json::Object({{"ClubId", clubId},
                         {"WroteCustomMessage", wroteCustomMessage},
                         {"HighestUnlockedTour", player.HighestTourId}});
  });
}

void RudaraAnalytics::ClubApplicationAccepted(std::string_view clubId) {
  Log("ClubApplicationAccepted", [&] { return json::Object({{"ClubId", clubId}}); });
}

void RudaraAnalytics::ClubApplicationDenied(std::string_view clubId) {
  Log("ClubApplicationDenied", [&] { return json::Object({{"ClubId", clubId}}); });
}

void RudaraAnalytics::ClubJoined(std::string_view clubId, std::string_view clubCode,
                                 std::string_view clubName, int32_t memberCount,
                                 std::string_view leagueDivision, int32_t leagueRank) {
  // The club's details are all supplied by the caller, so they describe the club as the caller saw
  // it at the time of joining.
  Log("ClubJoined", [&] {
    return json::Object({{"ClubId", clubId},
                         {"ClubCode", clubCode},
                         {"ClubName", clubName},
                         {"MemberCount", memberCount},
                         {"LeagueDivision", leagueDivision},
                         {"LeagueRank", leagueRank}});
  });
  // Goes out in addition to the log entry and carries just the name, without any of the club's
  // details. Renaming the event means changing both literals.
  SendAttributionEvent("ClubJoined");
}

void RudaraAnalytics::ClubInvitationPopupShown(std::string_view inviteeId, std::string_view clubId) {
  Log("ClubInvitationPopupShown", [&] {
    // These keys start with small letters, so the club is under "clubId" here and under "ClubId"
    // in the other events. Queries across events have to allow for both.
    return json::Object({{"inviteeId", inviteeId}, {"clubId", clubId}});
  });
}

void RudaraAnalytics::ClubDeepLinkOpened(std::string_view clubId, std::string_view sharedByPlayerId,
                                         std::string_view openedByPlayerId, EnumName result) {
  Log("ClubDeepLinkOpened", [&] {
    // Two players are involved: the one who shared the link, who may be unknown and so goes
    // through NullIfEmpty, and the one who opened it, whose id is sent unchanged.
    return json::Object({{"ClubId", clubId},
                         {"SharedByPlayerId", NullIfEmpty(sharedByPlayerId)},
                         {"OpenedByPlayerId", openedByPlayerId},
                         {"Result", result}});
  });
}

void RudaraAnalytics::ClubShareClicked(std::string_view clubId, std::string_view sharedByPlayerId,
                                       EnumName role) {
  Log("ClubShareClicked", [&] {
    // The sharer is the one acting here, so the id is sent directly, without the NullIfEmpty used
    // when a link is opened.
    return json::Object({{"ClubId", clubId}, {"SharedByPlayerId", sharedByPlayerId}, {"Role", role}});
  });
}

void RudaraAnalytics::ClubMemberKicked(std::string_view clubId) {
  // Holds the club alone. Unlike the promotion and demotion events, it doesn't say which member
  // was affected.
  Log("ClubMemberKicked", [&] { return json::Object({{"ClubId", clubId}}); });
}

void RudaraAnalytics::ClubMemberPromoted(std::string_view clubId, std::string_view promotedPlayerId) {
  Log("ClubMemberPromoted", [&] {
    return json::Object({{"ClubId", clubId}, {"PromotedPlayerId", promotedPlayerId}});
  });
}

void RudaraAnalytics::ClubMemberDemoted(std::string_view clubId, std::string_view demotedPlayerId) {
  Log("ClubMemberDemoted", [&] {
    return json::Object({{"ClubId", clubId}, {"DemotedPlayerId", demotedPlayerId}});
  });
}

void RudaraAnalytics::ClubMemberLeft(std::string_view clubId, bool wasOwner, bool clanDeleted) {
  Log("ClubMemberLeft", [&] {
    // The last key says "Clan" where the others say "Club". The two flags are independent
    // arguments, and nothing here checks one against the other.
    return json::Object({{"ClubId", clubId}, {"WasOwner", wasOwner}, {"ClanDeleted", clanDeleted}});
  });
}

void RudaraAnalytics::ClubChatMessageSent(std::string_view clubId, std::string_view messageType) {
  Log("ClubChatMessageSent", [&] {
    // Sends the kind of message but none of its content.
    return json::Object({{"ClubId", clubId}, {"MessageType", messageType}});
  });
}

void RudaraAnalytics::ClubAddMemberAsFriend(std::string_view clubId) {
  Log("ClubAddMemberAsFriend", [&] { return json::Object({{"ClubId", clubId}}); });
}

void RudaraAnalytics::ClubSearchRequest(const ClubSearch& search) {
  // ResultCount is part of the search passed in, so this has to be called once the results are
  // known, not when the request is made.
  Log("ClubSearchRequest", [&] {
    return json::Object({{"Input", search.Input},
                         {"Language", search.Language},
                         {"ClubType", search.ClubType},
                         {"OnlyFriendsClubs", search.OnlyFriendsClubs},
                         {"ResultCount", search.ResultCount}});
  });
}

void RudaraAnalytics::ClubLeagueTabSelected(std::string_view tabType, std::string_view clubId) {
  // Unlike SocialTabSelected, this has no IsInClub key, so the club id is the one hint about
  // membership.
  Log("ClubLeagueTabSelected", [&](const PlayerFacts& player) {
    return json::Object(
        {{"TabType", tabType}, {"ClubId", clubId}, {"HighestUnlockedTour", player.HighestTourId}});
  });
}

void RudaraAnalytics::CheerUpRequestSent(std::string_view clubId, std::string_view bagTourId,
                                         std::string_view bagType) {
  Log("CheerUpRequestSent", [&] {
    // BagTourId and BagType together describe the bag. CheerUpSent uses the same three keys, which
    // lets requests be compared with the cheers sent for the same kind of bag.
    return json::Object({{"ClubId", clubId}, {"BagTourId", bagTourId}, {"BagType", bagType}});
  });
}

void RudaraAnalytics::CheerUpRequestsPopupOpened(std::string_view clubId) {
  Log("CheerUpRequestsPopupOpened", [&] { return json::Object({{"ClubId", clubId}}); });
}

void RudaraAnalytics::CheerUpSent(std::string_view clubId, std::string_view bagTourId,
                                  std::string_view bagType) {
  Log("CheerUpSent", [&] {
    return json::Object({{"ClubId", clubId}, {"BagTourId", bagTourId}, {"BagType", bagType}});
  });
}

void RudaraAnalytics::CheerUpSentToAll(std::string_view clubId, int32_t softCurrencyEarned) {
  Log("CheerUpSentToAll", [&] {
    // One event covers the whole batch, with the soft currency as a single figure and no bag
    // details, so it can't be split by bag as CheerUpSent can.
    return json::Object({{"ClubId", clubId}, {"SoftCurrencyEarned", softCurrencyEarned}});
  });
}

void RudaraAnalytics::ClubMemberMuted(std::string_view clubId, std::string_view mutedPlayerId) {
  Log("ClubMemberMuted", [&] {
    // The muted player has a key of its own, and ClubMemberUnmuted uses a different one. Pairing
    // the two events means matching MutedPlayerId with UnmutedPlayerId.
    return json::Object({{"ClubId", clubId}, {"MutedPlayerId", mutedPlayerId}});
  });
}

void RudaraAnalytics::ClubMemberUnmuted(std::string_view clubId, std::string_view unmutedPlayerId) {
  Log("ClubMemberUnmuted", [&] {
    return json::Object({{"ClubId", clubId}, {"UnmutedPlayerId", unmutedPlayerId}});
  });
}

}  // namespace analytics
