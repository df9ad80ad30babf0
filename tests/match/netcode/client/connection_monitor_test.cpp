/*
 * Checks two monitors by stepping frames of a tenth of a second: one watches whether health checks
 * are answered, the other which time scales occurred. The fake client keeps the latest response
 * callback, so the test decides when an answer arrives, if at all. A single recorder stands in for
 * both analytics interfaces and collects what the monitors report.
 */
#include "match/netcode/client/connection_monitor.h"

#include "engine/core/engine_test.h"
#include "engine/core/time.h"
#include "match/netcode/client/gameplay_analytics.h"
#include "match/netcode/client/time_scale_monitor.h"

namespace match {
namespace {

struct SilentClient : core::Object, IHealthcheckClient {
  void SendHealthCheck(std::function<void()> response) override {
    // A new check replaces the stored callback, so calling answer replies to the latest check.
    ++checks;
    answer = std::move(response);
  }
  int checks = 0;
  std::function<void()> answer;
};

struct Reports : IConnectionAnalytics, IGameplayAnalytics {
  void ConnectionDropped(std::string_view location) override {
    log += "dropped:" + std::string(location) + " ";
  }
  void ConnectionStabilized(std::string_view, float seconds) override {
    // Rounding to whole tenths keeps float noise out of the expected text.
    log += "stable after " + std::to_string(std::lround(seconds * 10)) + " ";
  }
  void BallStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void PlayerStateOverrideEvent(int32_t, int32_t, int32_t, const std::string&) override {}
  void ReportMoreThanTwoPlayersInMatch(int32_t) override {}
  void SetTimeScaleMonitoringResults(float expected, float min, float max) override {
    scales = {expected, min, max};
  }
  std::string log;
  std::vector<float> scales;
};

struct MonitorsTest : core::EngineTest {
  void Run(int tenths) { core::Frame::Step(0.1, tenths); }

  SilentClient client;
  std::shared_ptr<Reports> reports = std::make_shared<Reports>();
  core::Ref<core::SceneObject> popup;
};

TEST_F(MonitorsTest, ShowsAPopupWhileTheConnectionIsSilent) {
  core::SceneObject& monitor = ConnectionMonitor::Create({.Client = &client,
                                                          .ShowBadConnectionPopup =
                                                              [this] {
                                                                // The reference stays in the fixture and turns false
                                                                // once the monitor destroys the popup.
                                                                popup = &core::SceneObject::Create("popup");
                                                                return popup;
                                                              },
                                                          .HealthcheckPeriod = 0.95f,
                                                          .MaxToleranceTime = 0.55f,
                                                          .Analytics = reports,
                                                          .Location = ConnectionMonitorLocation::Match})
                                   .GetObject();
  // Period and tolerance lie between two frame times, so small rounding errors in the added times
  // can't shift an event to another frame.
  Run(11);
  ASSERT_EQ(client.checks, 1);
  // The answer comes 0.4 to 0.5 seconds after the check, within the tolerance of 0.55, so no popup
  // appears.
  Run(4);
  client.answer();
  EXPECT_FALSE(popup);

  Run(10);
  EXPECT_EQ(client.checks, 2);
  Run(6);
  EXPECT_TRUE(popup);
  EXPECT_EQ(client.checks, 3);
  Run(12);  // still silent: asked twice more, but reported only once
  EXPECT_EQ(client.checks, 5);
  // The popup goes in the frame after the answer, which is why one more step is needed.
  client.answer();
  Run(1);
  EXPECT_FALSE(popup);
  EXPECT_EQ(reports->log, "dropped:Match stable after 12 ");

  monitor.DestroyNow();
  client.answer();  // too late, and harmless
}

TEST_F(MonitorsTest, RemembersTheTimeScalesOfAMatch) {
  core::SceneObject& match = core::SceneObject::Create("match");
  match.Add<TimeScaleMonitor>().Initialize(1, reports);
  Run(1);
  core::Time::SetScale(0.5f);
  Run(1);
  core::Time::SetScale(1);
  // Destroying the object triggers the report: expected scale 1, lowest 0.5, highest 1.
  match.DestroyNow();
  EXPECT_EQ(reports->scales, (std::vector<float>{1, 0.5f, 1}));
}

}  // namespace
}  // namespace match
