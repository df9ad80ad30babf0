#include "engine/physics/collider.h"
#include "engine/render/camera.h"
#include "foundation/client/haptic_config.h"
#include "foundation/client/haptic_driver.h"
#include "foundation/client/haptic_service.h"
#include "match/model/components/gameplay_short_lived_message_request_component.h"
#include "match/model/components/movement_component.h"
#include "match/model/components/tap_to_move_visual_component.h"
#include "match/model/components/visibility_component.h"
#include "match/model/game_matcher.h"
#include "match/model/tap_to_move.h"
#include "match/netcode/client/fake_game_client.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/gameplay_client.h"
#include "match/netcode/messages/latency_level_message.h"
#include "presentation/aim/exclamation_mark.h"
#include "presentation/camera/gameplay_camera.h"
#include "presentation/effects/visible_area_at.h"
#include "presentation/input/court_view.h"
#include "presentation/input/input_speed_meter.h"
#include "presentation/input/lag_icon_view.h"
#include "presentation/input/movement_visuals.h"
#include "presentation/input/swipe_speed_bar.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using core::Vector3;
using match::GameEntity;

void Frames(int count = 1) {
  for (; count > 0; --count) core::Frame::Step(1 / 60.0);
}

struct PlayerSignsTest : core::EngineTest {};

TEST_F(PlayerSignsTest, TheMeterShowsEachStrokeOnceWithWhatItLost) {
  testing::PresentationWorld world({"InputSpeedMeterSystems"});
  GameEntity& player = world.AddShownPlayer(1, {0, 0, -12});
  InputSpeedMeter& meter = world.assets.CreateInputSpeedMeter();
  GameEntity& entity = world.AddFollower(meter.GetObject());
  entity.AddInputSpeedMeter(1, &meter, nullptr);
  world.contexts.game.CreateEntity().AddBallScore(80, 80, 0, 0, 0, 0);

  const float longest = world.remoteConfig->MaxTTL, shortest = 0.5f;
  const float timeToLand = core::Lerp(longest, shortest, 0.7f);
  player.AddStroking(1, 0, 11, 2, match::StrokeType::Forehand, {}, {}, {}, 0.9f, 1, timeToLand, timeToLand,
                     shortest);
  world.Step();
  EXPECT_TRUE(meter.GetObject().IsActive());
  EXPECT_NEAR(meter.InputFill(), 0.7f, 1e-4);
  EXPECT_NEAR(meter.DumpedFill(), 0.9f, 1e-4);
  Frames(12);
  world.Step();
  EXPECT_LT(meter.DumpedFill(), 0.85f) << "it goes on instead of beginning anew";
  Frames(60);
  EXPECT_FALSE(meter.GetObject().IsActive());

  player.RemoveStroking();
  player.isStroker(true);
  world.Step();
  EXPECT_FALSE(entity.isShowed()) << "ready for the next stroke";
}

TEST_F(PlayerSignsTest, SignsStayInsideThePicture) {
  auto& camera = core::SceneObject::Create("Camera").Add<render::Camera>();
  camera.GetTransform().SetPosition({0, 2, -10});
  const VisibleAreaAt view(camera, {0, 2, 0});
  EXPECT_NEAR(view.Size.y, 20 * std::tan(camera.fieldOfView / 2 * core::kDegreesToRadians), 1e-3);
  const Vector3 corner = view.Inside({100, -100, 0}, {1, 2});
  EXPECT_NEAR(corner.x, view.Size.x / 2 - 0.5f, 1e-3);
  EXPECT_NEAR(corner.y, 2 - view.Size.y / 2 + 1, 1e-3);
  EXPECT_NEAR(view.Inside({100, 2, 0}, {0, 2}).x, 100, 1e-3);
  EXPECT_EQ(view.Inside({0.5f, 2.5f, 0}, {1, 2}), Vector3(0.5f, 2.5f, 0));
}

TEST_F(PlayerSignsTest, TapsFindTheGroundThroughWallsAndNet) {
  const GameplayAssetsFactory assets;
  assets.CreatePhysicalGround();
  assets.CreatePhysicalNet(*match::testing::Content()->Court);
  auto& camera = core::SceneObject::Create("Camera").Add<GameplayCamera>();
  const CourtView view(camera);
  const Vector3 eye{1.7f, 9.3f, -23.3f};
  for (const Vector3 point : {Vector3{1, 0, -12}, {0, 0, 1}, {-3, 0, 9}}) {
    const auto found = view.PickGround({eye, (point - eye).Normalized()}, 100);
    ASSERT_TRUE(found) << ToString(point);
    EXPECT_NEAR(Distance(*found, point), 0, 0.01);
  }
  EXPECT_FALSE(view.PickGround({eye, Vector3::Up}, 100));
}

struct MovementTest : PlayerSignsTest {
  MovementTest()
      : world({"PlayerVisualInputPositionSystem"}),
        player(world.AddShownPlayer(1, {0, 0, -12})),
        sequence(core::SceneObject::Create("Sequence").Add<MovementInputVisualSequence>()) {
    for (int i = 0; i < 2; ++i) sequence.AddLineVisual(world.assets.CreateVisualInputPosition());
    sequence.AddMoveInputFeedback(world.assets.CreateVisualMoveInputFeedback());
    world.contexts.game.CreateEntity().AddPlayerVisualInputPosition(&sequence);
  }
  testing::PresentationWorld world;
  GameEntity& player;
  MovementInputVisualSequence& sequence;
};

TEST_F(MovementTest, LinesLeadToTheTargetAndOnToTheNext) {
  world.Step();
  EXPECT_FALSE(sequence.CurrentLine().IsOn());
  player.AddMovement({0, 0, -12}, 0, {2, 0, -12}, 4);
  GameEntity& saved = world.contexts.game.CreateEntity();
  saved.AddSavedMoveInput(1, 1, {2, 0, -8});
  world.Step();
  EXPECT_TRUE(sequence.CurrentLine().IsOn());
  EXPECT_EQ(sequence.CurrentLine().Target(), Vector3(2, 0, -12));
  EXPECT_EQ(sequence.NextLine().Source(), Vector3(2, 0, -12));
  EXPECT_EQ(sequence.NextLine().Target(), Vector3(2, 0, -8));

  saved.Destroy();
  player.movement().TargetPosition = {0.05f, 0, -12};
  world.Step();
  EXPECT_FALSE(sequence.CurrentLine().IsOn()) << "the player is there";
  EXPECT_FALSE(sequence.NextLine().IsOn());
}

TEST_F(MovementTest, EachTapHasAMarkerAndMarkersAreUsedAgain) {
  sequence.ShowTapFeedbackVisual({1, 0, 1});
  Frames(3);
  sequence.ShowTapFeedbackVisual({2, 0, 2});
  EXPECT_EQ(sequence.TapFeedbackCount(), 2u);
  Frames(60);
  sequence.ShowTapFeedbackVisual({3, 0, 3});
  EXPECT_EQ(sequence.TapFeedbackCount(), 2u);
}

TEST_F(PlayerSignsTest, ANewPlayerInACornerIsToldToMove) {
  testing::PresentationWorld world({"TapToMoveHintVisualSystem"});
  GameEntity& player = world.AddShownPlayer(1, {3.5f, 0, -13});
  player.isStroker(true);
  GameEntity& hint = world.contexts.game.CreateEntity();
  hint.AddTapToMoveVisual(&world.assets.CreateTapToMove(), 0, 0);
  ScheduleTapToMove(hint);
  const auto messages = world.contexts.game.GetGroup(match::GameMatcher::GameplayShortLivedMessageRequest);

  world.Step(719);
  EXPECT_FALSE(hint.isShowing());
  world.Step();
  EXPECT_TRUE(hint.isShowing());
  EXPECT_EQ(messages.Count(), 1u);
  player.position().Position = {1, 0, -13};
  world.Step();
  EXPECT_FALSE(hint.isShowing()) << "near the middle all is well";
  player.position().Position = {-3.5f, 0, -13};
  world.Step();
  EXPECT_TRUE(hint.isShowing());
  world.gameState.isFault(true);
  world.Step();
  EXPECT_FALSE(hint.tapToMoveVisual().Visual->IsActiveSelf());
}

struct LatencyAnalytics final : match::IGameplayAnalytics {
  void BallStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void PlayerStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void ReportMoreThanTwoPlayersInMatch(int32_t) override {}
  void SetTimeScaleMonitoringResults(float, float, float) override {}
  void HighLatencyIndicator(int16_t, int32_t playerId) override { reported.push_back(playerId); }
  std::vector<int32_t> reported;
};

TEST_F(PlayerSignsTest, TheServerSaysWhoseConnectionLags) {
  const auto connection = std::make_shared<match::testing::FakeGameClient>();
  const auto analytics = std::make_shared<LatencyAnalytics>();
  testing::PresentationWorld world({"LagIconVisualSystems"}, [&](core::Services& services) {
    services.Provide(std::make_shared<match::GameplayClient>(match::ConnectionInfo{}, connection));
    services.Provide<match::IGameplayAnalytics>(analytics);
  });
  std::array<GameEntity*, 2> icons;
  for (int id : {1, 2}) {
    LagIconView& view = world.assets.CreateLagIconView();
    icons[size_t(id - 1)] = &world.AddFollower(view.GetObject());
    icons[size_t(id - 1)]->AddLagIcon(id, &view);
  }
  ExclamationMark& mark = world.assets.CreateExclamationMarkVisual();
  world.AddFollower(mark.GetObject()).AddExclamationMark(2, &mark);
  const auto isShown = [&](int id) {
    world.Step();
    return icons[size_t(id - 1)]->visibility().Visible();
  };
  const auto say = [&](match::LatencyLevel level) {
    connection->Receive({match::GameplayMsg::LatencyLevel, match::LatencyLevelMessage(level, 2)});
  };
  say(match::LatencyLevel::HighLatency);
  EXPECT_FALSE(isShown(1));
  EXPECT_TRUE(isShown(2));
  EXPECT_EQ(analytics->reported, std::vector{2});
  mark.SetVisible(true);
  EXPECT_FALSE(isShown(2)) << "the warning stands there";
  mark.SetVisible(false);
  EXPECT_TRUE(isShown(2));
  say(match::LatencyLevel::LowLatency);
  EXPECT_FALSE(isShown(2));
}

TEST_F(PlayerSignsTest, TheBarsWordFitsTheStroke) {
  for (const auto& [ratio, word] :
       {std::pair(0.96f, "Max!"), {0.95f, "Hard!"}, {0.7f, "Soft!"}, {0.f, "Lob!"}})
    EXPECT_STREQ(SwipeSpeedBar::Verdict(ratio), word) << ratio;
}

struct FakeHaptics final : foundation::IHapticDriver {
  explicit FakeHaptics(std::string& log) : played(log) {}
  std::string_view Name() const override { return "fake"; }
  bool IsSupported() const override { return true; }
  bool SupportsControllableIntensity() const override { return true; }
  void Transient(float, float sharpness) override { played += sharpness > 0.2f ? "critical " : "good "; }
  void Continuous(float, float, float) override { played += "bad "; }
  std::string& played;
};

TEST_F(PlayerSignsTest, StrokesAreFelt) {
  std::string felt;
  foundation::HapticConfig::Current() = {.UsePackageHaptics = true};
  foundation::HapticService::SetDriver(std::make_unique<FakeHaptics>(felt));
  testing::PresentationWorld world({"StrokeHapticFeedbackSystem"});
  GameEntity& player = world.AddShownPlayer(1, {0, 0, -12});
  world.contexts.game.CreateEntity().AddStrokeCollision(1, 1, 1);
  world.Step();
  player.AddRandomPolarInputType(false, 0, 0, 0.9f, 0);
  world.Step();
  EXPECT_EQ(felt, "good bad ");
  world.Swing(player, match::StrokeType::Strong);
  world.Step();
  EXPECT_TRUE(felt.starts_with("good bad critical ")) << felt;
  foundation::HapticService::Reset();
  foundation::HapticConfig::Current() = {};
}

}  // namespace
}  // namespace presentation
