/*
 * Plays through the club screens with simulated clicks and typing, and compares what is shown with
 * the club cache and, in places, with the back end's records. One fixture starts without a club, a
 * second builds on it with a simulated chat and a club of two, and a third lets the player lead a
 * club that another player applies to. Tests prepare caches and configuration, open the hub, act,
 * and then poll, since answers take some frames to arrive. Many steps rely on the state that
 * earlier steps of the same test left behind.
 */
#include "backend/clubs/clubs.h"

#include "backend/bags.h"
#include "configuration/runtime_configuration.h"
#include "engine/core/scene.h"
#include "engine/core/until.h"
#include "engine/ui/input_field.h"
#include "engine/ui/recycling_list.h"
#include "foundation/time/clock.h"
#include "metagame/chat/base_chat_client.h"
#include "metagame/clubs/club_player.h"
#include "metagame/clubs/metagame_club_client.h"
#include "metagame/inventory/player_inventory_cache.h"
#include "metagame/model/clubs/metagame_clubs_config.h"
#include "metagame/player/player_tutorial_cache.h"
#include "metagame/requests/external_request_handler.h"
#include "metagame/requests/replay_request_handler.h"
#include "metagame/session_clients.h"
#include "metagame/social/battle_log.h"
#include "platform/api/i_user_report.h"
#include "platform/orvane_platform.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/popup/yes_no_popup.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/clubs/club_edit_popup.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/mainhub/online_hub_test.h"
#include "ui/screens/social/social_hub.h"

namespace ui {
namespace {

using metagame::ChatMessageType;

// Base for the tests of a player without a club. The constructor waits until the cache reports no
// membership, because founding, searching and invitations all start from there.
struct ClubScreensTest : HubTest {
  ClubScreensTest() {
    Until([&] { return !Clubs().IsInAClub(); });
  }

  // Advances the scene by 0.02 between checks and returns whether the condition came true, so a
  // caller has to assert or expect the result.
  bool Until(const std::function<bool()>& holds) const {
    return core::testing::Until(holds, [] { core::Frame::Step(0.02); });
  }
  metagame::MetagameClubCache& Clubs() const { return *services->Caches->ClubCache; }
  // The cache takes changes rather than totals, so the difference is added. With 100 gems at hand,
  // SetGems(24) adds -76.
  void SetGems(int32_t gems) const {
    metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
    player.AddCurrencyRewards(gems - player.HardCurrency(), 0);
  }
  // The hub has to be shown before its tab bar can be clicked. GoTo then picks the tab inside the
  // social hub, and the half second lets it settle.
  void Open(SocialTab tab) {
    Show();
    t.Click("TabBar/Social");
    hub->GetViewControllerByType<SocialHubViewController>()->GoTo(tab);
    t.Step(0.5);
  }
  // Makes one full attempt with the form. The field is emptied first, because the name from a
  // refused attempt is still in it and would mix with the typed one.
  void Name(const std::string& name) {
    t.Get<InputField>("ClubForm/Name").SetValue("");
    t.Click("ClubForm/Name");
    t.Type(name);
    t.Click("ClubForm/Send");
  }
};

TEST_F(ClubScreensTest, AClubIsFoundedForGemsAndItsChatOpens) {
  // One gem short of the price: further down, 25 gems pay for the club and leave 0.
  SetGems(24);
  Open(SocialTab::ClubsCreate);
  Name("Ab");
  EXPECT_TRUE(t.Shown("ClubForm/NameError"));  // names the shortest allowed length
  EXPECT_FALSE(t.Shown("GemsPromotionView"));
  Name("Net Nudgers");
  ASSERT_TRUE(Until([&] { return t.Shown("GemsPromotionView/Close"); }));
  // The lack of gems is noticed without a request left open, so the form can be sent again later.
  EXPECT_FALSE(services->Clients->Club->WaitingForCreateClubResponse());
  t.Click("GemsPromotionView/Close");
  ASSERT_TRUE(Until([&] { return !t.Shown("GemsPromotionView"); }));

  SetGems(25);
  // A club that the back end recommends surely exists, so its name is refused there rather than by
  // the form's own check. The refused name stays in the field for the player to alter.
  const std::string taken =
      core::RunUntilEnded(services->Clients->Club->GetRecommendedClubs("en")).front().Name;
  Name(taken);
  ASSERT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));
  t.Click("GenericPopupView/Button1");
  EXPECT_EQ(t.Get<InputField>("ClubForm/Name").Value(), taken);

  Name("Net Nudgers");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubChatTabView"); }));
  EXPECT_EQ(t.Read("ClubInfoBar/Name"), "Net Nudgers");
  EXPECT_TRUE(t.Shown("NewClub"));
  // 25 - 25 = 0. The balance also shows that the attempt with the taken name cost nothing, or the
  // gems wouldn't have sufficed for this one.
  EXPECT_EQ(services->Caches->PlayerCache->HardCurrency(), 0);
  // The list has to end where the panel for the new club begins, or before it, so that the panel
  // covers no messages.
  EXPECT_LE(t.Find("ClubChatTabView/Messages/list").WorldRect().YMax(), t.Find("NewClub").WorldRect().y);
  t.Click("Buttons/Write");  // this back end has no chat, so a notice appears
  EXPECT_TRUE(t.Shown("ChatNotice"));
  EXPECT_FALSE(t.Shown("Input/Message"));

  // After a login, the client knows only the club's summary, until the tab is opened.
  t.Click("TabBar/MainMenu");
  // Storing a bare summary drops the full club from the cache, which the check after the step
  // confirms. Opening the social tab then has to fetch the members again, the owner among them.
  Clubs().SetSummary(metagame::ClubSummary(*Clubs().ClubSummary()));
  t.Step(1);
  EXPECT_FALSE(Clubs().Club());
  t.Click("TabBar/Social");
  ASSERT_TRUE(Until([&] { return Clubs().Club(); }));
  EXPECT_TRUE(Clubs().Club()->GetOwner());
}

TEST_F(ClubScreensTest, PlayersFindAClubJoinItAndLeave) {
  Open(SocialTab::Clubs);
  ASSERT_TRUE(Until([&] { return t.Shown("Clubs/list/Club[0]"); }));
  t.Click("Search/Input");
  t.Type("no club is called like this");
  t.Click("Search/Find");
  // A search without a hit shows the notice and still offers clubs below it, so both conditions
  // are needed. Waiting for a club alone would pass at once with the list from before the search.
  ASSERT_TRUE(Until([&] { return t.Shown("NotFound") && t.Shown("Clubs/list/Club[0]"); }));
  EXPECT_FALSE(t.Shown("ClubSearchTabView/Banner"));
  t.Click("Search/Erase");
  ASSERT_TRUE(Until([&] { return !t.Shown("NotFound") && t.Shown("Clubs/list/Club[0]"); }));
  EXPECT_TRUE(t.Shown("ClubSearchTabView/Banner"));
  // Read before the click, to compare it with the cache once the player has joined.
  const std::string name = t.Read("Clubs/list/Club[0]/Name");
  t.Click("Clubs/list/Club[0]");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubInfoPopupView/Join"); }));
  EXPECT_FALSE(t.Shown("ClubInfoPopupView/Leave"));
  t.Click("ClubInfoPopupView/Join");
  t.Click("ClubRequestJoinPopupView/Confirm");
  ASSERT_TRUE(Until([&] { return t.Shown("ClubInfoPopupView/Leave"); }));
  EXPECT_EQ(Clubs().ClubSummary()->Name, name);

  // The popup shows at once that somebody joins.
  const std::string members = t.Read("ClubInfoPopupView/ClubInfoBar/Members");
  // The member is added to a copy, and SetClub hands it over as an update from outside would
  // arrive. The popup is already open and has to follow the cache without being opened again.
  metagame::Club larger = *Clubs().Club();
  larger.AddMember({.Id = "tarek", .Name = "Tarek"});
  Clubs().SetClub(larger);
  EXPECT_NE(t.Read("ClubInfoPopupView/ClubInfoBar/Members"), members);

  // A simple member has few rights, and leaves again.
  EXPECT_FALSE(t.Shown("ClubInfoPopupView/Edit"));
  // Sets the time up to which leaving costs no prize, asks to leave, and reports whether the
  // question carries the warning. The warning is looked for at the end of each text in the scene,
  // since it follows the general question in the same text.
  const auto ask = [&](int64_t lastEntry) {
    metagame::ClubCompetitionStatus week = Clubs().CompetitionStatus();
    week.CurrentCompetitionType = metagame::ClubCompetitionType::ClubLeagues;
    week.CurrentCompetitionRewardEligibilityTime = lastEntry;
    Clubs().SetClubCompetitionStatus(week);
    t.Click("ClubInfoPopupView/Leave");
    t.Step(1);
    const std::string cost = Localizer::Localize("club_leave_too_late_for_prize").Text;
    return std::ranges::any_of(core::Scene::FindAll<Text>(),
                               [&](const Text* text) { return text->GetText().ends_with(cost); });
  };
  // The largest possible time lies ahead of the clock, so nothing is lost yet. The first button
  // then declines, which keeps the player in the club for the second question.
  EXPECT_FALSE(ask(std::numeric_limits<int64_t>::max()));
  t.Click("GenericPopupView/Button1");
  // Time 0 is long past, so the warning has to appear. The second button confirms, and the player
  // really leaves.
  EXPECT_TRUE(ask(0)) << "the player loses the week's bag";
  t.Click("GenericPopupView/Button2");
  ASSERT_TRUE(Until([&] { return !Clubs().IsInAClub() && !t.Shown("ClubInfoPopupView"); }));
  EXPECT_TRUE(t.Shown("ClubSearchTabView"));

  ASSERT_TRUE(Until([&] { return t.Shown("Clubs/list/Club[0]"); }));
  t.Click("Clubs/list/Club[0]");
  AskYesOrNo(*hub, {}).Forget();  // another popup opens before the answer arrives
  EXPECT_TRUE(Until([&] { return t.Shown("ClubInfoPopupView/Join"); }));
}

TEST_F(ClubScreensTest, AnInvitationThatComesTooEarlySaysWhenClubsOpen) {
  // The tour's number returns in the expected text: "Tour4" here becomes the 4 that is passed to
  // Localize below.
  services->Configs->ClubsConfig->UnlocksOnTourId = "Tour4";
  const auto clubs = core::RunUntilEnded(services->Clients->Club->GetRecommendedClubs("en"));
  const auto club = core::RunUntilEnded(services->Clients->Club->GetClub(clubs.front().Id));
  // The invitation matches the popup's club by its id. Without the locked tour, it is what the
  // player could accept here.
  Clubs().AddPendingInvitation({.Club = {.Id = club.Club.Id}});
  Show();
  hub->PresentViewController(CreateClubInfoPopupViewController(services, club));
  t.Step(1);
  EXPECT_FALSE(t.Shown("ClubInfoPopupView/Accept"));
  EXPECT_EQ(t.Read("ClubInfoPopupView/State"), Localizer::Localize("club_opens_in_tour", {4}).Text);
}

TEST_F(ClubScreensTest, LinksShowAClubAsLongAsItIsThere) {
  const auto clubs = core::RunUntilEnded(services->Clients->Club->GetRecommendedClubs("en"));
  Show();
  metagame::ClubInfoRequestHandler& links = *services->ExternalRequestHandler->ClubInfoRequestHandler;
  // No club has this id, so the request has to end in a short message instead of a popup.
  links.ReceiveRequest({.ClubId = "00000000-gone"});
  ASSERT_TRUE(Until([&] { return t.Shown("ShortLivedMessage"); }));
  EXPECT_NE(t.Read("ShortLivedMessage").find("This club is gone"), std::string::npos);
  // Stands for a screen that the player is busy with. A link that arrives meanwhile must leave it
  // open, and it has to be dismissed before the links below can show their clubs.
  const auto tower = core::Make<ScreenViewController<ScreenView>>(ScreenView::Create("Tower"));
  hub->PresentViewController(tower);
  links.ReceiveRequest({.ClubId = clubs.front().Id});
  t.Step(1);
  EXPECT_TRUE(t.Shown("Tower")) << "nothing ends what the player plays";
  tower->SelfDismiss();
  for (const size_t i : {0, 1}) {  // the second popup replaces the first
    links.ReceiveRequest({.ClubId = clubs.at(i).Id});
    EXPECT_TRUE(Until([&] { return t.Shown("LoadingView"); }));
    // In the second round the first popup may still be there with its own Join button, so the name
    // has to match as well. Only the name tells the two popups apart.
    EXPECT_TRUE(Until(
        [&] { return t.Shown("ClubInfoPopupView/Join") && t.Read("ClubInfoBar/Name") == clubs[i].Name; }));
    EXPECT_TRUE(Until([&] { return !t.Shown("LoadingView"); }));
  }
}

// The player's club, with a simulated chat.
struct ClubChatTest : ClubScreensTest {
  // Replaces the session's chat client by a simulated one that shares the fixture's club and
  // player caches. The clients are handed out as const, hence the cast. The club is stored before
  // Connect, so the chat finds a membership when it starts. The player is a simple member and
  // Tarek the owner, which decides the rights that the tests meet.
  ClubChatTest() {
    const metagame::MetagameCacheCollection& caches = *services->Caches;
    chat = std::make_shared<metagame::MockChatClient>(caches.ClubCache, caches.PlayerCache,
                                                      services->Configs->ChatConfig, services->Clock);
    const_cast<metagame::SessionClients&>(*services->Clients).Chat = chat;
    metagame::Club club;
    club.Id = "club";
    club.Name = "Net Ninjas";
    club.AddMember({.Id = "tarek", .Name = "Tarek", .Role = metagame::ClubMemberRole::Owner});
    club.AddMember(Clubs().GetPlayerAsClubMember(metagame::ClubMemberRole::Member));
    Clubs().SetClub(club);
    chat->Connect();
  }
  // Puts a message from Tarek straight into the client's history, bypassing the sending methods.
  // The counter gives each one its own id, and a replay message also needs a content object of its
  // type, here an empty one.
  void Hear(ChatMessageType type, const std::string& text) {
    metagame::ChatMessage message;
    message.id = std::to_string(++said);
    message.type = type;
    message.message = text;
    message.timestamp = services->Clock->Now();
    message.requestor = {.publicId = "tarek", .name = "Tarek"};
    if (type == ChatMessageType::ReplayMessage)
      message.messageContent = std::make_shared<metagame::ReplayMessageContent>();
    chat->GetChatMessages().push_back(message);
  }
  // Counts the rows of the list, which can be fewer than the messages in the history: some kinds
  // get no row, and muting hides others.
  int Rows() const { return t.Get<RecyclingList>("ClubChatTabView/Messages/list").Count(); }
  void OpenChat() {
    Show();
    t.Click("TabBar/Social");
    t.Until([&] { return t.Shown("ClubChatTabView"); });
  }

  std::shared_ptr<metagame::MockChatClient> chat;
  int said = 0;
};

TEST_F(ClubChatTest, MembersTalkAndMuteOthers) {
  OpenChat();
  t.Click("Buttons/Write");
  t.Type("  Who plays clay?  ");
  t.Click("Input/Send");
  ASSERT_EQ(Rows(), 1);
  // The spaces around the words are cut off before the message is sent, while those between them
  // stay.
  EXPECT_EQ(chat->GetChatMessages().back().message, "Who plays clay?");
  t.Click("Buttons/Write");
  t.Click("Input/Send");  // an empty message isn't sent
  EXPECT_EQ(Rows(), 1);
  t.Click("Buttons/Write");
  t.Type("I do, but");
  t.Press(input::Key::Back);  // phones close their keyboards with this key
  t.Step(0.5);
  t.Click("Buttons/Write");
  // Closing the keyboard keeps the draft, and it is back when the player writes again. It is then
  // cleared by hand, so that the next click on Send adds no row to the counts below.
  EXPECT_EQ(t.Get<InputField>("Input/Message").Value(), "I do, but");
  t.Get<InputField>("Input/Message").SetValue("");
  t.Click("Input/Send");

  Hear(ChatMessageType::UserMessage, "<size=900>I do!");  // tags are shown as text
  Hear(ChatMessageType::ReplayMessage, "");
  Hear(ChatMessageType::EmoticonMessage, "emoji_laugh");
  Hear(ChatMessageType::EmoticonMessage, "emoji of a later version");
  Hear(ChatMessageType::CheerUpRequestMessage, "a bag that is open by now");
  Hear(ChatMessageType::SystemMemberLeftMessage, "");
  Hear(ChatMessageType::SystemApplicationReceivedMessage, "let me in");
  chat->SendEmoticon("emoji_cool");
  // The history holds nine messages by now: the player's first one, the seven just heard and the
  // emoticon just sent. Three of them get no row, so 9 - 3 = 6.
  EXPECT_EQ(Rows(), 6);
  EXPECT_EQ(t.Read("Message[1]/Words"), "<size=900>I do!");

  t.Click("Message[1]/Balloon");
  t.Step(0.5);
  t.Click("club_mute");
  t.Click("GenericPopupView/Button2");
  // The player's own two messages stay along with the match and the notice, which makes four. The
  // muted player's words and emoticon are the two rows that go.
  t.Until([&] { return Rows() == 4; });  // the muted player's match and the notice stay
  const metagame::MetagameCacheCollection& caches = *services->Caches;
  // A second cache object stands for the game after a restart. It can know about the mute only if
  // that was stored outside the first object.
  const metagame::MetagameClubCache restarted(caches.PlayerCache, nullptr, services->Clock, nullptr);
  EXPECT_TRUE(restarted.IsPlayerMuted("tarek"));
  Clubs().UnmutePlayer("tarek");
  // Muting hides messages without deleting them, so the two rows return: 4 + 2 = 6.
  EXPECT_EQ(Rows(), 6);
  chat->SendMessage("You are back!");
  EXPECT_EQ(Rows(), 7);

  t.Click("Buttons/Emoticons");
  t.Step(0.5);
  ASSERT_TRUE(t.Shown("Tooltip/Emoticons"));
  // The back key closes one layer at a time. The first press takes away the tooltip and leaves the
  // chat open, and the second press leaves the chat.
  hub->OnApplicationBackKeyPressed();
  t.Step(0.5);
  EXPECT_FALSE(t.Shown("Tooltip"));
  EXPECT_TRUE(t.Shown("ClubChatTabView"));
  hub->OnApplicationBackKeyPressed();
  t.Step(0.5);
  EXPECT_FALSE(t.Shown("ClubChatTabView"));
}

TEST_F(ClubChatTest, ReadMessagesStayReadWhenTheHistoryComesAgain) {
  Hear(ChatMessageType::UserMessage, "Who plays clay?");
  // Puts the message 3 ahead of the client's own clock. If reading were noted by that clock alone,
  // this message would count as newer than the moment it was read.
  chat->GetChatMessages().back().timestamp += 3;  // the back end's clock is ahead
  OpenChat();
  // A fresh manager stands for the one that exists after a match. It receives the same history
  // again and may count none of it as unread, so what was read must outlast the manager that
  // showed it.
  metagame::ChatManager afterMatch(10);
  afterMatch.AddMessage(chat->GetChatMessages());
  EXPECT_EQ(afterMatch.GetUnreadMessagesCount(), 0);
}

TEST_F(ClubChatTest, TheKeyboardLeavesOlderMessagesInView) {
  for (int i = 0; i < 30; ++i) Hear(ChatMessageType::UserMessage, "Who plays clay?");
  OpenChat();
  t.Step(0.5);
  auto& list = t.Get<RecyclingList>("ClubChatTabView/Messages/list");
  // The lower edge of the visible part, measured along the content: the scroll position plus the
  // list's height. If the list becomes 100 shorter, its position has to grow from 600 to 700 for
  // the same message to stay at the bottom.
  const auto lowerEdge = [&] { return list.PositionAlong() + list.GetRect().Size().y; };
  list.SetPositionAlong(600);
  t.Step(0.1);
  const float read = lowerEdge();
  // New margins change the height of the message area, as an opening keyboard does.
  t.Find("ClubChatTabView/Messages").Fill(32, 416, 32, 16);
  t.Step(0.1);
  EXPECT_FLOAT_EQ(lowerEdge(), read);
}

TEST_F(ClubChatTest, AMemberSharesAMatchThatAnotherOneWatches) {
  // Notes the replay it is asked for instead of playing it. The text is appended, so a second call
  // would show up in the comparison at the end.
  struct Replays final : metagame::IReplayPlayer {
    void PlayReplay(const std::string& url, const std::string& owner, Fail,
                    metagame::PostReplayScreen next) override {
      EXPECT_EQ(next, metagame::PostReplayScreen::Social);
      watched += url + " of " + owner;
    }
    std::string watched;
  };
  const auto replays = std::make_shared<Replays>();
  const auto requests = std::make_shared<metagame::ReplayRequestHandler>();
  requests->SetReplayHandler(replays);
  services->ExternalRequestHandler->ReplayRequestHandler = requests;
  json::Value cards = json::Array();
  // Both players of the match get the player's own active deck, so the log names cards that the
  // game knows.
  for (const auto& [type, card] : services->Caches->PlayerInventoryCache->ActiveDeck().Items)
    cards.Add(json::Object({{"id", card->ItemId}, {"level", card->Level}}));
  const auto player = [&](const std::string& id) {
    return json::Array({json::Object({{"publicId", id},
                                      {"name", id},
                                      {"tourId", "Tour2"},
                                      {"vipTier", 0},
                                      {"items", cards},
                                      {"boosters", json::Array()}})});
  };
  // A log with a single match, won 7 to 5 by the player, gives the popup exactly one entry to
  // select. The winner carries the player's own id, which ties the match to this player.
  services->Caches->BattleLogCache->UpdateCache(json::Object(
      {{"matchHistory",
        json::Array({json::Object({{"matchId", "m"},
                                   {"createdAt", "2026-01-01T12:00:00.000Z"},
                                   {"replayUrl", "http://replays/m"},
                                   {"winnerPoints", 7},
                                   {"loserPoints", 5},
                                   {"winnerTeam", player(services->Caches->PlayerCache->PublicId())},
                                   {"loserTeam", player("Ann")}})})}}));
  OpenChat();
  t.Click("Buttons/ShareReplay");
  t.Until([&] { return t.Shown("ShareReplayPopupView/Select"); });
  t.Step(1);
  t.Click("ShareReplayPopupView/Select");
  t.Until([&] { return !t.Shown("ShareReplayPopupView"); });
  ASSERT_EQ(Rows(), 1);
  // Changes the sender in the stored message itself. As in the test of muting, a message sent
  // through the client follows such a direct change before the rows are used.
  chat->GetChatMessages().back().requestor = {.publicId = "tarek",
                                              .name = "Tarek"};  // as another member sees it
  chat->SendEmoticon("emoji_cool");
  t.Click("Replay/Watch");
  // The owner is the one who shared the match, now Tarek, and not the winner or loser named in the
  // log.
  EXPECT_EQ(replays->watched, "http://replays/m of tarek");
}

// Operators may increase the shortest allowed length later.
TEST_F(ClubChatTest, AClubOfAShortNameCanBeChanged) {
  metagame::Club club = *Clubs().Club();
  // Shorter than "Ab", which the form refuses for a new club. A name that the player leaves as it
  // is must pass, or the rest of such a club could no longer be edited.
  club.Name = "A";
  Clubs().SetClub(club);
  Show();
  hub->PresentViewController(CreateClubEditPopupViewController(services));
  t.Click("ClubForm/Send");
  EXPECT_FALSE(t.Shown("ClubForm/NameError"));
  EXPECT_TRUE(Until([&] { return t.Shown("GenericPopupView"); }));  // the back end doesn't know this club
}

// Platform and report service in one object. The three kinds of report share a single task, which
// stays open until the test completes it, so the test decides when the answer comes.
struct SlowModerators final : platform::IOrvanePlatform, platform::IUserReport {
  using Answer = platform::Result<platform::UserReportResult>;
  core::CompletionSource<Answer> answer;

  void Dispose() override {}
  core::Task<Answer> SendChatMessageReport(const Reasons&, const std::string&, const std::string&,
                                           const std::string&, const std::string&, int64_t,
                                           const std::string&) override {
    return answer.GetTask();
  }
  core::Task<Answer> SendClanReport(const Reasons&, const std::string&, const std::string&,
                                    const std::string&, const std::string&, const std::string&,
                                    const std::string&) override {
    return answer.GetTask();
  }
  core::Task<Answer> SendPlayerReport(const Reasons&, const std::string&, const std::string&,
                                      const std::string&, const std::string&) override {
    return answer.GetTask();
  }
};

TEST_F(ClubChatTest, AReportNeedsAReasonAndTermsAndHidesTheMessage) {
  Hear(ChatMessageType::UserMessage, "rude words");
  OpenChat();
  t.Click("Message[0]/Balloon");
  t.Step(0.5);
  t.Click("chat_report_message");
  // Neither a reason nor the accepted terms are there yet, so the popup has to stay open.
  t.Click("UserReportsPopupView/Send");
  EXPECT_TRUE(t.Shown("UserReportsPopupView"));
  t.Click("UserReportsPopupView/Explanation");
  t.Type("He was rude to everybody");
  t.Click("Terms/Accept");
  t.Click("UserReportsPopupView/Send");  // refused without an e-mail address
  t.Step(1);
  EXPECT_TRUE(t.Shown("UserReportsPopupView"));
  t.Click("UserReportsPopupView/Email");
  t.Type("robin@example.com");
  const auto moderators = std::make_shared<SlowModerators>();
  // The object now holds a shared pointer to itself, which would keep it alive for good. The test
  // therefore resets the pointer once the answer is given.
  moderators->UserReport = moderators;
  services->OrvanePlatform = moderators;
  t.Click("UserReportsPopupView/Send");
  t.Click("UserReportsPopupView/Close");  // the player doesn't wait for the answer
  t.Step(1);
  // Sending alone doesn't hide the message. It changes when the report is answered, even though
  // the popup that sent it has been closed by then.
  EXPECT_EQ(t.Read("Message[0]/Words"), "rude words");
  moderators->answer.Complete(platform::UserReportResult{"1"});
  moderators->UserReport = nullptr;
  t.Step(1);
  EXPECT_NE(t.Read("Message[0]/Words"), "rude words");
}

// A player who leads a club. Ann wants to join it.
struct ClubLeaderTest : OnlineHubTest {
  // The balances are set before Load, so that the client starts with them, and the gems pay for
  // founding the club. Without automatic approval, the request to join stays an application that
  // the leader has to decide on. Members are initialised before this body runs, so ann already
  // exists when she applies.
  ClubLeaderTest() {
    for (const char* trophies : {"trophies", "maxTrophies"}) SetBalance(trophies, 400);
    SetBalance("hardCurrency", 100);
    Load();
    CreateClients();
    const metagame::ClubSettings club{
        .Name = "Net Nudgers", .AutoApprove = false, .Badge = "badge-crown-blue", .Language = "en"};
    Wait(services->Clients->Club->CreateClub(club));
    Wait(ann.client->ApplyForMembership(*Clubs().Club(), "Let me in!"));
  }
  metagame::MetagameClubCache& Clubs() const { return *services->Caches->ClubCache; }
  // Empty when she isn't a member, so one value tells promotion, demotion and removal apart. The
  // full club has to be in the cache, since it is dereferenced unchecked.
  std::optional<metagame::ClubMemberRole> AnnsRole() const {
    const metagame::ClubMember* const member = Clubs().Club()->FindMember(ann.online.id);
    return member ? std::optional(member->Role) : std::nullopt;
  }
  // The simulated chat has to be in place before the hub is shown. The failing ASSERT_TRUE in here
  // would end this helper and not the calling test, which runs on with the failure recorded.
  void OpenChat() {
    const metagame::MetagameCacheCollection& caches = *services->Caches;
    const auto chat = std::make_shared<metagame::MockChatClient>(
        caches.ClubCache, caches.PlayerCache, services->Configs->ChatConfig, services->Clock);
    const_cast<metagame::SessionClients&>(*services->Clients).Chat = chat;
    chat->Connect();
    caches.TutorialCache->SetTutorialStep(  // in some weeks, the slam's tutorial would interfere
        metagame::TutorialExtensions::GetTutorialId(metagame::Tutorials::ClubSlamTutorial), 1);
    ComeHome();
    t.Click("TabBar/Social");
    hub->GetViewControllerByType<SocialHubViewController>()->GoTo(SocialTab::Chat);
    ASSERT_TRUE(Until([&] { return t.Shown("ClubChatTabView"); }));
    t.Step(1);
  }

  metagame::ClubPlayer ann{*backend, "Ann", 500};
};

TEST_F(ClubLeaderTest, StaysInTheClubWhenClubsMoveToALaterTourAndHearsNothingWhenTheyAreOff) {
  ComeHome();
  const auto social = hub->GetViewControllerByType<SocialHubViewController>();
  // Announces three unread messages to the hub directly, without a chat, and accepts either sign
  // of them. Each call announces anew, so the polling further down passes only when a fresh
  // announcement leaves no sign.
  const auto isAnnounced = [&] {
    static_cast<metagame::IChatHistoryObserver&>(*social).OnUnreadMessagesUpdate(3);
    t.Step(1);
    return t.Shown("Social/Badge") || t.Shown("Social/Message");  // in some weeks, the slam hides the number
  };
  metagame::MetagameClubsConfig& clubs = *services->Configs->ClubsConfig;
  // Moves the unlocking tour while the player is already in a club. Membership outweighs the tour,
  // so the tab must not count as locked.
  clubs.UnlocksOnTourId = "Tour4";
  EXPECT_NE(social->GetCurrentSocialState(), SocialState::ClubsLocked);
  EXPECT_TRUE(isAnnounced());
  clubs.Enabled = false;
  EXPECT_TRUE(Until([&] { return !isAnnounced(); }));
}

TEST_F(ClubLeaderTest, TakesInPromotesDemotesAndRemovesAMember) {
  OpenChat();
  t.Click("ClubChatTabView/ClubInfoBar");
  ASSERT_TRUE(Until([&] { return t.Shown("Actions/Applications"); }));
  t.Step(1);
  t.Click("Actions/Applications");
  t.Step(1);
  EXPECT_NE(t.Read("ClubApplicationsPopupView").find("1"), std::string::npos);
  const metagame::Club club = *Clubs().Club();
  metagame::Club full = club;
  // The club is full in the client's cache alone. Accepting must then leave the application in
  // place, and the true club is restored before the second attempt.
  full.MemberCount = services->Configs->ClubsConfig->Capacity;
  Clubs().SetClub(full);
  t.Click("ClubApplicationsPopupView/Accept");
  t.Step(1);
  EXPECT_TRUE(t.Shown("ClubApplicationsPopupView/Accept")) << "she still waits";
  Clubs().SetClub(club);
  t.Click("ClubApplicationsPopupView/Accept");
  ASSERT_TRUE(Until([&] { return AnnsRole().has_value(); }));
  t.Click("ClubApplicationsPopupView/Close");
  t.Step(1);

  t.Click("Actions/Edit");
  t.Step(1);
  t.Click("ClubForm/Description");
  t.Type("We meet at the net");
  t.Click("ClubForm/Send");
  ASSERT_TRUE(Until([&] { return !t.Shown("ClubEditPopupView"); }));
  EXPECT_EQ(t.Read("ClubInfoPopupView/Description"), "We meet at the net");

  // Opens the menu of the first row and picks an entry. The first row is hers because 500 trophies
  // rank above the leader's 400, and the half second lets the menu open.
  const auto choose = [&](const char* what) {
    t.Click("Members/list/Member[0]");  // she has more trophies than the leader
    t.Step(0.5);
    t.Click(what);
  };
  choose("club_promote");
  ASSERT_TRUE(Until([&] { return AnnsRole() == metagame::ClubMemberRole::SubLeader; }));
  t.Step(1);
  choose("club_demote");
  ASSERT_TRUE(Until([&] { return AnnsRole() == metagame::ClubMemberRole::Member; }));
  t.Step(1);
  // The profile was opened from the club's popup, so its link to the club is shown but disabled.
  // Otherwise the same club could be stacked on itself again and again.
  const auto canOpenClub = [&] { return t.Get<Button>("ProfileView/ClubRow/Club").IsInteractable(); };
  choose("match_history_see_profile");
  ASSERT_TRUE(Until([&] { return t.Shown("ProfileView/ClubRow/Club"); }));
  EXPECT_FALSE(canOpenClub()) << "the club lies below";
  hub->OnApplicationBackKeyPressed();
  t.Step(1);
  choose("club_kick");
  t.Step(1);
  t.Click("GenericPopupView/Button2");
  ASSERT_TRUE(Until([&] { return !AnnsRole(); }));
  // Reads the club from the back end's own records on each call. The client's cache may change
  // first, so it alone wouldn't prove that the removal and the new description were saved.
  const auto stored = [&] { return backend::Clubs(backend->GetServices()).At(Clubs().ClubId()); };
  EXPECT_TRUE(Until([&] { return stored().Members.size() == 1; }));
  EXPECT_EQ(stored().Description, "We meet at the net");
}

TEST_F(ClubLeaderTest, SeesWhoHasAppliedDuringAMatch) {
  // The client's copy dates from before the application, as the assertion on the empty list makes
  // sure. Opening the social tab has to fetch the club again for the applicant to appear.
  metagame::Club known = *Clubs().Club();
  known.IsNew = false;
  Clubs().SetClub(known);
  ASSERT_TRUE(known.Applications.empty());
  ComeHome();
  t.Click("TabBar/Social");
  EXPECT_TRUE(Until([&] { return Clubs().Club()->Applications.contains(ann.online.id); }));
}

TEST_F(ClubLeaderTest, CheersUpAMembersBag) {
  Wait(services->Clients->Club->ApproveApplication(ann.online.id));
  backend::Services& server = backend->GetServices();
  // Built anew from the account on each call, so it shows the bag's current state and not the one
  // from before the cheer.
  const auto bag = [&] { return backend::BagPlaces(*ann.online.account, server.clock).At(0); };
  // Three hours ahead, 3 * 3600 = 10800 seconds. The bag is thus still locked when the cheer
  // comes, and there is time left to take off.
  const int64_t end = server.clock.Now() + 3 * 3600;
  server.Change([&] {
    backend::BagPlaces places(*ann.online.account, server.clock);
    places.Put(0, json::Object({{"occupied", true},
                                {"subType", "silver"},
                                {"tour", "Tour1"},
                                {"isNew", false},
                                {"speedUpCount", 0},
                                {"lockedUntil", backend::Clock::ToText(end)}}));
    places.Save();
    return true;
  });
  // She asks for help with slot 0, the place that was filled above. This has to come after the bag
  // is saved and after her approval, as the request goes to her club.
  Wait(ann.online.queue->RequestAsync("metagame.clubChestCheerUpHandler.createRequest",
                                      json::Object({{"slot", 0}})));
  const int64_t coins = services->Caches->PlayerCache->SoftCurrency();
  OpenChat();
  ASSERT_TRUE(Until([&] { return t.Shown("CheerUpRequests"); }));
  t.Click("CheerUpRequests");
  t.Step(1);
  t.Click("CheerUpRequestsPopupView/CheerUp");
  // The helper earns 10 coins: a balance of 50 would become 60. The member gains as well, since
  // her bag now opens earlier than before.
  EXPECT_TRUE(Until([&] { return services->Caches->PlayerCache->SoftCurrency() == coins + 10; }));
  EXPECT_LT(bag().UnlockAt, end);
}

}  // namespace
}  // namespace ui
