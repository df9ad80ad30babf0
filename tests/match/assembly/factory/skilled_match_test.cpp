#include <gtest/gtest.h>

#include "engine/core/dispatch_queue.h"
#include "engine/core/json.h"
#include "engine/core/log.h"
#include "match/assembly/factory/recorded_match.h"
#include "match/assembly/factory/skilled_player.h"
#include "match/model/contexts.h"
#include "match/model/game_context.h"
#include "match/simulation/config/content_reader.h"

namespace match {
namespace {

// Two characters who have all skills play a match.
TEST(SkilledMatchTest, EverySkillActsAndTheMatchEnds) {
  const ContentReader level = ContentReader(json::ParseFile("content/metagame/bots.json"), "bots.json")
                                  .At("botsPerSkill")
                                  .At("medium");

  ServerMatch::Settings settings;
  settings.Match.Seed = 3;
  settings.Match.PointsToWinGame = 7;
  for (PlayerGameplayProfile* player : {&settings.Match.P1, &settings.Match.P2}) {
    player->Id = player == &settings.Match.P1 ? 1 : 2;
    player->Team = player->Id == 1 ? Team::A : Team::B;
    player->PlayerId = PlayerGameplayProfile::BotId;
    testing::EquipWithEverySkill(*player);
    BotProfile& bot = settings.Bots.emplace_back(player->Id, level);
    bot.StrokeConfig->PlayAgainstBot();
  }
  const auto listener = std::make_shared<testing::MatchEndListener>();
  settings.Services.Provide<IGameplayMatchServer>(listener);

  const logging::Capture log;
  ServerMatch match(testing::MatchContent(), std::move(settings));
  std::map<std::string, int32_t> seen;
  for (int32_t step = 0; !listener->ended && step < 30'000; ++step) {
    match.Loop().Step();
    core::DispatchQueue::Run();
    for (const int32_t id : {1, 2}) {
      const GameEntity& player = match.Contexts().game.GetEntitiesWithPlayer(id).Single();
      seen["counter"] += player.hasCharacterCounterBuff();
      seen["critical"] += player.hasCharacterCriticalBuff();
      seen["string"] += player.hasScoreBuff();
    }
  }
  EXPECT_TRUE(listener->ended && !listener->cancelled);
  EXPECT_EQ(log.Lines().size(), 0) << log.Lines().front();
  for (const auto& [skill, steps] : seen) EXPECT_GT(steps, 0) << skill;
}

}  // namespace
}  // namespace match
