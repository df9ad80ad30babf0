#include "engine/core/text.h"
#include "match/model/components/character_lucky_component.h"
#include "match/model/components/countdown_timer_component.h"
#include "match/model/components/emoji_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/follow_player_component.h"
#include "match/model/components/stroking_component.h"
#include "match/model/components/warped_parametric_time_component.h"
#include "match/simulation/match_world.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "presentation/hud/gameplay_interfaces.h"
#include "presentation/hud/hud_systems.h"
#include "presentation/hud/i_gameplay_view_controller.h"
#include "presentation/hud/messages/countdown_timer.h"
#include "presentation/hud/messages/message_views.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;
using match::StrokeType;

// Records the calls that it gets.
struct Screen final : core::Object, IGameplayMessageInterface, IGameplayViewController {
  void Show2ndServeMessage(bool fromPlayer) override { Said += fromPlayer ? "own 2nd " : "their 2nd "; }
  void ShowMatchPointMessage(bool fromPlayer) override { Said += fromPlayer ? "own point " : "their point "; }
  void ShowDeuceMessage() override { Said += "deuce "; }
  void HideHuds() override { Said += "hide "; }

  bool GameplayLoaded() const override { return true; }
  void ShowEmoji(int32_t id, const std::string& emoji, int32_t player, int32_t opponent) override {
    Said += core::Join(
        std::array{std::to_string(id), emoji, std::to_string(player), std::to_string(opponent)}, ",");
  }
  void ShowSpeech(int32_t id, const std::string& emoji, int32_t player, int32_t opponent) override {
    Said += "speech ";
    ShowEmoji(id, emoji, player, opponent);
  }
  void UpdateEnergyDrinkAmount(bool, int32_t) override {}

  std::string Said;
};

struct Scores final : core::Object, IGameplayScoresInterface {
  void ShowScores() override {}
  void HideScores() override {}
  void SetService(bool isHome) override { Said += isHome ? "own serve " : "their serve "; }
  void SetupScore(const std::string& home, const std::string& visitor) override {
    Said += home + "-" + visitor + " ";
  }
  void SetupHomeScore(const std::string& home, const std::string& visitor, bool isGoal) override {
    Said += (isGoal ? "own goal " : "own point ") + home + "-" + visitor + " ";
  }
  void SetupOpponentScore(const std::string& home, const std::string& visitor, bool) override {
    Said += "their point " + home + "-" + visitor + " ";
  }
  void HideChangeScoreView() override { Said += "hide "; }
  std::string Said;
};

struct Umpire final : core::Object, IRefereeMessageView {
  void PlayInAnimation() override { Said += "in "; }
  void PlayOutAnimation() override { Said += "out "; }
  void PlayMissAnimation() override { Said += "miss "; }
  void PlayFaultAnimation() override { Said += "fault "; }
  void PlayNetAnimation() override { Said += "net "; }
  void PlayLetAnimation() override { Said += "let "; }
  std::string Said;
};

struct Labels final : core::Object, IStrokeTypeIndicatorView, IStringSkillIndicatorView {
  void PlayVolleyAnimation(bool) override { Said += "volley "; }
  void PlayBackhandAnimation(bool) override { Said += "backhand "; }
  void PlayForehandAnimation(bool hasSkill) override { Said += hasSkill ? "+forehand " : "forehand "; }
  void PlayServeAnimation(bool) override { Said += "serve "; }
  void PlayServeAnimation(bool, int32_t percent) override {
    Said += "serve " + std::to_string(percent) + "% ";
  }
  void PlayLuckyAnimation() override { Said += "lucky "; }
  void PlayTopspinAnimation() override { Said += "topspin "; }
  void PlayBackspinAnimation() override { Said += "backspin "; }
  void PlayGoalAnimation() override {}
  void PlayOnTargetAnimation() override {}
  void PlayMissAnimation() override {}
  void PlayBlockedAnimation() override {}
  void PlayScoreAnimation(int32_t, bool) override {}
  void PlayAlmostAnimation() override {}

  void PlayQuickCatchAnimation() override { Said += "quick catch "; }
  void PlayLongCatchAnimation() override { Said += "long catch "; }
  void PlayCritical() override { Said += "critical "; }
  void PlayBackhandCatchAnimation() override { Said += "counters backhand "; }
  void PlayForehandCatchAnimation() override { Said += "counters forehand "; }
  void PlayVolleyCatchAnimation() override { Said += "counters volley "; }
  void PlayServeCatchAnimation() override { Said += "counters serve "; }
  std::string Said;
};

struct Clock final : core::Object, ICountdownTimer {
  int32_t Countdown() const override { return Number; }
  void SetCountdown(int32_t seconds) override { Number = seconds; }
  bool Visible() const override { return IsVisible; }
  void SetVisible(bool visible) override { IsVisible = visible; }
  int32_t Number = 0;
  bool IsVisible = false;
};

// Player 1 is the local player.
struct World : match::testing::MatchWorld {
  explicit World(std::initializer_list<const char*> systems)
      : MatchWorld(systems, 7,
                   [](match::SystemRegistry& registry, core::Services&) { RegisterHudSystems(registry); }) {
    one.isLocalPlayer(true);
    one.isHomeTeam(true);
    one.AddName("Maya");
    two.AddName("Tarek");
  }
  void SetScore(int32_t a, int32_t b) {
    gameState.score().ScoreTeamA = a;
    gameState.score().ScoreTeamB = b;
  }
  GameEntity& one = AddPlayer(1, {0, 0, -12});
  GameEntity& two = AddPlayer(2, {0, 0, 12});
};

TEST(MessageSystemsTest, EachRallyBeginsWithWhatItMayDecide) {
  World world({"GameplayMessageSystem"});  // seven points win the match
  world.one.isLocalPlayer(false);          // as in replays, where nobody plays
  Screen screen;
  world.contexts.game.CreateEntity().AddGameplayMessageVisual(&screen);
  const std::tuple<int, int, const char*> cases[] = {
      {5, 5, ""},       {6, 5, "own point "}, {5, 6, "their point "},
      {6, 6, "deuce "}, {9, 8, "own point "}, {8, 8, "deuce "}};
  for (const auto& [own, other, said] : cases) {
    SCOPED_TRACE(std::to_string(own) + "-" + std::to_string(other));
    screen.Said.clear();
    world.SetScore(own, other);
    world.gameState.AddStartRally(1);
    world.Step();
    world.gameState.RemoveStartRally();
    world.Step();
    EXPECT_EQ(screen.Said, said);
  }
  screen.Said.clear();
  world.two.AddServer(1);
  world.gameState.AddRetryServe(1, false);
  world.Step();
  EXPECT_EQ(screen.Said, "their 2nd ");
}

TEST(MessageSystemsTest, TheScoreShowsAsTheLocalPlayerSeesIt) {
  World world({"GameplayScoresSystem"});  // seven points win the match, player 1 serves
  Scores scores;
  world.contexts.game.CreateEntity().AddGameplayScoresVisual(&scores);
  const auto said = [&] {
    world.Step();
    return std::exchange(scores.Said, "");
  };
  const std::tuple<int, int, const char*> cases[] = {{3, 1, "3-1 "},
                                                     {6, 6, "6-6 "},
                                                     {7, 6, "advantage_initials_label-6 "},
                                                     {6, 7, "6-advantage_initials_label "},
                                                     {7, 7, "7-7 "}};
  for (const auto& [own, other, shown] : cases) {
    world.SetScore(own, other);
    world.gameState.AddStartRally(1);
    EXPECT_EQ(said(), std::string("own serve ") + shown);
    world.gameState.RemoveStartRally();
    world.gameState.isUpdateScore(true);  // the server has corrected the score
    EXPECT_EQ(said(), shown);
    EXPECT_EQ(said(), "");
  }

  // The match says who serves. After a reconnection, the device's own rule may be wrong about it.
  world.gameState.AddStartRally(2);
  EXPECT_EQ(said(), "their serve 7-7 ");
  world.gameState.RemoveStartRally();

  world.gameState.isIntermission(true);
  world.gameState.AddPoint(match::Team::B, false);
  EXPECT_EQ(said(), "their point 7-7 ");
  world.gameState.ReplacePoint(match::Team::A, true);
  EXPECT_EQ(said(), "own goal 7-7 ");
  world.SetScore(9, 7);  // the match has been won
  world.gameState.isUpdateScore(true);
  EXPECT_EQ(said(), "");
  world.gameState.AddEndGame(match::Team::A, {});
  EXPECT_EQ(said(), "hide ");
}

TEST(MessageSystemsTest, TheUmpireCallsABallThatIsSeenToBounceAsTheMatchDecides) {
  using match::Team;
  struct {
    const char* name;
    Vector3 velocity;
    bool isServe, isValid, isClose;
    Team point;
    const char* call;
  } const cases[] = {{"long", {0, 8, 30}, false, false, false, Team::B, "out "},
                     {"seemed long", {0, 8, 30}, false, false, false, Team::A, ""},
                     {"into the net", {0, 1.5f, 22}, false, false, false, Team::B, "net "},
                     {"good", {0, 6, 20}, false, true, false, Team::A, ""},
                     {"close", {0, 8, 30}, false, false, true, Team::B, ""},
                     {"long serve", {0, 8, 30}, true, false, false, Team::B, "fault "}};
  for (const auto& ball : cases) {
    SCOPED_TRACE(ball.name);
    World world({"RefereeMessageSystem"});
    Umpire umpire;
    world.contexts.game.CreateEntity().AddRefereeMessageViewVisual(&umpire);
    if (ball.isServe) world.one.AddServer(0);
    GameEntity& flying = world.AddBall(1, {0, 1, -11}, ball.velocity);
    flying.isValidTrajectory(ball.isValid);
    flying.isCloseToLine(ball.isClose);
    const float bounce = flying.flightState().Trajectory().TimeTillNthBounce(1);
    for (const float time : {bounce - 0.06f, bounce - 0.01f, bounce + 0.04f}) {
      flying.ReplaceWarpedParametricTime(time - 0.05f, time, time + 0.05f, 0, 0);
      world.Step();
      EXPECT_EQ(umpire.Said, "");
    }
    flying.ReplaceWarpedParametricTime(bounce + 0.04f, bounce + 0.09f, bounce + 0.14f, 0, 0);
    world.gameState.AddPoint(ball.point, false);
    world.Step(2);
    EXPECT_EQ(umpire.Said, ball.call);
  }
}

TEST(MessageSystemsTest, TheUmpireForgetsABallThatIsPlayedOn) {
  World world({"RefereeMessageSystem"});
  Umpire umpire;
  world.contexts.game.CreateEntity().AddRefereeMessageViewVisual(&umpire);
  GameEntity& ball = world.AddBall(1, {0, 1, -11}, {0, 8, 30});
  const float bounce = ball.flightState().Trajectory().TimeTillNthBounce(1);
  ball.AddWarpedParametricTime(bounce - 0.01f, bounce + 0.04f, bounce + 0.09f, 0, 0);
  world.Step();
  ball.ReplaceWarpedParametricTime(0, 0, 0, 0, 0);
  ball.AddStrokeCollision(1, 2, 1);
  world.Step();
  world.gameState.AddPoint(match::Team::B, false);
  world.Step();
  EXPECT_EQ(umpire.Said, "");
}

TEST(MessageSystemsTest, OnlyAServeThatLandsInIsALet) {
  for (const auto& [isServe, isIn, call] :
       {std::tuple(true, true, "let "), {true, false, "fault "}, {false, true, ""}}) {
    World world({"RefereeMessageSystem"});
    Umpire umpire;
    world.contexts.game.CreateEntity().AddRefereeMessageViewVisual(&umpire);
    if (isServe) world.one.AddServer(0);
    GameEntity* ball = nullptr;
    for (float up = 1.5f; !ball || !ball->flightState().Trajectory().IsLet(); up += 0.01f) {
      ASSERT_LT(up, 8) << "no ball touches the net's edge";
      if (ball) ball->Destroy();
      ball = &world.AddBall(1, {0, 1, -11}, {0, up, 20});
    }
    ball->isLandInbounds(isIn);
    ball->isValidTrajectory(isIn);
    const float bounce = ball->flightState().Trajectory().TimeTillNthBounce(1);
    ball->AddWarpedParametricTime(bounce - 0.01f, bounce + 0.04f, bounce + 0.09f, 0, 0);
    world.gameState.isLet(true);
    world.Step();
    EXPECT_EQ(umpire.Said, call);
  }
}

TEST(MessageSystemsTest, AReviewEndsWithItsVerdict) {
  World world({"RefereeOfficialReviewMessageSystem"});
  Umpire umpire;
  world.contexts.game.CreateEntity().AddRefereeMessageViewVisual(&umpire);
  world.AddBall(1, {0, 1, -11}, {0, 6, 20}).isValidTrajectory(true);
  world.gameState.isOfficialReview(true);
  const int32_t ticks = world.config->IntermissionParameters.OfficialReviewTicks;
  for (int32_t left = ticks; left > 0; --left) {
    world.gameState.ReplaceFixedTimer(left);
    world.Step();
    EXPECT_EQ(umpire.Said, left > (ticks + 3) / 4 ? "" : "in ");
  }
}

TEST(MessageSystemsTest, TheServeClockShowsTheServingPlayerTheLastSeconds) {
  World world({"ServeCountdownVisualSystem"});
  Clock own, other;
  const auto add = [&](ICountdownTimer* view, int32_t owner) {
    GameEntity& entity = world.contexts.game.CreateEntity();
    entity.AddOwner(owner);
    entity.AddCountdownTimer(view, 0, false);
  };
  add(&own, 1);
  add(&other, 2);
  world.gameState.AddServe(1, 200);
  const std::pair<int, int> cases[] = {{101, -1}, {100, 3}, {80, 2}, {60, 1}, {40, 0}, {21, 0}, {20, -1}};
  for (const auto& [ticks, number] : cases) {
    world.gameState.ReplaceFixedTimer(ticks);
    world.Step();
    EXPECT_EQ(own.IsVisible ? own.Number : -1, number) << ticks;
    EXPECT_FALSE(other.IsVisible);
  }
  world.gameState.ReplaceFixedTimer(80);
  world.gameState.isPaused(true);
  world.Step();
  EXPECT_FALSE(own.IsVisible);
}

TEST(MessageSystemsTest, TheUmpireCallsAServeThatNeverCame) {
  for (const bool isTimeUp : {true, false}) {
    World world({"RefereeMessageSystem"});
    Umpire umpire;
    world.contexts.game.CreateEntity().AddRefereeMessageViewVisual(&umpire);
    world.gameState.AddServe(1, 200);
    world.gameState.ReplaceFixedTimer(isTimeUp ? 1 : 40);
    world.Step();
    world.gameState.RemoveServe();
    world.gameState.RemoveFixedTimer();
    world.gameState.isFault(true);
    world.Step(3);
    EXPECT_EQ(umpire.Said, isTimeUp ? "fault " : "");
  }
}

struct StrokeLabelsTest : ::testing::Test {
  World world{"StrokeTypeIndicatorSystem"};
  Labels labels;
  StrokeLabelsTest() {
    world.one.isStrokeTypeIndicator(true);
    GameEntity& strokes = world.contexts.game.CreateEntity();
    strokes.AddStrokeTypeIndicatorView(&labels, 1);
    strokes.AddFollowPlayer(1, {}, nullptr, nullptr, true);
    world.contexts.game.CreateEntity().AddStringSkillIndicatorView(&labels, 1);
  }
  std::string Said() {
    world.Step(3);
    return std::exchange(labels.Said, "");
  }
};

TEST_F(StrokeLabelsTest, NameAStrokeOnceAndRatherWhatMadeItSpecial) {
  world.Swing(world.one);
  EXPECT_EQ(Said(), "forehand ");
  EXPECT_EQ(Said(), "");

  world.one.RemoveStroking();
  world.one.AddPowerBuff(1.2f);
  world.Swing(world.one);
  EXPECT_EQ(Said(), "critical ");
  world.one.RemovePowerBuff();

  world.one.RemoveStroking();
  world.one.AddThePioneer(1, 1, 0, 0, 0, 0);
  world.Swing(world.one, StrokeType::Service | StrokeType::Forehand);
  world.one.stroking().SwipeNormalizedSpeed = 0.625f;
  EXPECT_EQ(Said(), "serve 62% ");
}

TEST_F(StrokeLabelsTest, NameTheStrokeThatIsCountered) {
  world.AddBall(2, {0, 1, 11}, {0, 6, -20})
      .flightState()
      .SetStrokeType(StrokeType::Service | StrokeType::Forehand);
  world.one.AddScoreBuff(10);
  const int32_t now = world.gameState.clock().Tick;
  world.one.AddStrokeContact(now + 10, 10, {}, StrokeType::Forehand, {}, false);
  EXPECT_EQ(Said(), "counters serve ");
}

TEST_F(StrokeLabelsTest, TellOfLuckEachTimeItComes) {
  world.one.AddCharacterLucky(1, false, 0);
  world.one.AddCharacterLuckyVisual(true, 0);
  EXPECT_EQ(Said(), "lucky ");
  world.one.ReplaceCharacterLuckyVisual(false, 0);
  EXPECT_EQ(Said(), "");
  world.one.ReplaceCharacterLuckyVisual(true, 0);
  EXPECT_EQ(Said(), "lucky ");
}

TEST(MessageSystemsTest, EmojisReachTheScreenWithTheScore) {
  World world({"EmojiVisualSystem"});
  const auto screen = std::make_shared<Screen>();
  world.contexts.game.CreateEntity().AddGameplayViewController(screen);
  world.SetScore(3, 1);
  world.two.AddEmoji(true, "emoji_smile");
  world.Step();
  EXPECT_EQ(std::exchange(screen->Said, ""), "2,emoji_smile,1,3");
  world.two.ReplaceEmoji(true, "bubble_thanks");
  world.Step();
  EXPECT_EQ(screen->Said, "speech 2,bubble_thanks,1,3");
}

}  // namespace
}  // namespace presentation
