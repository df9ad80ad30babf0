#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/render/camera.h"
#include "engine/ui/canvas.h"
#include "engine/ui/driver.h"
#include "match/model/components/aim_component.h"
#include "match/model/components/fixed_timer_component.h"
#include "match/model/components/saved_stroke_input_component.h"
#include "presentation/input/input_throttle.h"
#include "presentation/input/swipe_speed_bar.h"
#include "presentation/input/swipe_trail.h"
#include "presentation/presentation_world.h"

namespace presentation {
namespace {

using match::GameEntity;

struct SwipeVisualTest : core::EngineTest {
  const std::shared_ptr<InputThrottle> throttle = std::make_shared<InputThrottle>();
};

TEST_F(SwipeVisualTest, TouchFeedbackStaysAWhileAfterTheFingerLifts) {
  testing::PresentationWorld world(
      {"FixedTimerSystems", "SwipeVisualSystems", "TouchFeedbackVisibilitySystem"},
      [&](core::Services& services) { services.Provide(throttle); });
  GameEntity& feedback = world.contexts.game.CreateEntity();
  feedback.AddOwner(1);
  feedback.isTouchFeedback(true);
  world.Step();
  const auto touch = [&] {
    world.contexts.input.CreateEntity().AddTouchBegan({100, 100});
    world.Step();
  };
  const auto stepsToHide = [&] {
    world.contexts.input.CreateEntity().AddTouchEnded({100, 300}, {100, 100}, 0.02f);
    int steps = 0;
    for (; feedback.isVisible() && steps < 100; ++steps) world.Step();
    return steps - 1;
  };

  touch();
  EXPECT_EQ(stepsToHide(), 4);

  touch();
  world.contexts.input.CreateEntity().AddTouchEnded({100, 300}, {100, 100}, 0.02f);
  world.Step(2);
  touch();
  EXPECT_FALSE(feedback.hasFixedTimer()) << "a new touch keeps it";
  world.contexts.game.CreateEntity().AddSavedStrokeInput(1, {1, {}, {}, 1, {}, 1, 1, 1, 1, 1});
  EXPECT_EQ(stepsToHide(), 30) << "the stroke still waits for the ball";
}

TEST_F(SwipeVisualTest, TheTrailShrinksAwayWhenTheFingerIsLiftedOrTheMatchEnds) {
  testing::PresentationWorld world({"SwipeVisualSystem"},
                                   [&](core::Services& services) { services.Provide(throttle); });
  const auto trail = world.assets.CreateSwipeLineTrail();
  GameEntity& swipe = world.contexts.game.CreateEntity();
  swipe.AddSwipeVisual(trail->SwipeTrail, trail->SwipeTrailColor);
  swipe.AddOwner(1);
  swipe.isEnabled(true);
  const auto width = [&] {
    core::Frame::Step(0.1);
    world.Step();
    core::Frame::Step(0.1, 20);
    return trail->SwipeTrail->GetTransform().Find("Head")->LocalScale().x;
  };
  for (const bool isEnd : {false, true}) {
    throttle->Enqueue({.Phase = match::TouchPhase::Began, .Position = {100, 100}});
    EXPECT_EQ(width(), 1);
    isEnd ? void(world.gameState.AddEndGame(match::Team::A, {})) : void(throttle->Consume());
    EXPECT_EQ(width(), 0);
  }
}

TEST_F(SwipeVisualTest, ALateSwipeIsShakenAtAnyFrameRate) {
  const core::Transform& trail = GameplayAssetsFactory().CreateSwipeLineTrail()->SwipeTrail->GetTransform();
  for (const int frameRate : {15, 20, 30, 60, 120}) {
    trail.GetObject().Get<SwipeLineTrail>()->AnimateLateInput();
    float way = 0;  // in metres, to both sides
    for (int frame = 0; frame < frameRate; ++frame) {
      const float before = trail.Position().x;
      core::Frame::Step(1.0 / frameRate);
      way += std::abs(trail.Position().x - before);
    }
    EXPECT_GT(way, 1.5f) << frameRate;
    EXPECT_EQ(trail.Position(), core::Vector3());
  }
}

TEST_F(SwipeVisualTest, TheTrailLiesUnderTheFingerAlsoInACoarsePicture) {
  auto& camera = core::SceneObject::Create("Camera").Add<render::Camera>();
  camera.GetTransform().SetPosition({3, 10, -8});
  camera.GetTransform().SetRotation(core::Quaternion::Euler(90, 0, 0));
  const core::Vector2 screen = input::Input::ScreenSize();
  SwipeLineTrail& trail = *GameplayAssetsFactory().CreateSwipeLineTrail()->SwipeTrail;
  trail.SetCamera(camera);
  trail.Show();
  for (const int divisor : {1, 2}) {
    render::Screen::SetResolution(int(screen.x) / divisor, int(screen.y) / divisor);
    trail.SetSwipePosition(screen * 0.5f, {});
    const core::Vector3 head = trail.GetTransform().Find("Head")->Position();
    EXPECT_LT(Distance(head, {3, 0.2f, -8}), 0.02f) << ToString(head);
  }
  render::Screen::SetResolution(int(screen.x), int(screen.y));
}

TEST_F(SwipeVisualTest, TheBarShowsWhatTheRulesTakeFromASwipe) {
  ui::Driver t;
  ui::Canvas& screen = ui::Canvas::Create("Match");
  testing::PresentationWorld world({"SwipeBarVisualSystems"});
  GameEntity& player = world.AddShownPlayer(1, {0, 0, -12});
  player.AddReceiver(1);
  world.contexts.game.CreateEntity().AddBallScore(80, 80, 0, 0, 0, 0);
  SwipeSpeedBar& bar = world.assets.CreateSwipeSpeedBar();
  bar.GetTransform().SetParent(&screen.GetTransform(), false);
  GameEntity& entity = world.contexts.game.CreateEntity();
  entity.AddSwipeBarVisual(&bar);
  entity.AddOwner(1);

  const float longest = world.remoteConfig->MaxTTL, shortest = 0.5f;
  const auto swipe = [&](float nss, float used) {
    const float timeToLand = core::Lerp(longest, shortest, used);
    player.ReplaceAim({{}, 1, 1, nss, {}, timeToLand, timeToLand, shortest, {}, {}});
    world.Step();
  };
  const auto span = [&](const char* part) {
    const ui::RectTransform& rect = t.Find(part);
    return core::Vector2{rect.AnchorMin().y, rect.AnchorMax().y};
  };
  player.AddPowerDump(false, true, false, false);
  world.Step();
  swipe(0.9f, 0.7f);
  EXPECT_NEAR(span("stroke").y, 0.7f, 1e-4);
  EXPECT_NEAR(span("swipe").y, 0.9f, 1e-4);
  EXPECT_NEAR(span("lost").x, 0.7f, 1e-4);
  EXPECT_NEAR(span("lost").y, 0.9f, 1e-4);
  swipe(0.705f, 0.7f);
  EXPECT_EQ(span("lost").x, span("lost").y) << "too little to be told";
  EXPECT_FALSE(t.Shown("unreachable"));
  player.ReplacePowerDump(false, false, true, false);
  swipe(0.9f, 0.7f);
  EXPECT_NEAR(span("unreachable").x, 1 - world.config->Parameters.RelativeNssPenaltyByScore(80), 1e-4);

  const logging::Capture log;
  player.RemoveReceiver();
  for (int i = 0; i < 20; ++i) {
    world.Step();
    t.Step(world.contexts.time.FixedStep);
  }
  EXPECT_FALSE(bar.GetObject().IsActive());
  EXPECT_TRUE(log.Lines().empty()) << log.Lines()[0];
}

}  // namespace
}  // namespace presentation
