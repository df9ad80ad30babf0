#include "backend/friends.h"

#include "analytics/rudara_analytics.h"
#include "engine/core/log.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/online_player.h"
#include "metagame/player/player.h"
#include "metagame/social/metagame_battle_requests_client.h"
#include "metagame/social/metagame_friends_client.h"
#include "metagame/social/metagame_white_label_client.h"

namespace metagame {

class FriendsTest : public OnlineTest {
 protected:
  struct Somebody : OnlinePlayer {
    Somebody(backend::Backend& backend, const std::string& name, int32_t trophies) : OnlinePlayer(backend) {
      account->data.Set("name", name);
      const auto player = std::make_shared<Player>("server", accessToken, id);
      const MetagameConfigCollection& configs = backend.GetServices().documents.Configs();
      cache = std::make_shared<MetagamePlayerCache>(
          player, std::make_shared<NullLifetimeEvents>(),
          MetagamePlayerCache::Configs{configs.TourConfig, configs.PacksConfig, nullptr}, configuration);
      cache->AddTrophies(trophies);
      const auto sync = core::Make<MetagameSyncClient>(
          IMetagameSyncProvider::Services{client, queue, nullptr, cache, configuration}, player,
          std::make_shared<analytics::RudaraAnalytics>());
      social = std::make_unique<MetagameFriendsClient>(
          MetagameFriendsClient::Services{client, queue, friends, cache, sync, configuration});
      challenges = std::make_shared<MetagameBattlesRequestCache>(cache);
      const auto localize = [](const std::string& text) { return text; };
      battles = core::Make<MetagameBattleRequestsClient>(
          MatchmakingClient::Services{std::make_shared<MetagameRegionCache>(), client, queue,
                                      std::make_shared<match::LocalGameplayMatchFactory>(
                                          MetagameConfigCollection::Offline(), localize)},
          challenges);
    }
    ~Somebody() { lanes->Dispose(); }  // lists may still be loading
    std::string ErrorOf(const core::Task<>& request) {
      try {
        Wait(request);
        return "";
      } catch (const net::MetagameClientResponseException& error) {
        return MetagameFriendsClient::ErrorTextKey(error);
      }
    }

    const std::shared_ptr<configuration::IRuntimeConfiguration> configuration =
        std::make_shared<configuration::ReleaseRuntimeConfiguration>();
    const std::shared_ptr<MetagameFriendsCache> friends = std::make_shared<MetagameFriendsCache>();
    std::shared_ptr<MetagamePlayerCache> cache;
    std::shared_ptr<MetagameBattlesRequestCache> challenges;
    std::unique_ptr<MetagameFriendsClient> social;
    std::shared_ptr<MetagameBattleRequestsClient> battles;
  };

  FriendsTest() { StartBackend(); }
  static void Befriend(const Somebody& one, const Somebody& other) {
    backend::FriendsOf(*one.account).Add(other.id);
    backend::FriendsOf(*other.account).Add(one.id);
  }

  logging::Capture log;
};

TEST_F(FriendsTest, PlayersBecomeFriendsOnceBothAgree) {
  Somebody ann(*backend, "Ann", 5), ben(*backend, "Ben", 7);
  Wait(ann.social->CreateFriendRequest(ben.id));
  EXPECT_TRUE(ann.friends->HasSendRequest(ben.id));
  ASSERT_TRUE(Until([&] { return ben.friends->FriendRequests().size() == 1; }));
  EXPECT_EQ(ben.friends->FriendRequests()[0].Name, "Ann");
  EXPECT_EQ(ann.ErrorOf(ann.social->CreateFriendRequest(ben.id)), "friend_request_pending");
  EXPECT_EQ(ben.ErrorOf(ben.social->CreateFriendRequest(ann.id)), "friend_request_pending_from_player");
  EXPECT_EQ(ann.ErrorOf(ann.social->CreateFriendRequest("nobody")), "unknown_error");
  EXPECT_FALSE(ann.friends->HasSendRequest("nobody"));

  Wait(ben.social->RefuseFriendRequest(ann.id));
  ASSERT_TRUE(Until([&] { return !ann.friends->HasSendRequest(ben.id); }));
  EXPECT_FALSE(ann.friends->IsFriend(ben.id));

  // Ann withdraws a request over the web, of which Ben's game doesn't hear, and asks again.
  for (const char* name : {"Ann", "Anna"}) {
    backend::FriendRequestsOf(*ben.account).Remove(ann.id);
    backend::FriendInvitesOf(*ann.account).Remove(ben.id);
    ann.account->data.Set("name", name);
    Wait(ann.social->CreateFriendRequest(ben.id));
  }
  ASSERT_TRUE(Until([&] {
    return !ben.friends->FriendRequests().empty() && ben.friends->FriendRequests().back().Name == "Anna";
  }));
  EXPECT_EQ(ben.friends->FriendRequests().size(), 1);
  Wait(ben.social->RefuseFriendRequest(ann.id));
  ASSERT_TRUE(Until([&] { return !ann.friends->HasSendRequest(ben.id); }));

  // Players who follow a friend link must still be accepted by its owner.
  Wait(ann.social->CreateFriendRequestFromRequester(ben.id));
  Wait(ben.social->UpdateFriendRequestsList());
  EXPECT_FALSE(ann.friends->IsFriend(ben.id));
  Wait(ben.social->AcceptAllFriendRequests());
  ASSERT_TRUE(Until([&] { return ann.friends->IsFriend(ben.id) && ben.friends->IsFriend(ann.id); }));
  EXPECT_EQ(ben.friends->FriendRequests().size(), 0);
  EXPECT_EQ(ann.friends->GetOnlineFriendList().at(0).Name, "Ben");
  EXPECT_EQ(ann.friends->LeaderboardPlayerGet()->LeaderboardPosition, 1)
      << "Ben's trophies are the back end's";
  EXPECT_EQ(ann.ErrorOf(ann.social->CreateFriendRequest(ben.id)), "friends_error_already_friend");
  Wait(ann.social->FriendListLoad());
  EXPECT_FALSE(ann.friends->HasSendRequest(ben.id)) << "or Ann couldn't ask again, should their ways part";

  Wait(ben.battles->SendRequestMatch(ann.id, 5, "Tour1", false));
  ASSERT_TRUE(Until([&] { return ann.challenges->HasRequestsWaiting(); }));
  Wait(ann.social->RemoveFriend(ben.id));
  EXPECT_TRUE(Until([&] { return !ann.friends->IsFriend(ben.id) && !ben.friends->IsFriend(ann.id); }));
  EXPECT_TRUE(
      Until([&] { return !ann.challenges->HasRequestsWaiting() && !ben.challenges->HasRequestsWaiting(); }));
}

TEST_F(FriendsTest, AnsweredRequestsDontComeBackWithAListThatWasStillOnItsWay) {
  Somebody ann(*backend, "Ann", 5), ben(*backend, "Ben", 7), cleo(*backend, "Cleo", 9);
  const auto listed = [&] { return cleo.friends->FriendRequests().size(); };
  for (const Somebody* const asker : {&ann, &ben}) Wait(asker->social->CreateFriendRequest(cleo.id));
  ASSERT_TRUE(Until([&] { return listed() == 2; }));
  const core::Task<> listing = cleo.social->UpdateFriendRequestsList();
  const core::Task<> accepting = cleo.social->AcceptFriendRequest(ann.id);
  Wait(listing);
  EXPECT_EQ(listed(), 1u);
  Wait(accepting);
  EXPECT_EQ(cleo.friends->FriendRequests().at(0).Name, "Ben");
}

TEST_F(FriendsTest, AllFriendsAreLoadedHoweverManyTheyAre) {
  Somebody ann(*backend, "Ann", 0);
  backend::Players& players = backend->GetServices().players;
  for (int i = 0; i < 60; ++i) backend::FriendsOf(*ann.account).Add(players.Create().player.id);
  backend::FriendsOf(*ann.account).Add("deleted");
  const auto first = ann.social->UpdateFriendListIfNecessary(), second = ann.social->FriendListLoad();
  Wait(first);
  EXPECT_EQ(ann.friends->GetFriendList().size(), 60);
  Wait(second);
  EXPECT_EQ(ann.friends->GetLeaderboardFriendList().size(), 61);  // including Ann herself
}

// Players could claim to know anybody, so both must name each other.
TEST_F(FriendsTest, FriendsAtFacebookHaveNamedEachOther) {
  Somebody ann(*backend, "Ann", 0), ben(*backend, "Ben", 0);
  ann.account->data.Set("accounts", json::Object({{"facebook", "f-ann"}}));
  ben.account->data.Set("accounts", json::Object({{"facebook", "f-ben"}}));
  const auto load = [](Somebody& who, const char* friendId) {
    return Wait(who.queue->RequestAsync(
        "metagame.friendsHandler.loadFriendListWithProvider",
        json::Object({{"providerUserIds", json::Array({friendId})}})))["friends"]
        .Size();
  };
  EXPECT_EQ(load(ann, "f-ben"), 0);
  EXPECT_EQ(load(ben, "f-ann"), 1);
  EXPECT_EQ(load(ann, "f-ben"), 1);

  // After Ann has removed Ben, it isn't enough that his game still names her.
  Wait(ann.queue->RequestAsync("metagame.friendsHandler.removeFriend",
                               json::Object({{"friendPublicId", ben.id}})));
  EXPECT_EQ(load(ben, "f-ann"), 0);
  EXPECT_EQ(load(ann, "f-ben"), 1);
}

TEST_F(FriendsTest, OperatorsOfferFriendsMoreCourts) {
  backend.reset();
  CopyContent();
  SaveDocument("remote_config", [](json::Value& settings) {
    const json::Value clay = json::Object({{"TourId", "TournamentClay"}, {"TourNameKey", "clay"}});
    settings.Set("FriendlyMatchConfiguration", json::Object({{"ExtraTours", json::Array({clay})}}));
  });
  StartBackend();
  Somebody ann(*backend, "Ann", 0), ben(*backend, "Ben", 0);
  Befriend(ann, ben);
  EXPECT_EQ(CodeOf(ann.battles->SendRequestMatch(ben.id, 5, "TournamentClay", true)), "");
  EXPECT_EQ(CodeOf(ann.battles->SendRequestMatch(ben.id, 5, "TournamentGrass", true)), "DOZ-400");
}

TEST_F(FriendsTest, AFriendMatchDoesntHoldTheDevicesNextPlayer) {
  Somebody ana(*backend, "Ana", 0);
  backend::CurrentMatches& matches = backend->GetServices().matches;
  for (const bool isAmongFriends : {false, true}) {
    json::Value match = json::Object({{"matchId", "m"}});
    if (isAmongFriends) match.Set("rejoinFriendMatchConfig", json::Object());
    matches.Enter(ana.id, match);
    Wait(MetagameWhiteLabelClient(ana.queue, ana.cache).ClearFriendMatches());
    EXPECT_EQ(matches.Plays(ana.id), !isAmongFriends);
  }
}

TEST_F(FriendsTest, FriendsChallengeEachOther) {
  Somebody ann(*backend, "Ann", 0), ben(*backend, "Ben", 0);
  const auto strangers = ann.battles->SendRequestMatch(ben.id, 5, "Tour2", true);
  EXPECT_THROW(Wait(strangers), net::MetagameClientResponseException);

  Befriend(ann, ben);
  std::string challenger, canceller;
  const core::Connection requested = ben.battles->ReceivedRequest.Add(
      [&](const BattleRequestInfo& request) { challenger = request.OpponentTeam().Name; });
  const core::Connection cancelled =
      ann.battles->ReceivedCancel.Add([&](const std::optional<BattleRequestInfo>& request) {
        if (request) canceller = request->OpponentTeam().Name;
      });
  const BattleRequestInfo request = Wait(ann.battles->SendRequestMatch(ben.id, 5, "Tour2", true));
  ASSERT_TRUE(Until([&] { return challenger == "Ann"; }));
  EXPECT_EQ(ann.challenges->GetWaitingBattles().size(), 1);
  EXPECT_EQ(ben.challenges->GetWaitingBattles().size(), 0);

  // Players who start the game later see the challenge, too.
  const json::Value loaded = Wait(ben.queue->RequestAsync("metagame.playerHandler.getPlayer"))["player"];
  ben.challenges->UpdateCache(loaded);
  EXPECT_EQ(ben.battles->GetRequests().at(0).LevelCap, 5);

  Wait(ben.battles->SendCancelRequest(request.MatchId));
  ASSERT_TRUE(Until([&] { return canceller == "Ben"; }));
  EXPECT_FALSE(ann.challenges->HasRequestsWaiting() || ben.challenges->HasRequestsWaiting());

  // A challenge that ended while the game was loading doesn't come back once the player has tried to accept.
  ben.challenges->UpdateCache(loaded);
  EXPECT_EQ(CodeOf(ben.battles->SendAcceptRequest(request.MatchId)), "DOZ-404");
  EXPECT_FALSE(ben.challenges->HasRequestsWaiting());

  // If two challenges cross, the later one stays, even if a device no longer knows the earlier one.
  const BattleRequestInfo earlier = Wait(ann.battles->SendRequestMatch(ben.id, 5, "Tour2", true));
  ann.challenges->RemoveRequest(earlier.MatchId);
  int ended = 0;
  const core::Connection ending = ann.battles->ReceivedCancel.Add([&](const auto&) { ++ended; });
  const BattleRequestInfo later = Wait(ben.battles->SendRequestMatch(ann.id, 5, "Tour2", true));
  ASSERT_TRUE(Until([&] { return ended == 1; }));
  for (const Somebody* who : {&ann, &ben}) {
    ASSERT_EQ(who->battles->GetRequests().size(), 1);
    EXPECT_EQ(who->battles->GetRequests()[0].MatchId, later.MatchId);
  }
  Wait(ann.battles->SendCancelRequest(later.MatchId));

  // Ann is still in a match. She can accept the challenge once it has ended.
  backend::CurrentMatches& matches = backend->GetServices().matches;
  const BattleRequestInfo early = Wait(ann.battles->SendRequestMatch(ben.id, 5, "Tour2", true));
  matches.Enter(ann.id);
  Wait(ben.battles->SendAcceptRequest(early.MatchId));
  ASSERT_TRUE(Until([&] { return ann.challenges->GetWaitingBattles().empty(); }));
  ASSERT_EQ(ann.battles->GetRequests().size(), 1);
  EXPECT_EQ(ann.battles->GetRequests()[0].Joined, std::vector{ben.id});
  matches.Leave(ann.id);
  Wait(ann.battles->SendCancelRequest(early.MatchId));

  // The match can't be created, as no match server runs here.
  const auto match = ben.battles->WaitForMatch();
  const BattleRequestInfo second = Wait(ann.battles->SendRequestMatch(ben.id, 5, "Tour2", true));
  Wait(ben.battles->SendAcceptRequest(second.MatchId));
  EXPECT_THROW(Wait(match), net::MetagameClientResponseException);
}

}  // namespace metagame
