/*
 * Plays points, strokes and returns in a small match and checks what the character's own skills do
 * to strokes, speed and stamina. A test fills in the shared skills first and then adds the player
 * with them. After that it changes the rally counter, the serve or the ball's owner and steps the
 * world, as the systems notice such changes during a step. Results are read from the player's live
 * attributes and skill components.
 */
#include "match/model/components/character_random_buff_skill_component.h"
#include "match/model/components/character_stamina_freeze_visual_component.h"
#include "match/model/components/character_starting_strokes_skill_component.h"
#include "match/model/components/rally_counter_component.h"
#include "match/model/components/serve_component.h"
#include "match/model/components/stamina_component.h"
#include "match/rules/skills/skills_world.h"

namespace match::testing {
namespace {

class PointSkillsTest : public ::testing::Test {
 protected:
  PointSkillsTest() {
    world.gameState.AddRallyCounter(0, 0);
    world.gameState.AddServe(1, 200);
  }
  GameplayAttributes& Numbers(GameEntity& player) { return *player.gameplayAttributes().CharacterAttributes; }
  // Raises both counters, since a new point is a new official rally as well; a retried serve
  // raises Rally alone. The step comes last, so the systems see the counters, the server and the
  // ownerless ball together.
  void StartPoint(int32_t server) {
    ++world.gameState.rallyCounter().OfficialRally;
    ++world.gameState.rallyCounter().Rally;
    world.gameState.ReplaceServe(server, 200);
    ball.ReplaceOwner(0);
    world.Step();
  }
  void StrikeBall(int32_t player) {
    ball.ReplaceOwner(player);
    world.Step();
  }

  SkillsWorld world{"CharacterSkillsBuffSystems"};
  AttributesWrapper attributes = AveragePlayer();
  CharacterSkillsAttributes& skills = *attributes.CharacterSkills;
  GameEntity& ball = world.AddBall(2, {0, 1, 11}, {0, 4, -20});
};

TEST_F(PointSkillsTest, EachPointDrawsABuffByWeightButReceiversNoServe) {
  RandomBuffStats serve, volley, speed;
  serve.servePower = 2;
  volley.volleyPower = 3;
  speed.speed = 1.5f;
  // While serving, the weights add up to 4, so 200 points give about 50 serve, 50 volley and 100
  // speed buffs. While receiving, the serve buff drops out and a total of 3 remains, which makes
  // about 67 volley and 133 speed buffs.
  skills.RandomBuff.stats = {{serve, 1}, {volley, 1}, {speed, 2}};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10}, attributes);

  std::map<std::string, int32_t> drawn;
  constexpr int32_t kPoints = 400;
  for (int32_t i = 0; i < kPoints; ++i) {
    StartPoint(i % 2 + 1);
    const GameplayAttributes& now = Numbers(player);
    // Factors that weren't drawn are 1, so the product is the base agility times the drawn factor.
    // A volley buff left over beside a serve buff would give 6 instead of 2.
    const float factors = now.ServeAttributes().Power * now.VolleyAttributes().Power * now.CurrentAgility();
    const bool isSpeed = now.CurrentAgility() > now.BaseAgility();
    const std::string buff = isSpeed ? "speed" : now.ServeAttributes().Power == 2 ? "serve" : "volley";
    EXPECT_EQ(factors, now.BaseAgility() * (isSpeed ? 1.5f : buff == "serve" ? 2 : 3)) << "one at a time";
    ++drawn[(i % 2 ? "receiving " : "serving ") + buff];
  }
  EXPECT_EQ(drawn.count("receiving serve"), 0);
  EXPECT_NEAR(drawn["serving serve"], kPoints / 8, 25);
  EXPECT_NEAR(drawn["serving speed"], kPoints / 4, 30);
  EXPECT_NEAR(drawn["receiving volley"], kPoints / 6, 30);
  world.Step(5);  // no further draw within the same point
  EXPECT_EQ(player.characterRandomBuffSkill().randomCount, kPoints);
}

TEST_F(PointSkillsTest, AReceiverWithoutOptionsGetsANeutralBuff) {
  RandomBuffStats serve;
  serve.serveAccuracy = 2;
  skills.RandomBuff.stats = {{serve, 1}};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10}, attributes);
  StartPoint(1);
  EXPECT_EQ(Numbers(player).ServeAttributes().Accuracy, 2);
  // With the serve buff left out, a receiver has nothing to draw, but the factor of the previous
  // point must still go back to 1.
  StartPoint(2);
  EXPECT_EQ(Numbers(player).ServeAttributes().Accuracy, 1);
}

TEST_F(PointSkillsTest, StartingStrokesEndWithTheirNumberAndComeBackWithARetriedServe) {
  skills.StartingStrokes = {1.15f, 1.2f, 3, 1};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10}, attributes);
  const auto isStrong = [&] {
    EXPECT_EQ(Numbers(player).ForehandAttributes().Power > 1, Numbers(player).ServeAttributes().Power > 1);
    return Numbers(player).ForehandAttributes().Power > 1;
  };
  StartPoint(1);
  EXPECT_TRUE(isStrong());
  StrikeBall(1);  // the serve
  ball.ReplaceOwner(0);
  ++world.gameState.rallyCounter().Rally;  // after a fault, all three strokes are back
  world.Step();
  EXPECT_EQ(player.characterStartingStrokesSkill().remainingNumberOfStrokes, 3);
  // The player's strokes count and the opponent's don't: two of the three are gone after this
  // loop, and the next one ends the buff within its own step.
  for (const int32_t striker : {1, 2, 1, 2}) {
    StrikeBall(striker);
    world.Step(3);
    EXPECT_TRUE(isStrong());
  }
  StrikeBall(1);
  EXPECT_FALSE(isStrong());

  StartPoint(2);
  EXPECT_TRUE(isStrong());
  world.gameState.RemoveServe();
  world.gameState.isIntermission(true);
  world.Step();
  EXPECT_FALSE(isStrong());
}

TEST_F(PointSkillsTest, APowerfulReturnFreezesStaminaAndShowsItWithTheStroke) {
  skills.StaminaFreeze.Duration = 1.01f;
  GameEntity& player = world.AddPlayer(1, {0, 0, -10}, attributes);
  world.Receive(1);
  world.Step();
  EXPECT_EQ(player.stamina().FreezeUntil, 0);  // an ordinary return doesn't freeze stamina

  player.AddPowerBuff(1.2f);
  world.Receive(1);
  world.Step();
  // The freeze counts from tick 2, the second step, and a Duration of 1.01 gives 20 ticks. The
  // visual waits for the swing in the third step and ends at tick 22 itself: after 18 more steps
  // it is tick 21 and still active, one step later it isn't.
  EXPECT_EQ(player.stamina().FreezeUntil, 2 + 20);
  EXPECT_FALSE(player.characterStaminaFreezeVisual().Active);
  world.Swing(player);
  world.Step();
  EXPECT_TRUE(player.characterStaminaFreezeVisual().Active);
  player.RemoveStroking();
  world.Step(18);
  EXPECT_TRUE(player.characterStaminaFreezeVisual().Active);
  world.Step();
  EXPECT_FALSE(player.characterStaminaFreezeVisual().Active);
}

}  // namespace
}  // namespace match::testing
