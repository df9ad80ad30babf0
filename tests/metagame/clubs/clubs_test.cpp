#include "backend/clubs/chat.h"
#include "backend/clubs/chat_history.h"
#include "backend/friends.h"
#include "engine/core/fields.h"
#include "engine/core/log.h"
#include "metagame/clubs/club_player.h"
#include "metagame/lost_answer.h"
#include "metagame/model/clubs/chat_message.h"

namespace metagame {

class ClubsTest : public OnlineTest {
 protected:
  const logging::Capture log;  // keeps quiet about refusals, which these tests provoke
  static ClubSettings Named(const std::string& name) {
    return {.Name = name, .Description = "Friends", .Badge = "badge-crown-blue", .Language = "en-US"};
  }
  // Returns the types of the notices in the club's chat, the oldest first.
  std::string Notices(const std::string& clubId) const {
    std::string types;
    const json::Value all = backend->GetServices().chat->History()->Of("chat/rudara/room/club/" + clubId);
    for (const json::Value& entry : all.Items())
      types =
          std::string(core::Name(ChatMessage::FromJson(entry.At("payload").Text(), "").type)) + " " + types;
    return types;
  }
};

TEST_F(ClubsTest, AClubIsFoundedGrowsAndEnds) {
  StartBackend(true);
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 400), cleo(*backend, "Cleo", 300);
  const Club club = LoseAnswer<Club>(ann.online, "metagame.clubHandler.createClub", [&] {
                      return ann.client->CreateClub(Named("Net Rushers"));
                    }).Get();
  EXPECT_TRUE(ann.club->IsClubOwner());
  EXPECT_EQ(ann.player->HardCurrency(), 75);
  EXPECT_EQ(backend::Wallet(*ann.online.account).Balance("hardCurrency"), 75);
  EXPECT_EQ(ann.slam->refreshed, 1);
  try {
    Wait(bob.client->CreateClub(Named("net rushers")));
    ADD_FAILURE() << "two clubs of one name";
  } catch (const net::MetagameClientResponseException& error) {
    EXPECT_EQ(error.Code(), "DOZ-433");
  }
  EXPECT_FALSE(bob.client->WaitingForCreateClubResponse());
  EXPECT_EQ(bob.online.lanes->GetQueueSize(), 0);

  // Bob finds the club and is accepted at once. Cleo is invited.
  ClubSearchFilter filter;
  filter.Input = "rusher";
  const auto found = Wait(bob.client->SearchClubs(filter));
  ASSERT_FALSE(found.empty());
  EXPECT_EQ(found[0].Id, club.Id);
  const auto seen = Wait(bob.client->GetClub(club.Id));
  EXPECT_EQ(seen.Club.GetOwner()->Name, "Ann");
  EXPECT_FALSE(bob.club->IsInAClub());
  EXPECT_FALSE(Wait(bob.client->ApplyForMembership(seen.Club, "")));
  EXPECT_EQ(bob.club->Club()->MemberCount, 2);
  EXPECT_EQ(bob.club->Club()->Description, "Friends");

  Wait(ann.client->InvitePlayer(cleo.online.id));
  ASSERT_TRUE(Until([&] { return cleo.club->LatestInvitation(); }));
  EXPECT_EQ(cleo.club->LatestInvitation()->InviterName, "Ann");
  EXPECT_EQ(cleo.club->GetPlayerRoleForClub(seen.Club), ClubMemberRole::Invited);
  Wait(cleo.client->AcceptInvitation(club.Id, seen.Club));
  EXPECT_EQ(cleo.club->Trophies(), 1200);

  // Rankings and searches know the club's trophies without loading each member.
  backend::Services& services = backend->GetServices();
  services.Change(
      [&] { return backend::Wallet(*services.players.Find(cleo.online.id)).Add("trophies", 1'000'000); });
  const json::Value best = Wait(bob.online.queue->RequestAsync("metagame.clubHandler.getBestClubs"));
  EXPECT_EQ(best["clubs"][0]["id"], club.Id);
  EXPECT_EQ(best["clubs"][0]["trophies"], 1'001'200);
  EXPECT_EQ(Wait(bob.client->SearchClubs(filter))[0].MemberCount, 3);

  // The sub-leader becomes the owner, although another member has more trophies.
  Wait(ann.client->GetClub(club.Id));
  Wait(ann.client->PromoteMember(cleo.online.id));
  Wait(ann.client->RemoveMember(ann.online.id));
  EXPECT_FALSE(ann.club->IsInAClub());
  Wait(bob.client->GetClub(club.Id));
  EXPECT_EQ(bob.club->Club()->GetOwner()->Name, "Cleo");
  EXPECT_TRUE(Until([&] {
    return Notices(club.Id) ==
           "SystemMemberJoinedMessage SystemMemberJoinedMessage SystemMemberPromotedMessage "
           "SystemMemberLeftMessage SystemOwnerChangedMessage ";
  })) << Notices(club.Id);

  // The new owner removes Bob and then leaves, so the club is empty.
  Wait(cleo.client->GetPlayerClub());
  EXPECT_TRUE(cleo.club->IsClubOwner());
  Wait(cleo.client->RemoveMember(bob.online.id));
  EXPECT_TRUE(Until([&] { return !bob.club->IsInAClub(); }));
  Wait(cleo.client->RemoveMember(cleo.online.id));
  EXPECT_THROW(Wait(bob.client->GetClub(club.Id)), net::MetagameClientResponseException);

  // A new club with the same id would take over the former members' chat, so nobody can found one.
  const auto create = [&](const std::string& id) {
    return CodeOf(bob.online.queue->RequestOffQueueAsync(
        "metagame.clubHandler.createClub",
        json::Object({{"clubId", id}, {"config", json::From(Named("Net Nudgers"))}})));
  };
  EXPECT_EQ(create(club.Id), "DOZ-409");
  EXPECT_EQ(create("8a3a1d5e-44f2-4c3a-9c43-0a4d3a6f0f11"), "");
}

TEST_F(ClubsTest, ClubsHaveNamesThatEverybodyCanReadAndTellApart) {
  StartBackend();
  ClubPlayer ann(*backend, "Ann", 500);
  for (const char* name : {"\u3164\u3164\u3164", "\u2800\u2800\u2800", "Ac\u200Bes", "\u202EsecA"})
    EXPECT_EQ(CodeOf(ann.client->CreateClub(Named(name))), "DOZ-432") << name;
  EXPECT_EQ(CodeOf(ann.client->CreateClub(Named("<3 Tennis"))), "");
}

TEST_F(ClubsTest, SomeClubsChooseWhomTheyTake) {
  StartBackend();
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 400), weak(*backend, "Weak", 10);
  ClubSettings settings = Named("Chosen Few");
  settings.AutoApprove = false;
  settings.MinPlayerTrophies = 100;
  const Club club = Wait(ann.client->CreateClub(settings));
  EXPECT_THROW(Wait(weak.client->ApplyForMembership(club, "please")), net::MetagameClientResponseException);
  const auto application = Wait(bob.client->ApplyForMembership(club, "let me in"));
  ASSERT_TRUE(application);
  EXPECT_FALSE(bob.club->IsInAClub());
  // Bob sees his own application. Others can't read what applicants write to the members.
  EXPECT_TRUE(Wait(bob.client->GetClub(club.Id)).Club.Applications.contains(bob.online.id));
  EXPECT_TRUE(Wait(weak.client->GetClub(club.Id)).Club.Applications.empty());

  // Members see applicants as they are now.
  backend->GetServices().Change([&] {
    backend->GetServices().players.Find(bob.online.id)->data.Set("name", "Bobby");
    return true;
  });
  Wait(ann.client->GetClub(club.Id));
  EXPECT_EQ(ann.club->Club()->Applications.at(bob.online.id).Message, "let me in");
  EXPECT_EQ(ann.club->Club()->Applications.at(bob.online.id).ApplicantName, "Bobby");
  Wait(ann.client->ApproveApplication(bob.online.id));
  EXPECT_TRUE(ann.club->Club()->Applications.empty());
  ASSERT_TRUE(Until([&] { return bob.club->IsInAClub(); }));

  // Players with a deleted account can neither join nor be invited, and aren't shown any more.
  ClubPlayer gone(*backend, "Gone", 300);
  Wait(gone.client->ApplyForMembership(club, "me, too"));
  Wait(ann.client->GetClub(club.Id));
  EXPECT_EQ(ann.club->Club()->Applications.size(), 1u);
  Wait(gone.online.queue->RequestAsync("metagame.accountsHandler.deleteAccountRequest"));
  const auto seen = backend->GetServices().players.Summary(gone.online.id);
  EXPECT_TRUE(seen->data["name"].Text().starts_with("player")) << seen->data["name"].Text();
  Wait(ann.client->ApproveApplication(gone.online.id));
  EXPECT_THROW(Wait(ann.client->InvitePlayer(gone.online.id)), net::MetagameClientResponseException);
  Wait(ann.client->GetClub(club.Id));
  EXPECT_TRUE(ann.club->Club()->Applications.empty());

  // Simple members can't decide or remove anybody. Their screens may still offer it if they have just lost
  // their rank, so this doesn't restart their game.
  int restarts = 0;
  bob.online.lanes->SetAbortCallback([&](const auto&, const auto&) { ++restarts; });
  Wait(bob.client->GetClub(club.Id));
  EXPECT_EQ(CodeOf(bob.client->RemoveMember(ann.online.id)), "DOZ-403");
  EXPECT_TRUE(bob.club->ContainsMember(ann.online.id));
  EXPECT_EQ(CodeOf(bob.client->UpdateClub(settings)), "DOZ-403");
  EXPECT_EQ(CodeOf(bob.client->DenyApplication(weak.online.id)), "DOZ-403");
  EXPECT_EQ(CodeOf(weak.client->ApproveApplication(bob.online.id)), "DOZ-404");  // as after a removal
  EXPECT_EQ(restarts, 0);
  EXPECT_EQ(Wait(ann.client->GetClub(club.Id)).Club.MemberCount, 2);
}

// Otherwise a modified game could fill the club's chat, whose history keeps only so many messages.
TEST_F(ClubsTest, AskingToJoinAgainChangesTheTextWithoutAnotherAnnouncement) {
  StartBackend(true);
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 400);
  ClubSettings settings = Named("Chosen Few");
  settings.AutoApprove = false;
  const Club club = Wait(ann.client->CreateClub(settings));
  for (const char* text : {"let me in", "please", "please!"}) {
    Wait(bob.client->ApplyForMembership(club, text));
    EXPECT_EQ(Wait(ann.client->GetClub(club.Id)).Club.Applications.at(bob.online.id).Message, text);
  }
  Wait(ann.client->DenyApplication(bob.online.id));
  const std::string once = "SystemApplicationReceivedMessage SystemApplicationDeniedMessage ";
  EXPECT_TRUE(Until([&] { return Notices(club.Id).ends_with("SystemApplicationDeniedMessage "); }));
  EXPECT_EQ(Notices(club.Id), once);
}

TEST_F(ClubsTest, ApplicantsCanJoinAtOnceWhenTheClubOpens) {
  StartBackend();
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 400);
  ClubSettings settings = Named("Chosen Few");
  settings.AutoApprove = false;
  const Club club = Wait(ann.client->CreateClub(settings));
  EXPECT_TRUE(Wait(bob.client->ApplyForMembership(club, "let me in")));
  settings.AutoApprove = true;
  for (const bool isOpen : {false, true}) {
    settings.AllowApplication = isOpen;
    Wait(ann.client->UpdateClub(settings));
    const Club seen = Wait(bob.client->GetClub(club.Id)).Club;
    EXPECT_EQ(bob.club->GetPlayerRoleForClub(seen) == ClubMemberRole::Applicant, !isOpen);
    EXPECT_EQ(Wait(ann.client->GetClub(club.Id)).Club.Applications.size(), 1u);
  }
  EXPECT_FALSE(Wait(bob.client->ApplyForMembership(club, "")));
  EXPECT_TRUE(Wait(ann.client->GetClub(club.Id)).Club.Applications.empty());
}

TEST_F(ClubsTest, SearchesBeginWithTheNamedClubAndOnlyActiveClubsAreRecommended) {
  StartBackend();
  backend::Services& services = backend->GetServices();
  const auto found = [&](const std::string& id, const std::string& name, int64_t lastLogin) {
    backend::Player& founder = services.players.Create().player;
    founder.data.Set("lastLogin", lastLogin);
    Club club{{.Id = id, .Name = name, .AllowApplication = true, .AutoApprove = true}};
    backend::Clubs(services).Join(club, founder);
  };
  services.Change([&] {
    for (int number = 10; number < 65; ++number)
      found("a" + std::to_string(number), "Old Aces " + std::to_string(number), 0);
    found("b", "Aces", services.clock.Now());
    return true;
  });
  ClubPlayer ann(*backend, "Ann", 500);
  std::set<std::string> recommended;
  for (const ClubSummary& club : Wait(ann.client->GetRecommendedClubs("en-US"))) recommended.insert(club.Id);
  EXPECT_TRUE(recommended.contains("b"));
  EXPECT_FALSE(recommended.contains("a10"));

  ClubSearchFilter filter;
  filter.Input = "aces";
  const auto aces = Wait(ann.client->SearchClubs(filter));
  EXPECT_EQ(aces.size(), 50u);
  EXPECT_EQ(aces[0].Name, "Aces");
  EXPECT_EQ(std::ranges::count(aces, "Aces", &ClubSummary::Name), 1);
}

// Searches go through clubs in the order of their ids. Each looks into only so many clubs to find out whether
// their members still play.
TEST_F(ClubsTest, SearchesByFiltersAloneFindClubsThatThePlayerCanJoinAndWhoseMembersPlay) {
  StartBackend();
  backend::Services& services = backend->GetServices();
  const auto found = [&](const std::string& id, int members, int64_t lastLogin, bool takesPlayers = true,
                         int32_t minTrophies = 0) {
    Club club{{.Id = id,
               .Name = id,
               .Language = "xx",
               .Division = "rookie1",
               .AllowApplication = takesPlayers,
               .AutoApprove = true}};
    club.MinPlayerTrophies = minTrophies;
    for (int i = 0; i < members; ++i) {
      backend::Player& member = services.players.Create().player;
      member.data.Set("lastLogin", lastLogin);
      member.data.Set("clubId", id);
      club.AddMember({.Id = member.id, .Role = i ? ClubMemberRole::Member : ClubMemberRole::Owner});
    }
    backend::Clubs(services).Save(club);
  };
  constexpr int asleep = 110;
  services.Change([&] {
    for (int number = 0; number < asleep; ++number) found("a" + std::to_string(100 + number), 1, 0);
    found("full", services.documents.Configs().ClubsConfig->Capacity, services.clock.Now());
    found("lively", 1, services.clock.Now(), true, 500);
    found("shut", 1, services.clock.Now(), false);
    found("strong", 1, services.clock.Now(), true, 501);
    return true;
  });
  ClubPlayer ann(*backend, "Ann", 500);
  ClubSearchFilter filter;
  filter.LanguageId = "xx";
  const auto search = [&] {
    std::vector<std::string> ids;
    for (const ClubSummary& club : Wait(ann.client->SearchClubs(filter))) ids.push_back(club.Id);
    return ids;
  };
  EXPECT_EQ(search(), std::vector<std::string>()) << "the first search takes only so long";
  EXPECT_EQ(search(), std::vector<std::string>{"lively"});

  Wait(ann.client->ApplyForMembership(Wait(ann.client->GetClub("a100")).Club, ""));
  EXPECT_EQ(search(), (std::vector<std::string>{"a100", "lively"})) << "somebody has joined a sleeping club";

  json::Value& account = services.players.Find(ann.online.id)->data;
  account.Set("lastLogin", 0);
  EXPECT_EQ(search(), std::vector<std::string>{"lively"});
  account.Set("lastLogin", services.clock.Now());
  Wait(ann.client->GetPlayerClub());
  EXPECT_EQ(search(), (std::vector<std::string>{"a100", "lively"})) << "a member has come back";
  filter.Input = "a1";
  EXPECT_EQ(search().size(), 50u) << "a search by name finds all clubs";
  filter.Input = "s";
  EXPECT_EQ(search(), (std::vector<std::string>{"shut", "strong"}));
}

// Earlier clients expect DOZ-409 and DOZ-432 here. Any other code would make them start over.
TEST_F(ClubsTest, LateClubDecisionsDontRestartTheGame) {
  CopyContent();
  ChangeDocument("clubs", [](json::Value& rules) { rules.Set("capacity", 2); });
  StartBackend();
  ClubPlayer ann(*backend, "Ann", 500), bob(*backend, "Bob", 400), cleo(*backend, "Cleo", 300),
      dan(*backend, "Dan", 300);
  ClubSettings settings = Named("Chosen Few");
  settings.AutoApprove = false;
  const Club few = Wait(ann.client->CreateClub(settings));
  for (const ClubPlayer* const player : {&bob, &cleo, &dan})
    EXPECT_TRUE(Wait(player->client->ApplyForMembership(few, "")));
  EXPECT_EQ(CodeOf(ann.client->ApproveApplication(bob.online.id)), "");
  EXPECT_EQ(CodeOf(ann.client->ApproveApplication(bob.online.id)), "");
  EXPECT_EQ(CodeOf(ann.client->ApproveApplication(cleo.online.id)), "DOZ-409");  // the club is full
  const Club others = Wait(dan.client->CreateClub(Named("Others")));
  EXPECT_TRUE(dan.club->Club()->IsNew);  // the chat asks the founder to describe the club
  Wait(dan.client->UpdateClub(Named("Others")));
  EXPECT_FALSE(dan.club->Club()->IsNew);
  EXPECT_EQ(CodeOf(ann.client->ApproveApplication(dan.online.id)), "DOZ-432");
  const Club now = Wait(ann.client->GetClub(few.Id)).Club;
  EXPECT_EQ(now.Applications.size(), 1u);
  EXPECT_TRUE(now.Applications.contains(cleo.online.id));

  // Invitations to a full club wait until there is room.
  Wait(ann.client->InvitePlayer(cleo.online.id));
  EXPECT_TRUE(Wait(cleo.client->GetInvitations()).empty());
  EXPECT_EQ(CodeOf(cleo.client->AcceptInvitation(few.Id, {})), "DOZ-400");
  Wait(bob.client->RemoveMember(bob.online.id));
  EXPECT_EQ(Wait(cleo.client->GetInvitations()).size(), 1u);
  EXPECT_EQ(CodeOf(ann.client->PromoteMember(bob.online.id)), "");
  EXPECT_EQ(CodeOf(ann.client->RemoveMember(bob.online.id)), "");
  EXPECT_EQ(CodeOf(ann.client->DenyApplication(bob.online.id)), "");
  settings.AllowApplication = false;
  Wait(ann.client->UpdateClub(settings));
  EXPECT_EQ(CodeOf(bob.client->ApplyForMembership(few, "")), "DOZ-409");
  EXPECT_FALSE(Wait(bob.client->ApplyForMembership(others, "")));
  EXPECT_EQ(CodeOf(cleo.client->ApplyForMembership(others, "")), "DOZ-409");
  ClubPlayer novice(*backend, "Novice", 0);
  EXPECT_EQ(CodeOf(novice.client->ApplyForMembership(few, "")), "DOZ-409");  // clubs open in a later tour
  Wait(ann.client->InvitePlayer(novice.online.id));
  EXPECT_EQ(CodeOf(novice.client->AcceptInvitation(few.Id, {})), "DOZ-409");

  // Searches for friends' clubs include friends made in the game.
  ClubSearchFilter filter;
  filter.OnlyFriendsClubs = true;
  EXPECT_TRUE(Wait(cleo.client->SearchClubs(filter)).empty());
  backend::FriendsOf(*cleo.online.account).Add(dan.online.id);
  EXPECT_EQ(Wait(cleo.client->SearchClubs(filter)).at(0).Id, others.Id);

  // If sub-leaders are switched off, existing ones can still be demoted.
  Wait(dan.client->PromoteMember(bob.online.id));
  ChangeDocument("clubs", [](json::Value& rules) { rules.Set("subLeaderEnabled", false); });
  EXPECT_EQ(CodeOf(dan.client->DemoteMember(bob.online.id)), "");
  EXPECT_EQ(CodeOf(dan.client->PromoteMember(bob.online.id)), "DOZ-403");
}

TEST_F(ClubsTest, PeopleJoinComputedClubs) {
  StartBackend();
  ClubPlayer ann(*backend, "Ann", 500);
  const auto first = ann.client->GetRecommendedClubs("en-US"), second = ann.client->GetRecommendedClubs("");
  const auto recommended = Wait(second);
  ASSERT_FALSE(recommended.empty()) << "asked while the first request was on its way";
  EXPECT_EQ(Wait(ann.client->GetRecommendedClubs("pt-BR")).size(), recommended.size());
  const auto info = Wait(ann.client->GetClub(recommended[0].Id));
  EXPECT_FALSE(Wait(ann.client->ApplyForMembership(info.Club, "")));
  Wait(ann.client->GetClub(info.Club.Id));
  EXPECT_EQ(ann.club->Club()->MemberCount, info.Club.MemberCount + 1);
  EXPECT_EQ(ann.club->Trophies(), info.Club.Trophies + 500);
  EXPECT_FALSE(ann.club->IsClubOwner());
  Wait(ann.client->RemoveMember(ann.online.id));
  EXPECT_EQ(Wait(ann.client->GetClub(info.Club.Id)).Club.MemberCount, info.Club.MemberCount);
}

TEST_F(ClubsTest, TheCacheForgetsWhatBelongedToTheClub) {
  StartBackend();
  ClubPlayer ann(*backend, "Ann", 500);
  MetagameClubCache& cache = *ann.club;
  const auto invitation = [](const char* id) {
    ClubInvitation invitation;
    invitation.Club.Id = id;
    return invitation;
  };
  for (const char* id : {"b", "a", "c", "a"}) cache.AddPendingInvitation(invitation(id));
  EXPECT_EQ(cache.PendingInvitations().size(), 3);
  EXPECT_EQ(cache.LatestInvitation()->Club.Id, "a");
  Club club;
  club.Id = "club";
  cache.AddMember({.Id = "m"});  // ignored without a club
  EXPECT_FALSE(cache.Club());
  cache.SetClub(club);
  cache.AddMember(cache.GetPlayerAsClubMember(ClubMemberRole::Member));
  cache.AddApplication({.ApplicantId = "x"});
  EXPECT_TRUE(cache.Club()->Applications.contains("x"));
  cache.SetClubOwner("x");  // not a member
  EXPECT_FALSE(cache.IsClubOwner());
  cache.SetClubOwner(ann.player->PublicId());
  EXPECT_TRUE(cache.IsClubOwner());
  EXPECT_TRUE(cache.Club()->GetOwner());
  cache.AddPendingInvitation(invitation("d"));
  EXPECT_FALSE(cache.LatestInvitation());
  const ClubSummary other = backend->GetServices().population.ClubSummaryAt(1);
  cache.UpdateCache(json::From(other));  // the player has changed clubs on another device
  EXPECT_EQ(cache.ClubId(), other.Id);
  EXPECT_EQ(cache.GetPlayerRoleForClub(club), ClubMemberRole::VisitantInAClub);
  cache.MutePlayer("x");
  cache.SetHasSeenApplicationApprovedPopup(true);
  EXPECT_TRUE(MetagameClubCache(ann.player, nullptr, ann.clock, ann.seen).IsPlayerMuted("x"));
  cache.UpdateCache({});
  EXPECT_FALSE(MetagameClubCache(ann.player, nullptr, ann.clock, ann.seen).IsPlayerMuted("x"));
  EXPECT_FALSE(cache.HasSeenApplicationApprovedPopup());

  // Returns how many minutes a status of the competition stays valid.
  const int64_t now = ann.clock->now;
  const auto holdsFor = [&](int64_t end) {
    ann.clock->now = now;
    cache.SetClubCompetitionStatus({.CurrentCompetitionEndTime = now + end});
    while (!cache.ClubCompetitionExpired()) ann.clock->now += 60;
    return (ann.clock->now - 60 - now) / 60;
  };
  EXPECT_EQ(holdsFor(7200), 60);
  EXPECT_EQ(holdsFor(1800), 20);
  EXPECT_EQ(holdsFor(600), 10);
}

}  // namespace metagame
