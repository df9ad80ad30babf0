#include <gtest/gtest.h>

#include "analytics/rudara_analytics.h"
#include "app/client/client_test.h"
#include "app/client/played_match.h"
#include "configuration/runtime_configuration.h"
#include "engine/render/camera.h"
#include "engine/ui/driver.h"
#include "foundation/client/events/scriptable_event.h"
#include "foundation/time/clock.h"
#include "platform/api/recording_analytics.h"
#include "presentation/input/swipe_calibration_view.h"
#include "ui/art/icons.h"

namespace app {
namespace {

struct MatchEndTest : ClientTest {
  MatchEndTest() { ui::art::ProvideIcons(); }
};

TEST_F(MatchEndTest, APlayerWhoGivesUpSeesTheWinnerCelebrateAndThenTheResult) {
  ui::Driver t;
  PlayedMatch match({.Seed = 6});
  bool playsAgain = false;
  const core::Connection again = match.PlayAgain.Add([&] { playsAgain = true; });
  t.Until([&] { return t.Shown("GameplayScoresView") && !t.Shown("LoadingView"); });
  t.Press(input::Key::Back);
  t.Until([&] { return t.Shown("GenericPopupView"); });
  t.Click("GenericPopupView/Button1");
  t.Until([&] { return !t.Shown("GenericPopupView"); });
  EXPECT_FALSE(match.HasEnded());

  t.Press(input::Key::Back);
  t.Until([&] { return t.Shown("GenericPopupView"); });
  t.Click("GenericPopupView/Button2");
  t.Until([&] { return match.HasEnded(); }, 5);
  auto& arena = core::SceneObject::Create("Arena").Add<foundation::CameraScriptableEventListener>();
  foundation::ScriptableEventInstance<foundation::CameraScriptableEvent>("SwitchCameraEvent")
      .Instance->RegisterListener(arena);
  const render::Camera* shownBy = nullptr;
  const core::Connection switched = arena.Response.Add([&](render::Camera* camera) { shownBy = camera; });
  const core::Vector3 before = render::Camera::Main()->GetTransform().Position();
  EXPECT_FALSE(t.Shown("ResultView"));
  t.Step(1.5);
  EXPECT_EQ(shownBy, render::Camera::Main());
  const core::Vector3 opponent{0, 0, 12};
  EXPECT_LT(Distance(render::Camera::Main()->GetTransform().Position(), opponent), 10);
  EXPECT_GT(Distance(before, opponent), 20);
  t.Until([&] { return t.Shown("ResultView"); }, 5);
  t.Step(1);
  t.Click("ResultView/SwipeSettings");
  t.Step(0.5);
  t.Drag("SwipeCalibrationView/_slider", {200, 0});
  t.Click("SwipeCalibrationView/_buttonApply");
  EXPECT_GT(presentation::SwipeCalibrationViewController::ChosenSensitivity(), 0.01f);
  t.Press(input::Key::Back);
  t.Until([&] { return !t.Shown("SwipeCalibrationView"); });
  t.Click("ResultView/PlayAgain");
  EXPECT_TRUE(playsAgain);
}

TEST_F(MatchEndTest, WhatThePlayerDidIsReportedOnceTheMatchIsOver) {
  ui::Driver t;
  const auto module = std::make_shared<platform::RecordingAnalytics>();
  const auto reports = std::make_shared<analytics::RudaraAnalytics>(analytics::AnalyticsServices{
      .Module = module,
      .Configuration = std::make_shared<configuration::ReleaseRuntimeConfiguration>(),
      .Clock = std::make_shared<foundation::SystemClock>()});
  PlayedMatch match({.Seed = 6, .PlaysItself = true, .Analytics = reports});
  const auto count = [&](std::string_view name) {
    return std::ranges::count_if(module->Events,
                                 [&](const std::string& event) { return event.starts_with(name); });
  };
  t.Until([&] { return t.Shown("GameplayScoresView") && !t.Shown("WaitingView"); });
  t.Until([&] { return match.Score().front() != '0' || match.Score().back() != '0'; }, 90);
  EXPECT_EQ(count("StartMatch "), 1);
  EXPECT_EQ(count("HitBall "), 0);  // sent after the match, as each event would cost time
  const std::string score = match.Score();
  t.Press(input::Key::Back);
  t.Until([&] { return t.Shown("GenericPopupView"); });
  t.Click("GenericPopupView/Button2");
  t.Until([&] { return match.HasEnded(); }, 5);
  EXPECT_GT(count("HitBall "), 0);
  EXPECT_EQ(count("WonPoint ") + count("LostPoint "), score.front() - '0' + score.back() - '0');
  EXPECT_EQ(count("AbandonedMatch "), 1);
  EXPECT_EQ(count("MatchFinished "), 1);
}

}  // namespace
}  // namespace app
