#include "match/simulation/config/gameplay_parameters.h"

#include "match/model/components/delay_stroke_tolerance_component.h"
#include "match/simulation/match_world.h"

using namespace match;
using namespace match::testing;

TEST(IntermissionParameters, CountWholeStepsASecond) {
  const std::pair<float, std::array<int32_t, 4>> cases[] = {
      {0.05f, {24, 32, 16, 60}}, {0.02f, {60, 80, 40, 150}}, {1 / 30.f, {35, 46, 23, 87}}};
  for (const auto& [step, ticks] : cases) {
    const auto pauses = IntermissionParameters::Standard(step);
    EXPECT_EQ((std::array{pauses.IntermissionTicks, pauses.OfficialReviewTicks, pauses.NoReviewTicks,
                          pauses.MatchEndIntermissionTicks}),
              ticks)
        << step;
  }
}

TEST(GameplayParameters, StrokesThatComeSoonAfterTheStartMayArriveLater) {
  MatchWorld world({});
  GameEntity& player = world.AddPlayer(1, {});
  const auto tolerance = [&] {
    return GameplayParameters::StrokeToleranceForEntity(player, *world.remoteConfig, 0.05f);
  };
  EXPECT_FLOAT_EQ(tolerance(), 0.6f);
  player.AddStrokeContact(1, 1, {}, StrokeType::Forehand, {}, false);
  EXPECT_FLOAT_EQ(tolerance(), 0.55f);
  player.ReplaceStrokeContact(3, 3, {}, StrokeType::Forehand, {}, false);
  EXPECT_FLOAT_EQ(tolerance(), 0.5f);
  player.AddDelayStrokeTolerance(0.25f);
  EXPECT_FLOAT_EQ(tolerance(), 0.75f);
}

TEST(SwipeTimeGameplayParameters, SwipesCountAlikeOnAllScreens) {
  SwipeTimeGameplayParameters swipes = Content()->Swipe;
  swipes.ScreenSize({1080, 1920});
  swipes.SensitivityMultiplier(-1);
  EXPECT_FLOAT_EQ(swipes.LengthNormalizationWithSwipeLength(460), 326) << "an inch at the usual density";
  swipes.ScreenDpi(200);
  EXPECT_FLOAT_EQ(swipes.LengthNormalizationWithSwipeLength(200), 326 / 1.7f) << "an inch on a tablet";
  swipes.SensitivityMultiplier(1.5f);
  EXPECT_FLOAT_EQ(swipes.LengthNormalizationWithSwipeLength(200), 326 / 1.7f * 1.5f);
}

TEST(SwipeTimeGameplayParameters, DevelopersChooseAmongTheCurvesThatThereAre) {
  struct Chosen final : configuration::IRuntimeConfiguration {
    int32_t index = 0;
    int32_t NormalizedSpeedByTimeIndex() const override { return index; }
  };
  const auto chosen = std::make_shared<Chosen>();
  const auto content = GameplayContent::Load("content/gameplay", chosen);
  const auto& curves = content->Swipe.SpeedNormalizedWithTimeSwipingCurves();
  std::map<std::string, float> speeds;
  for (const NamedCurve& curve : curves) {
    speeds[curve.Name] = content->Swipe.GetSpeedNormalizedWithTimeSwiping(0.4f);
    ++chosen->index;
  }
  EXPECT_EQ(speeds, (std::map<std::string, float>{{"For slow fingers", 0.6f}, {"Usual", 0.35f}}));
}

TEST(Rules, TheBaselineItselfIsNotBehindIt) {
  MatchWorld world({});
  for (const auto& [team, own] : {std::pair(Team::A, -1.f), {Team::B, 1.f}}) {
    const core::Rect& singles = world.config->Court->SinglesCourtRect();
    const float baseline = own > 0 ? singles.YMax() : singles.YMin();
    EXPECT_FALSE(world.rules->IsBehindBaseline({0, baseline}, 0, team));
    EXPECT_TRUE(world.rules->IsBehindBaseline({0, baseline + own * 0.01f}, 0, team));
    EXPECT_TRUE(world.rules->IsBehindBaseline({0, baseline}, 0.1f, team));
    EXPECT_FALSE(world.rules->IsBehindBaseline({0, -baseline}, 0, team));
    // The opponent's baseline, which limits the team's strokes.
    EXPECT_EQ(world.rules->GetRallyBaseline(team), -baseline);
    EXPECT_LT(world.rules->GetTPosition(team).z * own, 0);
  }
  EXPECT_LT(world.rules->GetOpposingTPosition({}).z, 0);
}
