/*
 * Checks the developer's overrides of player stats, from the settings that produce a message to
 * their effect on a running match. GameplayCheatsApplier gathers the settings into one JSON text
 * and hands it to a sender. OverridePlayer parses such a text and changes the player's attributes,
 * speed and score weights and the time scale. Stats that the text doesn't mention keep their
 * values. A last test covers the measures of a ground target.
 */
#include "engine/core/log.h"
#include "match/model/components/score_by_ball_height_weight_component.h"
#include "match/model/components/speed_component.h"
#include "match/model/components/stamina_component.h"
#include "match/model/components/time_scale_component.h"
#include "match/netcode/messages/gameplay_features_cheat_message.h"
#include "match/simulation/cheats/gameplay_cheats_applier.h"
#include "match/simulation/cheats/physics_stats_override_utils.h"
#include "match/simulation/config/ground_target_parameters.h"
#include "match/simulation/match_world.h"

namespace match::testing {
namespace {

constexpr SpeedDependentConstants kConstants{1.7f, 0.64f, 1.2f, 2.3f, 1.6f, 2.7f, 78};

class StatsOverride : public ::testing::Test {
 protected:
  MatchWorld world{};
  GameEntity& player = world.AddPlayer(1, {});
  GameplayAttributes& attributes = *player.gameplayAttributes().CharacterAttributes;

  // Goes straight to the attributes, without the parsing and the match-wide effects of
  // OverridePlayer.
  void Override(const json::Value& stats) { attributes.OverrideAttributesSubset(stats, kConstants, player); }
};

TEST_F(StatsOverride, SpeedChangesAllThatFollowsFromIt) {
  attributes.UpdateMoveSpeedBonus(1.5f);
  const float stamina = player.stamina().MaxValue;
  Override(json::Object({{"speed", 2.5f}}));
  // The earlier bonus of 1.5 isn't applied to the new speed, which would make it 3.75. Times that
  // depend on speed are worked out again: 1.7 / 2.5 gives a response time of 0.68.
  EXPECT_FLOAT_EQ(attributes.CharacterSpeed(), 2.5f);
  EXPECT_FLOAT_EQ(attributes.ResponseTime(), 1.7f / 2.5f);
  EXPECT_FLOAT_EQ(attributes.UnableToSwing(), 2.34f / 2.5f);
  EXPECT_EQ(attributes.ForehandAttributes().Power, 1);
  EXPECT_EQ(player.stamina().MaxValue, stamina);
  EXPECT_EQ(attributes.MaxQuickCatchScoreOverride(), 70);
}

TEST_F(StatsOverride, NewStaminaIsFullAndStaysFrozen) {
  // Starts with stamina partly used and frozen until 9. The override raises the current and the
  // rally value to the new maximum, but the freeze and the consumed 80 must outlive it.
  player.ReplaceStamina(100, 60, 20, 0, 9, 80);
  Override(PhysicsStatsOverrideUtils::GetAllMaxStatsPreset());
  EXPECT_FLOAT_EQ(player.stamina().CurrentValue, 189.25f);
  EXPECT_FLOAT_EQ(player.stamina().RallyValue, 189.25f);
  EXPECT_EQ(player.stamina().FreezeUntil, 9);
  EXPECT_EQ(player.stamina().ConsumedValue, 80);
  EXPECT_FLOAT_EQ(attributes.ForehandAttributes().Power, 1.5f);
}

TEST_F(StatsOverride, TakesHoldOfARunningMatch) {
  // Held by reference, so the checks below see what the override does to the match itself.
  float& timeScale = world.contexts.game.timeScale().Factor;
  timeScale = 0.8f;
  const auto send = [&](const char* stats) {
    PhysicsStatsOverrideUtils::OverridePlayer(world.contexts.game, 1, stats, kConstants,
                                              Content()->CharacterCurves);
  };
  send(R"({"speed": 2.5, "forceSlowdownFactorToOne": false})");
  EXPECT_EQ(player.speed().Value, 2.5f);
  // A false flag leaves the time scale alone instead of setting some default; true in the next
  // text forces it to 1.
  EXPECT_EQ(timeScale, 0.8f);
  EXPECT_EQ(player.scoreByBallHeightWeight().Relative, 1);
  send(R"({"forceSlowdownFactorToOne": true, "enabledScoreByBallAbsoluteHeight": true})");
  // The second text has no speed, so the 2.5 of the first one must remain.
  EXPECT_EQ(player.speed().Value, 2.5f);
  EXPECT_EQ(timeScale, 1);
  EXPECT_EQ(player.scoreByBallHeightWeight().Absolute, 1);

  const logging::Capture log;
  // Text that isn't JSON changes nothing and throws nothing; it leaves one line in the log.
  send("speed: 9");
  EXPECT_EQ(player.speed().Value, 2.5f);
  EXPECT_EQ(log.Lines().size(), 1u);
}

// A release configuration with the cheat settings opened up. Its stats text has spaces that are
// gone in the expected messages, which shows that the text is parsed and written again.
struct DeveloperConfiguration : configuration::ReleaseRuntimeConfiguration {
  bool stats = false;
  configuration::BallHeightScoreCheatData height;
  bool StatsOverride() const override { return stats; }
  std::string StatsOverrideInfo() const override { return R"({ "speed": 3 })"; }
  configuration::BallHeightScoreCheatData BallHeightScoreCheat() const override { return height; }
};

TEST(GameplayCheatsApplier, SendsWhatTheDeveloperHasSet) {
  struct Case {
    bool stats;
    configuration::BallHeightScoreCheatData height;
    std::string info;
  };
  const Case cases[] = {
      {false, {}, ""},
      {true, {}, R"({"speed":3})"},
      {false, {.ScoreByBallRelativeHeightCurveIndex = 2}, R"({"scoreByBallHeightCurveIndex":2})"},
      {true, {true}, R"({"speed":3,"enabledScoreByBallAbsoluteHeight":true})"}};
  // The last case has both kinds of override, which must end up in one object with the stats
  // first. If nothing is set, the callback isn't called and the message keeps its empty SenderId.
  for (const Case& c : cases) {
    const auto configuration = std::make_shared<DeveloperConfiguration>();
    configuration->stats = c.stats;
    configuration->height = c.height;
    GameplayFeaturesCheatMessage sent;
    GameplayCheatsApplier(configuration).ApplyCheats("token", "match", "me", [&](const auto& message) {
      sent = message;
    });
    EXPECT_EQ(sent.SenderId, c.info.empty() ? "" : "me");  // without overrides, no message is sent
    EXPECT_EQ(sent.StatsOverride, !c.info.empty());
    EXPECT_EQ(sent.StatsOverrideInfo, c.info);
    EXPECT_EQ(sent.SlowdownFactor, -1);
  }
}

TEST(GroundTargetParameters, WholeFarHalf) {
  const GroundTargetParameters target(3, {0, 0}, {1, 1}, GroundBorder::Left | GroundBorder::Top, {},
                                      PointsSizeCategory::MidSize, GroundTargetType::Score, false);
  // The cells from {0, 0} to {1, 1} span the full singles width of 8.23 and the far half's length
  // of 11.89. The position is the middle of that area, 11.89 / 2 = 5.945, raised by 0.001 above
  // the ground.
  EXPECT_EQ(target.TargetAreaRect.Min(), (core::Vector2{-4.115f, 0}));
  EXPECT_EQ(target.TargetAreaRect.Max(), (core::Vector2{4.115f, 11.89f}));
  EXPECT_EQ(target.Position, (core::Vector3{0, 0.001f, 5.945f}));
  EXPECT_EQ(target.BorderMask, (core::Color{1, 0, 0, 1}));
  EXPECT_EQ(target.PointsScale, 1.2f);
}

}  // namespace
}  // namespace match::testing
