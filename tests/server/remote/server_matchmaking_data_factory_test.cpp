#include "server/remote/server_matchmaking_data_factory.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "protos/create_match.pb.h"

namespace server {
namespace {

constexpr const char* kCharacter = "53172691-7421-4652-81ea-b91be4bd8fe5";

class ServerMatchmakingDataFactoryTest : public ::testing::Test {
 protected:
  ServerMatchmakingDataFactoryTest() {
    _arg.set_matchid("m1");
    _arg.set_slowdownfactor(2);
    _arg.set_roomindex(3);
    for (auto* team : {_arg.mutable_teama(), _arg.mutable_teamb()}) {
      protos::TeamPlayer& player = *team->Add();
      player.set_publicid(team == _arg.mutable_teama() ? "ann" : "bob");
      player.set_tourid("Tour1");
      player.set_numberofmatches(2);
      player.add_items()->set_id(kCharacter);
      player.mutable_swipeassistconfig()->set_maxiterations(4);
    }
  }
  protos::TeamPlayer& Ann() { return *_arg.mutable_teama(0); }
  protos::TeamPlayer& Bob() { return *_arg.mutable_teamb(0); }
  match::MatchmakingData Create() const { return _factory.CreateMatchmakingData(_arg, "normalMatch"); }

  const ServerMatchmakingDataFactory _factory{metagame::MetagameConfigCollection::Offline()};
  protos::CreateMatchArg _arg;
};

TEST_F(ServerMatchmakingDataFactoryTest, ArrangesTwoPeople) {
  Ann().set_mu(1500.5);
  Bob().set_mu(1501.5);
  for (const int32_t amount : {3, 5}) {
    protos::TeamPlayerBooster& drink = *Ann().add_boosters();
    drink.set_id("drink");
    drink.set_amountavailable(amount);
  }
  _arg.mutable_footballgameplay()->set_goalscoremultiplier(2);

  const match::MatchmakingData data = Create();
  EXPECT_EQ(data.Match.PointsToWinGame, 5);  // as in the first tour
  EXPECT_EQ(data.Match.TimeScale, 0.5f);
  EXPECT_EQ(data.RoomIndex, 3);
  EXPECT_EQ(data.Match.P1.Mu, 1500);
  EXPECT_EQ(data.Match.P2.Mu, 1502);
  EXPECT_EQ(data.Match.P2.Team, match::Team::B);
  EXPECT_EQ(data.Match.P1.SwipeAssist.MaxIterations, 4);
  EXPECT_EQ(data.Match.P1.Boosters, (std::vector<match::PlayerBooster>{{"drink", 5}}));
  EXPECT_GT(data.Match.P1.AttributesWrapper.Physics->CharacterSpeed, 0);
  EXPECT_FALSE(data.Match.FootballGameplay);
  EXPECT_FALSE(data.Match.ServeType.Server);
  EXPECT_TRUE(data.BotProfiles.empty());

  _arg.mutable_footballgameplay()->set_isfootballgameplay(true);
  EXPECT_EQ(Create().Match.FootballGameplay->GoalScoreMultiplier, 2);
}

TEST_F(ServerMatchmakingDataFactoryTest, BotsPlayByTheirSkillAndServeToBeginners) {
  Bob().set_botskill("hard");
  const match::MatchmakingData data = Create();
  ASSERT_EQ(data.BotProfiles.size(), 1u);
  EXPECT_EQ(data.BotProfiles[0].Id, 2);
  EXPECT_EQ(data.Match.ServeType.Server, "bob");
  EXPECT_TRUE(data.Match.P2.IsBot());
  EXPECT_EQ(data.Match.P2.SwipeAssist.MaxIterations, 0);
  EXPECT_GT(data.Match.P2.AttributesWrapper.Physics->Stamina,
            data.Match.P1.AttributesWrapper.Physics->Stamina);

  Ann().set_numberofmatches(3);
  EXPECT_FALSE(Create().Match.ServeType.Server);
}

TEST_F(ServerMatchmakingDataFactoryTest, RefusesWhatNoMatchCanHave) {
  const std::pair<const char*, std::function<void()>> cases[] = {
      {"item", [&] { Ann().add_items()->set_id("none"); }},
      {"skill", [&] { Ann().set_botskill("none"); }},
      {"rating", [&] { Ann().set_sigma(3e9); }},
      {"rating that is no number", [&] { Ann().set_mu(std::nan("")); }},
      {"slowdown", [&] { _arg.set_slowdownfactor(0); }},
      {"nobody", [&] { _arg.clear_teamb(); }},
  };
  const protos::CreateMatchArg sound = _arg;
  logging::Capture log;
  for (const auto& [name, spoil] : cases) {
    _arg = sound;
    spoil();
    EXPECT_THROW(Create(), core::Error) << name;
  }
}

}  // namespace
}  // namespace server
