/*
 * Checks that boosters and emojis which players ask for take effect, wait or are refused. The
 * booster system is built with a fake configuration of two boosters, while the player also carries
 * one that the configuration doesn't know. Inputs name the tick they are for, so the tests count
 * their steps exactly; a second has 20 ticks.
 */
#include "engine/core/log.h"
#include "match/model/components/boosters_component.h"
#include "match/model/components/emoji_component.h"
#include "match/model/components/stamina_component.h"
#include "match/rules/rules_systems.h"
#include "match/rules/skills/booster_system.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "match/simulation/match_world.h"

namespace match::testing {
namespace {

struct FakeBoosters : IMetagameBoostersConfig {
  std::map<std::string, BoosterConfig, std::less<>> Configs{
      {"drink",
       {.Effects = {{"staminaIncrement", 20}, {"cooldownTimeSec", 15}, {"freezeStaminaTimeSec", 4}},
        .Type = BoosterType::ENERGY_DRINK}},
      {"double", {.Type = BoosterType::DOUBLE_SLAM_POINTS}}};
  const BoosterConfig* GetBoosterConfig(std::string_view id) const override {
    const auto found = Configs.find(id);
    // The pointer leads into the map, so it holds as long as that entry stays.
    return found == Configs.end() ? nullptr : &found->second;
  }
};

class BoostersTest : public ::testing::Test {
 protected:
  BoostersTest() {
    player.ReplaceStamina(100, 75, 70, 0, 999, 0);
    player.ReplaceStaminaBuff(1.25f);  // stamina is then full at 100 / 1.25 = 80
    player.AddBoosters(1, {{"double", 5, 0}, {"drink", 2, 0}, {"unknown", 1, 0}});
  }
  // Asks for this booster. Returns how many drinks are used up afterwards.
  int32_t Use(const std::string& id, int32_t late = 0) {
    world.Input().AddBoosterInput(world.NextTick() + late, id, 1);
    world.Step();
    // Index 1 is the drink in the constructor's list. Its count is returned whichever booster was
    // asked for.
    return player.boosters().EquippedBoosters[1].ConsumedAmount;
  }

  MatchWorld world{
      {"FixedTimerSystems", "Boosters", "EmojiSystem"}, 7, [](SystemRegistry& registry, core::Services&) {
        RegisterRulesSystems(registry);
        // The system gets its own name and the fake configuration here, as the other systems come
        // from the usual registration.
        registry.Add("Boosters", [](MatchBuild& build) {
          return std::make_shared<BoosterSystem>(build.Contexts, std::make_shared<FakeBoosters>());
        });
      }};
  GameEntity& player = world.AddPlayer(1, {0, 0, -10});
};

TEST_F(BoostersTest, ADrinkRefillsAndFreezesStaminaThenTheNextOneHasToWait) {
  EXPECT_EQ(Use("drink", 1), 0);  // ignored: for a later tick
  EXPECT_EQ(Use("drink"), 1);
  const StaminaComponent& stamina = player.stamina();
  EXPECT_EQ(stamina.CurrentValue, 80);
  // Both 75 and 70 would pass 80 with the increment of 20, so they stop there. The 10 is what was
  // gained from 70.
  EXPECT_EQ(stamina.EnergyDrinkVisualStamina, 10);
  EXPECT_EQ(stamina.RallyValue, 80);
  // The drink was taken at tick 2 and freezes for 4 s, which are 80 ticks.
  EXPECT_EQ(stamina.FreezeUntil, 2 + 80);

  // This leads to tick 300. The wait of 15 s is 300 ticks from tick 2, so the request at 301 is
  // refused and the one at 302 is accepted.
  world.Step(298);
  EXPECT_EQ(Use("drink"), 1);
  EXPECT_EQ(Use("drink"), 2);  // the 15 s are over; the drink has no effect, but is used up
  EXPECT_EQ(stamina.CurrentValue, 80);
  world.Step(400);
  // The wait is long over, but both of the 2 drinks are gone.
  EXPECT_EQ(Use("drink"), 2);
}

TEST_F(BoostersTest, OtherBoostersAreRefused) {
  const logging::Capture log;
  Use("double");
  Use("unknown");
  Use("not equipped");
  // All three requests are refused, but only two of them leave a line in the log.
  EXPECT_EQ(log.Lines().size(), 2);
  EXPECT_EQ(player.boosters().EquippedBoosters[0].ConsumedAmount, 0);
  EXPECT_FALSE(player.hasFixedTimer());
}

TEST_F(BoostersTest, AnEmojiShowsForOneStep) {
  world.Input().AddEmojiInput(1, 1, "smile");
  world.Input().AddEmojiInput(1, 1, "cry");
  world.Step();
  // Both inputs are for the same tick, and the later one wins.
  EXPECT_EQ(player.emoji().EmojiId, "cry");
  InputEntity& later = world.Input();
  later.AddEmojiInput(3, 1, "smile");
  // This input is for tick 3 and the next step is tick 2, so it must not keep an emoji on the
  // player.
  later.isWaiting(true);
  world.Step();
  EXPECT_FALSE(player.hasEmoji());
}

}  // namespace
}  // namespace match::testing
