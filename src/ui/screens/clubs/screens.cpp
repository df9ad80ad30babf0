/*
 * Makes the club screens with sample data, so that they can be opened one by one from a list. An
 * entry of kScreens pairs a name with a function that puts the caches into the state the screen
 * needs and then creates its controller. Screens that live inside the hub prepare the club cache
 * first and then steer the finished hub to the right tab. The samples are written into the
 * session's own caches, so what one function sets stays there for the next one unless that
 * replaces it.
 */
#include "engine/core/fields.h"
#include "engine/ui/layout.h"
#include "foundation/time/clock.h"
#include "metagame/caches/metagame_cache_collection.h"
#include "metagame/chat/i_chat_client.h"
#include "metagame/clubs/metagame_cheer_up_bag_client.h"
#include "metagame/clubs/metagame_club_cache.h"
#include "metagame/player/metagame_player_cache.h"
#include "metagame/session_clients.h"
#include "ui/kit/localization/localizer.h"
#include "ui/kit/screen_view.h"
#include "ui/screens/clubcontest/club_ladder.h"
#include "ui/screens/clubs/applications_popup.h"
#include "ui/screens/clubs/badge_popup.h"
#include "ui/screens/clubs/chat_tab.h"
#include "ui/screens/clubs/cheer_up_requests_popup.h"
#include "ui/screens/clubs/closed_tabs.h"
#include "ui/screens/clubs/club_bar.h"
#include "ui/screens/clubs/club_edit_popup.h"
#include "ui/screens/clubs/club_info_popup.h"
#include "ui/screens/clubs/clubs_out_popup.h"
#include "ui/screens/clubs/region_popup.h"
#include "ui/screens/clubs/request_join_popup.h"
#include "ui/screens/clubs/share_replay_popup.h"
#include "ui/screens/clubs/user_reports_popup.h"
#include "ui/screens/common/wallet.h"
#include "ui/screens/mainhub/main_hub.h"
#include "ui/screens/mainhub/sample_hub.h"
#include "ui/screens/match_log/match_log_view.h"
#include "ui/screens/match_log/sample_matches.h"
#include "ui/screens/screen_list.h"
#include "ui/screens/social/social_hub.h"

namespace ui {

namespace {

using metagame::ChatMessageType;
using metagame::ClubMemberRole;

// Builds a club with seven members, two applications and fixed texts. `playersRole` is the role
// the player is going to have; the player is not added here but in Enter(). If that role is Owner,
// Mirela becomes a plain member, so that the club doesn't end up with two owners. With another
// role she stays the owner.
metagame::Club SampleClub(const Services& services, ClubMemberRole playersRole) {
  metagame::Club club;
  club.Id = "7f3a91c2-0000-4000-8000-000000000001";
  club.Name = "Net Ninjas";
  club.Badge = "badge-badge_1-red";
  club.Language = "en";
  club.Division = "rookie2";
  club.Description = "We play every evening, and nobody shouts at anybody. Beginners are welcome.";
  club.Trophies = 9'420;
  club.MinPlayerTrophies = 300;
  club.AllowApplication = true;
  // Read once, so that the members' login times are all measured from the same moment.
  const int64_t now = services->Clock->Now();
  struct Sample {
    const char* Name;
    int32_t Trophies;
    ClubMemberRole Role;
  };
  // The login times follow from the trophies, at 7 seconds a trophy, which gives differing ages
  // without another column: Mirela's 1,960 make 13,720 seconds, nearly four hours ago, and
  // Ferreira's 215 make 1,505 seconds, about 25 minutes ago. The names double as ids, so they have
  // to differ from one another.
  for (const Sample& one : {Sample{"Mirela", 1'960, ClubMemberRole::Owner},
                            {"Tarek", 1'710, ClubMemberRole::SubLeader},
                            {"Ostrowski", 1'290, ClubMemberRole::Member},
                            {"Livia", 980, ClubMemberRole::Member},
                            {"NetCordNina", 640, ClubMemberRole::Member},
                            {"Kaito", 380, ClubMemberRole::Member},
                            {"Ferreira", 215, ClubMemberRole::Member}})
    club.AddMember({.Id = one.Name,
                    .Name = one.Name,
                    .Role = one.Role == ClubMemberRole::Owner && playersRole == one.Role
                                ? ClubMemberRole::Member
                                : one.Role,
                    .Trophies = one.Trophies,
                    .LastLogin = core::DateTime::FromUnixSeconds(now - one.Trophies * 7)});
  club.AddApplication({"Amara", "Amara", "", 1'310, "I play clay, and I cheer every day!"});
  // Has an empty text, to show how an application without a message looks.
  club.AddApplication({"Bo", "Bo", "", 410, ""});
  return club;
}

// Makes the player a member of the sample club with the given role. The club is completed with the
// player before it goes into the cache, so the cache doesn't hold a club that lacks its own
// player. A club that was cached before is replaced.
void Enter(const Services& services, ClubMemberRole role) {
  metagame::MetagameClubCache& clubs = *services->Caches->ClubCache;
  metagame::Club club = SampleClub(services, role);
  club.AddMember(clubs.GetPlayerAsClubMember(role));
  clubs.SetClub(std::move(club));
}

// `player` serves as both public id and name. The request was made 720 seconds, or 12 minutes, ago
// and runs for another 7,200 seconds, or two hours, so it counts as open while the screen is
// looked at.
metagame::CheerUpRequestFullInfo SampleRequest(const Services& services, const std::string& id,
                                               const std::string& player, int32_t received,
                                               const std::string& type) {
  const int64_t now = services->Clock->Now();
  return {.Id = id,
          .PlayerPublicId = player,
          .PlayerName = player,
          .Type = type,
          .Tour = "Tour2",
          .CheerUpsReceived = received,
          .CreatedAt = core::DateTime::FromUnixSeconds(now - 720),
          .ExpiresAt = core::DateTime::FromUnixSeconds(now + 7'200)};
}

// Waits for the back end's answer first, because a later answer would remove the samples.
void AddSampleCheers(const Services& services) {
  // Blocks until the request has ended. Its result isn't looked at, since the samples are added
  // either way.
  core::RunUntilEnded(services->Clients->CheerUps->GetCheerUpRequests());
  metagame::MetagameCheerUpBagCache& cheers = *services->Caches->CheerUpBagCache;
  cheers.AddRequest(SampleRequest(services, "cheer-1", "Livia", 2, "silver"));
  cheers.AddRequest(SampleRequest(services, "cheer-2", "Kaito", 0, "king"));
  // Carries the player's own public id, so that the list holds a request of the player's beside
  // those of other members.
  cheers.AddRequest(SampleRequest(services, "cheer-3", services->Caches->PlayerCache->PublicId(), 3, "gold"));
}

// Appends a conversation, oldest message first, with a sample of several message types. An empty
// `who` stands for the player: the message is then marked as the player's own and takes id and
// name from the player cache.
void AddSampleMessages(const Services& services) {
  const metagame::MetagamePlayerCache& player = *services->Caches->PlayerCache;
  // A reference to the chat client's own list, so the messages pushed below land where the chat
  // tab reads them.
  auto& messages = services->Clients->Chat->GetChatMessages();
  const auto say = [&](const std::string& who, int64_t minutesAgo, ChatMessageType type,
                       const std::string& text) {
    metagame::ChatMessage message;
    // The list's length before the push becomes the id: starting from an empty list, the seven
    // messages get "0" to "6". This stays unique as long as nothing is taken out of the list in
    // between.
    message.id = std::to_string(messages.size());
    message.type = type;
    message.message = text;
    // Minutes become seconds: 190 minutes ago is 11,400 seconds before now.
    message.timestamp = services->Clock->Now() - minutesAgo * 60;
    message.isOwner = who.empty();
    message.requestor = {.publicId = who.empty() ? player.PublicId() : who,
                         .name = who.empty() ? player.Name() : who};
    // Only replay messages carry content; the other types leave the pointer empty.
    if (type == ChatMessageType::ReplayMessage)
      message.messageContent = std::make_shared<metagame::ReplayMessageContent>(
          metagame::ReplayMessageContent{.playerName = who,
                                         .opponentName = "Ostrowski",
                                         .tourId = "Tour2",
                                         .playerScore = 7,
                                         .opponentScore = 5,
                                         .tourNumber = 2,
                                         .victory = true});
    messages.push_back(message);
  };
  using enum ChatMessageType;
  say("Mirela", 190, UserMessage,
      "Two courts left today, who plays clay? I'd also like to try the new strings, and somebody who serves "
      "harder than I do.");
  say("Tarek", 170, SystemMemberJoinedMessage, "");
  say("", 130, UserMessage, "I do! My grip is at level 9.");
  say("Tarek", 64, ReplayMessage, "");
  // For this type the text is the id of a cheer-up request. It names the one that AddSampleCheers
  // gives to Livia, which was also created 12 minutes ago, so the two ids must be kept the same.
  say("Livia", 12, CheerUpRequestMessage, "cheer-1");
  say("Tarek", 5, EmoticonMessage, "emoji_laugh");
  say("", 0, UserMessage, "Done, good luck with the bag!");
}

// Brings a finished hub to the chat tab. The player enters the club before the social tab is
// shown, so that the tab finds a club when it opens. The cheer-up requests are added ahead of the
// messages, because one of the messages refers to a request by its id.
void OpenChat(MainHubViewController& hub, bool isConnected) {
  const Services& services = hub.Context()->Services;
  Enter(services, ClubMemberRole::Owner);
  hub.Show(MainHubTab::Social);
  AddSampleCheers(services);
  if (isConnected) AddSampleMessages(services);
  const auto social = hub.GetViewControllerByType<SocialHubViewController>();
  social->GoTo(SocialTab::Chat);
  const auto chat = social->GetViewControllerByType<ClubChatTabViewController>();
  // Puts the view into the connected state by hand, without waiting for a real connection. The
  // offline variant leaves the state as the tab set it and has no sample messages.
  if (isConnected) chat->TView().SetState(ClubChatTabView::State::Connected);
  // The messages were pushed straight into the list, so the view is told to read it again.
  chat->TView().Messages().UpdateList();
}

// The flag is a template argument and not a parameter, because an entry of kScreens holds a plain
// function that takes just the services. MakeClubsTab passes its tab in the same way.
template <bool isConnected>
ViewController::Pointer MakeChat(const Services& services) {
  RequireClubs(services);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) { OpenChat(hub, isConnected); });
}

template <SocialTab Tab>
ViewController::Pointer MakeClubsTab(const Services& services) {
  // Leaves the club before the hub is made, so that the hub starts out as for a player without
  // one.
  services->Caches->ClubCache->SetClub(std::nullopt);
  return MakeHubThenOpen(services, [](MainHubViewController& hub) {
    hub.Show(MainHubTab::Social);
    hub.GetViewControllerByType<SocialHubViewController>()->GoTo(Tab);
  });
}

// Enter() has to come first: the club is read back from the cache, which holds it with the player
// as its owner, and Club() is dereferenced without a check. The league entry ends 190,000 seconds
// from now, which is about two days and five hours.
ViewController::Pointer MakeOwnClub(const Services& services) {
  Enter(services, ClubMemberRole::Owner);
  return CreateClubInfoPopupViewController(services,
                                           {*services->Caches->ClubCache->Club(),
                                            {.IsInLeague = true,
                                             .Earnings = 48'200,
                                             .Rank = 3,
                                             .Division = "rookie2",
                                             .ValidUntilUnixTime = services->Clock->Now() + 190'000},
                                            {}});
}
// Shows the same club from outside. The player has no club, the club's applications are dropped,
// and the league data stays at its defaults, unlike in MakeOwnClub.
ViewController::Pointer MakeOtherClub(const Services& services) {
  services->Caches->ClubCache->SetClub(std::nullopt);
  metagame::Club club = SampleClub(services, ClubMemberRole::VisitantNotInAClub);
  club.Applications.clear();
  return CreateClubInfoPopupViewController(services, {std::move(club), {}, {}});
}
ViewController::Pointer MakeJoin(const Services& services) {
  return CreateClubRequestJoinPopupViewController(services,
                                                  SampleClub(services, ClubMemberRole::VisitantNotInAClub));
}
ViewController::Pointer MakeApplications(const Services& services) {
  Enter(services, ClubMemberRole::Owner);
  return CreateClubApplicationsPopupViewController(services);
}
ViewController::Pointer MakeEdit(const Services& services) {
  Enter(services, ClubMemberRole::Owner);
  return CreateClubEditPopupViewController(services);
}
ViewController::Pointer MakeBadges(const Services& services) {
  return CreateClubBadgePopupViewController(services);
}
ViewController::Pointer MakeRegions(const Services&) { return CreateClubRegionPopupViewController(true); }
ViewController::Pointer MakeClubsOut(const Services& services) {
  return CreateClubsOutPopupViewController(services);
}
// Uses the club cache as it stands. There is no hub here to lend its wallet, so a null wallet
// takes that place.
ViewController::Pointer MakeCheers(const Services& services) {
  AddSampleCheers(services);
  return CreateCheerUpRequestsPopupViewController(services, std::make_shared<NullWalletViewController>());
}
ViewController::Pointer MakeShareReplay(const Services& services) {
  const core::Ref<ShareReplayPopupView> view = &ShareReplayPopupView::Create();
  // Created hidden, because the view exists from here on but should appear only once the first
  // callback runs. That callback activates it before it fills the matches; the second one destroys
  // it. Both capture copies, since they run after this function has returned.
  view->GetObject().SetActive(false);
  return ShownBy(
      [=] {
        view->GetObject().SetActive(true);
        view->Matches().Setup(services, SampleMatches(services));
      },
      [view] { view->GetObject().Destroy(); });
}
ViewController::Pointer MakeBars(const Services& services) {
  auto& screen = ScreenView::Create("ClubInfoBars");
  RectTransform& bars = RectTransform::Create("Bars", &screen.Content());
  bars.Fill(theme::Margin, 0, theme::Margin, 0);
  bars.GetObject().Add<Column>(StackStyle{.spacing = theme::Gap, .stretch = true});
  const metagame::Club club = SampleClub(services, ClubMemberRole::Member);
  // Makes the same bar twice, first with an empty league text and then with the name of the club's
  // division, so that both layouts can be compared.
  for (const LocalizedString& league :
       {LocalizedString(), Localizer::Localize(DivisionNameKey(services, club.Division))}) {
    auto& bar = ClubInfoBarView::Create(bars);
    bar.Setup(club, 30, league);
    bar.UpdateCount(2);
  }
  return core::Make<ScreenViewController<ScreenView>>(screen);
}
// Fills in just the sender and the text; the remaining fields of the message keep their defaults.
ViewController::Pointer MakeReportOfMessage(const Services& services) {
  metagame::ChatMessage message;
  message.requestor = {.publicId = "Tarek", .name = "Tarek", .trophies = 1'710};
  message.message = "You play like my grandmother, and she plays chess.";
  return CreateUserReportsPopupViewController(services, message);
}
ViewController::Pointer MakeReportOfClub(const Services& services) {
  return CreateUserReportsPopupViewController(services,
                                              SampleClub(services, ClubMemberRole::VisitantNotInAClub));
}

constexpr ListedScreen kScreens[] = {{"ClubChatTabView", MakeChat<true>, 3},
                                     {"ClubChatOffline", MakeChat<false>, 3},
                                     {"ClubSearchTabView", MakeClubsTab<SocialTab::Clubs>, 3},
                                     {"ClubCreateTabView", MakeClubsTab<SocialTab::ClubsCreate>, 2},
                                     {"ClubInfoPopupView", MakeOwnClub},
                                     {"OtherClubInfo", MakeOtherClub},
                                     {"ClubRequestJoinPopupView", MakeJoin},
                                     {"ClubApplicationsPopupView", MakeApplications},
                                     {"ClubEditPopupView", MakeEdit},
                                     {"ClubBadgePopupView", MakeBadges},
                                     {"ClubRegionPopupView", MakeRegions},
                                     {"ClubsOutPopupView", MakeClubsOut},
                                     {"CheerUpRequestsPopupView", MakeCheers},
                                     {"ShareReplayPopupView", MakeShareReplay},
                                     {"ClubInfoBarView", MakeBars},
                                     {"UserReportsPopupView", MakeReportOfMessage},
                                     {"ClubReport", MakeReportOfClub}};

}  // namespace

// constinit makes the compiler reject an initializer that would run at startup, so code that runs
// before main can already read the folder. For this kScreens has to stay a constant expression
// too.
constinit const ScreenFolder ClubScreens{"clubs", kScreens, false, /*HasScene=*/true};

}  // namespace ui
