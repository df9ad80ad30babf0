#include "backend/clubs/clubs.h"
#include "backend/friends.h"
#include "foundation/security/unique_id.h"
#include "request_test.h"

namespace backend {
namespace {

// What a player's game learns of others.
struct OtherPlayersTest : testing::RequestTest {
  Player* const player = &As(services->players.Create().player.id);
};

TEST_F(OtherPlayersTest, SeveralNewFriendsAreAnnouncedOnce) {
  std::map<std::string, int> told, once{{player->id, 1}};
  services->push = [&](const std::string& id, const std::string& route, const auto&) {
    if (route == "metagame.friendsHandler.friendListUpdated") ++told[id];
  };
  json::Value askers = json::Array();
  for (int i = 0; i < 3; ++i) {
    const std::string id = services->players.Create().player.id;
    FriendRequestsOf(*player).Add(id);
    askers.Add(id);
    once[id] = 1;
  }
  for (int i = 0; i < 2; ++i)  // the second time, all are friends already
    Ask("metagame.friendsHandler.acceptFriendRequests", json::Object({{"friendsPublicIds", askers}}));
  EXPECT_EQ(told, once);
  EXPECT_EQ(FriendsOf(*player).All().size(), 3u);
}

TEST_F(OtherPlayersTest, AtMostAHundredFriendRequestsAreAcceptedAtOnceAndTheOthersStayOpen) {
  json::Value askers = json::Array();
  for (int i = 0; i < 101; ++i) {
    const std::string id = services->players.Create().player.id;
    FriendRequestsOf(*player).Add(id);
    askers.Add(id);
  }
  Ask("metagame.friendsHandler.acceptFriendRequests", json::Object({{"friendsPublicIds", askers}}));
  EXPECT_EQ(FriendsOf(*player).All().size(), 100u);
  EXPECT_EQ(Ask("metagame.friendsHandler.listFriendRequests")["requests"].Size(), 1u);
}

TEST_F(OtherPlayersTest, ClubsSeeRequestsForCheersFromMembersWhoAreOffline) {
  const std::string asker = player->id, member = services->players.Create().player.id;
  CreateClub("Aces");
  const json::Value made = Ask("metagame.clubChestCheerUpHandler.createRequest", json::Object({{"slot", 0}}));
  services->Change([&] {
    metagame::Club club = *Clubs(*services).Of(*services->players.Find(asker));
    Clubs(*services).Join(club, *services->players.Find(member));
    return true;
  });
  Start();  // from here on, nobody's document is in memory
  As(member);
  const json::Value seen = Ask("metagame.clubChestCheerUpHandler.getRequests")["requests"];
  ASSERT_EQ(seen.Size(), 1u);
  EXPECT_EQ(seen[0]["id"], made["requestId"]);
  EXPECT_EQ(seen[0]["playerPublicId"], asker);
}

TEST_F(OtherPlayersTest, WinsLossesAndStreaksOfComputedPlayersFitTogether) {
  std::set<int64_t> percentages;  // of matches won, by the 100 best players
  const auto check = [&](const json::Value& profile) {
    const int64_t wins = profile["numberOfWins"].Int(), losses = profile["numberOfLosses"].Int(),
                  streak = profile["winStreak"].Int(), best = profile["maxWinStreak"].Int();
    EXPECT_TRUE(streak <= best && best <= wins && (streak > 0 || losses > 0)) << json::Write(profile);
    return 100 * wins / (wins + losses);
  };
  for (const int32_t first : {1, 10'000, Population::kSize - 100})
    for (int32_t number = first; number < first + 100; ++number) {
      const int64_t won = check(Ask("metagame.playerHandler.getPublicProfile",
                                    json::Object({{"playerPublicId", services->population.At(number).id}})));
      if (first == 1) percentages.insert(won);
    }
  EXPECT_GE(percentages.size(), 10u);

  // A bot's profile fits the match that the player has just seen.
  const json::Value self = json::Object({{"publicId", player->id}});
  for (int32_t number = Population::kSize - 10; number <= Population::kSize; ++number)
    for (const bool hasLost : {false, true}) {
      const Population::Inhabitant inhabitant = services->population.At(number);
      const json::Value bot = json::Object({{"publicId", std::string(foundation::kEmptyUuid)},
                                            {"name", inhabitant.name},
                                            {"trophies", inhabitant.trophies},
                                            {"items", json::Array()}});
      player->data.Set("matchHistory",
                       json::Array({json::Object({{"matchId", "match"},
                                                  {"createdAt", "today"},
                                                  {"winnerTeam", json::Array({hasLost ? self : bot})},
                                                  {"loserTeam", json::Array({hasLost ? bot : self})}})}));
      const json::Value profile = Ask("metagame.playerHandler.getPublicProfile",
                                      json::Object({{"playerPublicId", std::string(foundation::kEmptyUuid)},
                                                    {"matchID", "match"},
                                                    {"matchCreatedAt", "today"}}));
      check(profile);
      EXPECT_EQ(profile["winStreak"].Int() == 0, hasLost) << number;
    }
}

}  // namespace
}  // namespace backend
