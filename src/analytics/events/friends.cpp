/*
 * Reports friend match invitations, friend matchmaking and friend list actions. The local player's
 * facts change key prefix with the player's role: they become Sender keys when the player invites
 * and Receiver keys when the player was invited. The friend list events add nothing to what the
 * caller passed in. The lambdas capture arguments by reference, so Log has to run them before the
 * method returns.
 */
#include "analytics/reporting.h"

namespace analytics {

// Describes the local player as the inviting side, for events logged before or at the moment an
// invitation goes out.
static json::Value FriendlySenderKeys(const PlayerFacts& player) {
  return json::Object({{"SenderTrophies", player.Trophies},
                       {"SenderHighestUnlockedTour", player.HighestTour},
                       {"SenderLeague", player.LeagueNameKey},
                       {"SenderLeagueId", player.LeagueId},
                       {"SenderId", player.PublicId}});
}

// Parameters of events about an invitation that the player received.
static json::Value InvitationKeys(const FriendMatchInvitation& invitation, const PlayerFacts& player) {
  // The receiver is the local player, so the Receiver values come from PlayerFacts. The sender is
  // known here just by the id in the invitation, which is why that side has no trophies or league.
  return json::Object({{"ReceiverTrophies", player.Trophies},
                       {"ReceiverHighestUnlockedTour", player.HighestTour},
                       {"ReceiverLeague", player.LeagueNameKey},
                       {"ReceiverLeagueId", player.LeagueId},
                       {"ReceiverId", player.PublicId},
                       {"SenderId", invitation.SenderId},
                       {"MatchId", invitation.MatchId},
                       {"TourId", invitation.TourId},
                       {"LevelCap", invitation.LevelCap},
                       {"AllStrings", invitation.AllowAllStrings}});
}

// Here ReceiverId is the friend to be invited and the local player is merged in as the sender, the
// reverse of the roles in InvitationKeys.
void RudaraAnalytics::EnteredFriendMatchCreatePopup(std::string_view opponentId, bool isFacebookFriend) {
  Log("EnteredFriendMatchCreatePopup", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"ReceiverId", opponentId}, {"IsFacebookFriend", isFacebookFriend}}),
                  FriendlySenderKeys(player)});
  });
}

// No receiver id is passed in, so the event identifies just the sending side along with the match
// settings.
void RudaraAnalytics::FriendMatchInvitationSent(int32_t levelCap, bool allStrings, std::string_view tourId,
                                                bool isFacebookFriend) {
  Log("FriendMatchInvitationSent", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"LevelCap", levelCap},
                                {"TourId", tourId},
                                {"AllStrings", allStrings},
                                {"IsFacebookFriend", isFacebookFriend}}),
                  FriendlySenderKeys(player)});
  });
}

// Sends InvitationKeys alone, whereas the accept, reject, cancel and mute events add
// IsFacebookFriend to them.
void RudaraAnalytics::FriendMatchInvitationReceived(const FriendMatchInvitation& invitation) {
  Log("FriendMatchInvitationReceived",
      [&](const PlayerFacts& player) { return InvitationKeys(invitation, player); });
}

// IsFacebookFriend is merged in here and not placed in InvitationKeys, because adding it to the
// helper would also change the received event.
void RudaraAnalytics::FriendMatchInvitationAccepted(const FriendMatchInvitation& invitation) {
  Log("FriendMatchInvitationAccepted", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"IsFacebookFriend", invitation.IsFacebookFriend}}),
                  InvitationKeys(invitation, player)});
  });
}

void RudaraAnalytics::FriendMatchInvitationRejected(const FriendMatchInvitation& invitation) {
  Log("FriendMatchInvitationRejected", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"IsFacebookFriend", invitation.IsFacebookFriend}}),
                  InvitationKeys(invitation, player)});
  });
}

// The event name is spelled with one "l", unlike the method name. Searches and queries must use
// "Canceled".
void RudaraAnalytics::FriendMatchInvitationCancelled(const FriendMatchInvitation& invitation) {
  Log("FriendMatchInvitationCanceled", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"IsFacebookFriend", invitation.IsFacebookFriend}}),
                  InvitationKeys(invitation, player)});
  });
}

// Carries the same keys as the accept and reject events, so the player's possible reactions to an
// invitation can be compared directly.
void RudaraAnalytics::FriendMatchInvitationMute(const FriendMatchInvitation& invitation) {
  Log("FriendMatchInvitationMute", [&](const PlayerFacts& player) {
    return Merge({json::Object({{"IsFacebookFriend", invitation.IsFacebookFriend}}),
                  InvitationKeys(invitation, player)});
  });
}

// The event name speaks of matchmaking in general; MatchType "FriendMatch" is what marks the
// friendly match, and IsBot is fixed to false. ElapsedTime is measured from the time kept under
// "friendMatchmakingTimestamp", so that must be recorded before this call. The match id and tour
// come from the arguments and do not depend on stored match values.
void RudaraAnalytics::EnteredMatchFromFriendlyMatchRequest(int32_t tourNumber, std::string_view matchId,
                                                           int32_t opponentTrophies) {
  Log("EnteredMatchFromMatchmaking", [&](const PlayerFacts& player) {
    return json::Object({{"MatchId", matchId},
                         {"MatchType", "FriendMatch"},
                         {"MatchCount", player.TotalMatches},
                         {"Tour", tourNumber},
                         {"ElapsedTime", SecondsSince("friendMatchmakingTimestamp")},
                         {"IsBot", false},
                         {"Locale", Locale()},
                         {"Mu", player.Mu},
                         {"Sigma", player.Sigma},
                         {"Region", Region(player)},
                         {"CharacterTrophies", player.CharacterTrophies},
                         {"OpponentCharacterTrophies", opponentTrophies}});
  });
}

// Uses the same MatchType value as EnteredMatchFromFriendlyMatchRequest, so failures and
// successful entries can be set against each other.
void RudaraAnalytics::FriendMatchmakingError(std::string_view error) {
  Log("ErrorOnMatchmaking", [&](const PlayerFacts& player) {
    return json::Object(
        {{"Error", error}, {"MatchType", "FriendMatch"}, {"Locale", Locale()}, {"Region", Region(player)}});
  });
}

// FacebookId is sent whatever facebookConnected says, so the id should be read together with the
// flag.
void RudaraAnalytics::EnteredFriendsTab(int32_t totalFriendCount, bool facebookConnected,
                                        std::string_view facebookId) {
  Log("EnteredFriendsTab", [&] {
    return json::Object({{"TotalFriendCount", totalFriendCount},
                         {"FacebookConnected", facebookConnected},
                         {"FacebookId", facebookId}});
  });
}

void RudaraAnalytics::GeneratedFriendInviteLink(std::string_view link) {
  Log("GeneratedFriendInviteLink", [&] { return json::Object({{"InviteLink", link}}); });
}

void RudaraAnalytics::EnteredFriendRequestsPopup(int32_t requestCount) {
  Log("EnteredFriendRequestsPopup", [&] { return json::Object({{"RequestCount", requestCount}}); });
}

void RudaraAnalytics::AcceptFriendRequest(std::string_view friendPublicId, bool isFacebookFriend) {
  Log("AcceptFriendRequest", [&] {
    return json::Object({{"FriendPublicId", friendPublicId}, {"IsFacebookFriend", isFacebookFriend}});
  });
}

// Sends the event name without parameters. Neither the number of requests nor the friends' ids are
// recorded, and no AcceptFriendRequest event is logged from here for the single friends.
void RudaraAnalytics::AcceptAllFriendRequests() { Log("AcceptAllFriendRequests"); }

void RudaraAnalytics::RejectFriendRequest(std::string_view friendPublicId, bool isFacebookFriend) {
  Log("RejectFriendRequest", [&] {
    return json::Object({{"FriendPublicId", friendPublicId}, {"IsFacebookFriend", isFacebookFriend}});
  });
}

// Like accepting all, this sends a bare event name, so per-friend rejections are found just under
// RejectFriendRequest.
void RudaraAnalytics::RejectAllFriendRequests() { Log("RejectAllFriendRequests"); }

void RudaraAnalytics::FriendRemoved(std::string_view friendPublicId) {
  Log("FriendRemoved", [&] { return json::Object({{"FriendPublicId", friendPublicId}}); });
}

// Each value comes from the caller and none from the stored match state, so the event can describe
// a match that is already over.
void RudaraAnalytics::FriendRequestSentThroughMatchLog(std::string_view opponentId,
                                                       std::string_view opponentName,
                                                       int32_t opponentTrophies, int32_t playerPoints,
                                                       int32_t opponentPoints, std::string_view tourId) {
  Log("FriendRequestSentThroughMatchLog", [&] {
    return json::Object({{"OpponentId", opponentId},
                         {"OpponentName", opponentName},
                         {"OpponentTrophies", opponentTrophies},
                         {"PlayerPoints", playerPoints},
                         {"OpponentPoints", opponentPoints},
                         {"TourId", tourId}});
  });
}

}  // namespace analytics
