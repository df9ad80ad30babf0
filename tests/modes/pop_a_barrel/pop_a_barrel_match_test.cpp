/*
 * Plays matches on a small record and checks hits, bombs, experience, loot, the end and resuming.
 * PopABarrel builds the state from the record, hands it to the setup and collects what the
 * callbacks bring; the running match shares its state and winnings. A typical test takes one step,
 * aims, steps until something has happened and compares the counts. Twenty steps are one second.
 */
#include "modes/pop_a_barrel/pop_a_barrel_match.h"

#include "engine/core/scene_object.h"
#include "match/model/components/pop_a_barrel_barrel_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/pop_a_barrel_game_state.h"
#include "metagame/model/minigames/minigame_progression.h"
#include "modes/pop_a_barrel/pop_a_barrel_interfaces.h"
#include "modes/practice/practice_match.h"

namespace modes {
namespace {

using core::Vector3;
using match::PopABarrelGameState;
using metagame::RewardKind;

// Keeps experience per call, so that tests can tell three hits from one large sum, but adds up
// loot by kind.
struct Winnings final : IPopABarrelRewards {
  void GiveXp(int32_t quantity) override { xp.push_back(quantity); }
  void GiveReward(RewardKind kind, int32_t quantity) override { loot[kind] += quantity; }
  void LoseRewards() override { ++losses; }

  std::vector<int32_t> xp;
  std::map<RewardKind, int32_t> loot;
  int losses = 0;
};

// Barrels with 300 and with 100 hit points take turns at two places, left and right. Between the places is a
// bomb box.
constexpr const char* kRecord = R"({
    "ballDamage": 100, "experiencePoints": {"successfulBarrelHitXP": 2, "successfulBombHitXP": 5},
    "bombTemplate": {"barrelExplosion": 2, "launchMultiplier": 1.5},
    "bombBoxTemplate": {"positions": [{"xPercentage": 0, "yPercentage": 0}]},
    "metadata": {"currentStamina": -1},
    "gameplayIntervals": [{"duration": "30s", "bombShotQueue": [false],
      "barrelConfigurations": [
        {"position": {"xPercentage": -0.6, "yPercentage": 0}, "barrelTemplateQueue": [
          {"templateId": "gems", "type": "gems_barrel", "hitPoints": 300, "respawnTime": "10s",
           "barrelBreakXP": 10, "rewards": {"rewardKind": "gems", "amount": 1}},
          {"templateId": "coins", "type": "coins_barrel", "hitPoints": 100, "respawnTime": "10s"}]},
        {"position": {"xPercentage": 0.6, "yPercentage": 0}, "barrelTemplateQueue": [
          {"templateId": "coins", "type": "coins_barrel", "hitPoints": 100, "respawnTime": "10s"}]}],
      "ballMachineConfiguration": {"timeToLand": 1.2, "minimumLaunchIntervalSeconds": 1.5,
        "shotPositions": [{"xPercentage": 0, "yPercentage": 0}]}}]})";

json::Value Record(bool withBombs = false) {
  json::Value record = json::Parse(kRecord);
  json::Value interval = record["gameplayIntervals"][0];
  // Replaces the queue's only entry, so the machine shoots bombs. The interval is then set back
  // into the record, which thus holds the change.
  if (withBombs) interval.Set("bombShotQueue", json::Array({true}));
  record.Set("gameplayIntervals", json::Array({interval}));
  return record;
}

struct PopABarrel : testing::PracticeMatch {
  explicit PopABarrel(const json::Value& record, bool legacy = false)
      : PracticeMatch(match::ClientMatchKind::PopABarrel, kPopABarrelMachine),
        state(std::make_shared<PopABarrelGameState>(match::PopABarrelMatchData::Read(record), 0, 2)) {
    // The callbacks refer to this object, so it must stay in place while the match runs.
    const auto track = [this](const auto&) { reports.push_back(state->ProgressReport()); };
    const auto end = [this](const auto&) { ++ends; };
    SetupPopABarrel(*match,
                    {.State = state,
                     .LegacyCollisionDetection = legacy,
                     .TrackMatchProgress = track,
                     .EndMatch = end,
                     .Rewards = winnings},
                    core::SceneObject::Create("Court").GetTransform());
  }

  // Place 0 is the left barrel and 1 the right one, as in the record. The tests take one step
  // before they ask for a barrel.
  match::PopABarrelBarrelComponent& Barrel(size_t place) const {
    return Game().GetGroup(match::GameMatcher::PopABarrelBarrel).GetEntities()[place]->popABarrelBarrel();
  }
  // Aims so that the ball lands on this barrel.
  void AimAtBarrel(size_t place) {
    // A barrel's position is flat: its y is the depth, which is z in the world.
    const core::Vector2 barrel = Barrel(place).BarrelPosition;
    aim = Vector3{barrel.x, 0, barrel.y};
  }
  // Steps until the condition holds. Returns false if it never does.
  bool StepUntil(const std::function<bool()>& condition, int seconds = 40) {
    // The condition runs before each step and once more on return, so it may see the same state
    // twice. That matters for conditions that count.
    for (int step = 0; step < 20 * seconds && !condition(); ++step) Step();
    return condition();
  }

  const std::shared_ptr<PopABarrelGameState> state;
  const std::shared_ptr<Winnings> winnings = std::make_shared<Winnings>();
  std::vector<json::Value> reports;
  int ends = 0;
};

struct PopABarrelMatchTest : core::EngineTest {};

// Each ball takes 100 of the 300 hit points. A hit earns 2, and the third also earns the 10 for
// breaking the barrel: 2 + 2 + 12 = 16.
TEST_F(PopABarrelMatchTest, TheThirdHitBreaksAStrongBarrelAndTheNextOneComes) {
  PopABarrel game(Record());
  game.Step();
  game.AimAtBarrel(0);
  ASSERT_TRUE(game.StepUntil([&] { return game.Barrel(0).BarrelHitPoints <= 0; }));
  EXPECT_EQ(game.winnings->xp, (std::vector<int32_t>{2, 2, 12}));
  EXPECT_EQ(game.winnings->loot, (std::map<RewardKind, int32_t>{{RewardKind::Gems, 1}}));
  EXPECT_EQ(game.state->CalculateMatchXp(), 16);
  EXPECT_EQ(game.state->Stats.ToTexts().BarrelsPerTemplatePosition, R"(["gems:-0.6|0":1])");

  // Without an aim no ball comes back to disturb the barrel. Its respawn time of 10 seconds is 200
  // steps: after 199 the old template is still there, and one more brings the next in the queue.
  game.aim.reset();
  game.Step(20 * 10 - 1);
  EXPECT_EQ(game.Barrel(0).BarrelTemplate, "gems");
  game.Step();
  EXPECT_EQ(game.Barrel(0).BarrelTemplate, "coins");
  EXPECT_EQ(game.Barrel(0).BarrelHitPoints, 100);
}

TEST_F(PopABarrelMatchTest, BombsBelongIntoTheirBoxes) {
  PopABarrel game(Record(true));
  game.Step();
  const core::Vector2 left = game.Barrel(0).BarrelPosition, right = game.Barrel(1).BarrelPosition;
  // Both barrels stand at the same depth, so the left one's y also fits the middle.
  game.aim = Vector3{(left.x + right.x) / 2, 0, left.y};
  ASSERT_TRUE(game.StepUntil([&] { return game.state->Result.SuccessfulBombs > 0; }));
  EXPECT_EQ(game.winnings->xp, std::vector<int32_t>{5});

  // Outside their boxes, bombs break the barrels around them, but earn nothing.
  game.aim = Vector3{left.x, 0, left.y};
  ASSERT_TRUE(game.StepUntil([&] { return game.state->Result.BombsOnOpponentCourt > 0; }));
  EXPECT_EQ(game.state->Result.BrokenBarrelByBombCount, 2);
  EXPECT_EQ(game.Barrel(0).BarrelHitPoints + game.Barrel(1).BarrelHitPoints, 0);
  EXPECT_EQ(game.winnings->xp.size(), 1);
  EXPECT_TRUE(game.winnings->loot.empty());

  // Each bomb that lands on the player's side costs some loot, once.
  game.aim.reset();
  ASSERT_TRUE(game.StepUntil([&] { return game.state->Result.BombsOnPlayerCourt == 2; }));
  // Two more steps would reveal a bomb that is charged repeatedly.
  game.Step(2);
  EXPECT_EQ(game.winnings->losses, 2);
  EXPECT_EQ(game.state->Result.MissedRewardsInBarrelTrack, (std::vector<int32_t>{-1, -1}));
}

TEST_F(PopABarrelMatchTest, EndsOnceWithTheLastBall) {
  PopABarrel game(Record());
  // The start comes with step 40, and the interval of 30 seconds lasts until step 640. After 639
  // steps the match must still run; four more seconds are enough for its last ball.
  game.Step(20 * 2 - 1);
  EXPECT_FALSE(game.state->IsGameStarted);
  game.Step();
  EXPECT_TRUE(game.state->IsGameStarted);
  game.Step(20 * 30 - 1);
  EXPECT_EQ(game.ends, 0);
  game.Step(20 * 4);
  EXPECT_EQ(game.ends, 1);

  json::Value record = Record();  // the player left in the last second, when no more balls come
  // Tick 620 of 640 leaves one second.
  record.Set("gameTicks", 20 * 31);
  PopABarrel back(record);
  back.Step(20 * 5);
  EXPECT_EQ(back.ends, 1);
}

TEST_F(PopABarrelMatchTest, ShowsWhatItsLastBallHasWon) {
  PopABarrel game(Record(), /*legacy=*/true);
  game.Step();
  game.Barrel(0).BarrelHitPoints = 100000;  // enough for many hits
  game.AimAtBarrel(0);
  size_t hits = 0;
  int stepsSince = 0;
  // This condition also counts the calls since experience last grew, starting again at 0 with each
  // hit. The extra call when StepUntil returns adds one, which the tolerance below allows for.
  ASSERT_TRUE(game.StepUntil([&] {
    const size_t now = game.winnings->xp.size();
    stepsSince = std::exchange(hits, now) == now ? stepsSince + 1 : 0;
    return game.ends > 0;
  }));
  // The match ends about 30 steps, or 1.5 seconds, after the last hit.
  EXPECT_NEAR(stepsSince, 30, 2);
}

TEST_F(PopABarrelMatchTest, GoesOnWhereItsPlayerLeftIt) {
  PopABarrel left(Record());
  left.Step();
  left.AimAtBarrel(0);
  // One hit leaves the left barrel at 200 points, and then the right one is broken. The saved
  // match thus has both a damaged barrel and one that waits for its respawn.
  ASSERT_TRUE(left.StepUntil([&] { return left.Barrel(0).BarrelHitPoints == 200; }));
  left.AimAtBarrel(1);
  ASSERT_TRUE(left.StepUntil([&] { return left.Barrel(1).BarrelHitPoints == 0; }));
  // Drops older reports, so that the next one describes both barrels as they are now.
  left.reports.clear();
  ASSERT_TRUE(left.StepUntil([&] { return !left.reports.empty(); }));

  json::Value record = Record();
  // Lays the report over the record: its parts replace those with the same key, and the others
  // stay.
  for (const json::Member& part : left.reports.back().Members()) record.Set(part.key, part.value);
  PopABarrel back(record);
  back.Step();
  // The resumed match has already taken one step, hence the 1.
  EXPECT_EQ(back.state->Ticks, left.reports.back()["gameTicks"].Int() + 1);
  EXPECT_EQ(back.Barrel(0).BarrelHitPoints, left.Barrel(0).BarrelHitPoints);
  EXPECT_EQ(back.Barrel(1).BarrelRespawnTick, left.Barrel(1).BarrelRespawnTick);
  EXPECT_EQ(back.state->CalculateMatchXp(), left.state->CalculateMatchXp());
  // The strokes before leaving have cost stamina, which must not be full again after the return.
  EXPECT_LT(back.Player().stamina().CurrentValue, back.Player().stamina().MaxValue);

  // Barrels with unknown data start anew.
  json::Value metadata = record["metadata"];
  // The record has a single interval and no negative queue positions, so neither entry can be
  // restored. Both barrels begin with the first template of their queues, at 300 and 100 points.
  metadata.Set("spawnedBarrels", json::Parse(R"([{"spawnInterval": 9}, {"queuePosition": -3}])"));
  metadata.Set("currentInterval", 9);
  record.Set("metadata", metadata);
  PopABarrel afresh(record);
  afresh.Step();
  EXPECT_EQ(afresh.Barrel(0).BarrelHitPoints, 300);
  EXPECT_EQ(afresh.Barrel(1).BarrelHitPoints, 100);
}

}  // namespace
}  // namespace modes
