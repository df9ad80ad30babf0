#include "match/assembly/matchmaking/matchmaking_data.h"

#include <gtest/gtest.h>

#include "engine/core/json.h"
#include "engine/core/log.h"
#include "match/assembly/matchmaking/booster_util.h"
#include "match/assembly/matchmaking/equipped_strings.h"
#include "match/netcode/messages/prepare_match_message.h"
#include "metagame/model/metagame_config_collection.h"

namespace match {
namespace {

template <class Config>
Config Shipped(const std::string& name) {
  Config config;
  config.UpdateConfig(json::Object({{"content", json::ParseFile("content/metagame/" + name + ".json")}}));
  return config;
}

TEST(MatchmakingDataTest, ServersNumberThePlayersAndClientsLearnTheirNumbers) {
  const auto matches = Shipped<metagame::MetagameMatchesConfig>("matches");
  MatchmakingData found;
  found.Match.MatchType = "normalMatch";
  found.Match.P1.PlayerId = "ann";
  found.Match.P2.PlayerId = "bob";
  EXPECT_EQ(found.GetOpponentProfile("bob").PlayerId, "ann");

  const MatchData server = MatchDataFactory::CreateServerMatchData(found, matches, "eu");
  EXPECT_EQ(server.FindProfile("bob")->Id, 2);
  EXPECT_EQ(server.Region, "eu");
  EXPECT_TRUE(server.DisconnectionForfeitAllowed);

  PrepareMatchMessage message;
  message.GameIds = {{"bob", 1}, {"ann", 2}};
  message.Seed = 77;
  const MatchData client = MatchDataFactory::CreateMatchData(found, message, matches);
  EXPECT_EQ(client.P1.Id, 2);
  EXPECT_EQ(client.Seed, 77);
  message.GameIds = {{"bob", 1}};
  EXPECT_THROW(MatchDataFactory::CreateMatchData(found, message, matches), core::OutOfRange);
}

TEST(MatchmakingDataTest, PlayersChangeTheirStringAndNothingElse) {
  const auto configs = metagame::MetagameConfigCollection::Offline();
  const metagame::ItemConfigCollection& items = *configs.ItemsConfig;
  const std::string rookie(metagame::ItemConfigCollection::ROOKIE_STRING_ID);
  const std::string better = "33cdfa58-11a7-472b-a409-c3ce53375b81",
                    racket = "37f7510d-42fc-473c-b90d-60f4cf59480b";
  const std::vector<PlayerItem> equipped = {{racket, 0, ItemType::RACKET}, {rookie, 0, ItemType::STRING}};
  MatchData match;
  match.P1 = {.Id = 1, .PlayerId = "ann", .EquippedItems = equipped};
  match.P2 = {.Id = 2, .PlayerId = std::string(PlayerGameplayProfile::BotId), .EquippedItems = equipped};

  UpdateMatchdata(match, {{1, better}, {2, better}}, {{1, "pack"}, {2, ""}}, items);
  ASSERT_EQ(match.P1.EquippedItems.size(), 2);
  EXPECT_EQ(match.P1.EquippedItems[0].Id, racket);
  EXPECT_EQ(match.P1.EquippedItems[1].Id, better);
  EXPECT_EQ(match.P1.ConsumablePackId, "pack");
  EXPECT_EQ(match.P1.AttributesWrapper.StringSkills->StaminaBuff.StaminaMultiplier, 1.05f);
  EXPECT_EQ(match.P2.EquippedItems[1].Id, rookie);

  UpdateMatchdata(match, {{1, ""}}, {{1, ""}}, items);  // an empty choice keeps the string
  EXPECT_EQ(match.P1.EquippedItems[1].Id, better);
  EXPECT_EQ(match.P1.ConsumablePackId, "");
  match.P1.EquippedItems = {{rookie, 0, ItemType::STRING}, {better, 0, ItemType::STRING}};
  EXPECT_EQ(StringOf(match.P1), better) << "the one that counts in the match";
  EXPECT_FALSE(WithString(match.P1, racket, "", items));
  EXPECT_FALSE(WithString(match.P1, "unknown", "", items));
}

TEST(MatchmakingDataTest, EnergyDrinksComeWithTheirTour) {
  const auto boosters = Shipped<metagame::MetagameBoostersConfig>("boosters");  // available from Tour2 on
  const auto tours = Shipped<metagame::MetagameTourConfigs>("tours");
  const struct {
    const char *matchType, *tourId;
    int32_t trophies1, trophies2;
    bool expected;
  } cases[] = {{"normalMatch", "Tour1", 900, 900, false},  {"normalMatch", "Tour2", 0, 0, true},
               {"bossModeMatch", "Tour1", 0, 0, true},     {"clubSlamMatch", "Tour4", 100, 99, false},
               {"clubSlamMatch", "Tour1", 100, 500, true}, {"tournamentMatch", "", 0, 0, true},
               {"friendMatch", "Tour4", 900, 900, false}};
  for (const auto& c : cases) {
    MatchData match{.TourId = c.tourId, .MatchType = c.matchType};
    match.P1.MaxTrophies = c.trophies1;
    match.P2.MaxTrophies = c.trophies2;
    EXPECT_EQ(BoosterUtil::ShouldDisplayEnergyDrink(match, boosters, tours, true), c.expected)
        << c.matchType << " in " << c.tourId;
    EXPECT_FALSE(BoosterUtil::ShouldDisplayEnergyDrink(match, boosters, tours, false));
  }
}

}  // namespace
}  // namespace match
