#include "modes/bullseye/bullseye_match.h"

#include <random>

#include "engine/core/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "match/assembly/data/minigame_create_match_arg.h"
#include "match/assembly/factory/bullseye_server_match.h"
#include "match/bullseye/bullseye_ball_systems.h"
#include "match/bullseye/bullseye_ids.h"
#include "match/bullseye/bullseye_result.h"
#include "match/bullseye/minigame_server.h"
#include "match/model/bullseye_hit_result_type.h"
#include "match/model/components/bullseye_hit_result_component.h"
#include "match/model/components/bullseye_hit_result_feedback_component.h"
#include "match/model/components/bullseye_match_setup_component.h"
#include "match/model/components/bullseye_score_component.h"
#include "match/model/components/bullseye_target_anim_component.h"
#include "match/model/components/bullseye_target_position_component.h"
#include "match/model/components/flight_state_component.h"
#include "match/model/game_state_context.h"
#include "match/model/game_state_matcher.h"
#include "match/netcode/client/i_gameplay_client.h"
#include "match/netcode/input_message.h"
#include "match/simulation/config/bullseye_match_setup.h"
#include "match/simulation/config/gameplay_content.h"
#include "match/simulation/trajectory/new_rudara_ball_trajectory.h"
#include "modes/bullseye/bullseye_client_systems.h"
#include "modes/bullseye/bullseye_gameplay_camera.h"
#include "modes/bullseye/bullseye_hud.h"
#include "modes/practice/practice_match.h"
#include "presentation/ball/ball_warp_systems.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/gameplay_assets_factory.h"
#include "presentation/hud/messages/stroke_type_indicator_view.h"

namespace modes {
namespace {

using core::Vector2;
using match::GameMatcher;
using match::GameStateMatcher;

constexpr float kStep = 0.05f;

const match::ServerMatchContent& BullseyeContent() {
  static const auto content = match::ServerMatchContent::Load("content");
  return content;
}

struct ShownResult final : match::IBullseyeResult {
  bool Open() const override { return score.has_value(); }
  void ShowView(int32_t reached, int32_t) override { score = reached; }
  std::optional<int32_t> score;
};

// A player's client and the game's server, with a network between them that delays all messages.
class BullseyeGame : public match::IMinigameServer {
 public:
  explicit BullseyeGame(int delay, unsigned seed = 1, const match::MinigameCreateMatchArg& arg = {})
      : _delay(delay), _random(seed), _server(CreateBullseyeServerMatch(BullseyeContent(), {}, arg, *this)) {
    const match::BullseyeMatchSetup& usual = BullseyeContent().Gameplay->Bullseye;
    const match::BullseyeMatchSetup rules =
        arg.IsContinue ? usual.ContinueRules(arg.PremiumMultiplier, arg.ExtraRounds) : usual;
    auto& camera =
        core::SceneObject::Create("Camera", &_court.GetTransform()).Add<presentation::GameplayCamera>();
    SetupBullseye(*client.match, rules,
                  {.HUD = &BullseyeHUDView::Create(_court.GetTransform()),
                   .Camera = &BullseyeGameplayCamera::Create(camera),
                   .IsRejoined = true},
                  _court.GetTransform());
    Connect();
    client.match->Loop().Start();
  }
  ~BullseyeGame() override {
    client.match->Destroy();
    _court.DestroyNow();
  }

  void SendJoined() override {}
  void SendStateChangeGameState(int32_t turn, int32_t score, int32_t ballsLeft) override {
    turns += std::to_string(turn) + "/" + std::to_string(score) + "/" + std::to_string(ballsLeft) + " ";
    Later([=, this] { client.Game().CreateEntity().AddBullseyeStateSetupMessage(turn, score, ballsLeft); });
  }
  void SendGameEnd(int32_t score, bool) override {
    Later([=, this] { client.Game().CreateEntity().AddBullseyeEndMatchMessage(score, -1, ""); });
  }

  void Step() {
    ++_now;
    for (; !_sent.empty() && _sent.front().first <= _now; _sent.pop_front()) _sent.front().second();
    Aim();
    client.Strike();
    core::Frame::Step(frame);
    match::GameEntity& ball = client.Game().GetGroup(GameMatcher::Ball).Single();
    if (ball.isInGame())
      EXPECT_FALSE(ball.isPhysics()) << "it isn't seen flying";
    else
      ball.isPhysics(true);  // keeps rolling behind the court
    for (_owed += frame; _owed > kStep * 0.999; _owed -= kStep) _server->Step();
    Note(client.match->Contexts(), played, _hadPlayed);
    Note(_server->Contexts(), judged, _hadJudged);
  }
  // The server gives up the run. The player then begins another one.
  void BeginAnew() {
    _sent.clear();
    for (match::GameEntity& line : client.Game().GetGroup(GameMatcher::BullseyeClient)) line.Destroy();
    EndBullseyeRun(client.match->Contexts());
    for (int step = 0; step < 20 * 10; ++step) Step();
    played.clear();
    judged.clear();
    _server = CreateBullseyeServerMatch(BullseyeContent(), {}, {}, *this);
    Connect();
    match::GameStateEntity& state =
        client.match->Contexts().gameState.GetGroup(GameStateMatcher::BullseyeMatchSetup).Single();
    state.bullseyeScore().Score = 0;
    state.isBullseyeStateMatchPrepare(true);
  }
  void Play() {
    for (int step = 0; step < 20 * 240 && !result->score; ++step) Step();
  }
  int32_t Score(match::Contexts& contexts) const {
    return contexts.gameState.GetGroup(GameStateMatcher::BullseyeScore).Single().bullseyeScore().Score;
  }

  using Balls = std::vector<std::pair<match::BullseyeHitTargetType, int32_t>>;
  Balls played, judged;  // as counted by the client and by the server
  std::string turns;
  double frame = kStep, _owed = 0;
  const std::shared_ptr<ShownResult> result = std::make_shared<ShownResult>();
  testing::PracticeMatch client{match::ClientMatchKind::Bullseye, match::kBallMachinePosition,
                                [this](match::ClientMatch::Settings& settings) {
                                  auto own =
                                      BullseyeSettings(BullseyeContent().Gameplay->Bullseye,
                                                       {.PlayerId = "ann"}, *BullseyeContent().Configs);
                                  own.Services = std::move(settings.Services);
                                  own.Services.Provide<match::IBullseyeResult>(result);
                                  settings = std::move(own);
                                }};

 private:
  struct Line final : match::IGameplayClient {
    explicit Line(BullseyeGame* game) : game(game) {}
    void SendReadyForMatch() override {
      game->Later([game = game] { game->OnReadyForMatch(); });
    }
    void SendInputs(const match::InputMessage& inputs) override {
      game->Later([game = game, inputs] { game->OnInput(inputs); });
    }
    BullseyeGame* const game;
  };
  void Connect() {
    match::GameEntity& connection = client.Game().CreateEntity();
    connection.AddBullseyeClient(std::make_shared<Line>(this));
    connection.isBullseyeClientAcceptingInput(true);
  }
  void Later(std::function<void()> act) { _sent.emplace_back(_now + _delay, std::move(act)); }

  // Aims somewhere around the target, and now and then lets the ball pass.
  void Aim() {
    const match::GameEntity& player = client.Player();
    if (!player.hasStrokeContact()) {
      _hasAimed = false;
      return;
    }
    if (std::exchange(_hasAimed, true)) return;
    const auto& anim = client.Game().GetGroup(GameMatcher::BullseyeTarget).Single().bullseyeTargetAnim();
    const float landing = static_cast<float>(player.strokeContact().StrokeTick) * kStep + 1.4f;
    const Vector2 target = match::BullseyeBallHitResultSystem::TargetPositionAtTime(landing, anim);
    const auto mistake = [this] { return std::uniform_real_distribution(-2.f, 2.f)(_random); };
    client.aim = core::Vector3{target.x + mistake(), 0, target.y + mistake()};
    if (_random() % 8 == 0) client.aim.reset();
  }

  static void Note(match::Contexts& contexts, Balls& balls, bool& hadResult) {
    const auto results = contexts.game.GetGroup(GameMatcher::BullseyeHitResult);
    if (!std::exchange(hadResult, !results.IsEmpty()) && hadResult)
      balls.emplace_back((*results.begin()).bullseyeHitResult().TargetType,
                         (*results.begin()).bullseyeHitResult().Score);
  }

  const int _delay;  // in steps
  std::minstd_rand _random;
  core::SceneObject& _court = core::SceneObject::Create("Court");
  std::shared_ptr<match::ServerGameLoop> _server;
  std::deque<std::pair<int, std::function<void()>>> _sent;
  int _now = 0;
  bool _hasAimed = false, _hadPlayed = false, _hadJudged = false;
};

struct BullseyeClientMatchTest : core::EngineTest {};

// The target moves by up to 2.3 m/s.
TEST_F(BullseyeClientMatchTest, WhenABallLandsTheTargetIsShownWhereTheRulesPutIt) {
  for (const double frame : {1 / 60., 1 / 15.}) {
    SCOPED_TRACE(frame);
    BullseyeGame game(2);
    game.frame = frame;
    const auto results = game.client.Game().GetGroup(GameMatcher::BullseyeHitResultFeedback);
    const match::GameEntity& target = game.client.Game().GetGroup(GameMatcher::BullseyeTarget).Single();
    std::optional<float> landing;  // the judged landing time of the ball in the air
    int landed = 0;
    Vector2 place;
    while (!game.result->score) {
      game.Step();
      const Vector2 last = std::exchange(place, target.bullseyeTargetPosition().Position);
      if (landing) {
        EXPECT_LT(Distance(last, place), 3 * frame) << "it jumps";
      }
      if (!results.IsEmpty() &&
          (*results.begin()).bullseyeHitResultFeedback().ResType != match::BullseyeHitResultType::NoStroke)
        landing = (*results.begin()).bullseyeHitResultFeedback().Time;
      if (!landing) continue;
      const match::GameEntity& ball = game.client.Ball();
      const float since = presentation::ShownFlightTime(ball, game.client.match->Contexts()) -
                          ball.flightState().Trajectory().TimeTillNthBounce(1);
      if (since < 0) continue;
      const Vector2 judged = match::BullseyeBallHitResultSystem::TargetPositionAtTime(
          *std::exchange(landing, std::nullopt) + since, target.bullseyeTargetAnim());
      EXPECT_LT(Distance(judged, place), 0.03f);
      ++landed;
    }
    EXPECT_GT(landed, 10);
  }
}

TEST_F(BullseyeClientMatchTest, PlayerAndServerCountEachBallAlike) {
  constexpr unsigned games = 10;
  int32_t hits = 0;
  for (unsigned seed = 0; seed < games; ++seed) {
    SCOPED_TRACE(seed);
    BullseyeGame game(static_cast<int>(seed % 5) * 2, seed + 1);
    game.Play();
    ASSERT_TRUE(game.result->score) << game.turns;
    EXPECT_EQ(game.played, game.judged);
    EXPECT_EQ(game.played.size(), 15);
    hits += *game.result->score;
  }
  EXPECT_GT(hits, 0);
}

// A player who reconnects as a turn begins gets the turn's message twice, the second time while the target is
// being shown.
TEST_F(BullseyeClientMatchTest, NoTurnIsPlayedTwice) {
  BullseyeGame game(2);
  const auto starts =
      game.client.match->Contexts().gameState.GetGroup(GameStateMatcher::BullseyeStateRoundStarting);
  for (int step = 0; step < 20 && starts.IsEmpty(); ++step) game.Step();
  ASSERT_FALSE(starts.IsEmpty());
  game.SendStateChangeGameState(0, 0, 15);
  game.Play();
  EXPECT_EQ(game.played, game.judged);
  EXPECT_EQ(game.played.size(), 15);
}

// The player reconnected while the last ball was in the air, and waits for a turn that never comes.
TEST_F(BullseyeClientMatchTest, EndsAlsoForAPlayerWhoWaitsForAnotherTurn) {
  BullseyeGame game(/*delay=*/100);
  game.Step();
  game.client.Game().CreateEntity().AddBullseyeEndMatchMessage(70, -1, "");
  game.Step();
  EXPECT_EQ(game.result->score, 70);
}

TEST_F(BullseyeClientMatchTest, ARunThatWasGivenUpLeavesNothingToTheNext) {
  for (const auto& phase :
       {GameStateMatcher::BullseyeStateRoundStarting, GameStateMatcher::BullseyeStateRoundRunning}) {
    BullseyeGame game(2);
    const auto reached = game.client.match->Contexts().gameState.GetGroup(phase);
    for (int step = 0; step < 20 * 60 && reached.IsEmpty(); ++step) game.Step();
    ASSERT_FALSE(reached.IsEmpty());
    game.Step();
    game.BeginAnew();
    game.Play();
    ASSERT_TRUE(game.result->score) << game.turns;
    EXPECT_EQ(game.played, game.judged);
    EXPECT_EQ(game.played.size(), 15);
  }
}

// Balls that the player lets pass are rated, too. The last rating appears at the target if the ball is shown
// in slow motion.
TEST_F(BullseyeClientMatchTest, EachBallIsAnsweredBesideThePlayer) {
  BullseyeGame game(2);
  ui::RectTransform& screen = ui::Canvas::Create("Match").GetRect();
  auto& words = presentation::GameplayAssetsFactory().CreateStrokeTypeIndicatorView();
  words.GetTransform().SetParent(&screen, false);
  match::GameEntity& indicator = game.client.Game().CreateEntity();
  indicator.AddStrokeTypeIndicatorView(&words, match::kBullseyePlayer);
  indicator.AddFollowPlayer(match::kBullseyePlayer, {}, &words.GetObject(), &screen, false);

  const ui::Driver t;
  const auto slowdowns = game.client.Game().GetGroup(GameMatcher::BullseyeSlowdownActive);
  int answers = 0;
  bool isShown = false, isLastSlow = false;
  for (int step = 0; step < 20 * 240 && !game.result->score; ++step) {
    game.Step();
    isLastSlow |= !slowdowns.IsEmpty();
    if (!std::exchange(isShown, t.Shown("StrokeTypeMessage")) && isShown) ++answers;
  }
  EXPECT_EQ(answers + isLastSlow, 15);
  EXPECT_LT(game.client.strokes, 15) << "the player let none pass";
}

TEST_F(BullseyeClientMatchTest, TheClosingMessageStaysOnTheScreen) {
  BullseyeHUDView& hud = BullseyeHUDView::Create(core::SceneObject::Create("Screen").GetTransform());
  for (const bool isLast : {false, true}) {
    hud.DisplayRoundMessage(1);
    core::Frame::Step(0.1, 5);
    if (isLast) hud.DisplayEnding("Over");
    core::Frame::Step(0.1, 30);
    EXPECT_EQ(hud.IsDisplayingMessage(), isLast);
  }
}

}  // namespace
}  // namespace modes
