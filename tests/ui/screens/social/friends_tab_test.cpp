#include "assets/factories/remote_character_loader.h"
#include "backend/friends.h"
#include "engine/core/environment.h"
#include "liveops/api/i_automated_navigation.h"
#include "metagame/online_player.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/session_clients.h"
#include "metagame/social/metagame_battle_requests_client.h"
#include "metagame/social/metagame_friends_client.h"
#include "ui/screens/mainhub/hub_test.h"
#include "ui/screens/mainhub/late_downloads.h"
#include "ui/screens/mainhub/online_hub_test.h"
#include "ui/screens/mainhub/popups/main_hub_requests.h"
#include "ui/screens/social/friendly_match_popup.h"
#include "ui/screens/social/social_hub.h"

namespace ui {
namespace {

// Two players of the same back end: the player of this hub, and another one who only sends requests.
struct FriendsTabTest : HubTest {
  FriendsTabTest() : other(core::Environment::At("metagame").port) {
    other.client->Subscribe("metagame.matchmakingHandler.friendMatchRequest",
                            [this](const json::Value& message) { challenge = message["payload"]; });
    other.client->Subscribe("metagame.matchmakingHandler.friendMatchCancelled",
                            [this](const json::Value&) { ++withdrawn; });
  }

  bool Until(const std::function<bool()>& holds) const {
    return core::testing::Until(holds, [] { core::Frame::Step(0.02); });
  }
  json::Value Ask(const char* route, json::Value parameters) { return Ask(other, route, parameters); }
  json::Value Ask(metagame::OnlinePlayer& player, const char* route, json::Value parameters) const {
    const auto answer =
        player.queue->RequestAsync("metagame.friendsHandler." + std::string(route), std::move(parameters));
    EXPECT_TRUE(Until([&] { return answer.IsEnded(); }));
    return answer.Get();
  }
  std::string Me() const { return services->Caches->PlayerCache->PublicId(); }
  json::Value Challenge() const {
    return json::Object({{"friendPublicId", Me()},
                         {"pings", json::Object()},
                         {"levelCap", 3},
                         {"tourId", "Tour2"},
                         {"allowAllStrings", true}});
  }
  std::shared_ptr<metagame::FriendInviteRequestHandler> TakeInvites() const {
    const auto invites = std::make_shared<metagame::FriendInviteRequestHandler>();
    const metagame::ExternalRequestHandler& former = *services->ExternalRequestHandler;
    services->ExternalRequestHandler = core::Make<metagame::ExternalRequestHandler>(
        former.ReplayRequestHandler, invites, former.PromotionalEventRequestHandler,
        former.PartyMatchRequestHandler, former.ClubInfoRequestHandler);
    return invites;
  }
  void ShowFriends() {
    Show();
    t.Click("TabBar/Social");
    t.Drag("SocialHubView/Tabs/Tab2", {});  // a tap; Click refuses tabs, as their Toggle is switched off
  }
  void Befriend() {
    Ask("createFriendRequest", json::Object({{"friendPublicID", Me()}}));
    ASSERT_TRUE(Until([&] { return t.Shown("Requests/badge") || t.Read("Requests") != ""; }));
    t.Click("FriendsTabView/Requests");
    ASSERT_TRUE(Until([&] { return t.Shown("FriendRequestsPopupView/Accept"); }));
    t.Click("FriendRequestsPopupView/Accept");
    t.Click("FriendRequestsPopupView/Close");
    ASSERT_TRUE(Until([&] { return t.Shown("FriendCell[0]/Play"); }));
  }

  metagame::OnlinePlayer other;
  json::Value challenge;
  int withdrawn = 0;
};

TEST_F(FriendsTabTest, AcceptedRequestsMakeFriendsWhoCanBeChallenged) {
  ShowFriends();
  Befriend();
  t.Click("FriendCell[0]/Play");
  for (int level = 0; level < 5; ++level) t.Click("MaxCardLevel/Next");
  t.Click("Strings/Next");
  t.Click("FriendlyMatchPopupView/Send");
  ASSERT_TRUE(Until([&] { return !challenge.IsNull(); }));
  EXPECT_EQ(challenge["levelCap"].Int(), 5);
  EXPECT_FALSE(challenge["allowAllStrings"].Bool());

  // Meanwhile, another friend challenges the player, and has to wait.
  metagame::OnlinePlayer rival(core::Environment::At("metagame").port);
  Ask(rival, "createFriendRequest", json::Object({{"friendPublicID", Me()}}));
  services->Clients->Friends->AcceptFriendRequest(rival.id).Forget();
  ASSERT_TRUE(Until([&] { return services->Caches->FriendsCache->IsFriend(rival.id); }));
  Ask(rival, "createFriendMatch", Challenge());
  ASSERT_TRUE(Until([&] { return services->Clients->BattleRequests->GetRequests().size() == 2; }));
  t.Step(1);
  EXPECT_FALSE(t.Shown("FriendlyMatchPopupView/Accept"));

  // Closing the popup withdraws the challenge, but only once.
  ASSERT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Close"); }));
  t.Click("FriendlyMatchPopupView/Close");
  ASSERT_TRUE(Until([&] { return withdrawn == 1 && t.Shown("FriendlyMatchPopupView/Accept"); }));
  t.Click("FriendlyMatchPopupView/Refuse");
  ASSERT_TRUE(Until([&] { return !t.Shown("FriendlyMatchPopupView"); }));
  t.Click("FriendCell[0]/Play");
  t.Click("FriendlyMatchPopupView/Close");
  ASSERT_TRUE(Until([&] { return !t.Shown("FriendlyMatchPopupView"); }));
  EXPECT_EQ(withdrawn, 1);
}

TEST_F(FriendsTabTest, TheButtonSaysWhyAFriendCantBeChallengedAgainToday) {
  ShowFriends();
  Befriend();
  t.Click("FriendCell[0]/Play");
  t.Click("FriendlyMatchPopupView/Send");
  ASSERT_TRUE(Until([&] { return !challenge.IsNull() && t.Shown("FriendlyMatchPopupView/Close"); }));
  Ask("muteFriendlyMatches", json::Object());
  Ask("cancelFriendMatch", json::Object({{"matchId", challenge["friendMatchId"]}}));
  ASSERT_TRUE(Until([&] {
    return !t.Shown("FriendlyMatchPopupView") && services->Caches->FriendsCache->FriendGet(other.id)->Mute;
  }));
  t.Click("FriendCell[0]/Play");
  EXPECT_FALSE(t.Shown("FriendlyMatchPopupView"));
  EXPECT_NE(t.Read("Tooltip").find("isn't taking challenges right now"), std::string::npos)
      << t.Read("Tooltip");
}

// The game disconnects while the player looks at another app.
TEST_F(FriendsTabTest, AChallengeOutlivesALostConnectionUntilThePlayerIsBack) {
  ShowFriends();
  Befriend();
  t.Click("FriendCell[0]/Play");
  t.Click("FriendlyMatchPopupView/Send");
  ASSERT_TRUE(Until([&] { return !challenge.IsNull() && t.Shown("FriendlyMatchPopupView/Close"); }));
  net::IMetagameClient& client = *services->MetagameClient;
  client.Handler()->Disconnected(client, nullptr);
  ASSERT_TRUE(Until([&] { return !t.Shown("FriendlyMatchPopupView"); }));
  t.Step(1);
  EXPECT_EQ(withdrawn, 0);
  services->Caches->BattleRequestsCache->NotifyObservers();  // as after the next login
  EXPECT_TRUE(Until([&] { return withdrawn == 1; }));
  EXPECT_TRUE(t.Shown("ShortLivedMessage"));
  EXPECT_TRUE(services->Clients->BattleRequests->GetRequests().empty());
}

TEST_F(FriendsTabTest, TheListShowsWhoHasLeftMeanwhile) {
  ShowFriends();
  Befriend();
  const metagame::MetagameFriendsCache& friends = *services->Caches->FriendsCache;
  ASSERT_TRUE(Until([&] { return friends.GetOnlineFriendList().size() == 1; }));
  other.client->ForceDisconnect();
  t.Step(31);
  EXPECT_TRUE(Until([&] { return friends.GetOnlineFriendList().empty(); }));
}

TEST_F(FriendsTabTest, FriendsAreRemovedOnceThePlayerSaysYes) {
  ShowFriends();
  Befriend();
  for (const char* answer : {"Button1", "Button2"}) {
    EXPECT_TRUE(services->Caches->FriendsCache->IsFriend(other.id)) << answer;
    t.Click("FriendCell[0]");
    t.Step(0.5);
    t.Click("Tooltip/social_friends_remove");
    t.Click(std::string("GenericPopupView/") + answer);
    t.Until([&] { return !t.Shown("GenericPopupView"); });
  }
  EXPECT_TRUE(Until([&] { return !services->Caches->FriendsCache->IsFriend(other.id); }));
}

TEST_F(FriendsTabTest, ADoubleTapAnswersOneRequest) {
  metagame::OnlinePlayer third(core::Environment::At("metagame").port);
  for (metagame::OnlinePlayer* asks : {&other, &third})
    Ask(*asks, "createFriendRequest", json::Object({{"friendPublicID", Me()}}));
  const auto& requests = services->Caches->FriendsCache->FriendRequests();
  ShowFriends();
  ASSERT_TRUE(Until([&] { return requests.size() == 2; }));
  t.Click("FriendsTabView/Requests");
  t.Step(1);
  // Waits for earlier requests, as the list may still be loading.
  core::RunUntilEnded(services->ClientQueue->RequestAsync("metagame.playerTokensHandler.getPlayerTokens"));
  t.Click("FriendRequestCell[0]/Refuse");
  t.Click("FriendRequestCell[0]/Refuse");
  EXPECT_EQ(requests.size(), 1u) << "the player hasn't read the other one";
  t.Step(0.4);
  t.Click("FriendRequestsPopupView/RefuseAll");
  EXPECT_TRUE(requests.empty());
}

TEST_F(FriendsTabTest, ChallengesShowOverAnyTabUntilTheyAreAnsweredOrWithdrawn) {
  ShowFriends();
  Befriend();
  t.Click("TabBar/Shop");
  const auto beChallenged = [&] {
    const json::Value sent = Ask("createFriendMatch", Challenge());
    EXPECT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Accept"); }));
    return sent;
  };
  beChallenged();
  EXPECT_EQ(t.Read("MaxCardLevel/Option"), "Lv 3");
  EXPECT_FALSE(t.Shown("MaxCardLevel/Next"));
  t.Click("FriendlyMatchPopupView/Refuse");
  EXPECT_TRUE(Until([&] { return withdrawn == 1 && !t.Shown("FriendlyMatchPopupView"); }));

  const json::Value sent = beChallenged();
  Ask("cancelFriendMatch", json::Object({{"matchId", sent["friendMatchId"]}}));
  EXPECT_TRUE(Until([&] { return !t.Shown("FriendlyMatchPopupView"); }));

  // As after a lost connection, during which the client missed the withdrawal.
  services->Caches->BattleRequestsCache->AddRequest(sent);
  services->Caches->BattleRequestsCache->NotifyObservers();
  EXPECT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Accept"); }));
}

// Otherwise each would wait for the other.
TEST_F(FriendsTabTest, OfFriendsWhoChallengeEachOtherAtOnceOneCanAccept) {
  ShowFriends();
  Befriend();
  const auto open = [&] { return services->Clients->BattleRequests->GetRequests().size(); };
  t.Click("FriendCell[0]/Play");
  t.Click("FriendlyMatchPopupView/Send");
  ASSERT_TRUE(Until([&] { return !challenge.IsNull(); }));
  Ask("createFriendMatch", Challenge());
  ASSERT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Accept") && open() == 1; }));
  EXPECT_EQ(t.Read("MaxCardLevel/Option"), "Lv 3");
  ASSERT_TRUE(Until([&] { return withdrawn == 1; }));  // the earlier challenge is withdrawn for both
  t.Click("FriendlyMatchPopupView/Refuse");
  ASSERT_TRUE(Until([&] { return withdrawn == 2 && !t.Shown("FriendlyMatchPopupView"); }));
  for (int frame = 0; frame < 10; ++frame) t.Step(0.05);
  EXPECT_FALSE(t.Shown("FriendlyMatchPopupView"));  // already answered

  // Now the player's challenge is the later one.
  t.Click("FriendCell[0]/Play");
  Ask("createFriendMatch", Challenge());
  ASSERT_TRUE(Until([&] { return open() == 1; }));
  challenge = nullptr;
  t.Click("FriendlyMatchPopupView/Send");
  ASSERT_TRUE(Until([&] { return !challenge.IsNull() && t.Shown("FriendlyMatchPopupView/Close"); }));
  EXPECT_EQ(open(), 1);
  EXPECT_FALSE(t.Shown("FriendlyMatchPopupView/Accept"));
  Ask("friendMatchJoin", json::Object({{"matchId", challenge["friendMatchId"]}}));
  EXPECT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Send"); }));  // no match server runs here
}

// No match server runs here, so no match can begin.
TEST_F(FriendsTabTest, FriendsMayTryAgainWhenThereIsNoRoomForTheirMatch) {
  ShowFriends();
  Befriend();
  t.Click("FriendCell[0]/Play");
  for (int tries = 0; tries < 2; ++tries) {
    challenge = nullptr;
    t.Click("FriendlyMatchPopupView/Send");
    ASSERT_TRUE(Until([&] { return !challenge.IsNull() && t.Shown("FriendlyMatchPopupView/Close"); }));
    Ask("friendMatchJoin", json::Object({{"matchId", challenge["friendMatchId"]}}));
    ASSERT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Send"); }));
  }
  t.Click("FriendlyMatchPopupView/Close");
  ASSERT_TRUE(Until([&] { return !t.Shown("FriendlyMatchPopupView"); }));

  Ask("createFriendMatch", Challenge());
  ASSERT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Accept"); }));
  t.Click("FriendlyMatchPopupView/Accept");
  EXPECT_TRUE(Until([&] {
    return !t.Shown("FriendlyMatchPopupView") && services->Clients->BattleRequests->GetRequests().empty();
  }));
}

TEST_F(FriendsTabTest, AChallengeByAFriendWhoHasLeftCantBeAccepted) {
  ShowFriends();
  Befriend();
  Ask("createFriendMatch", Challenge());
  ASSERT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Accept"); }));
  other.client->ForceDisconnect();
  ASSERT_TRUE(Until([&] {
    core::RunUntilEnded(services->Clients->Friends->FriendListLoad());
    return services->Caches->FriendsCache->GetOnlineFriendList().empty();
  }));
  t.Click("FriendlyMatchPopupView/Accept");
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));
  EXPECT_NE(t.Read("ShortLivedMessage").find("is offline"), std::string::npos) << t.Read("ShortLivedMessage");
  EXPECT_TRUE(t.Shown("FriendlyMatchPopupView/Close"));
}

TEST_F(FriendsTabTest, AFriendsLinkSendsARequestThatTheFriendCanAccept) {
  TakeInvites()->ReceiveInvite(other.id);
  services->HubRequests->NextPlace = {MainHubTab::Events};  // meanwhile, the player was at the events
  Show();
  EXPECT_TRUE(Until([&] { return Ask("listFriendRequests", json::Object())["requests"].Size() == 1; }));
  EXPECT_FALSE(t.Shown("FriendCell[0]/Play"));
  Ask("acceptFriendRequests", json::Object({{"friendsPublicIds", json::Array({Me()})}}));
  EXPECT_TRUE(Until([&] { return t.Shown("FriendCell[0]/Play"); }));
}

TEST_F(FriendsTabTest, AFriendsLinkIsFollowedAtOnceWhereverThePlayerIs) {
  const auto invites = TakeInvites();
  Show();
  const auto follow = [&](const char* from) {
    metagame::OnlinePlayer inviter(core::Environment::At("metagame").port);
    invites->ReceiveInvite(inviter.id);
    EXPECT_TRUE(Until([&] {
      return Ask(inviter, "listFriendRequests", json::Object())["requests"].Size() == 1;
    })) << from;
    EXPECT_TRUE(t.Shown("FriendsTabView")) << from;
  };
  hub->PresentViewController(MakeScreen("Popup"));
  follow("a popup at home");
  EXPECT_FALSE(t.Shown("Popup"));
  follow("the friend's friends");
  t.Drag("SocialHubView/Tabs/Tab0", {});  // a tap; Click refuses tabs, as their Toggle is switched off
  follow("the friend's club");

  // Somebody who has asked before is a friend at once.
  metagame::OnlinePlayer asker(core::Environment::At("metagame").port);
  Ask(asker, "createFriendRequest", json::Object({{"friendPublicID", Me()}}));
  const metagame::MetagameFriendsCache& friends = *services->Caches->FriendsCache;
  ASSERT_TRUE(Until([&] { return !friends.FriendRequests().empty(); }));
  invites->ReceiveInvite(asker.id);
  EXPECT_TRUE(Until([&] { return friends.IsFriend(asker.id) && friends.FriendRequests().empty(); }));
}

struct FriendsOnTheirWayTest : OnlineHubTest {
  // Opens the tab while requests wait for ResumeRequests.
  void ShowFriends() {
    me->lanes->PauseRequests();
    hub->Show(MainHubTab::Social);
    hub->GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::Friends);
    t.Step(1);
  }
  static constexpr const char *kCircle = "FriendsTabView/LoadingNotice/LoadingCircle",
                              *kTeaser = "FriendsTabView/ListTeaserView";
};

TEST_F(FriendsOnTheirWayTest, AListIsCalledEmptyOnlyOnceItHasLoaded) {
  CreateClients();
  ComeHome();
  ShowFriends();
  EXPECT_TRUE(t.Shown(kCircle));
  EXPECT_FALSE(t.Shown(kTeaser));
  t.Click("FriendsTabView/Requests");
  EXPECT_TRUE(Until([&] { return t.Shown("FriendRequestsPopupView/LoadingCircle"); }));
  me->lanes->ResumeRequests();
  EXPECT_TRUE(Until([&] { return !t.Shown("FriendRequestsPopupView/LoadingCircle"); }));
  t.Click("FriendRequestsPopupView/Close");
  EXPECT_TRUE(Until([&] { return t.Shown(kTeaser) && !t.Shown(kCircle); }));
  hub->GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::Clubs);
  ShowFriends();
  EXPECT_TRUE(t.Shown(kTeaser)) << "it is known that there are none";
  me->lanes->ResumeRequests();
}

TEST_F(FriendsOnTheirWayTest, AListThatCouldntBeLoadedCanBeAskedForAgain) {
  CreateClients();
  metagame::OnlinePlayer ann(*backend);
  backend::FriendsOf(*me->account).Add(ann.id);
  backend::FriendsOf(*ann.account).Add(me->id);
  ComeHome();
  const std::filesystem::path controls = core::Folders::Data() / "backend/controls.json";
  core::ReplaceFile(
      controls,
      R"({"answers": {"metagame.friendsHandler.loadFriendListWithProvider": {"code": "DOZ-500"}}})");
  ShowFriends();
  me->lanes->ResumeRequests();
  ASSERT_TRUE(Until([&] { return t.Shown("FriendsTabView/Retry"); }));
  core::ReplaceFile(controls, "{}");
  t.Click("FriendsTabView/Retry");
  EXPECT_TRUE(Until([&] { return t.Shown("FriendCell[0]/Play"); }));
}

TEST_F(LateDownloadsTest, AChallengeCanStillBeAcceptedAfterACancelledDownload) {
  const std::string zora =
      services->Configs->ItemsConfig->GetAllItemsOfType(metagame::ItemType::CHARACTER)[0]->Id;
  content = core::Folders::Data() / "content";
  Write("remoteitemsassetbundle/items",
        R"({"Zora": {"type": "CharacterItemAsset", "_packingType": "Remote",
                     "_characterBundleName": "zoraassetbundle", "_itemId": ")" +
            zora + "\"}}");
  Write("zoraassetbundle/look", R"({"Zora": {"type": "LookPart"}})");
  Publish();
  library = services->AssetBundleLibrary = Start();
  const auto items = core::Make<assets::ItemAssetsFactory>(library);
  Wait(items->LoadRemoteItems());
  library->AllowQueuedDownloads(false);
  const auto home = core::Make<HubContext>();
  home->Services = services;
  home->Hub = hub.get();
  home->Art = hub->Context()->Art;
  home->Characters =
      core::Make<assets::RemoteCharacterLoader>(library, *items, *services->Configs->ItemsConfig);
  hub->PresentViewController(
      CreateFriendlyMatchPopupViewController(HubRef(home.get()), {.PublicID = "ben", .Name = "Ben"},
                                             metagame::BattleRequestInfo{.MatchId = "match"}));
  t.Step(1);
  for (int time = 0; time < 2; ++time) {
    t.Click("FriendlyMatchPopupView/Accept");
    t.Step(1);
    t.Click("RemoteDownloadPopupView/Close");
    t.Step(1);
  }
  EXPECT_TRUE(t.Shown("FriendlyMatchPopupView/Accept"));
  EXPECT_FALSE(t.Shown("ShortLivedMessage"));
  library->AllowQueuedDownloads(true);
  EXPECT_TRUE(Until([&] { return home->Characters->AreAllRemoteCharactersReady(); }));
}

// Some builds are only for friends: they have no other tabs, and only say that friends can be played with.
TEST_F(FriendsTabTest, SomeBuildsAreForFriendsAlone) {
  auto& features =
      std::const_pointer_cast<configuration::IRuntimeConfiguration>(services->Configuration)->FeatureToggle;
  const configuration::FeatureToggle usual =
      std::exchange(features, configuration::FeatureToggle::WhiteLabel());
  Show();
  t.Click("TabBar/Social");
  Befriend();
  t.Click("FriendCell[0]/PlayerNameWithBadge");
  t.Step(1);
  EXPECT_FALSE(t.Shown("Tooltip"));
  t.Click("FriendCell[0]/Play");
  EXPECT_TRUE(Until([&] { return t.Shown("FriendlyMatchPopupView/Send"); }));
  features = usual;
}

TEST_F(FriendsTabTest, TheLinkToFriendsOpensThem) {
  Show();
  services->AutomatedNavigation->Execute({"features", "friends"});
  EXPECT_TRUE(Until([&] { return t.Shown("FriendsTabView/Invite"); }));
}

}  // namespace
}  // namespace ui
