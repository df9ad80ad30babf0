/*
 * Checks the way of an outside request, such as a link, an invitation or a replay, from its raw
 * text to the part of the game that handles it. The first tests take the parsers and the single
 * request handlers one by one, mainly for what they refuse and how long a request waits. The last
 * test joins them behind a LinkListener and checks that each link reaches one receiver or none.
 */
#include "metagame/requests/external_request_handler.h"

#include "configuration/test_client_config.h"
#include "engine/core/engine_test.h"
#include "metagame/requests/game_center_activities.h"
#include "metagame/requests/link_listener.h"

namespace metagame {
namespace {

constexpr std::string_view kClub = "0A1B2C3D-0000-4000-8000-00000000000F";
// The same id as kClub: parsed ids come out in lower case, whatever the link used.
constexpr std::string_view kClubInLowerCase = "0a1b2c3d-0000-4000-8000-00000000000f";

struct ExternalRequests : core::EngineTest {};

TEST_F(ExternalRequests, ClubLinksAreReadInAllTheirForms) {
  // Puts the real id in place of "ID", keeping the equals sign, and gives club and sharer with a
  // bar between them, or "none" for a refused link.
  const auto clubOf = [](std::string link) {
    const size_t at = link.find("=ID");
    if (at != link.npos) link.replace(at + 1, 2, kClub);
    const auto request = ClubInfoDeepLink::TryParse(link);
    return request ? request->ClubId + "|" + request->SharedBy : "none";
  };
  const std::string club = std::string(kClubInLowerCase) + "|";
  // Scheme, host, path and key ignore case, and the first clubId wins over a second. A sharer that
  // isn't an id is dropped without refusing the link, so the part after the bar stays empty.
  for (const char* link : {"courtfall://clubInfo?clubId=ID", "COURTFALL://CLUBINFO/?x&CLUBID=ID&clubId=1",
                           "https://links.courtfall.example/clubInfo/?clubId=ID&sharedBy=nobody",
                           "https://Links.Courtfall.example:443/clubInfo?clubId=ID#top"})
    EXPECT_EQ(clubOf(link), club) << link;
  // Among these are a host that only stands before an @, an id in braces, an id of zeros, a
  // missing path and a broken escape.
  for (const char* link :
       {"http://links.courtfall.example/clubInfo?clubId=ID", "https://evil.example/clubInfo?clubId=ID",
        "https://links.courtfall.example@evil.example/clubInfo?clubId=ID",
        "courtfall://clubInfo?clubId={0A1B2C3D-0000-4000-8000-00000000000F}",
        "courtfall://clubInfo?clubId=00000000-0000-0000-0000-000000000000", "courtfall://clubInfo",
        "clubInfo", "", "https://links.courtfall.example?clubId=ID", "courtfall://clubInfo?clubId=%"})
    EXPECT_EQ(clubOf(link), "none") << link;

  const std::string shared = ClubInfoDeepLink::BuildShareUrl(kClub, kClub);
  EXPECT_EQ(clubOf(shared), club + std::string(kClubInLowerCase));
  // Building a link escapes the id but doesn't check that it is one.
  EXPECT_EQ(ClubInfoDeepLink::BuildShareUrl("a b"), "https://links.courtfall.example/clubInfo?clubId=a%20b");
}

TEST_F(ExternalRequests, TheHubFollowsClubLinksOnlyWhenItCan) {
  using Gate = ClubInfoDeepLinkGate;
  // The first flag outranks the others, which are both set here. If the second is off, the third
  // decides which reason is given.
  EXPECT_EQ(Gate::Evaluate(false, true, true), ClubDeepLinkResult::IgnoredDisabled);
  EXPECT_EQ(Gate::Evaluate(true, false, true), ClubDeepLinkResult::IgnoredWelcomeBack);
  EXPECT_EQ(Gate::Evaluate(true, false, false), ClubDeepLinkResult::IgnoredClubsUnavailable);
  EXPECT_EQ(Gate::Evaluate(true, true, false), ClubDeepLinkResult::Opened);
  EXPECT_TRUE(Gate::IsHubFree({}));
  // A single busy flag is enough to hold a link back.
  EXPECT_FALSE(Gate::IsHubFree({.isMainMenuBusy = true}));
}

// Handles links that begin with "gym".
struct Gym : IDeepLinkHandler {
  bool IsSupportedLink(const std::string& url) const override { return url.starts_with("gym"); }
  NavigationData ConsumeLink(const std::string& url) override { return {"gym", url}; }
};

TEST_F(ExternalRequests, TheLatestLinkWaitsForAScreen) {
  ExternalRequestHandler requests(nullptr, nullptr, nullptr, nullptr, nullptr);
  requests.AddDeepLinkHandler(std::make_shared<Gym>());
  requests.RequestDeepLink("gym1");
  // Nobody listens yet, so the link must stay pending instead of getting lost.
  requests.ConsumePendingLink();
  EXPECT_TRUE(requests.HasPendingLink());
  // Even a link that no handler supports replaces the one that waits, so gym1 is never visited.
  requests.RequestDeepLink("unknown");
  EXPECT_FALSE(requests.HasPendingLink());
  requests.RequestDeepLink("gym2");

  std::string visited;
  const auto screen =
      requests.DeepLinkNavigationRequest.Add([&](const NavigationData& to) { visited += to.Target; });
  // The first call delivers gym2 and the second finds nothing. With a screen listening, gym3 then
  // needs no such call.
  requests.ConsumePendingLink();
  requests.ConsumePendingLink();
  requests.RequestDeepLink("gym3");
  EXPECT_EQ(visited, "gym2gym3");
  EXPECT_FALSE(requests.HasPendingLink());
}

TEST_F(ExternalRequests, GameCentresLeadIntoTheMenusOnceTheyAreOn) {
  const auto configuration = std::make_shared<configuration::TestClientConfig>();
  GameCenterActivities activities(configuration);
  const auto placeOf = [&](const std::string& link) {
    if (!activities.IsSupportedLink(link)) return std::string("none");
    const NavigationData place = activities.ConsumeLink(link);
    return place.Category + "/" + place.Target;
  };
  EXPECT_EQ(placeOf("courtfall://gamecenter/shop?id=gems"), "none");
  // Switched on after activities was built, which shows that the setting is read anew for each
  // link.
  configuration->config.ActivitiesConfiguration.enabled = true;
  // The shop's target is only the part of the id before the hyphen. A foreign host or a missing or
  // empty id makes the link unsupported.
  for (const auto& [link, place] : std::map<std::string, std::string>{
           {"courtfall://gamecenter/shop?id=gem-pack", "shop/gem"},
           {"https://links.courtfall.example/gamecenter/events?tab=tournaments", "events/tournaments"},
           {"https://elsewhere.example/gamecenter/events?tab=tournaments", "none"},
           {"courtfall://gamecenter/shop", "none"},
           {"courtfall://gamecenter/shop?id=", "none"}})
    EXPECT_EQ(placeOf(link), place) << link;
}

TEST_F(ExternalRequests, InvitationsOutliveTheProgram) {
  // Each handler here is a new object, so the invitation can only reach the next one through
  // storage that they share.
  FriendInviteRequestHandler().ReceiveInvite("ann");
  EXPECT_EQ(FriendInviteRequestHandler().GetPendingInvite(), "ann");
  PartyMatchRequestHandler().SetPartyMatchRequest({"code-1", "weekend", nullptr});
  PartyMatchRequestHandler afterwards;
  ASSERT_TRUE(afterwards.HasPendingPartyMatch());
  EXPECT_EQ(afterwards.ConsumePartyMatchInfo()->ToString(), "MatchCode = code-1, ConfigName = weekend");
  // Taking the match also removes it, so it can't be joined twice.
  EXPECT_FALSE(afterwards.ConsumePartyMatchInfo());
}

TEST_F(ExternalRequests, AReplayAndACampaignWaitForTheirReceivers) {
  struct Player : IReplayPlayer {
    std::string played;
    void PlayReplay(const std::string& url, const std::string& owner, Fail, PostReplayScreen next) override {
      played += url + owner + (next == PostReplayScreen::MainMenu ? "M" : "S");
    }
  };
  ReplayRequestHandler replays;
  // No player is set yet, so the request waits. The screen asked for is Social, but a replay that
  // had to wait leads to the main menu, which is the M in the expected text.
  replays.RequestReplay("url", "me", nullptr, PostReplayScreen::Social);
  const auto player = std::make_shared<Player>();
  replays.SetReplayHandler(player);
  replays.PlayPendingReplay(nullptr);
  // The first call used up the request, so this one plays nothing.
  replays.PlayPendingReplay(nullptr);
  replays.RequestReplay("next", "you", nullptr, PostReplayScreen::Social);
  EXPECT_EQ(player->played, "urlmeMnextyouS");

  struct Analytics : IPromotionalEventLinkAnalytics {
    std::string opened;
    void OpenedPromotionalDeepLink(const std::string& url) override { opened += url; }
  };
  PromotionalEventRequestHandler campaigns;
  // Without analytics a request is kept until it is consumed. Once analytics is set, a request is
  // reported there and no longer waits, so the last call gives an empty string.
  campaigns.AddPromotionalEventRequest("early");
  EXPECT_EQ(campaigns.ConsumePromotionalEventRequest(), "early");
  const auto analytics = std::make_shared<Analytics>();
  campaigns.SetAnalytics(analytics);
  campaigns.AddPromotionalEventRequest("late");
  EXPECT_EQ(analytics->opened, "late");
  EXPECT_EQ(campaigns.ConsumePromotionalEventRequest(), "");
}

TEST_F(ExternalRequests, EachLinkGoesWhereItBelongs) {
  const auto requests = std::make_shared<ExternalRequestHandler>(
      std::make_shared<ReplayRequestHandler>(), std::make_shared<FriendInviteRequestHandler>(),
      std::make_shared<PromotionalEventRequestHandler>(), std::make_shared<PartyMatchRequestHandler>(),
      core::Make<ClubInfoRequestHandler>());
  requests->AddDeepLinkHandler(std::make_shared<Gym>());
  // The match id itself serves as the address, so no replay has to be looked up.
  const LinkListener links(requests, {.ReplayAddress = [](const std::string& match) { return match; }});
  // Names whatever the last link left behind and empties each receiver, so that nothing leaks into
  // the next row of the table.
  const auto waiting = [&] {
    std::string names;
    if (requests->ClubInfoRequestHandler->ConsumeRequest()) names += "club ";
    if (!requests->PromotionalEventRequestHandler->ConsumePromotionalEventRequest().empty())
      names += "campaign ";
    // HasPendingReplay leaves the request in place, so the whole handler is swapped for a new one.
    if (std::exchange(requests->ReplayRequestHandler, std::make_shared<ReplayRequestHandler>())
            ->HasPendingReplay())
      names += "replay ";
    if (requests->FriendInviteRequestHandler->HasPendingInvite()) names += "invite ";
    requests->FriendInviteRequestHandler->ClearPendingInvite();
    if (const auto party = requests->PartyMatchRequestHandler->ConsumePartyMatchInfo())
      names += party->MatchCode + " " + party->ConfigName + " ";
    if (requests->HasPendingLink()) names += "menu ";
    // Gym doesn't support this link, so it clears a pending one, as "unknown" did above.
    requests->RequestDeepLink("");
    return names;
  };
  const std::string id = "0f8fad5b-d9cb-469f-a165-70867728950e", host = "https://links.courtfall.example/";
  // The path decides, not a word in the parameters: "from=replay" is still a campaign. A replay
  // needs both its ids, and an invitation's id may not have a digit too many. A match code with a
  // bar is refused, while "duel!" only loses its last sign.
  for (const auto& [link, expected] : std::vector<std::pair<std::string, std::string>>{
           {"courtfall://clubInfo?clubId=" + id, "club "},
           {"courtfall://clubInfo?clubId=replay", ""},
           {host + "promotional-event?from=replay", "campaign "},
           {host + "replay?replayMatchId=m&replayPlayerId=p", "replay "},
           {host + "replay?replayMatchId=m", ""},
           {host + "invite?id=" + id, "invite "},
           {host + "invite?id=" + id + "0", ""},
           {"courtfall://partyMatch?matchCode=ab-12&matchConfig=duel!", "ab-12 duel "},
           {host + "partyMatch?matchCode=a&matchConfig=b", "a b "},
           {"https://elsewhere.example/partyMatch?matchCode=a&matchConfig=b", ""},
           {"courtfall://partyMatch?matchCode=a|b&matchConfig=c", ""},
           {"gym1", "menu "},
           {"nonsense", ""}}) {
    links.Open(link);
    EXPECT_EQ(waiting(), expected) << link;
  }
}

}  // namespace
}  // namespace metagame
