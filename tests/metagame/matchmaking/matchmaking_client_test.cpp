/*
 * Checks the search for an opponent against a running back end: finding a match, refusing bad
 * announcements, cancelling, wishes for a rematch and rejoining a running match. A test starts a
 * search, which returns a task, and then lets the back end push a message that ends it. Where it
 * matters that the search has reached the back end, the test first waits for the callback with the
 * estimate.
 */
#include "metagame/matchmaking/matchmaking_client.h"

#include "engine/core/log.h"
#include "metagame/matchmaking/match_info_client.h"
#include "metagame/online_player.h"

namespace metagame {

class MatchmakingClientTest : public OnlineTest {
 protected:
  MatchmakingClientTest() {
    StartBackend();
    player = std::make_unique<OnlinePlayer>(*backend);
    player->account->data.Set("numberOfWins", 10);  // new players would meet bots at once
    // The client gets this same region cache, so the ping is known before the first search.
    regions->SetPings({{"eu", 20.5}});
    const auto localize = [](const std::string& name) { return name; };
    client = std::make_unique<MatchmakingClient>(
        MatchmakingMode::Default,
        MatchmakingClient::Services{regions, player->client, player->queue,
                                    std::make_shared<match::LocalGameplayMatchFactory>(
                                        MetagameConfigCollection::Offline(), localize)});
  }

  // Announces a match as the back end does once a server has created it.
  void Announce(json::Value changes = json::Object()) {
    // A complete announcement, of which a test can replace single fields: {"port": null} takes the
    // place of 3000 and leaves the rest valid.
    json::Value message = json::Parse(R"({"code": "DOZ-201", "ip": "127.0.0.1", "port": 3000, "matchId": "m1",
        "slowdownFactor": 1, "rematchCount": 0, "matchQuality": 0, "localMatchOnly": false})");
    for (const char* team : {"teamA", "teamB"})
      message.Set(team,
                  json::Parse(R"([{"publicId": "ann", "trophies": 0, "maxTrophies": 0, "mu": 0, "sigma": 0,
          "hardCurrency": 0, "vipTier": 0, "signatureMove": {},
          "items": [{"id": "53172691-7421-4652-81ea-b91be4bd8fe5"}]}])"));
    // Comes after the teams are set, so that changes can replace a team too.
    for (const auto& [key, value] : changes.Members()) message.Set(key, value);
    backend->GetServices().push(player->id, MatchmakingMode::Default.FoundMatchRoute, message);
  }

  const std::shared_ptr<MetagameRegionCache> regions = std::make_shared<MetagameRegionCache>();
  std::unique_ptr<OnlinePlayer> player;
  std::unique_ptr<MatchmakingClient> client;
  logging::Capture log;
};

TEST_F(MatchmakingClientTest, FindsAMatchAlsoWhenTheScreenIsGone) {
  double seconds = 0;
  const auto search = client->RequestMatch("Tour1", json::Object({{"paymentMethod", "SoftCurrency"}}),
                                           [&](double estimate) { seconds = estimate; });
  ASSERT_TRUE(Until([&] { return seconds > 0; }));
  // The search has to live on without the client that began it, and the match found must still
  // come with a client of its own.
  client.reset();
  Announce();
  const FoundMatch found = Wait(search);
  EXPECT_EQ(found.Data.Match.MatchId, "m1");
  EXPECT_NE(found.Client, nullptr);
}

TEST_F(MatchmakingClientTest, HearsOfTheMatchThatItAskedForOverTheNextConnection) {
  player->lanes->PauseRequests();
  bool isLooking = false;
  const auto search = client->RequestMatch("Tour1", json::Object(), [&](double) { isLooking = true; });
  // Reports a lost connection while the request is still held back. When the lanes resume, the
  // search must be sent and its answer heard.
  player->client->Handler()->Disconnected(*player->client, nullptr);
  player->lanes->ResumeRequests();
  ASSERT_TRUE(Until([&] { return isLooking; }));
  Announce();
  EXPECT_EQ(Wait(search).Data.Match.MatchId, "m1");
}

TEST_F(MatchmakingClientTest, SaysWhyThereIsNoMatch) {
  // The back end's own code is passed on. An announcement that can't be used ends with DOZ-500: a
  // port that is null, a port above 65535, or a team without players.
  const std::pair<json::Value, const char*> cases[] = {
      {json::Object({{"code", "DOZ-503"}, {"msg", "full"}}), "DOZ-503"},
      {json::Object({{"port", nullptr}}), "DOZ-500"},
      {json::Object({{"port", 70'000}}), "DOZ-500"},
      {json::Object({{"teamB", json::Array()}}), "DOZ-500"}};
  for (const auto& [changes, code] : cases) {
    // A bad announcement ends its search, so each case begins a new one.
    const auto search = client->RequestMatch("Tour1");
    Announce(changes);
    EXPECT_EQ(CodeOf(search), code) << json::Write(changes);
  }
}

TEST_F(MatchmakingClientTest, CancelsOnlyWhatHasNotBegun) {
  const auto search = client->RequestMatch("Tour1");
  Wait(client->CancelMatch());
  EXPECT_TRUE(search.IsCancelled());

  bool isLooking = false;
  const auto second = client->RequestMatch("Tour1", json::Object(), [&](double) { isLooking = true; });
  ASSERT_TRUE(Until([&] { return isLooking; }));
  // From now on the back end counts the player as being in a match. It refuses to cancel, and the
  // search must stay open for the announcement that follows.
  backend->GetServices().matches.Enter(player->id);  // a server is creating the match
  EXPECT_THROW(Wait(client->CancelMatch()), net::MetagameClientResponseException);
  Announce();
  EXPECT_EQ(Wait(second).Data.Match.MatchId, "m1");
}

TEST_F(MatchmakingClientTest, HearsOfTheOpponentsWishForARematch) {
  int32_t wishes = 0;
  std::string canceller;
  client->SubscribeToOpponentRematch([&] { ++wishes; });
  client->SubscribeToOpponentRematchCancel([&](const std::string& id) { canceller = id; });
  const auto push = [&](const char* route, const json::Value& message) {
    backend->GetServices().push(player->id, std::string("metagame.matchmakingHandler.") + route, message);
  };
  // Pushed twice to show that the subscription outlasts the first message.
  push("rematchAccepted", json::Object());
  push("rematchAccepted", json::Object());
  push("rematchCancelled",
       json::Object({{"code", "DOZ-200"}, {"payload", json::Object({{"cancellerPublicId", "bob"}})}}));
  // The cancellation was pushed last, so once it has arrived, both wishes should have been
  // counted.
  ASSERT_TRUE(Until([&] { return canceller == "bob"; }));
  EXPECT_EQ(wishes, 2);

  // The opponent is gone.
  EXPECT_EQ(CodeOf(client->RequestRematch("Tour1", 0)), "DOZ-404");
}

TEST_F(MatchmakingClientTest, RunningMatchesAreJoinedAgain) {
  MetagameMatchInfoClient info(player->queue);
  EXPECT_FALSE(Wait(info.GetMatchInfo(player->id)));
  // An entry with an empty match id is treated like no match at all.
  backend->GetServices().matches.Enter(player->id, json::Object({{"matchId", ""}}));
  EXPECT_FALSE(Wait(info.GetMatchInfo(player->id)));
  const json::Value other = json::Parse(R"([{"publicId": "bob", "tourId": "Tour1", "isTryAgain": false}])");
  const json::Value self =
      json::Array({json::Object({{"publicId", player->id}, {"tourId", "Tour2"}, {"isTryAgain", true}})});
  // The player is in the second team here, so the client has to search both. Taking the first
  // entry would give Tour1 and no second try.
  backend->GetServices().matches.Enter(player->id,
                                       json::Object({{"matchId", "m1"}, {"teamA", other}, {"teamB", self}}));
  const auto match = Wait(info.GetMatchInfo(player->id));
  ASSERT_TRUE(match);
  EXPECT_EQ(match->TourId, "Tour2");
  EXPECT_TRUE(match->IsTryAgain);
  EXPECT_FALSE(match->IsMinigame());
}

}  // namespace metagame
