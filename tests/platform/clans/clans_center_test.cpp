/*
 * Drives the clans center of the platform against a started game backend, and checks both what the
 * center answers and what changes in the game's own clubs, wallets and players. A Member signs one
 * player in to a platform of its own, with analytics recorded, so two members act on the same
 * backend like two devices. Calls return tasks; Wait gives their result, and Ask reduces it to the
 * name of the clan error. The tests build on state in order: a request must exist before it can be
 * approved, and ownership must be handed over before the former owner leaves.
 */
#include "platform/clans/clans_center.h"

#include "backend/wallet.h"
#include "metagame/online_platform.h"
#include "platform/api/recording_analytics.h"
#include "platform/api/recording_networking.h"
#include "platform/clans/clans_api.h"

namespace platform {
namespace {

using metagame::OnlinePlatform;
using metagame::OnlinePlayer;

struct ClansTest : metagame::OnlineTest {
  ClansTest() { StartBackend(); }

  // A player who has reached the second tour.
  struct Member {
    // The account is changed in the backend before the platform is made, so the platform starts
    // with a player who already has the trophies and the name.
    explicit Member(backend::Backend& backend)
        : player(backend), analytics(std::make_shared<RecordingAnalytics>()) {
      backend::Services& services = backend.GetServices();
      services.Change([&] {
        backend::Player& account = *services.players.Find(player.id);
        for (const char* currency : {"trophies", "maxTrophies"}) backend::Wallet(account).Add(currency, 3000);
        // The name takes the first four characters of the id, so both members are called "Ana"
        // with a different ending.
        account.data.Set("name", "Ana" + player.id.substr(0, 4));
        return true;
      });
      platform = std::make_unique<OnlinePlatform>(backend, player, [this](auto& builder) {
        builder.WithAnalytics("app", {.CustomAnalytics = analytics}).WithClans({});
      });
    }
    // The first dereference gives the OnlinePlatform, and its arrow gives the platform whose
    // center is returned.
    ClansCenter& Clans() const { return *(*platform)->Clans; }

    // Members are destroyed in reverse order: the platform goes first, while the player and
    // analytics it was built with still exist.
    OnlinePlayer player;
    std::shared_ptr<RecordingAnalytics> analytics;
    std::unique_ptr<OnlinePlatform> platform;
  };

  // Reads the balance straight from the backend, so a fee is seen even if the platform reports
  // nothing about it. The player must exist there, as the result of Find is dereferenced
  // unchecked.
  int64_t Gems(const Member& member) const {
    return backend::Wallet::BalanceOf(*backend->GetServices().players.Find(member.player.id), "hardCurrency");
  }
  // The cast gives null both for a missing exception and for one of another type, so an empty
  // string means "no ClanError" and not strictly "success".
  template <class T>
  static std::string ErrorOf(const Result<T>& result) {
    const auto* const error = dynamic_cast<const ClanError*>(result.Exception().get());
    return error ? std::string(core::Name(error->Type)) : "";
  }
  template <class T>
  static std::string Ask(const core::Task<T>& task) {  // returns the error, or an empty string
    return ErrorOf(Wait(task));
  }
};

TEST_F(ClansTest, AClanOfTheServiceIsAClubOfTheGame) {
  const Member ana(*backend), eve(*backend);
  const int64_t before = Gems(ana);
  // The count, owner name and roster are filled in on purpose: they are not the caller's to
  // decide, and the checks below expect them to come back blank.
  const auto created = Wait(ana.Clans().CreateClan({.Name = "Aces high",
                                                    .PrivacySettings = PrivacySettings::Private,
                                                    .MembershipCount = 9,
                                                    .OwnerName = "Eve",
                                                    .Roster = {{}},
                                                    .Region = "en-US",
                                                    .Description = "Hi"}));
  ASSERT_TRUE(created.IsSuccessful()) << created.Exception()->what();
  EXPECT_TRUE(created.Value().Roster.empty() && created.Value().OwnerName.empty());
  EXPECT_EQ(created.Value().MembershipCount, 0);
  const std::string id = created.Value().Id;
  // Founding a clan costs 25 of the hard currency.
  EXPECT_EQ(Gems(ana), before - 25);
  // The search goes through the game's own request queue instead of the center. The start of the
  // name in lower case, "aces h", is enough to find "Aces high" under the same id.
  const json::Value found = Wait(eve.player.queue->RequestAsync("metagame.clubHandler.searchClubs",
                                                                json::Object({{"input", "aces h"}})));
  EXPECT_EQ(found["clubs"][0]["id"], json::Value(id));

  // The clan is private, so joining only leaves a request. Asking for "owner" grants nothing:
  // after approval a single promotion brings Eve to "subleader".
  EXPECT_EQ(Wait(eve.Clans().JoinClan(id, "owner", "please")).Value(), JoinClanResult::PendingApproval);
  EXPECT_EQ(Wait(eve.Clans().GetPlayerMembershipRequests(eve.player.id)).Value().at(0).Message, "please");
  EXPECT_EQ(Wait(ana.Clans().GetClanMembershipRequests(id)).Value().at(0).MemberID, eve.player.id);
  // An applicant can't approve her own request. Once Ana has approved it, the request is spent,
  // and denying it reports AlreadyProcessed.
  EXPECT_EQ(Ask(eve.Clans().ApproveMembership(id, eve.player.id)), "Forbidden");
  EXPECT_EQ(Ask(ana.Clans().ApproveMembership(id, eve.player.id)), "");
  EXPECT_EQ(Ask(ana.Clans().DenyMembership(id, eve.player.id)), "AlreadyProcessed");

  EXPECT_EQ(Ask(ana.Clans().PromoteMember(id, eve.player.id)), "");
  // Promotion ends at subleader, level 2. Ownership changes hands through TransferOwnership, which
  // the owner has to call.
  EXPECT_EQ(Ask(ana.Clans().PromoteMember(id, eve.player.id)), "MaxLevelReached");
  const Clan clan = Wait(eve.Clans().GetClanById(id)).Value();
  // An assertion, because the lines below index both entries. The owner is expected first.
  ASSERT_EQ(clan.Roster.size(), 2u);
  EXPECT_EQ(clan.Roster[0].MemberID, ana.player.id);
  EXPECT_EQ(clan.Roster[1].MembershipLevelTitle, "subleader");
  EXPECT_EQ(clan.Roster[1].MembershipLevel, 2);
  EXPECT_EQ(clan.MaxMembers, 30);

  EXPECT_EQ(Ask(eve.Clans().TransferOwnership(id, eve.player.id)), "Forbidden");
  EXPECT_EQ(Ask(ana.Clans().TransferOwnership(id, eve.player.id)), "");
  EXPECT_EQ(Wait(eve.Clans().GetClanById(id)).Value().OwnerID, eve.player.id);
  // Drops the events of the earlier steps, so that exactly the two attempts to leave are counted:
  // one success and one failure.
  ana.analytics->Events.clear();
  EXPECT_EQ(Ask(ana.Clans().LeaveClan(id)), "");
  EXPECT_EQ(Ask(ana.Clans().LeaveClan(id)), "Forbidden");  // Ana has already left
  ASSERT_EQ(ana.analytics->Events.size(), 2u);
  EXPECT_TRUE(ana.analytics->Events[0].starts_with("Clans:MemberLeftClanSucceeded "))
      << ana.analytics->Events[0];
  EXPECT_TRUE(ana.analytics->Events[1].starts_with("Clans:MemberLeftClanFailed "));
  // Ana is no longer in the clan but may still read the memberships of another player.
  EXPECT_EQ(Wait(ana.Clans().GetPlayerMemberships(eve.player.id)).Value().at(0).ClanID, id);

  // After a restart the center has to load Eve's clans from the service again, which shows that
  // the transfer was kept there. The wait is needed because Player() is read right afterwards.
  eve.platform->Restart();
  ASSERT_TRUE(Until([&] { return eve.Clans().IsInitialized(); }));
  const ClansPlayer& leader = eve.Clans().Player();
  // The clan Eve now owns must be in both lists, once in each.
  for (const auto& clans : {leader.GetOwnedClans(), leader.GetClans()}) {
    ASSERT_EQ(clans.size(), 1u);
    EXPECT_EQ(clans[0].ClanName, "Aces high");
  }
  EXPECT_EQ(leader.GetLevel(id), "owner");
  EXPECT_EQ(leader.GetLevel("another"), "");
}

TEST_F(ClansTest, NoClanIsRecommendedWhoseMembersHaveAllStoppedPlaying) {
  const Member ana(*backend);
  const std::string id = Wait(ana.Clans().CreateClan({.Name = "Aces high", .Region = "en-US"})).Value().Id;
  // Asks anew on each call. Comparing the count with 1 also fails if the clan is listed twice.
  const auto isRecommended = [&] {
    const auto open = Wait(ana.Clans().GetClanRecommendation({.MaxResults = 3}));
    return std::ranges::count(open.Value(), id, &ClanSummary::ClanID) == 1;
  };
  EXPECT_TRUE(isRecommended());
  // Ana is the sole member, so moving her last login back to 0 makes the whole clan inactive.
  backend->GetServices().players.Find(ana.player.id)->data.Set("lastLogin", 0);
  EXPECT_FALSE(isRecommended());
}

TEST_F(ClansTest, FailuresSayWhy) {
  const Member ana(*backend);
  // An empty id is refused as Forbidden, whereas an id that no clan has gives ClanNotFound.
  EXPECT_EQ(Ask(ana.Clans().GetClanById("")), "Forbidden");
  EXPECT_EQ(Ask(ana.Clans().GetClanById("nowhere")), "ClanNotFound");
  EXPECT_EQ(Ask(ana.Clans().SearchClans(" ")), "InvalidInputData");
  EXPECT_EQ(Ask(ana.Clans().GetPlayerMemberships("nobody")), "UserNotFound");
  EXPECT_EQ(Ask(ana.Clans().CreateClan({.Name = "x"})), "InvalidInputData");

  const auto networking = std::make_shared<RecordingNetworking>();
  // A refusal with status 400 whose body couldn't be read must still become a typed clan error,
  // not a bare deserialization failure.
  networking->Answer = {.StatusCode = 400,
                        .Error = NetworkResponseError{"Bad Request"},
                        .DeserializationException = MakeException(core::Format("there is no body"))};
  // Only the networking is replaced; the identification and the account come from Ana's running
  // platform.
  const auto api = core::Make<ClansApi>(networking, (*ana.platform)->Identification,
                                        core::Make<AuthenticationGate>(*(*ana.platform)->Account));
  EXPECT_EQ(Ask(api->SearchClans("x")), "InvalidInputData");

  const auto open = Wait(ana.Clans().GetClanRecommendation({.MaxResults = 3}));
  ASSERT_EQ(open.Value().size(), 3u);
  // Joining an open clan succeeds at once. It also uses up the player's one place, so the second
  // clan is refused with MaxClansReached.
  EXPECT_EQ(Ask(ana.Clans().JoinClan(open.Value()[0].ClanID, "member", "")), "");
  EXPECT_EQ(Ask(ana.Clans().JoinClan(open.Value()[1].ClanID, "member", "")), "MaxClansReached");
  // Ana didn't get into this clan, so she has no right to remove anyone from it.
  EXPECT_EQ(Ask(ana.Clans().RemoveMember(open.Value()[1].ClanID, "somebody")), "Forbidden");
}

TEST_F(ClansTest, GamesMayTryAgainOnceTheServiceIsBack) {
  const OnlinePlayer ana(*backend);
  const auto answer = [&](const char* answers) {
    core::ReplaceFile(core::Folders::Data() / "backend" / "controls.json", answers);
  };
  // The failure is in place before the platform is made, so the first initialization runs into it.
  answer(R"({"answers":{"/games/courtfall:production":{"code":"DOZ-403"}}})");
  std::vector<bool> told;  // whether the center was initialised
  const OnlinePlatform device(*backend, ana, [&](auto& builder) {
    // The center pointer is stored as a bool: null, for a failed attempt, becomes false.
    builder.WithClans(
        {.Initialized = [&](ClansCenter* center, const ClanError*) { told.push_back(center); }});
  });
  const logging::Capture log;
  // The first attempt must have ended before the service is restored, or it might succeed and hide
  // the failure.
  ASSERT_TRUE(Until([&] { return !told.empty(); }));
  answer("{}");
  device->Clans->Initialize();
  ASSERT_TRUE(Until([&] { return told.size() == 2; }));
  // Each attempt tells the game once, first the failure and then the success after the explicit
  // Initialize.
  EXPECT_EQ(told, (std::vector{false, true}));
  EXPECT_EQ(device->Clans->Player().PublicID, ana.id);
}

TEST_F(ClansTest, PlayersAreKnownByTheirOwnClans) {
  const Member ana(*backend), eve(*backend);
  ASSERT_TRUE(Until([&] { return ana.Clans().IsInitialized() && eve.Clans().IsInitialized(); }));
  EXPECT_EQ(ana.Clans().Player().PublicID, ana.player.id);
  IOrvanePlatform& device = **ana.platform;
  // Ana's device signs in with Eve's id and token. The center follows the account without being
  // initialized by hand, but not at once, hence the wait on the next line.
  device.Account->SwitchToRemoteAccount(eve.player.id, eve.player.accessToken);
  ASSERT_TRUE(Until([&] { return ana.Clans().Player().PublicID == eve.player.id; }));
}

}  // namespace
}  // namespace platform
