#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "match/simulation/config/content_reader.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/config/official_review.h"
#include "match/simulation/config/rules.h"
#include "match/simulation/match_world.h"

using namespace match;
using match::testing::Content;

namespace {

const std::vector<ServingPlayer> kPlayers = {{1, Team::A}, {2, Team::B}};

}  // namespace

TEST(Court, BothHalvesMirrorEachOtherAndTargetsLieAcrossTheNet) {
  const auto& court = *Content()->Court;
  for (const HalfCourtSide half : {HalfCourtSide::Negative, HalfCourtSide::Positive}) {
    const float own = half == HalfCourtSide::Positive ? 1 : -1;
    EXPECT_LT(court.GetRallyInboundsRect(half).Center().y * own, 0);
    for (const CourtSide side : {CourtSide::AdCourt, CourtSide::DeuceCourt}) {
      const auto server = court.GetServePosition(side, half);
      EXPECT_GT(server.z * own, 11.89f);
      EXPECT_TRUE(court.GetServerWalkArea(side, half).Contains({server.x, server.z}));
      // A serve crosses the court, towards the receiver of the same side.
      EXPECT_LT(court.GetServiceInboundsRect(side, half).Center().x * server.x, 0);
      const HalfCourtSide other =
          half == HalfCourtSide::Positive ? HalfCourtSide::Negative : HalfCourtSide::Positive;
      EXPECT_GT(
          court.GetServeReceivePosition(side, other).x * court.GetServiceInboundsRect(side, half).Center().x,
          0);
    }
  }
  EXPECT_FLOAT_EQ(court.GetNetHeight(-5.03f), 1.07f);
  EXPECT_FLOAT_EQ(court.GetNetHeight(0), 0.914f);
  EXPECT_EQ(court.GetNetHeight(5.031f), 0);
  EXPECT_FLOAT_EQ(court.GetExpandedNetHeight(5.031f), 1.07f);
}

TEST(Terrain, HardLandingsKeepLess) {
  const auto& hard = *Content()->Terrains[static_cast<size_t>(TerrainType::Hard)];
  EXPECT_FLOAT_EQ(hard.GetRestitution(-4).y, 0.74f);
  EXPECT_FLOAT_EQ(hard.GetRestitution(0).y, 0.95f);
  EXPECT_FLOAT_EQ(hard.GetRestitution(-1000).y, 0.05f);
}

TEST(ServeRules, AlternateAfterTheFirstPointThenEveryTwo) {
  FixedAlternatedServer rule(0, 0, 0, kPlayers);
  const std::pair<int, int> scores[] = {{0, 0}, {1, 0}, {1, 1}, {2, 1}, {3, 1}, {3, 1}, {3, 2}};
  std::string servers;
  for (const auto& [a, b] : scores) servers += std::to_string(rule.GetServer(a, b));
  EXPECT_EQ(servers, "2112221");
}

TEST(ServeRules, CopiesKeepADrawnOrderAndGoTheirOwnWay) {
  for (int seed = 0; seed < 8; ++seed) {
    RandomAlternatedServer rule(seed, 0, 0, 0, kPlayers);
    const int16_t first = rule.GetServer(0, 0);
    const auto copy = rule.Copy();
    EXPECT_EQ(copy->GetServer(0, 0), first);
    copy->GetServer(1, 0);
    EXPECT_EQ(rule.GetServer(0, 0), first);
  }
}

TEST(ServeRules, InFootballTheLoserOfAPointServes) {
  FootballLostPointServer rule(7, 0, 0, kPlayers);
  EXPECT_EQ(rule.GetServer(1, 0), 2);
  EXPECT_EQ(rule.GetServer(1, 1), 1);
}

TEST(OfficialReview, TheMarkDecidesOnTheLines) {
  using namespace official_review;
  const core::Rect inbounds{-4.115f, 0, 8.23f, 11.89f};
  const core::Vector2 along{0, 1}, across{1, 0}, diagonal{0.6f, 0.8f};
  const struct {
    core::Vector2 travel, position;
    bool in;
  } cases[] = {
      {along, {4.115f + 0.07f, 5}, true},
      {along, {4.115f + 0.09f, 5}, false},
      {along, {-4.115f - 0.07f, 5}, true},
      {along, {1, 11.89f + 0.11f}, true},
      {along, {1, 11.89f + 0.13f}, false},
      {across, {4.115f + 0.11f, 5}, true},
      {across, {1, 11.89f + 0.07f}, true},
      {across, {1, 11.89f + 0.09f}, false},
      {diagonal, {0, 5}, true},
      {diagonal, {4.115f + 0.2f, 11.89f + 0.2f}, false},
      {along, {0, -0.01f}, false},
      {along, {4.115f + 0.01f, 11.89f + 0.3f}, false},
  };
  const core::Rect otherHalf{-4.115f, -11.89f, 8.23f, 11.89f};
  for (const auto& c : cases) {
    EXPECT_EQ(BallLandedInsideRect({c.travel, c.position}, inbounds), c.in)
        << c.position.x << " " << c.position.y;
    EXPECT_EQ(BallLandedInsideRect({-c.travel, -c.position}, otherHalf), c.in)
        << -c.position.x << " " << -c.position.y;
  }

  const BallEllipse near{diagonal, {4.115f + 0.3f, 5}};
  EXPECT_TRUE(CloseToLine(near, inbounds, 0.3f));
  EXPECT_FALSE(CloseToLine(near, inbounds, 0.1f));
  EXPECT_FALSE(CloseToLine({diagonal, {0, 5}}, inbounds, 10));
  EXPECT_TRUE(std::isinf(BallDistanceToInbounds({diagonal, {0, 5}}, inbounds)));
  EXPECT_NEAR(BallDistanceToNearestOuterLine({across, {1, 11}}, inbounds, true), 0.89f - 0.08f, 1e-4f);
  EXPECT_NEAR(BallDistanceToNearestOuterLine({-across, {1, -11}}, otherHalf, false), 0.89f - 0.08f, 1e-4f);
}

TEST(AnimationMetadata, EveryStrokeFindsItsAnimation) {
  using enum StrokeType;
  const AnimationMetadata& animations = Content()->Animations;
  EXPECT_EQ(animations.GetAnimatorSwingType(Volley | Forehand | Strong | Far).Name, "Volley_Forehand_Swing");
  EXPECT_EQ(animations.GetAnimatorSwingType(Ground | Backhand | SuperFar | Running).Name, "Backhand_Swing");
  EXPECT_EQ(animations.GetAnimatorPrepareType(Service | Medium).Name, "Service_Prepare");
  EXPECT_EQ(animations.GetStrokeTickDuration(Smash | Forehand, 0.05f), 12);
  EXPECT_EQ(animations.GetStrokeContactTimeTickDuration(Forehand, 0.05f), 2);
  EXPECT_EQ(AnimationMetadata::ParseStrokeType("Forehand_NotVolley_SuperFar"), Forehand | SuperFar);
  EXPECT_EQ(GetCelebrationTickDuration(0.05f), 19);
}

TEST(AnimationMetadata, WordsOfAPathAskForStrokesAndKeepThemOut) {
  using enum StrokeType;
  json::Value strokes = json::Array();
  for (const char* path : {"Forehand_ForehandVolley", "Forehand_NotLow", "Forehand_Low"})
    strokes.Add(json::Object(
        {{"path", path}, {"prepare", 0.25f}, {"swing", 0.6f}, {"contact", 0.1f}, {"recoverDistance", 0.5f}}));
  const AnimationMetadata animations(ContentReader(json::Object({{"strokes", strokes}}), "test"));
  const std::pair<StrokeType, const char*> cases[] = {
      {Forehand | Volley | Low, "Forehand_ForehandVolley_Swing"},
      {Forehand | Far, "Forehand_NotLow_Swing"},
      {Forehand | Low, "Forehand_Low_Swing"}};
  for (const auto& [type, name] : cases) EXPECT_EQ(animations.GetAnimatorSwingType(type).Name, name);

  const logging::Capture log;
  EXPECT_EQ(animations.GetStrokeTickDuration(Backhand, 0.05f), 10);
  EXPECT_TRUE(log.Contains("Swing animation not found"));
  EXPECT_EQ(animations.GetPrepareAnimationTickDuration(Backhand, 0.05f), 4);
  EXPECT_TRUE(log.Contains("Prepare animation not found"));
}

TEST(GameplayContent, ABrokenFileNamesItselfAndTheKey) {
  const auto folder = std::filesystem::temp_directory_path() / "rudara_broken_content";
  std::filesystem::remove_all(folder);
  std::filesystem::copy("content/gameplay", folder);
  std::ofstream(folder / "visuals.json") << R"({"ballTime": {"untilStrokeContact": []}})";
  try {
    GameplayContent::Load(folder, std::make_shared<configuration::ReleaseRuntimeConfiguration>());
    ADD_FAILURE();
  } catch (const core::Format& error) {
    EXPECT_STREQ(error.what(),
                 "visuals.json/ballTime/untilStrokeContact: expected a curve: one or more [x, y] points");
  }
  std::filesystem::remove_all(folder);
}
